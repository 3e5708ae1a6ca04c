import { endSessionOfChangedLogin } from '../../account/staffSession.ts'
import { type Collection, collections, isDocCollection, isRemoved } from '../../database/documents/collections.ts'
import { keepCounts } from '../../database/documents/countedSums.ts'
import { applyPulledDoc } from '../../database/documents/documents.ts'
import { type DataMap, flag, integer } from '../../database/field.ts'
import { enqueue } from '../../database/outbox.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { isDue } from '../../formats/tolerances.ts'
import { products } from '../../products/product.ts'
import { saleItems, sales } from '../../sales/sale.ts'
import { noteSoldElsewhere, noteTakenInTwice } from '../../serials/soldTwice.ts'
import { type Cursors, type PulledDoc, revCursor } from '../protocol.ts'
import { hasMarksOf, keepsAside, pullMarks } from '../push/ownMarks.ts'
import { type SyncedRecords, syncedRecords } from '../syncedRecords.ts'
import { cursorKey, earlyLinesKey, firstPullDueKey, skippedKey } from '../syncKeys.ts'
import { readSetAside, saveSetAside, takeLinesWithBill } from './setAside.ts'

/**
 * Pulled records that were skipped because a local change to them was waiting: their revisions by `collection/uid`. They
 * are fetched again once that change is sent. Sending it does not always make a new revision (it may be a duplicate), and
 * another device's change would then never arrive.
 */
const readSkipped = (tx: Tx, syncUser: string) => readSetAside<number>(tx, skippedKey(syncUser))

const collectionOf = (key: string) => key.slice(0, key.indexOf('/')) as Collection
const uidOf = (key: string) => key.slice(key.indexOf('/') + 1)

/** The skipped records that no longer have a change in the outbox. */
function dueForRefetch(tx: Tx, skipped: Map<string, number>): string[] {
  return [...Map.groupBy(skipped.keys(), collectionOf)].flatMap(([col, keys]) => {
    const waiting = waitingUids(tx, col)
    return keys.filter((key) => !waiting.has(uidOf(key)))
  })
}

/** The cursors from which the next pull reads. A device that `isNew` has nothing of the account's data yet. */
export function pullCursors(tx: Tx, syncUser: string): { rev: number; cursors: Cursors; now: number; isNew: boolean } {
  const cursor = (name: string) => Number(tx.getPreference(cursorKey(syncUser, name)) ?? 0)
  const cursors: Cursors = Object.fromEntries(collections.map((col) => [col, cursor(col)]))
  const skipped = readSkipped(tx, syncUser)
  const due = dueForRefetch(tx, skipped)
  for (const key of due) cursors[collectionOf(key)] = Math.min(cursors[collectionOf(key)]!, skipped.get(key)! - 1)
  const isNew = tx.getPreference(firstPullDueKey) === true && Object.values(cursors).every((from) => from === 0)
  return { rev: due.length > 0 ? 0 : cursor(revCursor), cursors, now: tx.now, isNew }
}

/**
 * Stores pulled documents together with their collection's cursor. A Main device's documents may be older than what this
 * device has pulled from the internet server, so that server's cursor is set back to `upstream`. With `isQuiet` the page
 * is not told of the rows; `showPulled` makes it reload them later.
 */
export function applyPulled(
  tx: Tx,
  syncUser: string,
  col: Collection,
  docs: readonly PulledDoc[],
  last: number,
  {
    upstream = Number.POSITIVE_INFINITY,
    isQuiet = false,
    time = tx.now,
  }: { upstream?: number; isQuiet?: boolean; time?: number } = {},
): void {
  if (isQuiet) tx.keepQuiet()
  const records = isDocCollection(col) ? undefined : syncedRecords[col]
  const waiting = waitingUids(tx, col)
  const skipped = readSkipped(tx, syncUser)
  const earlyLines = readSetAside<DataMap>(tx, earlyLinesKey(syncUser))
  const isMarked = hasMarksOf(tx, col)
  for (const doc of docs) {
    const { data } = doc
    const uid = typeof data.uid === 'string' && data.uid.trim() ? data.uid : doc.id
    const key = `${col}/${uid}`
    if (waiting.has(uid)) {
      skipped.set(key, doc.rev)
      continue
    }
    skipped.delete(key)
    if ((doc.marks || isMarked) && (!records || isRecord(records, data))) pullMarks(tx, col, uid, doc)
    if (!records) for (const count of applyDocument(tx, col, uid, data, time)) waiting.add(count)
    else if (applyRecord(tx, records, uid, data) === 'lacksBill') earlyLines.set(uid, data)
    else earlyLines.delete(uid)
    // Remembered so that the removal can be sent again if the target is put back to an older copy.
    if (isRemoved(data)) tx.query('INSERT OR IGNORE INTO removals (col, uid) VALUES (?, ?)', col, uid)
  }
  noteTakenInTwice(tx, col, docs)
  saveSetAside(tx, skippedKey(syncUser), skipped)
  saveSetAside(tx, earlyLinesKey(syncUser), earlyLines)
  if (last > 0) tx.setPreference(cursorKey(syncUser, col), last)
  const [accountId] = syncUser.split('@lan_')
  if (Number(tx.getPreference(cursorKey(accountId, col)) ?? 0) > upstream) {
    tx.setPreference(cursorKey(accountId, col), upstream)
    tx.setPreference(cursorKey(accountId, revCursor), undefined)
  }
}

/** Moves all cursors past this device's own upload, which it need not download unless that had more than it has itself. */
export function skipTo(tx: Tx, syncUser: string, rev: number): void {
  if (keepsAside(tx)) return
  for (const col of collections) tx.setPreference(cursorKey(syncUser, col), rev)
  endPull(tx, syncUser, rev)
}

/** Makes the page reload tables after a quiet pull. */
export function showPulled(tx: Tx, tables: readonly string[]): void {
  for (const table of tables) tx.readAgain(table)
}

/** Everything has been read up to this revision of the target. */
export function endPull(tx: Tx, syncUser: string, rev: number): void {
  for (const [uid, line] of takeLinesWithBill(tx, syncUser)) applyRecord(tx, syncedRecords.sale_items, uid, line)
  for (const mend of tx.families.afterPull) mend(tx)
  const skipped = readSkipped(tx, syncUser)
  // Skipped records that did not come again no longer exist at the target.
  for (const key of dueForRefetch(tx, skipped)) skipped.delete(key)
  saveSetAside(tx, skippedKey(syncUser), skipped)
  tx.setPreference(cursorKey(syncUser, revCursor), rev)
}

/** The records of a collection that have a change in the outbox. A pull must not overwrite them. */
function waitingUids(tx: Tx, col: Collection): Set<string> {
  if (col === 'sale_items') return new Set()
  const entity = isDocCollection(col) ? col : syncedRecords[col].entity!
  const rows = tx.query('SELECT DISTINCT refUid AS uid FROM pending_sync WHERE entityType = ?', entity)
  return new Set([...rows, ...touchedByBills(tx, col)].map((row) => String(row.uid)))
}

/** Bills and returns that wait also change the goods and the customer they name. */
function touchedByBills(tx: Tx, col: Collection) {
  const bills = "pending_sync JOIN sales ON sales.uid = refUid WHERE entityType = 'sale'"
  if (col === 'customers') return tx.query(`SELECT DISTINCT customerUid AS uid FROM ${bills}`)
  if (col !== 'products') return []
  return tx.query(`SELECT DISTINCT productUid AS uid FROM sale_items WHERE saleId IN (SELECT sales.id FROM ${bills})`)
}

/** Gives the counts that change with it: they wait to be sent, so no pull may overwrite them either. */
function applyDocument(tx: Tx, col: Collection, uid: string, data: DataMap, time: number): string[] {
  noteSoldElsewhere(tx, col, uid, data)
  const counts = keepCounts(tx, col, uid, data, time)
  endSessionOfChangedLogin(tx, col, uid, data)
  applyPulledDoc(tx, col, uid, data)
  return counts
}

/** Before the record itself has come to the target, it only has what was added to it. */
const isRecord = ({ needs }: SyncedRecords, { deleted, [needs]: text }: DataMap) =>
  deleted === true || (typeof text === 'string' && text.trim() !== '')

function applyRecord(tx: Tx, records: SyncedRecords, uid: string, data: DataMap): 'lacksBill' | undefined {
  const { table, col } = records
  const stored = tx.find(table, 'uid' as 'id', uid)
  if (data.deleted === true) {
    if (stored && isOwed(data)) bringBack(tx, records, stored, data)
    else if (stored) removeRecord(tx, records, stored.id)
    return
  }
  if (!isRecord(records, data)) {
    if (col === 'sales' && stored) markReturned(tx, stored.id, data)
    return
  }
  const own = col === 'sale_items' ? placeOfItem(tx, data) : {}
  if (!own) return 'lacksBill'
  const values: DataMap = { ...records.defaults(data, tx.now), ...data, ...own, uid, id: stored?.id ?? 0 }
  const record = table.read(values) as { id: number } & Record<string, unknown>
  for (const name of records.quantities) record[name] = roundTo3Decimals(Number(record[name]))
  const isNews = !stored || table.columns.some((name) => record[name] !== (stored as DataMap)[name])
  if (isNews) tx.insert(table, record)
}

/** Whether more has come onto an account than `owed`, which whoever deleted it knew of and gave up. */
const isOwed = ({ owed, balanceToGet, balanceToGive = balanceToGet }: DataMap) =>
  typeof owed === 'number' && isDue(Math.abs(Number(balanceToGive ?? 0) - owed))

function bringBack(tx: Tx, { table, sums, entity }: SyncedRecords, stored: { id: number }, data: DataMap): void {
  tx.update(table, stored.id, Object.fromEntries(sums.map((name) => [name, Number(data[name] ?? 0)])))
  enqueue(tx, 'UPSERT', entity!, (stored as unknown as { uid: string }).uid)
}

/** A bill takes its lines with it. */
function removeRecord(tx: Tx, { col, table }: SyncedRecords, id: number): void {
  if (col === 'sales') for (const item of tx.list(saleItems, 'saleId', id)) tx.remove(saleItems, item.id)
  tx.remove(table, id)
}

/** Applies a return that reached the target before its bill did. */
function markReturned(tx: Tx, id: number, data: DataMap): void {
  const { isReturned, returnedAt } = data
  tx.update(sales, id, {
    ...(typeof isReturned === 'boolean' && { isReturned: flag().read(isReturned) }),
    ...(typeof returnedAt === 'number' && { returnedAt: integer().read(returnedAt) }),
  })
}

/** The bill and the product of a line, as this device numbers them. None when the bill is not here. */
function placeOfItem(tx: Tx, { saleUid, productUid }: DataMap): { saleId: number; productId: number } | undefined {
  const sale = tx.find(sales, 'uid', String(saleUid))
  const product = typeof productUid === 'string' && productUid ? tx.find(products, 'uid', productUid) : undefined
  return sale && { saleId: sale.id, productId: product?.id ?? 0 }
}
