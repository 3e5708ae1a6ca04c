import { accepted } from '../../database/refusal.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { readHeldBills } from './heldBill.ts'
import { accountOf, heldCart } from './holdAndResume.ts'

const openCartKey = 'open_cart_v1'

/** Stores the open cart on this device as it would be held, in case the window or the power goes. */
export async function keepOpenCart(shop: ShopController): Promise<void> {
  const cart = heldCart(shop, shop.cart)
  const text = cart && JSON.stringify([cart])
  if (text !== shop.prefs.get(openCartKey)) await shop.prefs.set({ [openCartKey]: text })
}

/** After a start: the cart that was open when the program ended becomes a held bill. Whether there was one of this account. */
export async function putOpenCartAside(shop: ShopController): Promise<boolean> {
  const [kept] = readHeldBills(shop.prefs.get(openCartKey))
  if (!kept) return false
  const held = shop.db.changeHeldBills({ hold: kept })
  await shop.prefs.set({ [openCartKey]: undefined })
  accepted(await held)
  return kept.account === accountOf(shop)
}
