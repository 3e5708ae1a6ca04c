import { docFamily, newestFirst } from '../../database/documents/docFamily.ts'
import { createDoc } from '../../database/documents/familyDocs.ts'
import { decimal, integer, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'

/** Goods that the shop has paid for and can no longer sell: thrown away, or missing at a count. */
export const stockLosses = docFamily(
  'offers',
  'sl_',
  {
    reason: text(),
    /** what they had cost; below 0 when a count found more than there should have been */
    cost: decimal(),
    at: integer(),
  },
  { load: 'history', onRestore: 'keep', order: newestFirst('at') },
)

/** Writes down what a write-off or a part of a count has cost the shop. */
export function noteStockLoss(tx: Tx, reason: string, cost: number): void {
  if (roundMoney(cost) !== 0) createDoc(tx, stockLosses, { reason, cost: roundMoney(cost), at: tx.now })
}
