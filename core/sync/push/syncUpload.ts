import {
  type Collection,
  docCollections,
  generalCollections,
  isDocCollection,
} from '../../database/documents/collections.ts'
import { type DataMap, flag, integer, oneOf, parseMap, readFields, text, type ValuesOf } from '../../database/field.ts'
import { installId } from '../../database/installId.ts'
import { outbox } from '../../database/outbox.ts'
import type { SqlValue } from '../../database/recordTable.ts'
import type { Tx } from '../../database/Tx.ts'
import { type CommitRequest, maxBatchBytes, maxBatchWrites, type SyncWrite, uploadKey } from '../protocol.ts'
import { sentForm, syncedRecords } from '../syncedRecords.ts'
import { uploadAskedKey, uploadProgressKey } from '../syncKeys.ts'
import { batchWrites } from './batchWrites.ts'
import { joinsStores, withMarks } from './ownMarks.ts'
import { restoreWrites } from './restoreWrites.ts'
import { toWrites } from './toWrites.ts'

/**
 * How the device's data goes to a target:
 * - `missing`: what the target lacks, also in the figures of the rest, when another device has filled it or the user asks for it
 * - `first`: all of it, to an empty target
 * - `renew`: all of it in place of what the target has, when no other device uses that
 * - `restore`: a restored backup, see `restoreWrites`
 */
const uploadKinds = ['missing', 'first', 'renew', 'restore'] as const
export type UploadKind = (typeof uploadKinds)[number]

const progressFields = {
  kind: oneOf(...uploadKinds),
  /** how the keys of this upload's batches begin */
  key: text(),
  /** number of the table in `places` */
  place: integer(),
  /** something has arrived */
  isBegun: flag(),
  /** the shop's profile went ahead */
  hasProfile: flag(),
  /** everything up to this row has arrived */
  after: integer(),
  /** the last row of the batch that is on its way; 0: none is */
  upTo: integer(),
}
type Progress = ValuesOf<typeof progressFields>

const docNames = docCollections.map((name) => `'${name}'`).join()
const places = [...generalCollections, 'docs', 'removals'] as const

/**
 * The next batch of an upload of everything this device holds, or nothing at its end. `arrived` says that the last one
 * did. An upload that broke off goes on where it stopped, with the same rows under the same key, because the target may
 * have taken them: over a poor line a long upload would otherwise never end.
 *
 * Stock and balances are sent without what still waits in the outbox, which follows under keys of its own. So a shop can
 * go on selling while it uploads.
 */
export function nextUploadBatch(
  tx: Tx,
  syncUser: string,
  kind: UploadKind,
  arrived: boolean,
): (CommitRequest & { kind: UploadKind }) | undefined {
  const preference = uploadProgressKey(syncUser)
  const progress = readFields(progressFields, parseMap(tx.getPreference(preference) ?? '{}'))
  if (!progress.key) {
    progress.kind = kind
    const onlyAdds = kind === 'first' || kind === 'missing'
    progress.key = uploadKey(onlyAdds ? 'first' : 'replace', installId(tx), tx.now)
  }
  const goOn = () => Object.assign(progress, { after: progress.upTo, upTo: 0 })
  if (arrived) goOn().isBegun = true
  const fresh = progress.kind === 'renew' && !progress.isBegun && { fresh: true as const }
  // Goes first and alone: a device that signs in meanwhile has to learn what kind of shop this is.
  const profile = progress.isBegun ? undefined : tx.getDoc('profile', 'main')
  if (profile) {
    tx.setPreference(preference, JSON.stringify({ ...progress, hasProfile: true }))
    const writes = writesOfKind(tx, progress.kind, [documentWrite('profile', 'main', profile.data)])
    if (writes.length > 0) return { kind: progress.kind, opKey: `${progress.key}:profile`, writes, ...fresh }
  }
  while (progress.place < places.length) {
    const { writes, upTo } = readBatch(tx, progress)
    if (writes.length > 0) {
      tx.setPreference(preference, JSON.stringify({ ...progress, upTo }))
      return {
        kind: progress.kind,
        opKey: `${progress.key}:${places[progress.place]}:${progress.after}`,
        writes: writesOfKind(tx, progress.kind, writes),
        ...fresh,
      }
    }
    // Rows on their way may have been deleted since; the rows after them are still to come.
    if (progress.upTo > 0) goOn()
    else Object.assign(progress, { place: progress.place + 1, after: 0 })
  }
  tx.setPreference(preference, undefined)
  return undefined
}

function writesOfKind(tx: Tx, kind: UploadKind, writes: SyncWrite[]): SyncWrite[] {
  if (kind === 'renew') return writes
  // The row that makes a document follows anyway, and would undo what others did to it after this upload.
  const older = writes.filter((write) => !awaitsCreation(tx, write))
  return kind === 'restore' ? older.flatMap((write) => restoreWrites(tx.families, write)) : older
}

function awaitsCreation(tx: Tx, { col, id }: SyncWrite): boolean {
  const sql = "SELECT 1 FROM pending_sync WHERE refUid = ? AND entityType = ? AND opType = 'DOC' AND payload = ''"
  return isDocCollection(col) && tx.query(sql, id, col).length > 0
}

/** The user wants everything here to be at the target, too: an upload begins anew. */
export function askForUpload(tx: Tx): void {
  const begun = tx.query("SELECT key FROM prefs.preferences WHERE key GLOB 'srv_mark_*__upload'")
  for (const { key } of begun) tx.setPreference(String(key), undefined)
  tx.setPreference(uploadAskedKey, true)
}

/** How many records and documents this device has for others. */
export function countData(tx: Tx): number {
  const tables = generalCollections.map((col) => `SELECT count(*) AS count FROM \`${syncedRecords[col].table.name}\``)
  const docs = `SELECT count(*) AS count FROM docs WHERE col IN (${docNames})`
  return Number(tx.query(`SELECT sum(count) AS count FROM (${[...tables, docs].join(' UNION ALL ')})`)[0].count)
}

function readBatch(tx: Tx, progress: Progress): { writes: SyncWrite[]; upTo: number } {
  const all = rowsOf(tx, places[progress.place], progress)
  const joins = progress.kind !== 'renew' && joinsStores(tx)
  const rows = all.map(({ id, write }) => ({ id, write: withMarks(tx, write, joins) }))
  const found = rows.map((row) => row.write)
  if (progress.upTo > 0) return { writes: found, upTo: progress.upTo }
  const { writes = [] } = batchWrites(found).next().value ?? {}
  return { writes, upTo: rows[writes.length - 1]?.id ?? 0 }
}

function rowsOf(tx: Tx, place: (typeof places)[number], progress: Progress): UploadRow[] {
  // A restored backup takes nothing away.
  if (place === 'removals') return progress.kind !== 'restore' && joinsStores(tx) ? removalRows(tx, progress) : []
  return place === 'docs' ? documentRows(tx, progress) : recordRows(tx, place, progress)
}

interface UploadRow {
  id: number
  write: SyncWrite
}

/** The batch that is on its way, or else as many rows as a batch may have. */
const range = ({ after, upTo }: Progress): [condition: string, ...values: SqlValue[]] =>
  upTo > 0 ? ['> ? AND id <= ? ORDER BY id', after, upTo] : ['> ? ORDER BY id LIMIT ?', after, maxBatchWrites]

function recordRows(tx: Tx, col: (typeof generalCollections)[number], progress: Progress): UploadRow[] {
  const records = syncedRecords[col]
  const [condition, ...values] = range(progress)
  const waiting = records.sums.length > 0 ? waitingAdditions(tx) : undefined
  return tx.query(`SELECT * FROM \`${records.table.name}\` WHERE id ${condition}`, ...values).map((row) => {
    const record = records.table.read(row) as { id: number; uid: string }
    const uid = record.uid || tx.newUid()
    if (!record.uid) tx.update(records.table, record.id, { uid } as object)
    const added = waiting?.get(`${col}/${uid}`)
    const sums = records.sums.map((name) => [name, round(Number(row[name]) - (added?.[name] ?? 0))])
    const set = { ...sentForm(records, { ...record, uid }, tx.now), ...Object.fromEntries(sums) }
    return { id: record.id, write: { col, id: uid, set } }
  })
}

const round = (sum: number) => Math.round(sum * 1e6) / 1e6

/** What the changes in the outbox will still add, by `collection/id`. */
function waitingAdditions(tx: Tx): Map<string, Record<string, number>> {
  const sums = new Map<string, Record<string, number>>()
  for (const row of tx.query('SELECT * FROM pending_sync ORDER BY id')) {
    for (const { col, id, inc = {} } of toWrites(tx, outbox.read(row))) {
      const sum = sums.get(`${col}/${id}`) ?? {}
      for (const [name, amount] of Object.entries(inc)) sum[name] = (sum[name] ?? 0) + amount
      sums.set(`${col}/${id}`, sum)
    }
  }
  return sums
}

/** Leaves out what has been entered again since. */
function removalRows(tx: Tx, progress: Progress): UploadRow[] {
  const isBack = [
    'SELECT 1 FROM docs WHERE docs.col = removals.col AND docs.uid = removals.uid',
    ...Object.values(syncedRecords).map(
      ({ col, table }) => `SELECT 1 FROM \`${table.name}\` WHERE removals.col = '${col}' AND uid = removals.uid`,
    ),
  ].join(' UNION ALL ')
  const [condition, ...values] = range(progress)
  const sql = `SELECT * FROM removals WHERE NOT EXISTS (${isBack}) AND id ${condition}`
  return tx
    .query<{ id: number; col: Collection; uid: string }>(sql, ...values)
    .map(({ id, col, uid }) => ({ id, write: { col, id: uid, set: { uid, deleted: true, updatedAt: tx.now } } }))
}

/** The plus keeps SQLite off the index of the collections: with it, every batch would sort all documents. */
const documentsAfter = ({ hasProfile }: Progress) =>
  `FROM docs WHERE +col IN (${docNames})${hasProfile ? " AND NOT (+col = 'profile' AND uid = 'main')" : ''} AND rowid > ?`

/** Goes by the stored sizes, so that a batch of photos does not read ten times as many as it can send. */
function lastDocumentOfBatch(tx: Tx, progress: Progress): number {
  const sql = `SELECT rowid AS id, octet_length(data) AS size ${documentsAfter(progress)} ORDER BY rowid LIMIT ?`
  let last = progress.after
  let bytes = 0
  for (const { id, size } of tx.query<{ id: number; size: number }>(sql, progress.after, maxBatchWrites)) {
    if (bytes > maxBatchBytes) break
    bytes += size
    last = id
  }
  return last
}

function documentRows(tx: Tx, progress: Progress): UploadRow[] {
  const upTo = progress.upTo || lastDocumentOfBatch(tx, progress)
  const sql = `SELECT rowid AS id, col, uid, data ${documentsAfter(progress)} AND rowid <= ? ORDER BY rowid`
  const rows = tx.query(sql, progress.after, upTo)
  return rows.map((row) => {
    const data = parseMap(row.data)
    const [col, uid] = [String(row.col), String(row.uid)]
    if (!isDocCollection(col)) throw new Error(`No collection ${col}`)
    return { id: Number(row.id), write: documentWrite(col, uid, data) }
  })
}

function documentWrite(col: Collection, uid: string, data: DataMap): SyncWrite {
  const set = { ...data, uid, deleted: data.deleted === true }
  // Another device may already have stored who the account is.
  if (col === 'profile') return { col, id: uid, set, onlyIfMissing: true }
  return { col, id: uid, set }
}
