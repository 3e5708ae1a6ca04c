import type { Collection, Fields } from '#core/database/documents/collections.ts'
import { parseMap } from '#core/database/field.ts'
import { halfPaisa } from '#core/formats/tolerances.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { sumsOf } from '#core/sync/syncedRecords.ts'
import {
  addToTotal,
  asTotals,
  countOf,
  mergeTotals,
  onceTotal,
  sumOfTotals,
  type Totals,
  totalName,
  withoutOld,
} from '#core/sync/totals.ts'
import type { HubStore } from './HubStore.ts'
import { addNumber, isThere } from './mergeWrite.ts'
import type { DeviceChange, Writers } from './writers.ts'

/*
 * Two Main devices that have worked apart each have changes that the other one lacks. The totals of a record tell which, so its
 * figures can be joined. Anywhere else they only go along with the figures.
 */

/** The record as everything but this file sees it. */
export function withoutTotals<Data extends Fields | undefined>(col: Collection, data: Data): Data {
  if (!data?.totals || sumsOf(col).length === 0) return data
  const { totals, ...others } = data
  return others as Data
}

/** Under which name a device's change is counted, and as which one where another store has counted it before. */
function placeOf(
  store: HubStore,
  { first, by }: SyncWrite,
  device: string,
  key: string,
): [name: string, count?: number] {
  if (by) return onceTotal(key, by)
  const [place, count] = first ?? [store.countsAs]
  return [totalName(device, place), count]
}

/** Leaves out the totals, and what a change adds where that has come here before with somebody's data. */
export function withoutJoined(
  store: HubStore,
  write: SyncWrite,
  stored: Fields | undefined,
  key: string,
  change?: DeviceChange,
): SyncWrite {
  if (!change) return write.set?.totals ? { ...write, set: withoutTotals(write.col, write.set) } : write
  if (!write.inc || !stored?.totals) return write
  const [name, count = Number.POSITIVE_INFINITY] = placeOf(store, write, change.device, key)
  const [, , joined = -1] = asTotals(stored.totals)[name] ?? []
  return joined >= (write.by ? 0 : count) ? { ...write, inc: {} } : write
}

const figure = (data: Fields | undefined, name: string) => Number(data?.[name] ?? 0)

/** A write, with the record before and after it. */
interface Written {
  stored?: Fields
  /** without its totals; none: the write is ignored */
  merged?: Fields
  sent: SyncWrite
  writers: Writers
  /** none: it is part of an upload */
  change?: DeviceChange
  key: string
}

/** What a record holds after a device's change, with that change in its totals. */
function countChange(
  store: HubStore,
  { stored, sent, key }: Written,
  merged: Fields,
  { device }: DeviceChange,
): Fields {
  const known = asTotals(stored?.totals)
  const changes = sumsOf(sent.col)
    .map((name) => [name, addNumber(figure(merged, name), -figure(stored, name))] as const)
    .filter(([, change]) => change !== 0)
  const [name, count] = placeOf(store, sent, device, key)
  // Before the record itself is here, what is in a total must have come here piece by piece.
  const isWhole = isThere(sent.col, merged) || sent.by || !count || count <= countOf(known, name) + 1
  if (!isWhole || (changes.length === 0 && !sent.inc)) return stored?.totals ? { ...merged, totals: known } : merged
  return { ...merged, totals: addToTotal(known, name, Object.fromEntries(changes), count) }
}

/** From here on the changes that are in the totals may still come by themselves. */
const asJoined = (totals: Totals): Totals =>
  Object.fromEntries(Object.entries(totals).map(([name, [count, sums]]) => [name, [count, sums, count]]))

/**
 * The figures that two versions of a record have together. None where what their totals leave differs: then nobody can tell
 * what is in it.
 */
function joinFigures(names: readonly string[], stored: Fields, sent: Fields, totals: Totals): Fields | undefined {
  const rest = (data: Fields, name: string) =>
    figure(data, name) - sumOfTotals(withoutOld(asTotals(data.totals), totals), name)
  if (names.some((name) => Math.abs(rest(stored, name) - rest(sent, name)) > halfPaisa)) return undefined
  return Object.fromEntries(
    names.map((name) => [name, addNumber(rest(stored, name), sumOfTotals(withoutOld(totals), name))]),
  )
}

/** Gives a record that was written its totals, and joins its figures with those of an upload. */
export function withTotals(store: HubStore, written: Written): Fields | undefined {
  const { stored, merged, sent, writers, change } = written
  const { col, set = {}, joins, recover } = sent
  const names = sumsOf(col)
  if (names.length === 0) return merged
  if (change) return merged && countChange(store, written, merged, change)
  const here = stored ?? (merged && { ...merged, totals: set.totals })
  const known = asTotals(here?.totals)
  const totals = mergeTotals(known, asTotals((joins ?? set).totals))
  if (!here || (totals === known && !merged)) return undefined
  if (Object.keys(totals).length === 0) return merged
  // What this store has lost, it gets back by other rules.
  const isOwnPast = recover?.seen?.store === store.hubId
  const figures = joins && !isOwnPast ? joinFigures(names, here, joins, totals) : undefined
  if (!figures) return merged && { ...merged, totals }
  writers.uploaded = undefined
  return { ...(merged ?? stored), ...figures, totals: asJoined(withoutOld(totals)) }
}

/** A record of the internet server. What this store has counted has all arrived there, also where the server does not say so. */
export function withKnownTotals(store: HubStore, col: Collection, id: string, data: Fields): Fields {
  if (sumsOf(col).length === 0) return data
  const sql = 'SELECT data FROM docs WHERE col = ? AND id = ?'
  const [stored] = store.database.all<{ data: string }>(sql, col, id)
  const totals = mergeTotals(asTotals(data.totals), asTotals(parseMap(stored?.data ?? '{}').totals))
  return Object.keys(totals).length > 0 ? { ...data, totals } : data
}

/** The store that gets a change from this one counts it under the name that it has here. */
export function asCounted(store: HubStore, write: SyncWrite, merged?: Fields, change?: DeviceChange): SyncWrite {
  if (!change || write.first || write.by || sumsOf(write.col).length === 0) return write
  const count = countOf(asTotals(merged?.totals), totalName(change.device, store.countsAs))
  return count > 0 ? { ...write, first: [store.countsAs, count] } : write
}
