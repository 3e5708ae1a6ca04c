import type { Fields } from '#core/database/documents/collections.ts'
import { halfPaisa } from '#core/formats/tolerances.ts'
import { asMarks } from '#core/sync/marks.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { sumsOf } from '#core/sync/syncedRecords.ts'
import {
  addToTotal,
  lastOf,
  mergeTotals,
  onceTotal,
  sumOfTotals,
  type Totals,
  totalName,
  withoutOld,
} from '#core/sync/totals.ts'
import { addNumber } from './mergeWrite.ts'
import type { DeviceChange } from './writers.ts'

/*
 * The totals of a record say which changes are in its figures. So two versions of it can be joined, and a change that comes by
 * two ways counts once.
 */

/** To which total a device's change belongs, and its number there. */
export type Place = readonly [name: string, number: number]

export const placeOf = ({ series, by }: SyncWrite, { device, number }: DeviceChange, key: string): Place =>
  by ? onceTotal(key, by) : [totalName(device, series), number]

/** A version of a record, with the totals that explain its figures. */
interface Version {
  data?: Fields
  totals: Totals
}

const figure = (data: Fields | undefined, name: string) => Number(data?.[name] ?? 0)

/** A record as it was before a change. This store may not have heard of all that the sender's total had then, or have lost it. */
export function asBefore(version: Version, { marks }: SyncWrite, [name]: Place | [] = []): Version {
  if (!name) return version
  const before = asMarks(marks).totals[name]
  const [last, known] = version.totals[name] ?? [0, {}]
  if (!before || before[0] <= last) return version
  const lacks = Object.keys({ ...known, ...before[1] }).map((sum) => [sum, figure(before[1], sum) - figure(known, sum)])
  const figures = lacks.map(([sum, amount]) => [sum, addNumber(version.data?.[sum], Number(amount))])
  return {
    data: { ...version.data, ...Object.fromEntries(figures) },
    totals: { ...version.totals, [name]: [before[0], before[1], before[0]] },
  }
}

/**
 * Leaves out what a change adds where that has come here before with somebody's data. It is not in there where its sender knew all
 * of that before: a change that was refused for a while comes after later ones.
 */
export function withoutJoined(write: SyncWrite, totals: Totals, place?: Place): SyncWrite {
  if (!place || !write.inc) return write
  const [name, number] = place
  const [, , joined = -1] = totals[name] ?? []
  const isIn = joined >= (write.by ? 0 : number) && joined > lastOf(asMarks(write.marks).totals, name)
  return isIn ? { ...write, inc: {} } : write
}

/** The totals of a record after a device's change. */
export function countChange(
  { stored, merged, known }: { stored?: Fields; merged: Fields; known: Totals },
  sent: SyncWrite,
  [name, number]: Place,
): Totals {
  const changes = sumsOf(sent.col)
    .map((sum) => [sum, addNumber(figure(merged, sum), -figure(stored, sum))] as const)
    .filter(([, amount]) => amount !== 0)
  if (changes.length === 0 && (!sent.inc || number <= lastOf(known, name))) return known
  return addToTotal(known, name, Object.fromEntries(changes), number)
}

/** A record that somebody's data brings whole after changes to it had come here: what it has of them already counts once. */
export function withoutDouble(names: readonly string[], merged: Fields, known: Totals, brought: Totals): Fields {
  const all = mergeTotals(known, brought)
  const double = (name: string) => sumOfTotals(known, name) + sumOfTotals(brought, name) - sumOfTotals(all, name)
  const figures = names
    .filter((name) => double(name) !== 0)
    .map((name) => [name, addNumber(merged[name], -double(name))])
  return { ...merged, ...Object.fromEntries(figures) }
}

/** From here on the changes that are in the totals may still come by themselves. */
export const asJoined = (totals: Totals): Totals =>
  Object.fromEntries(Object.entries(totals).map(([name, [last, sums]]) => [name, [last, sums, last]]))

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

/** The store that gets a change from this one may have lost what came before it, so that goes along. */
export function withBefore(write: SyncWrite, known: Totals, [name = '']: Place | [] = []): SyncWrite {
  const isAdded = write.inc && !write.by && known[name]
  return isAdded ? { ...write, marks: { ...write.marks, totals: { [name]: known[name] } } } : write
}
