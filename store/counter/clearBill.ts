/*
 * Empties the cart once the user has agreed; a cart without lines is left alone and no question is
 * asked.
 */
import { clearCart } from '../../core/sales/cart/cart.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'

export async function clearBill(shop: ShopController): Promise<void> {
  if (shop.cart.lines.length === 0) return
  const question = { title: 'Clear cart?', text: 'Cart ki saari items hat jayengi.', yes: 'Clear', danger: true }
  // Any answer but yes leaves the cart as it was.
  if (await confirm(question)) clearCart(shop)
}
