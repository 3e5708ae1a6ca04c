import { docFamily, newestFirst } from '../../database/documents/docFamily.ts'
import { liveDoc } from '../../database/documents/documents.ts'
import { createDoc } from '../../database/documents/familyDocs.ts'
import { decimal, integer, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { type DateRange, isWithin } from '../../formats/dates.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import type { ShopController } from '../../shop/ShopController.ts'

/** Goods that were written off: the shop has paid for them and can no longer sell them. */
export const stockLosses = docFamily(
  'offers',
  'sl_',
  {
    reason: text(),
    /** what they had cost */
    cost: decimal(),
    at: integer(),
  },
  { load: 'history', onRestore: 'keep', order: newestFirst('at') },
)

/** Writes down what a write-off has cost the shop. With a key it is written down once, and can be taken back. */
export function noteStockLoss(tx: Tx, reason: string, cost: number, key?: string): void {
  const loss = { reason, cost: roundMoney(cost), at: tx.now }
  if (loss.cost !== 0) createDoc(tx, stockLosses, loss, key && stockLosses.keyOf(key))
}

/** The money for it came back, if it was a loss at all. */
export function takeLossBack(tx: Tx, key: string): void {
  const loss = liveDoc(tx, stockLosses, stockLosses.keyOf(key))
  if (loss) noteStockLoss(tx, loss.reason, -loss.cost, `${key}_back`)
}

export function lossOf({ docs }: ShopController, period: DateRange): number {
  const inPeriod = docs.of(stockLosses).rows.filter(({ at }) => isWithin(period, at))
  return roundMoney(sumOf(inPeriod, ({ cost }) => cost))
}
