import type { DocCollection } from '../database/documents/collections.ts'
import { type DocOf, docFamily, oldestFirst } from '../database/documents/docFamily.ts'
import { createDoc } from '../database/documents/familyDocs.ts'
import { flag, looseDecimal, looseInteger, text } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import { dayKey, dayStart } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { countedUntil, dayRange, isReasonFor, type Movement } from './drawer.ts'

// What is written down, or taken out of the books, after its day was counted. The count knows the truth: where the change
// explains what was missing or too much that evening, the books alone had been wrong. All else is cash that moves now.

/** The evening's count as an operation finds it. */
export interface DayCount {
  at: number
  /** what nobody can explain; below 0 it was missing */
  difference: number
  /** so much of it is found */
  explain(amount: number): void
}

const countOf = (tx: Tx, at: number): DayCount | undefined =>
  tx.families.drawerCounts.map((countOn) => countOn(tx, at)).find((count) => count !== undefined)

/** What of a change to the books the count had known. Nothing explains the same difference twice. */
function knownTo({ difference, explain }: DayCount, change: number): number {
  if (!isReasonFor(change, difference)) return 0
  const known = Math.sign(change) * Math.min(Math.abs(change), Math.abs(difference))
  explain(known)
  return known
}

/** When the cash moved that is written down now, under any date. */
export function cashMoment(tx: Tx, date = tx.now, change = 0): number {
  const day = dayKey(date)
  const at = day === dayKey(tx.now) ? Math.min(date, tx.now) : date
  const count = countOf(tx, at)
  if (!count || !change) return at
  const counted = countedUntil({ day, at: count.at })
  // counted on a later day, as its evening had left it
  if (counted === dayRange(dayStart(day)).end) return at
  return knownTo(count, change) ? Math.min(at, counted) : Math.max(at, counted + 1)
}

const fields = {
  /** the movement as its record had it */
  at: looseInteger(),
  row: text(),
  amount: looseDecimal(),
  isBank: flag(),
  /** when it moved back; 0 where it never did */
  backAt: looseInteger(),
}

/** Money that moved although its record is gone: the day on which it did keeps its figures. */
export const undoneCashIn = (collection: DocCollection) =>
  docFamily(collection, 'undone_', fields, { load: 'history', onRestore: 'keep', order: oldestFirst('at') })

export const undoneCash = undoneCashIn('offers')

type UndoneCash = typeof undoneCash

/** With the record `key` taken out of the books, the money that it had moved moves back now. */
export function undoCash(tx: Tx, key: string, moved: Movement, family: UndoneCash = undoneCash): void {
  const { at, row, isBank = false } = moved
  const count = isBank ? undefined : countOf(tx, at)
  const never = count && countedUntil({ day: dayKey(at), at: count.at }) >= at ? knownTo(count, -moved.amount) : 0
  const amount = roundMoney(moved.amount + never)
  if (amount !== 0) createDoc(tx, family, { at, row, amount, isBank, backAt: tx.now }, family.keyOf(key))
}

export const undoneMovements = (undone: readonly DocOf<UndoneCash>[]): Movement[] =>
  undone.flatMap(({ at, row, amount, isBank, backAt }) => {
    const moved = { at, row, amount, isBank }
    return backAt ? [moved, { ...moved, at: backAt, amount: -amount }] : [moved]
  })
