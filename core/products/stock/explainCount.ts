import { isReasonFor } from '../../closing/drawer.ts'
import { docsBetween } from '../../database/documents/familyDocs.ts'
import { enqueue } from '../../database/outbox.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { type Product, products } from '../product.ts'
import { stockLosses } from './stockLoss.ts'

/**
 * Goods leave the books, or with a plus come back into them, because a mistake was made after `since`. A count knows the truth:
 * what it had missed, or found too much, because of this mistake was no loss. Gives how many pieces that are; their stock is
 * right since the count.
 */
export function explainCount(tx: Tx, { id, uid, corrected }: Product, moved: number, since: number): number {
  const counts = docsBetween(tx, stockLosses, since + 1, Number.MAX_SAFE_INTEGER)
  // a count may have been put right by the next one
  const [difference = 0] = counts
    .filter(({ productUid }) => productUid && productUid === uid)
    .map((count) => corrected - count.corrected)
    .sort((a, b) => Math.abs(a - moved) - Math.abs(b - moved))
  if (!isReasonFor(moved, difference)) return 0
  const known = roundTo3Decimals(Math.sign(moved) * Math.min(Math.abs(moved), Math.abs(difference)))
  tx.update(products, id, { corrected: roundTo3Decimals(corrected - known) })
  enqueue(tx, 'STOCK_DELTA', 'product', uid, { corrected: -known })
  return known
}
