import { memoize } from '#core/database/memoize.ts'
import { amountText } from '#core/formats/numberText.ts'
import { isLooseUnit } from '#core/products/looseUnit.ts'
import type { ProductPack } from '#core/products/productPack.ts'
import {
  type CartLine,
  lineParts,
  lineQuantityText,
  lineRate,
  lineShownName,
  lineTotal,
  packsAndLoose,
} from '#core/sales/cart/cartLine.ts'
import type { BillLineView } from '#kit/counter/BillLines.tsx'

/** The pack that minus, plus and the quantity field count in. With loose units beside the packs they count units. */
export const countedPack = (line: CartLine): ProductPack | undefined =>
  packsAndLoose(line).loose === 0 ? line.pack : undefined

/** A cart line as the counter shows it. */
export const lineView = memoize((line: CartLine): BillLineView => {
  const pack = countedPack(line)
  return {
    key: line.product.id,
    name: lineShownName(line),
    detail: rateText(line),
    quantity: pack ? packsAndLoose(line).packs : line.quantity,
    step: pack || !isLooseUnit(line.product.unit) ? 1 : line.quantity < 1 ? 0.25 : 0.5,
    amount: lineTotal(line),
  }
})

/** "145.00 × 5 kg", "3,480.00 × 2 Carton + 290.00 × 3 Pcs", each with "(apni rate)" where somebody typed it */
function rateText(line: CartLine): string {
  const parts = lineParts(line).map((part) => {
    const rate = amountText(lineRate(part) * (part.pack?.size ?? 1), 2)
    return `${rate} × ${lineQuantityText(part)}`
  })
  const mark = line.wholesale && !line.pack ? '  (W/S)' : ''
  return `${parts.join(' + ')}${mark}${line.rate === undefined ? '' : '  (apni rate)'}`
}
