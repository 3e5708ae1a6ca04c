import type { DocCollection } from '../database/documents/collections.ts'
import { type DocOf, docFamily, oldestFirst } from '../database/documents/docFamily.ts'
import { createDoc, liveDocs } from '../database/documents/familyDocs.ts'
import { flag, looseDecimal, looseInteger, text } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import { dayKey, daysLaterAt } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { countedUntil, isReasonFor, lastingDays, type Movement } from './drawer.ts'

// A count is never wrong afterwards. What the books of a counted day say later either explains what had been missing or too
// much in the drawer, or it is cash that moves now. Only the sum of all such changes counts: taken back, they leave nothing.

/** The evening's count as an operation finds it. */
export interface DayCount {
  at: number
  /** what nobody can explain; below 0 it was missing */
  difference: number
  /** so much of it is found; with the other sign it was no explanation after all */
  explain(amount: number): void
}

const fields = {
  /** the movement as the books had it when the drawer was counted */
  at: looseInteger(),
  row: text(),
  amount: looseDecimal(),
  isBank: flag(),
  /** when it moved back; 0 where it never did */
  backAt: looseInteger(),
  /** what the count had known of the change: it moves no cash */
  known: looseDecimal(),
  /** when that count was made */
  countedAt: looseInteger(-1),
}

/** What moved at another time than the records say: each day that was counted keeps its figures. */
export const undoneCashIn = (collection: DocCollection) =>
  docFamily(collection, 'undone_', fields, { load: 'history', onRestore: 'keep', order: oldestFirst('at') })

export const undoneCash = undoneCashIn('offers')

type UndoneCash = typeof undoneCash

const countOn = (tx: Tx, at: number): DayCount | undefined =>
  tx.families.drawerCounts.map((countAt) => countAt(tx, at)).find((count) => count !== undefined)

/** When the cash of a record moved that is written down now, under any date: a day's count comes last. */
export function cashMoment(tx: Tx, date = tx.now): number {
  const day = dayKey(date)
  const count = countOn(tx, date)
  return Math.min(date, day === dayKey(tx.now) ? tx.now : date, count ? countedUntil({ day, at: count.at }) : date)
}

/** The count that had the cash of this moment in it: its evening's, or the next one that went on from an earlier. */
function countAfter(tx: Tx, at: number): DayCount | undefined {
  const own = countOn(tx, at)
  if (own && countedUntil({ day: dayKey(at), at: own.at }) >= at) return own
  const nearest = (step: 1 | -1) => {
    const days = Array.from({ length: lastingDays }, (_, place) => daysLaterAt(at, step * (place + 1), 0))
    return days.map((day) => countOn(tx, day)).find((count) => count !== undefined)
  }
  const next = dayKey(at) < dayKey(tx.now) ? nearest(1) : undefined
  return next && (own ?? nearest(-1)) && next
}

/** How much the count had known of what has changed since: all that explains its difference, be it only in great part. */
export const knownOf = (changed: number, difference: number): number =>
  isReasonFor(changed, difference) || isReasonFor(difference, changed)
    ? Math.sign(changed) * Math.min(Math.abs(changed), Math.abs(difference))
    : 0

/** The books say of the record `key` that it moved `after`, where they said `before`: nothing while there was, or is, no record. */
export function changeCash(
  tx: Tx,
  key: string,
  before: readonly Movement[],
  after: readonly Movement[],
  family: UndoneCash = undoneCash,
): void {
  const changes = [...before.map((moved) => ({ ...moved, amount: -moved.amount })), ...after]
  for (const moved of Map.groupBy(changes, ({ at, isBank }) => `${at} ${isBank ?? false}`).values()) {
    const [{ at, row, isBank = false }] = moved
    const change = roundMoney(sumOf(moved, ({ amount }) => amount))
    const count = isBank ? undefined : countAfter(tx, at)
    // what nobody has counted goes with its record; only that of a deleted one comes back now
    if (change === 0 || (!count && after.length > 0)) continue
    const known = count ? foundIn(tx, family, count, change) : 0
    const note = { at, row, amount: roundMoney(known - change), isBank, backAt: tx.now, known, countedAt: count?.at }
    const place = liveDocs(tx, family, key).length
    // two counters that do the same before they have heard of each other make one note
    createDoc(tx, family, note, family.keyOf(place ? `${key}_${place}` : key))
  }
}

/** What the count had known of this change, besides what it had known of those before. */
function foundIn(tx: Tx, family: UndoneCash, { at, difference, explain }: DayCount, change: number): number {
  const changes = liveDocs(tx, family).filter(({ countedAt }) => countedAt === at)
  const known = sumOf(changes, (note) => note.known)
  const changed = sumOf(changes, (note) => note.known - note.amount)
  const found = roundMoney(knownOf(roundMoney(changed + change), roundMoney(difference + known)) - known)
  if (found !== 0) explain(found)
  return found
}

export const undoneMovements = (undone: readonly DocOf<UndoneCash>[]): Movement[] =>
  undone.flatMap(({ at, row, amount, isBank, backAt }) => {
    const moved = { at, row, amount, isBank }
    return backAt ? [moved, { ...moved, at: backAt, amount: -amount }] : [moved]
  })
