/*
 * Guards the way into the checkout: an empty cart gives an error notice and no page, otherwise
 * `chooseUnits` is handed on to the screen.
 */
import type { ShopController } from '../../core/shop/ShopController.ts'
import { openPage } from '../../kit/frame/openPage.ts'
import { notice } from '../../kit/overlays/notice.ts'
import { CheckoutScreen } from './CheckoutScreen.tsx'
import type { ChooseUnits } from './confirmSale.ts'

/** Opens the checkout, unless the cart is empty. */
export async function openCheckout(shop: ShopController, chooseUnits?: ChooseUnits): Promise<void> {
  if (shop.cart.lines.length === 0) return notice('Cart khali hai', true)
  // The caller's promise lasts as long as the one from `openPage`.
  await openPage(<CheckoutScreen chooseUnits={chooseUnits} />)
}
