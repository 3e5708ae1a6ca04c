import { isReasonFor } from '../../closing/drawer.ts'
import { docsBetween } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { daysLaterAt } from '../../formats/dates.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import type { Product } from '../product.ts'
import { stockLosses } from './stockLoss.ts'

/**
 * Whether one number is the other with a digit too few, or with its digits in another order. The first one always stands: 8 and
 * a new box of 20 are 28.
 */
function isSlip(a: number, b: number): boolean {
  const [short, long] = [String(a), String(b)].sort((one, other) => one.length - other.length)
  const sorted = (digits: string) => [...digits].sort().join('')
  if (short.length === long.length) return sorted(short) === sorted(long)
  return [...long].some((_, at) => at > 0 && long.slice(0, at) + long.slice(at + 1) === short)
}

/**
 * Whether a stock that is changed by hand puts right what was mistyped at its count of today: what that had missed was no
 * loss then. All else that comes in by hand is other goods.
 */
export function isMistypedCount(tx: Tx, { uid, corrected }: Product, change: number): boolean {
  const counts = docsBetween(tx, stockLosses, daysLaterAt(tx.now, 0, 0), tx.now)
  const last = counts.find(({ productUid }) => productUid && productUid === uid)
  if (!last || !isSlip(last.counted, roundTo3Decimals(last.counted + change))) return false
  const missed = corrected - last.corrected
  // who has more than the books knew of has bought some
  return isReasonFor(-change, missed) && change <= Math.max(-missed, 0)
}
