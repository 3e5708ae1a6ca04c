import { type DocOf, docFamily, newestFirst } from '../../database/documents/docFamily.ts'
import { createDoc, nextPaperNo } from '../../database/documents/familyDocs.ts'
import { type Field, listOf, looseDecimal, looseInteger, paperNumber, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { namedAmount, sumOfAmounts } from '../namedAmount.ts'

const isTrue: Field<boolean> = { read: (value) => value === true }

/** A saved quotation that can be billed later. */
export const estimates = docFamily(
  'offers',
  'es_',
  {
    k: text('est'),
    no: paperNumber(),
    at: looseInteger(),
    /** empty for a walk-in */
    customer: text(),
    phone: text(),
    lines: listOf({
      /** the product's uid and id */
      u: text(),
      i: looseInteger(),
      n: text(),
      q: looseDecimal(),
      r: looseDecimal(),
      /** at the wholesale rate */
      w: isTrue,
    }),
    discount: looseDecimal(),
    /** the percent that it was made from; 0 when an amount was typed */
    discPct: looseDecimal(),
    /** somebody typed the discount, if only a 0: no offer takes its place */
    ownDisc: isTrue,
    gst: looseDecimal(),
    charges: listOf(namedAmount),
    remarks: text(),
    /** the bill that billed it */
    billNo: text(),
  },
  { order: newestFirst('at'), deletion: 'mark' },
)

export type Estimate = DocOf<typeof estimates>
export type EstimateLine = Estimate['lines'][number]

export const estimateSubtotal = ({ lines }: Pick<Estimate, 'lines'>): number => sumOf(lines, (line) => line.q * line.r)

export const estimateTotal = (estimate: Estimate): number =>
  estimateSubtotal(estimate) - estimate.discount + sumOfAmounts(estimate.charges) + estimate.gst

type EstimateInput = Omit<Estimate, 'k' | 'no' | 'at' | 'billNo' | 'updatedAt'>

/** Stores a quotation under the next number. Its key is made before the user presses. */
export function saveEstimate(tx: Tx, { uid, ...input }: EstimateInput): Estimate {
  return createDoc(tx, estimates, { k: 'est', no: nextPaperNo(tx, estimates), at: tx.now, ...input }, uid)
}
