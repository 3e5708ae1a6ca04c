import { type DataMap, parseMap } from '../../database/field.ts'
import { installId } from '../../database/installId.ts'
import type { OutboxEntry } from '../../database/outbox.ts'
import type { Tx } from '../../database/Tx.ts'
import { readPosition } from '../position.ts'
import { outboxKey, type SyncWrite } from '../protocol.ts'
import { sumsOf } from '../syncedRecords.ts'
import { mainDeviceKey, positionKey, sentToKey, severalMains } from '../syncKeys.ts'
import {
  addToTotal,
  asTotals,
  countOf,
  mergeTotals,
  onceTotal,
  sumOfTotals,
  type Totals,
  totalName,
} from '../totals.ts'

/*
 * A device keeps with each record the totals that explain its figures, for another store that has other ones.
 */

/** How a target calls itself in totals. Empty: it is of the last release, and has none. */
export const countsAs = (tx: Tx, syncUser: string): string =>
  readPosition(parseMap(tx.getPreference(positionKey(syncUser)) ?? '{}'))?.countsAs ?? ''

interface KnownTotals {
  /** what is in the record's figures here */
  totals: Totals
  /** newer ones, of which the store that gave those figures has not heard */
  more: Totals
}

function readTotals(tx: Tx, col: string, uid: string): KnownTotals {
  const [row] = tx.query('SELECT totals, more FROM totals WHERE col = ? AND uid = ?', col, uid)
  return { totals: asTotals(parseMap(row?.totals ?? '{}')), more: asTotals(parseMap(row?.more ?? '{}')) }
}

function saveTotals(tx: Tx, col: string, uid: string, { totals, more }: KnownTotals): void {
  const sql = 'REPLACE INTO totals (col, uid, totals, more) VALUES (?, ?, ?, ?)'
  tx.query(sql, col, uid, JSON.stringify(totals), JSON.stringify(more))
}

/** The record has the figures of a store now, and their totals with them. One of the last release cannot say what it has. */
export function pullTotals(tx: Tx, col: string, uid: string, { totals: pulled }: DataMap, hasTotals: boolean): void {
  const { totals, more } = readTotals(tx, col, uid)
  const theirs = hasTotals ? asTotals(pulled) : {}
  const known = hasTotals ? Object.entries(mergeTotals(totals, more)) : []
  const newer = known.filter(([name, [count]]) => count > countOf(theirs, name))
  if (newer.length + Object.keys(theirs).length > 0)
    saveTotals(tx, col, uid, { totals: theirs, more: Object.fromEntries(newer) })
  else tx.query('DELETE FROM totals WHERE col = ? AND uid = ?', col, uid)
}

/** A record for an upload, with its totals. Where the Main device has changed, `joins` also has what was added elsewhere. */
export function withTotals(tx: Tx, write: SyncWrite): SyncWrite {
  const { col, id, set = {} } = write
  const { totals, more } = readTotals(tx, col, id)
  const plain = Object.keys(totals).length > 0 ? { ...write, set: { ...set, totals } } : write
  const all = mergeTotals(totals, more)
  if (tx.getPreference(mainDeviceKey) !== severalMains) return plain
  const added = (name: string) => sumOfTotals(all, name) - sumOfTotals(totals, name)
  const figures = sumsOf(col).map((name) => [name, Number(set[name]) + added(name)])
  return { ...plain, joins: { ...Object.fromEntries(figures), totals: all } }
}

interface SentTo {
  /** the store to which changes go */
  store: string
  /** those before it, each with the last row that it may have had without an answer */
  before: [store: string, upTo: number][]
}

const readSentTo = (tx: Tx): SentTo => ({
  store: '',
  before: [],
  ...(parseMap(tx.getPreference(sentToKey) ?? '{}') as Partial<SentTo>),
})

/** The store that may have counted a change already, which was sent `times` before. */
const storeBefore = (tx: Tx, { id, payload }: OutboxEntry, times: number): string | undefined =>
  // Of a change that came with a backup nobody knows that.
  times > 0 && !('origin' in parseMap(payload || '{}'))
    ? readSentTo(tx).before.find(([, upTo]) => id <= upTo)?.[0]
    : undefined

/** Call it before a change is sent. */
export function noteTarget(tx: Tx, syncUser: string): void {
  const store = countsAs(tx, syncUser)
  const { store: known, before } = readSentTo(tx)
  if (store === known) return
  const [tried] = tx.query('SELECT min(id) AS first, max(id) AS last FROM pending_sync WHERE attempts > 0')
  const places = [...before, [known, Number(tried.last)] as const].filter(([, upTo]) => upTo >= Number(tried.first))
  tx.setPreference(sentToKey, JSON.stringify({ store, before: tried.last ? places : [] }))
}

/** A store has counted these changes: so has this device, until it hears from there. */
export function noteCounted(tx: Tx, writes: readonly SyncWrite[], row: OutboxEntry, syncUser: string): void {
  const { origin = installId(tx) } = parseMap(row.payload || '{}')
  const store = storeBefore(tx, row, row.attempts - 1) || countsAs(tx, syncUser)
  if (!store) return
  const [name, count] = row.once
    ? onceTotal(row.once, outboxKey('', row.id, row.createdAt))
    : [totalName(String(origin), store)]
  for (const { col, id, inc } of writes)
    if (inc && sumsOf(col).length > 0) {
      const { totals, more } = readTotals(tx, col, id)
      saveTotals(tx, col, id, { totals: addToTotal(totals, name, inc, count), more })
    }
}

/** A change that another store may have counted says so, and as which one of this device. */
export function withFirst(tx: Tx, writes: SyncWrite[], row: OutboxEntry): SyncWrite[] {
  const store = storeBefore(tx, row, row.attempts)
  if (!store) return writes
  const name = totalName(installId(tx), store)
  return writes.map((write) => {
    const { col, id } = write
    if (sumsOf(col).length === 0) return write
    const { totals, more } = readTotals(tx, col, id)
    return { ...write, first: [store, countOf(mergeTotals(totals, more), name) + 1] }
  })
}
