/*
 * Works out what the bill list draws for a cart line, from its name and price text to the step of
 * its quantity. Packs and pieces step by 1, loose goods by 0.5, or by 0.25 while below 1.
 */
import { amountText } from '../../core/records/amountText.ts'
import { type CartLine, lineRate, lineShownName, lineTotal, packCount } from '../../core/records/cartLine.ts'
import { isLooseUnit } from '../../core/records/looseUnit.ts'
import { quantityText } from '../../core/records/quantityText.ts'
import { madeOnce } from '../../core/shop/madeOnce.ts'
import type { BillLineView } from '../../kit/counter/BillLines.tsx'

/** A cart line as the counter shows it; packs are counted as packs. */
export const lineView = madeOnce(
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
  // Only undefined means that no own rate was set, so a rate of 0 is marked too.
  const own = rate === undefined ? '' : '  (apni rate)'
  // `lineRate` is for one unit: 145 with a pack of 24 shows 3,480.00.
  if (pack) return `${amountText(lineRate(line) * pack.size, 2)} × ${quantityText(packCount(line), pack.name)}${own}`
  const mark = wholesale ? '  (W/S)' : ''
  return `${amountText(lineRate(line), 2)} × ${quantityText(quantity, product.unit)}${mark}${own}`
}
