import { isRefused, type Refused } from '../../database/refusal.ts'
import { systemSource } from '../../database/source.ts'
import { errorText } from '../../formats/texts.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { changeCart, clearTakenCart } from '../cart/cart.ts'
import { cartBill, type UnitChoice } from '../cart/cartFigures.ts'
import type { Sale } from '../sale.ts'

/** Turns the cart into a stored bill and empties it. A refused bill keeps the cart. */
export async function completeSale(shop: ShopController, choice: UnitChoice = {}): Promise<Sale | Refused> {
  if (shop.cart.saving) return { refused: 'Bill save ho raha hai.' }
  if (shop.cart.lines.length === 0) return { refused: 'Cart khali hai.' }
  changeCart(shop, { saving: true, saleUid: shop.cart.saleUid || systemSource.newUid() })
  const taken = shop.cart
  const answer = await storeCart(shop, choice)
  if (isRefused(answer)) changeCart(shop, { saving: false })
  else {
    clearTakenCart(shop, taken, { saving: false })
    if (shop.prefs.autoPrint) shop.ports.printBill(answer.id)
  }
  return answer
}

async function storeCart(shop: ShopController, choice: UnitChoice): Promise<Sale | Refused> {
  try {
    return await shop.db.checkout(cartBill(shop, {}, choice))
  } catch (error) {
    return { refused: `Bill could not be saved: ${errorText(error)}` }
  }
}
