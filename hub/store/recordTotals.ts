import { isDeepStrictEqual } from 'node:util'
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
 * Two stores that have worked apart each have changes that the other one lacks. The totals of a record tell which, so its
 * figures can be joined. Anywhere else they only go along with the figures.
 */

/** Under which name a device's change is counted, and as which one: maybe another store than that `here` has counted it before. */
function placeOf(here: string, { first, by }: SyncWrite, change: DeviceChange, key: string) {
  if (by) return onceTotal(key, by)
  const [place, number] = first ?? [here, change.number]
  return [totalName(change.device, place), number] as const
}

/** A version of a record, with the totals that explain its figures. */
interface Version {
  data?: Fields
  totals: Totals
}

const figure = (data: Fields | undefined, name: string) => Number(data?.[name] ?? 0)

/** A record as it was before a change. This store may not have heard of all that the sender's total had then, or have lost it. */
export function asBefore(version: Version, { first, marks }: SyncWrite, device = ''): Version {
  const name = first && totalName(device, first[0])
  const before = name && asMarks(marks).totals[name]
  const [last, known] = (name && version.totals[name]) || [0, {}]
  if (!before || before[0] <= last) return version
  const lacks = Object.keys({ ...known, ...before[1] }).map((sum) => [sum, figure(before[1], sum) - figure(known, sum)])
  const figures = lacks.map(([sum, amount]) => [sum, addNumber(version.data?.[sum], Number(amount))])
  return {
    data: { ...version.data, ...Object.fromEntries(figures) },
    totals: { ...version.totals, [name]: [before[0], before[1], before[0]] },
  }
}

/** The same change came another way before, and counts there. */
export function asKnown(totals: Totals, { first, by }: SyncWrite, device = ''): Totals {
  if (!first || by || first[1] <= lastOf(totals, totalName(device, first[0]))) return totals
  return addToTotal(totals, totalName(device, first[0]), {}, first[1])
}

/**
 * Leaves out what a change adds where that has come here before with somebody's data. It is not in there where that has what the
 * change itself says was before it: one that was refused for a while comes after later ones.
 */
export function withoutJoined(
  here: string,
  write: SyncWrite,
  totals: Totals,
  key: string,
  change?: DeviceChange,
): SyncWrite {
  if (!change || !write.inc) return write
  const [name, number] = placeOf(here, write, change, key)
  const [last, sums, joined = -1] = totals[name] ?? []
  const [lastBefore, before] = asMarks(write.marks).totals[name] ?? []
  if (before && last === lastBefore && isDeepStrictEqual(sums, before)) return write
  return joined >= (write.by ? 0 : number) ? { ...write, inc: {} } : write
}

/** The totals of a record after a device's change. */
export function countChange(
  here: string,
  { stored, merged, known }: { stored?: Fields; merged: Fields; known: Totals },
  sent: SyncWrite,
  change: DeviceChange,
  key: string,
): Totals {
  const changes = sumsOf(sent.col)
    .map((name) => [name, addNumber(figure(merged, name), -figure(stored, name))] as const)
    .filter(([, amount]) => amount !== 0)
  const [name, number] = placeOf(here, sent, change, key)
  if (changes.length === 0 && !sent.inc) return known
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

/**
 * The store that gets a change from this one counts it under the name that it has here. In case it has lost what came before, that
 * goes along.
 */
export function asCounted(
  here: string,
  write: SyncWrite,
  known: Totals,
  totals: Totals,
  change?: DeviceChange,
): SyncWrite {
  if (!change || write.first || write.by || sumsOf(write.col).length === 0) return write
  const name = totalName(change.device, here)
  const last = lastOf(totals, name)
  if (last === 0) return write
  const before = known[name] && { marks: { ...write.marks, totals: { [name]: known[name] } } }
  return { ...write, first: [here, Math.min(last, change.number)], ...before }
}
