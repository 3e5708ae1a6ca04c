import { type DocOf, docFamily } from './docFamily.ts'
import { type Field, listOf, looseDecimal, text } from './field.ts'
import { namedAmount, sumOfAmounts } from './namedAmount.ts'

const looseInteger: Field<number> = { read: (value) => Math.trunc(looseDecimal().read(value)) }
const isTrue: Field<boolean> = { read: (value) => value === true }

/** A saved quotation that can be billed later. */
export const estimates = docFamily('offers', 'es_', {
  k: text('est'),
  no: looseInteger,
  at: looseInteger,
  /** empty for a walk-in */
  customer: text(),
  phone: text(),
  lines: listOf({
    /** the product's uid and id */
    u: text(),
    i: looseInteger,
    n: text(),
    q: looseDecimal(),
    r: looseDecimal(),
    /** at the wholesale rate */
    w: isTrue,
  }),
  discount: looseDecimal(),
  charges: listOf(namedAmount),
  remarks: text(),
  /** the bill that billed it */
  billNo: text(),
})

export type Estimate = DocOf<typeof estimates>
export type EstimateLine = Estimate['lines'][number]

export const estimateSubtotal = ({ lines }: Pick<Estimate, 'lines'>): number =>
  lines.reduce((sum, line) => sum + line.q * line.r, 0)

export const estimateTotal = (estimate: Pick<Estimate, 'lines' | 'discount' | 'charges'>): number =>
  estimateSubtotal(estimate) - estimate.discount + sumOfAmounts(estimate.charges)
