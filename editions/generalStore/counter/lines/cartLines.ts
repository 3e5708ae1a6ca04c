import { cartLineOf, setCartQty } from '#core/sales/cart/cart.ts'
import type { CartLine } from '#core/sales/cart/cartLine.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { countedPack } from './lineView.ts'

/** Sets what minus, plus and the quantity field show: packs of a line of whole packs, else units. */
export function setShownQuantity(shop: ShopController, productId: number, shown: number): boolean {
  const line = cartLineOf(shop, productId)
  return line !== undefined && setCartQty(shop, productId, shown * (countedPack(line)?.size ?? 1))
}

/** The line that is new or was changed between two states of the cart; the last one where there are several. */
export function latestChange(before: readonly CartLine[], now: readonly CartLine[]): number | undefined {
  const known = new Map(before.map((line) => [line.product.id, line]))
  // a product that another counter sells is another object, but its line is as it was
  return now.findLast((line) => {
    const old = known.get(line.product.id)
    return !old || (['quantity', 'rate', 'pack', 'loose'] as const).some((key) => old[key] !== line[key])
  })?.product.id
}
