import { type DocOf, docFamily } from '../../database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { type Field, listOf, looseDecimal, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { namedAmount, sumOfAmounts } from '../namedAmount.ts'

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

export type EstimateInput = Pick<Estimate, 'uid' | 'customer' | 'phone' | 'lines' | 'discount' | 'charges' | 'remarks'>

/** Stores a quotation under the next number. Its key is made before the user presses. */
export function saveEstimate(tx: Tx, { uid, ...input }: EstimateInput): Estimate {
  const stored = liveDoc(tx, estimates, uid)
  if (stored) return stored
  const [{ highest }] = tx.query<{ highest: number | null }>(
    `SELECT MAX(CAST(json_extract(data, '$.no') AS INTEGER)) AS highest FROM docs
     WHERE col = 'offers' AND uid GLOB 'es_*' AND json_extract(data, '$.deleted') IS NOT 1`,
  )
  upsertDoc(tx, estimates.write({ k: 'est', no: (highest ?? 0) + 1, at: tx.now, ...input }, uid))
  return liveDoc(tx, estimates, uid)!
}
