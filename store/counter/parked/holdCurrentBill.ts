/*
 * Sets the current cart aside under an optional label and counts the bills held that way.
 */
import { heldBills, holdBill } from '../../../core/sales/held/holdAndResume.ts'
import { isWalkInName } from '../../../core/sales/sale.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'
import { useShop } from '../../../core/shop/useShop.ts'
import { askText } from '../../../kit/overlays/askText.tsx'
import { notice } from '../../../kit/overlays/notice.ts'

/** Puts the cart aside under a name, so that the next customer can be served. */
export async function holdCurrentBill(shop: ShopController): Promise<void> {
  const { lines, customer } = shop.cart
  if (lines.length === 0) return
  const label = await askText({
    title: 'Bill rokein',
    label: 'Naam ya nishani (optional)',
    value: isWalkInName(customer) ? '' : customer,
    yes: 'Hold',
  })
  // Compared with undefined because an empty label is allowed and must still hold the bill. The
  // notice appears only when `holdBill` reports success, so a failed hold is not announced as
  // done.
  if (label !== undefined && (await holdBill(shop, label))) notice('Bill ruk gaya. Agla customer shuru karein.')
}

export const useHeldCount = (): number => useShop((shop) => heldBills(shop).length)
