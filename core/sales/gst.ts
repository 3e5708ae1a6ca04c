import { roundMoney } from '../formats/rounding.ts'
import type { Product } from '../products/product.ts'
import { type CartLine, cartSubtotal, discountShare, lineTotal } from './cart/cartLine.ts'

/**
 * The GST of a bill: each product's own percentage of its line, after the line's share of the bill discount. It is
 * added on top of the price, and only when the shop has switched it on (`gstOn`).
 */
export function cartTaxAmount(
  lines: readonly CartLine[],
  discount: number,
  percentOf: (product: Product) => number,
): number {
  const subtotal = cartSubtotal(lines)
  if (subtotal <= 0) return 0
  const left = 1 - discountShare(subtotal, discount)
  return roundMoney(
    lines.reduce((sum, line) => sum + (lineTotal(line) * Math.max(percentOf(line.product), 0) * left) / 100, 0),
  )
}
