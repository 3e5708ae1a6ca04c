import { setCartQty } from '../../../core/sales/cart/cart.ts'
import type { CartLine } from '../../../core/sales/cart/cartLine.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'

export const cartLineOf = (shop: ShopController, productId: number): CartLine | undefined =>
  shop.cart.lines.find(({ product }) => product.id === productId)

/** Sets what minus, plus and the quantity field show: packs of a line sold by packs, else units. */
export const setShownQuantity = (shop: ShopController, productId: number, shown: number): boolean =>
  setCartQty(shop, productId, shown * (cartLineOf(shop, productId)?.pack?.size ?? 1))

/** The line that is new or was changed between two states of the cart; the last one where there are several. */
export function latestChange(before: readonly CartLine[], now: readonly CartLine[]): number | undefined {
  const known = new Set(before)
  return now.findLast((line) => !known.has(line))?.product.id
}
