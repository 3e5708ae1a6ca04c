import type { Sale } from '../../core/records/sale.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { openPage } from '../../kit/frame/openPage.ts'
import { notice, notices } from '../../kit/overlays/notice.ts'
import { BillViewScreen } from './BillViewScreen.tsx'
import { CheckoutScreen } from './CheckoutScreen.tsx'
import type { ChooseUnits } from './confirmSale.ts'

/** From the cart to the stored bill, which is then shown until the next sale begins. */
export async function openCheckout(shop: ShopController, chooseUnits?: ChooseUnits): Promise<void> {
  if (shop.cart.lines.length === 0) return notice('Cart khali hai', true)
  const sale = await openPage<Sale>(<CheckoutScreen chooseUnits={chooseUnits} />)
  if (!sale) return
  // what was refused on the way is settled
  notices.set([])
  await openPage(<BillViewScreen id={sale.id} afterCheckout />)
}
