import { isReasonFor, lastingDays } from '#core/closing/drawer.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, docsBetween, removeDoc } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayKey, daysLaterAt } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { closedDayText, isLockedAt, type WalletDayClosing, walletClosings } from './walletClosing.ts'
import { cashId, isMoneyKind, type WalletTx, walletEffectOn, walletTallies, walletTxs } from './walletTx.ts'

// A count holds for its moment. Where the books go on from what was counted, an entry of that day holds the difference: it is
// worked out again whenever they learn more of what had moved by then.

// All devices have to find the same, so no rule here may ask for the day of an entry: it is another one in another time zone.

/** For so long after a count somebody may still write down what he had forgotten. */
const remembered = 4 * 3_600_000

/** How much the count had known of what has changed since: all that explains its difference, be it only in great part. */
const knownOf = (changed: number, difference: number): number =>
  isReasonFor(changed, difference) || isReasonFor(difference, changed)
    ? Math.sign(changed) * Math.min(Math.abs(changed), Math.abs(difference))
    : 0

const cashIn = (entries: readonly WalletTx[]) => sumOf(entries, (entry) => walletEffectOn(entry, cashId))

/** The last first, until there was none for so long that nobody knows the drawer of that time. */
function* heldCounts(tx: Tx): Generator<WalletDayClosing> {
  for (let [at, days] = [tx.now, 0]; days < lastingDays; at = daysLaterAt(at, -1, 0), days++) {
    const closing = liveDoc(tx, walletClosings, walletClosings.keyOf(dayKey(at)))
    if (!closing?.writtenAs) continue
    days = 0
    yield closing
  }
}

/** What the count has written, and what it should: below 0 cash was missing. What is written down later may be the reason. */
function differenceOf(tx: Tx, { uid, counted, countedAt, openingCash }: WalletDayClosing) {
  const since = docsBetween(tx, walletTxs, countedAt + 1, Number.MAX_SAFE_INTEGER).filter((entry) => entry.uid !== uid)
  const own = liveDoc(tx, walletTxs, uid)
  const written = own ? walletEffectOn(own, cashId) : 0
  const difference = roundMoney(
    counted - openingCash - tally(tx, walletTallies.moved, cashId) + written + cashIn(since),
  )
  // a transaction after the count is new; what was paid, put in or taken out may have been forgotten before
  const late = since.filter((entry) => entry.createdAt < countedAt + remembered && !isMoneyKind(entry.type)).reverse()
  const reasons = late.map((_, place) => cashIn(late.slice(0, place + 1)))
  const leaves = (reason: number) => Math.abs(difference - reason)
  const [best = 0] = reasons.sort((a, b) => leaves(a) - leaves(b))
  return { written, toWrite: roundMoney(difference - knownOf(best, difference)) }
}

/** Writes the difference of a count into the books, as money put in or taken out, or as a loss. */
export function writeDifference(tx: Tx, closing: WalletDayClosing): void {
  const { uid, countedAt, writtenAs } = closing
  const { toWrite } = differenceOf(tx, closing)
  if (toWrite === 0) return void removeDoc(tx, walletTxs, uid)
  const isLoss = toWrite < 0 && writtenAs === 'expense'
  const entry = {
    ...(isLoss ? { type: 'expense', amount: -toWrite, profit: toWrite } : { type: 'cash', amount: toWrite, profit: 0 }),
    accountName: 'Cash',
    note: 'Galle ki ginti',
    inAccount: true,
    createdAt: countedAt,
  }
  if (!changeDoc(tx, walletTxs, uid, entry)) createDoc(tx, walletTxs, entry, uid)
}

/** After an entry of this moment, or any, has come, changed or gone. */
export function holdCounts(tx: Tx, at = 0): void {
  const changed: WalletDayClosing[] = []
  for (const closing of heldCounts(tx)) {
    if (closing.day < dayKey(at)) break
    const { written, toWrite } = differenceOf(tx, closing)
    // where the books of a later day are right, so are those before
    if (written === toWrite) break
    changed.unshift(closing)
  }
  for (const closing of changed) writeDifference(tx, closing)
}

/** Removes a transaction, unless its day is locked. What a count has written is not written again. */
export function deleteWalletTx(tx: Tx, uid: string): void {
  const stored = liveDoc(tx, walletTxs, uid)
  if (!stored) return
  if (isLockedAt(tx, stored.createdAt)) refuse(closedDayText)
  removeDoc(tx, walletTxs, uid)
  changeDoc(tx, walletClosings, uid, { writtenAs: '' })
  holdCounts(tx, stored.createdAt)
}
