import type { Fields } from '#core/database/documents/collections.ts'
import { halfPaisa } from '#core/formats/tolerances.ts'
import { asMarks } from '#core/sync/marks.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { sumsOf } from '#core/sync/syncedRecords.ts'
import {
  addToTotal,
  countOf,
  onceTotal,
  sumOfTotals,
  type Total,
  type Totals,
  totalName,
  withoutOld,
} from '#core/sync/totals.ts'
import { addNumber, isThere } from './mergeWrite.ts'
import type { DeviceChange } from './writers.ts'

/*
 * Two stores that have worked apart each have changes that the other one lacks. The totals of a record tell which, so its
 * figures can be joined. Anywhere else they only go along with the figures.
 */

/** Under which name a device's change is counted, and as which one where another store than that `here` has counted it before. */
function placeOf(here: string, { first, by }: SyncWrite, device: string, key: string): [name: string, count?: number] {
  if (by) return onceTotal(key, by)
  const [place, count] = first ?? [here]
  return [totalName(device, place), count]
}

/** What the sender's total had before this change, where some of that has not come here yet. */
function unheardTotal(write: SyncWrite, name: string, totals: Totals): Total | undefined {
  const total = write.first && asMarks(write.marks).totals[name]
  return total && total[0] > countOf(totals, name) ? total : undefined
}

/** Leaves out what a change adds where that has come here before with somebody's data, and adds what has to come before it. */
export function withoutJoined(
  here: string,
  write: SyncWrite,
  totals: Totals,
  key: string,
  change?: DeviceChange,
): SyncWrite {
  if (!change || !write.inc) return write
  const [name, count = Number.POSITIVE_INFINITY] = placeOf(here, write, change.device, key)
  const [, known = {}, joined = -1] = totals[name] ?? []
  if (joined >= (write.by ? 0 : count)) return { ...write, inc: {} }
  const before = unheardTotal(write, name, totals)
  if (!before) return write
  const names = new Set([...Object.keys(write.inc), ...Object.keys(before[1])])
  const inc = [...names].map((sum) => [sum, addNumber(write.inc?.[sum], (before[1][sum] ?? 0) - (known[sum] ?? 0))])
  return { ...write, inc: Object.fromEntries(inc) }
}

const figure = (data: Fields | undefined, name: string) => Number(data?.[name] ?? 0)

/** The totals of a record after a device's change. */
export function countChange(
  here: string,
  { stored, merged, known }: { stored?: Fields; merged: Fields; known: Totals },
  sent: SyncWrite,
  { device }: DeviceChange,
  key: string,
): Totals {
  const changes = sumsOf(sent.col)
    .map((name) => [name, addNumber(figure(merged, name), -figure(stored, name))] as const)
    .filter(([, change]) => change !== 0)
  const [name, count] = placeOf(here, sent, device, key)
  // Before the record itself is here, what is in a total must have come here piece by piece.
  const isWhole =
    isThere(sent.col, merged) ||
    sent.by ||
    !count ||
    unheardTotal(sent, name, known) ||
    count <= countOf(known, name) + 1
  if (!isWhole || (changes.length === 0 && !sent.inc)) return known
  const all = addToTotal(known, name, Object.fromEntries(changes), count)
  const before = unheardTotal(sent, name, known)
  return before ? { ...all, [name]: [all[name][0], all[name][1], before[0]] } : all
}

/** From here on the changes that are in the totals may still come by themselves. */
export const asJoined = (totals: Totals): Totals =>
  Object.fromEntries(Object.entries(totals).map(([name, [count, sums]]) => [name, [count, sums, count]]))

/** A version of a record, with the totals that explain its figures. */
interface Version {
  data: Fields
  totals: Totals
}

/**
 * The figures that two versions of a record have together. None where what their totals leave differs: then nobody can tell
 * what is in it.
 */
export function joinFigures(
  names: readonly string[],
  stored: Version,
  sent: Version,
  totals: Totals,
): Fields | undefined {
  const rest = ({ data, totals: own }: Version, name: string) =>
    figure(data, name) - sumOfTotals(withoutOld(own, totals), name)
  if (names.some((name) => Math.abs(rest(stored, name) - rest(sent, name)) > halfPaisa)) return undefined
  return Object.fromEntries(
    names.map((name) => [name, addNumber(rest(stored, name), sumOfTotals(withoutOld(totals), name))]),
  )
}

/** The store that gets a change from this one counts it under the name that it has here. */
export function asCounted(here: string, write: SyncWrite, totals: Totals, change?: DeviceChange): SyncWrite {
  if (!change || write.first || write.by || sumsOf(write.col).length === 0) return write
  const count = countOf(totals, totalName(change.device, here))
  return count > 0 ? { ...write, first: [here, count] } : write
}
