/*
 * Gives the bill list its values for one cart line, with the price text built by `rateText`. The
 * step follows the quantity: loose goods at 1.5 move by 0.5, at 0.75 by 0.25, and packs and pieces
 * by 1.
 */
import { amountText, quantityText } from '../../../core/formats/numberText.ts'
import { isLooseUnit } from '../../../core/products/looseUnit.ts'
import { type CartLine, lineRate, lineShownName, lineTotal, packCount } from '../../../core/sales/cart/cartLine.ts'
import { memoize } from '../../../core/shop/memoize.ts'
import type { BillLineView } from '../../../kit/counter/BillLines.tsx'

/** A cart line as the counter shows it; packs are counted as packs. */
export const lineView = memoize(
  (line: CartLine): BillLineView => ({
    key: line.product.id,
    name: lineShownName(line),
    detail: rateText(line),
    quantity: line.pack ? packCount(line) : line.quantity,
    step: line.pack || !isLooseUnit(line.product.unit) ? 1 : line.quantity < 1 ? 0.25 : 0.5,
    amount: lineTotal(line),
  }),
)

/** "145.00 × 5 kg", "3,480.00 × 2 Carton  (apni rate)" */
function rateText(line: CartLine): string {
  const { pack, product, quantity, wholesale, rate } = line
  const own = rate === undefined ? '' : '  (apni rate)'
  // Rate and count must both be in packs here, so the unit rate is multiplied by the pack's size.
  // Returning at this point also means that a pack line never shows the W/S mark.
  if (pack) return `${amountText(lineRate(line) * pack.size, 2)} × ${quantityText(packCount(line), pack.name)}${own}`
  const mark = wholesale ? '  (W/S)' : ''
  return `${amountText(lineRate(line), 2)} × ${quantityText(quantity, product.unit)}${mark}${own}`
}
