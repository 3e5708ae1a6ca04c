import { isDeepStrictEqual } from 'node:util'
import { type Fields, isRemoved } from '#core/database/documents/collections.ts'
import { mergeList } from '#core/database/documents/listItems.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { readPosition } from '#core/sync/position.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { sumsOf } from '#core/sync/syncedRecords.ts'
import { checkStoredBytes } from '../api/requestLimits.ts'
import type { HubStore } from './HubStore.ts'
import { addNumber, itemKey, tombstone } from './mergeWrite.ts'
import { madeAt } from './stockCounts.ts'
import { senderOf } from './writers.ts'

/*
 * After a store was put back to an older copy, devices send it their data again. Others may have gone on working with the
 * copy meanwhile, and the store cannot know beforehand that it is one. So it always logs which keys each write set and
 * what it added, and lays the writes since the copy over the recovered data.
 */

export function logWrite(store: HubStore, write: SyncWrite, rev: number, device = ''): void {
  const { col, id, set = {}, inc } = write
  const items = new Map(Object.entries(write.items ?? {}))
  const keys = Object.keys(set).flatMap((key) => items.get(key)?.map((item) => itemKey(key, item)) ?? [key])
  const sql = 'INSERT INTO write_log (col, id, rev, keys, inc, at, device) VALUES (?, ?, ?, ?, ?, ?, ?)'
  const values = [JSON.stringify(keys), JSON.stringify(inc ?? {}), madeAt(store, write), device]
  store.database.all(sql, col, id, rev, ...values)
}

/** Beside its text, what reading one row of the log costs. */
const rowWeight = 100

/** A recovery and a count read the log of their document. Refused before that where a small request would read too much. */
export function checkLogReads({ database }: HubStore, batch: readonly SyncWrite[]): void {
  const readers = batch[0]?.recover ? batch : batch.filter(({ counted }) => counted !== undefined)
  const sql = `SELECT total(octet_length(keys) + octet_length(inc) + ${rowWeight}) AS size FROM write_log WHERE col = ? AND id = ?`
  const sizes = [...Map.groupBy(readers, ({ col, id }) => `${col}/${id}`).values()].map(
    (same) => same.length * database.all<{ size: number }>(sql, same[0].col, same[0].id)[0].size,
  )
  checkStoredBytes(sumOf(sizes, (size) => size))
}

function writesSince({ database }: HubStore, { col, id }: SyncWrite, rev: number) {
  const sql = 'SELECT keys, inc FROM write_log WHERE col = ? AND id = ? AND rev > ?'
  const rows = database.all<{ keys: string; inc: string }>(sql, col, id, rev)
  return {
    keys: new Set<string>(rows.flatMap((row) => JSON.parse(row.keys))),
    additions: rows.map((row): Record<string, number> => JSON.parse(row.inc)),
  }
}

/**
 * A record that was lost with a damaged page comes back from the first device that has it. That one may have been away: what
 * others had added to it since is still in the log.
 */
export function withOthersAdditions(store: HubStore, write: SyncWrite, opKey: string): SyncWrite {
  const { col, id, set, seen: reported } = write
  const [seen, upTo] = [readPosition(reported), Number(store.meta('mended') ?? 0)]
  if (!set || !seen || seen.store !== store.hubId || seen.rev >= upTo) return write
  const sql = 'SELECT inc FROM write_log WHERE col = ? AND id = ? AND rev > ? AND rev <= ? AND device <> ?'
  const rows = store.database.all<{ inc: string }>(sql, col, id, seen.rev, upTo, senderOf(opKey) ?? '')
  const additions = rows.map((row): Record<string, number> => JSON.parse(row.inc))
  const sums = sumsOf(col)
    .filter((name) => name in set)
    .map((name) => [name, additions.reduce((sum, added) => addNumber(sum, added[name] ?? 0), Number(set[name]))])
  return { ...write, set: { ...set, ...Object.fromEntries(sums) } }
}

/** As a change a new bill does not say so, in an upload it does. */
const notReturned = { isReturned: false, returnedAt: 0 }

/** What a document holds after a device has sent its own version again; undefined when it holds that already. */
export function recoverDocument(
  store: HubStore,
  stored: Fields,
  write: SyncWrite,
  copyRev: number,
): Fields | undefined {
  const { col } = write
  const set = write.set ?? {}
  const { keys, additions } = writesSince(store, write, copyRev)
  const sums = sumsOf(col).filter((name) => name in set || name in stored)
  const sumOf = (name: string) =>
    name in set && !keys.has(name)
      ? additions.reduce((sum, added) => addNumber(sum, added[name] ?? 0), addNumber(set[name], 0))
      : stored[name]
  const itemsOf = Map.groupBy(
    [...keys].filter((name) => name.includes('#')),
    (name) => name.slice(0, name.indexOf('#')),
  )
  const mergedList = ([key, value]: [string, unknown]) => {
    const items = itemsOf.get(key)?.map((name) => name.slice(key.length + 1))
    return items ? [[key, mergeList(set[key], value, items)]] : []
  }
  const merged: Fields = Object.fromEntries([
    ...Object.entries(set).filter(([key]) => !keys.has(key)),
    ...Object.entries(stored).flatMap(mergedList),
    ...Object.entries(stored).filter(([key]) => keys.has(key)),
    ...sums.map((name) => [name, sumOf(name)]),
  ])
  const recovered = isRemoved(merged) ? tombstone(col, merged) : merged
  const known = col === 'sales' && !isRemoved(stored) ? { ...notReturned, ...stored } : stored
  return isDeepStrictEqual({ ...recovered, updatedAt: 0 }, { ...known, updatedAt: 0 }) ? undefined : recovered
}
