import { randomBytes } from 'node:crypto'
import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { openNodeSqlite } from '../core/database/nodeFiles.ts'
import { inTransaction, type Sqlite } from '../core/database/sqlite.ts'
import { batchWrites } from '../core/sync/batchWrites.ts'
import {
  type Collection,
  type CommitAnswer,
  type Cursors,
  collections,
  type Fields,
  isCollection,
  type MissingAnswer,
  overallMark,
  type SyncWrite,
  uploadKey,
} from '../core/sync/protocol.ts'
import { pullJson, syncJson } from './changesJson.ts'
import { addNumber, isThere, mergeWrite } from './mergeWrite.ts'
import { badRequest, isDocumentId, isMap, validateWrites } from './validateWrites.ts'

// Every commit reaches the disk before it is answered: the device then forgets the change, and where the power fails
// often a hub that lost the last minute would also count its revisions twice.
const schema = `
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = FULL;
  CREATE TABLE IF NOT EXISTS meta (k TEXT PRIMARY KEY, v TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS docs (
    col TEXT NOT NULL, id TEXT NOT NULL, data TEXT NOT NULL, rev INTEGER NOT NULL, deleted INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (col, id));
  CREATE INDEX IF NOT EXISTS idx_docs_rev ON docs (col, rev);
  CREATE TABLE IF NOT EXISTS applied_ops (op_key TEXT PRIMARY KEY, at INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS outbox (
    seq INTEGER PRIMARY KEY AUTOINCREMENT, op_key TEXT NOT NULL, writes TEXT NOT NULL, created_at INTEGER NOT NULL,
    attempts INTEGER NOT NULL DEFAULT 0, last_error TEXT NOT NULL DEFAULT '');
  CREATE TABLE IF NOT EXISTS refused (
    seq INTEGER PRIMARY KEY, op_key TEXT NOT NULL, writes TEXT NOT NULL, created_at INTEGER NOT NULL,
    last_error TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS devices (
    token TEXT PRIMARY KEY, name TEXT NOT NULL, install_id TEXT NOT NULL, ip TEXT NOT NULL DEFAULT '',
    created_at INTEGER NOT NULL, last_seen INTEGER NOT NULL);
`

/** Devices ask every few seconds; their last contact is written down less often. */
const contactStep = 10_000

const randomHex = (bytes: number) => randomBytes(bytes).toString('hex')

export interface Device {
  token: string
  name: string
  ip: string
  last_seen: number
}

export interface QueuedBatch {
  seq: number
  op_key: string
  writes: string
}

/** The last change that each device made to a document, by the beginning of the device's id. */
type Writers = Record<string, number>

/** A device numbers its changes. One that took the way over a Main device may come after newer ones. */
function changeOfDevice(opKey: string): { device: string; number: number } | undefined {
  const [, device, number] = /^op:([^:]{1,6})[^:]*:(\d+):/.exec(opKey) ?? []
  return device ? { device, number: Number(number) } : undefined
}

/**
 * One account's documents, and every change of them numbered. The Main device keeps one, and so does the internet
 * server for each account; only the Main device has somewhere to send the changes on to.
 */
export class HubStore {
  readonly #database: Sqlite
  readonly #path: string
  readonly #now: () => number
  readonly #forwards: boolean

  /** `:memory:` as path keeps everything in memory. */
  constructor(path: string, { now = Date.now, forwards = true } = {}) {
    if (path !== ':memory:') mkdirSync(dirname(path), { recursive: true })
    this.#path = path
    this.#now = now
    this.#forwards = forwards
    this.#database = openNodeSqlite(path)
    this.#database.exec(schema)
    if (this.#database.all("SELECT 1 FROM pragma_table_info('docs') WHERE name = 'writers'").length === 0)
      this.#database.exec("ALTER TABLE docs ADD COLUMN writers TEXT NOT NULL DEFAULT ''")
    for (const [key, value] of Object.entries({ rev: '0', hub_id: randomHex(8), local_token: randomHex(24) }))
      this.#database.all('INSERT OR IGNORE INTO meta (k, v) VALUES (?, ?)', key, value)
  }

  close(): void {
    try {
      this.#database.close()
    } catch {}
  }

  tx<T>(body: () => T): T {
    return inTransaction(this.#database, body)
  }

  meta(key: string): string | undefined {
    return this.#database.all<{ v: string }>('SELECT v FROM meta WHERE k = ?', key)[0]?.v
  }

  setMeta(key: string, value: string | number): void {
    this.#database.all('INSERT OR REPLACE INTO meta (k, v) VALUES (?, ?)', key, String(value))
  }

  get hubId(): string {
    return this.meta('hub_id')!
  }

  /**
   * By this name devices know what their marks belong to. It changes with the internet server behind this store: what
   * only that one had is now on single devices, which look again for what is missing here.
   */
  get name(): string {
    return `${this.hubId}.${this.meta('generation') ?? 0}`
  }

  get localToken(): string {
    return this.meta('local_token')!
  }

  get rev(): number {
    return Number(this.meta('rev'))
  }

  #count(table: 'docs' | 'outbox' | 'refused'): number {
    return this.#database.all<{ n: number }>(`SELECT count(*) AS n FROM ${table}`)[0].n
  }

  recordCount(): number {
    return this.#count('docs')
  }

  // ── whose data this is ──

  /** Another account's data makes way. What that account had not sent on yet is kept in a copy beside the file. */
  bindAccount(accountId: string): void {
    const owner = this.meta('owner_uid')
    if (owner === accountId) return
    if (owner !== undefined) {
      if (this.#path !== ':memory:' && this.outboxCount() + this.refusedCount() > 0) {
        const copy = `${this.#path}.${this.#now()}.unsent`
        this.#database.all('VACUUM INTO ?', copy)
        console.warn(`LAN hub: another account signed in; the unsent changes of the last one are in ${copy}`)
      }
      this.wipe()
    }
    this.setMeta('owner_uid', accountId)
  }

  /** The new hub id makes every device take this for a hub it has not met. */
  wipe(): void {
    this.tx(() => {
      for (const table of ['docs', 'applied_ops', 'outbox', 'refused', 'devices'])
        this.#database.all(`DELETE FROM ${table}`)
      this.#forgetCloud()
      this.setMeta('rev', 0)
      this.setMeta('hub_id', randomHex(8))
    })
  }

  // ── devices ──

  /** The caller's name, or nothing when the token is not one of ours. */
  checkToken(token: string, address = ''): string | undefined {
    if (!token) return undefined
    if (token === this.localToken) return 'this device'
    const device = this.#database.all<Device>('SELECT name, ip FROM devices WHERE token = ?', token)[0]
    if (!device) return undefined
    try {
      const ip = address || device.ip
      this.#database.all(
        'UPDATE devices SET last_seen = ?, ip = ? WHERE token = ? AND (last_seen < ? OR ip <> ?)',
        this.#now(),
        ip,
        token,
        this.#now() - contactStep,
        ip,
      )
    } catch (error) {
      // A full disk must not keep the devices from reading.
      console.warn(`LAN hub: contact not noted: ${(error as Error).message}`)
    }
    return device.name
  }

  /** A device that pairs again replaces its earlier pairing. */
  addDevice(name: string, installId: string, address: string): string {
    const token = randomHex(24)
    const now = this.#now()
    this.tx(() => {
      if (installId) this.#database.all('DELETE FROM devices WHERE install_id = ?', installId)
      this.#database.all(
        'INSERT INTO devices (token, name, install_id, ip, created_at, last_seen) VALUES (?, ?, ?, ?, ?, ?)',
        token,
        name || 'Device',
        installId,
        address,
        now,
        now,
      )
    })
    return token
  }

  devices(): Device[] {
    return this.#database.all<Device>('SELECT token, name, ip, last_seen FROM devices ORDER BY last_seen DESC')
  }

  removeDevice(token: string): void {
    this.#database.all('DELETE FROM devices WHERE token = ?', token)
  }

  // ── changes of devices ──

  /** Applies a batch once, completely or not at all. */
  commit(writes: unknown, opKey: unknown = '', isFresh = false): CommitAnswer {
    if (typeof opKey !== 'string' || opKey.length > 200) throw badRequest('Invalid writes.')
    const batch = validateWrites(writes)
    return this.tx(() => {
      const kept: number[] = []
      const answer = () => (kept.length > 0 ? { kept: kept.reduce((a, b) => Math.min(a, b)) } : {})
      if (opKey && this.#database.all('SELECT 1 FROM applied_ops WHERE op_key = ?', opKey).length > 0) {
        for (const { col, id } of batch) kept.push(this.#revisionOf(col, id))
        return { ok: true, duplicate: true, ...answer() }
      }
      if (isFresh) this.#database.all('DELETE FROM docs')
      let rev = this.rev
      const change = changeOfDevice(opKey)
      for (const write of batch) {
        const { col, id, set } = write
        const { data, writers } = this.#rowOf(col, id)
        const isLate = change !== undefined && set !== undefined && change.number < (writers[change.device] ?? 0)
        const merged = mergeWrite(data, write, isLate)
        if (change && set && !isLate) writers[change.device] = change.number
        if (merged) this.#store(col, id, merged, ++rev, writers)
        if (!merged || isLate) kept.push(this.#revisionOf(col, id))
      }
      this.setMeta('rev', rev)
      if (opKey) this.#database.all('INSERT INTO applied_ops (op_key, at) VALUES (?, ?)', opKey, this.#now())
      if (batch.length > 0 && this.#forwards) this.#queue(opKey, batch)
      return { ok: true, rev, count: batch.length, ...answer() }
    })
  }

  #revisionOf(col: Collection, id: string): number {
    return this.#database.all<{ rev: number }>('SELECT rev FROM docs WHERE col = ? AND id = ?', col, id)[0]?.rev ?? 0
  }

  missing(ids: unknown): MissingAnswer {
    if (!Array.isArray(ids) || ids.length > 1000) throw badRequest('Invalid ids.')
    const isMissing = (id: unknown) =>
      Array.isArray(id) && isCollection(id[0]) && !isThere(id[0], this.#read(id[0], String(id[1])))
    return { ok: true, missing: ids.flatMap((id, number) => (isMissing(id) ? [number] : [])) }
  }

  #read(col: Collection, id: string): Fields | undefined {
    return this.#rowOf(col, id).data
  }

  #rowOf(col: Collection, id: string): { data?: Fields; writers: Writers } {
    const sql = 'SELECT data, writers FROM docs WHERE col = ? AND id = ?'
    const row = this.#database.all<{ data: string; writers: string }>(sql, col, id)[0]
    return { data: row && readFields(row.data), writers: row?.writers ? JSON.parse(row.writers) : {} }
  }

  #store(col: Collection, id: string, data: Fields, rev: number, writers: Writers = {}): void {
    this.#database.all(
      'INSERT OR REPLACE INTO docs (col, id, data, rev, deleted, writers) VALUES (?, ?, ?, ?, ?, ?)',
      col,
      id,
      JSON.stringify(data),
      rev,
      data.deleted === true ? 1 : 0,
      Object.keys(writers).length > 0 ? JSON.stringify(writers) : '',
    )
  }

  readonly #upstream = (col: Collection) => (this.#forwards ? this.cloudMark(col) : undefined)

  pullJson(col: unknown, since: unknown, limit?: unknown): string {
    return pullJson(this.#database, this.#upstream, col, since, limit)
  }

  syncJson(known: unknown, cursors: unknown, limit?: unknown): string {
    const store = { upstream: this.#upstream, name: this.name, rev: this.rev }
    return syncJson(this.#database, store, known, cursors, limit)
  }

  // ── on to the internet server, and back ──

  #queue(opKey: string, writes: SyncWrite[]): void {
    this.#database.all(
      'INSERT INTO outbox (op_key, writes, created_at) VALUES (?, ?, ?)',
      opKey,
      JSON.stringify(writes),
      this.#now(),
    )
  }

  outboxCount(): number {
    return this.#count('outbox')
  }

  outboxBatch(limit = 50): QueuedBatch[] {
    return this.#database.all<QueuedBatch>('SELECT seq, op_key, writes FROM outbox ORDER BY seq LIMIT ?', limit)
  }

  outboxDone(seq: number): void {
    this.#database.all('DELETE FROM outbox WHERE seq = ?', seq)
  }

  refusedCount(): number {
    return this.#count('refused')
  }

  refusedWrites(): string[] {
    return this.#database.all<{ writes: string }>('SELECT writes FROM refused').map((row) => row.writes)
  }

  /** Takes a batch that the server will not have out of the way of the others, without losing it. */
  setAside(seq: number, reason: string): void {
    this.tx(() => {
      this.#database.all(
        `INSERT OR REPLACE INTO refused (seq, op_key, writes, created_at, last_error)
          SELECT seq, op_key, writes, created_at, ? FROM outbox WHERE seq = ?`,
        reason,
        seq,
      )
      this.outboxDone(seq)
    })
  }

  /** Puts the batches that were set aside back in their old place. */
  retryRefused(): void {
    this.tx(() => {
      this.#database.all(
        `INSERT INTO outbox (seq, op_key, writes, created_at, last_error)
          SELECT seq, op_key, writes, created_at, last_error FROM refused`,
      )
      this.#database.all('DELETE FROM refused')
    })
  }

  cloudMark(col: Collection | typeof overallMark): number {
    return Number(this.meta(`cloud_mark_${col}`) ?? 0)
  }

  cloudMarks(): { rev: number; cursors: Cursors } {
    const cursors = Object.fromEntries(collections.map((col) => [col, this.cloudMark(col)]))
    return { rev: this.cloudMark(overallMark), cursors }
  }

  saveCloudRev(rev: number): void {
    this.setMeta(`cloud_mark_${overallMark}`, rev)
  }

  /** The server left documents as they were that this store has changed: they are downloaded once more. */
  readCloudAgain(writes: SyncWrite[], since: number): void {
    const passed = [...new Set(writes.map((write) => write.col))].filter((col) => this.cloudMark(col) >= since)
    if (passed.length === 0) return
    this.tx(() => {
      for (const col of passed) this.setMeta(`cloud_mark_${col}`, Math.max(since - 1, 0))
      this.saveCloudRev(0)
    })
  }

  #forgetCloud(): void {
    this.#database.all(`DELETE FROM meta WHERE k LIKE 'cloud\\_%' ESCAPE '\\'`)
  }

  /**
   * Remembers the internet server that this store works with. One that takes the place of another gets everything
   * there is: an empty one as it stands, in place of the single changes still waiting; another only what it lacks.
   */
  meetCloud(url: string, isEmpty: boolean): void {
    this.tx(() => {
      const replacesAnother = this.meta('cloud_url') !== undefined
      this.#forgetCloud()
      this.setMeta('cloud_url', url)
      this.setMeta('cloud_began_empty', isEmpty ? 1 : 0)
      this.setMeta('generation', Number(this.meta('generation') ?? 0) + 1)
      if (!replacesAnother) return
      if (isEmpty) for (const table of ['outbox', 'refused']) this.#database.all(`DELETE FROM ${table}`)
      const key = uploadKey('first', this.hubId, this.#now())
      for (const { first, writes } of batchWrites(this.#everything())) this.#queue(`${key}:${first}`, writes)
    })
  }

  /** All documents, without the additions that still wait to be sent: those follow by themselves. */
  *#everything(): Generator<SyncWrite> {
    const waiting = new Map<string, SyncWrite[]>()
    const queued = this.#database.all<{ writes: string }>('SELECT writes FROM outbox').map((row) => row.writes)
    for (const writes of [...queued, ...this.refusedWrites()]) {
      for (const write of JSON.parse(writes) as SyncWrite[]) {
        const key = `${write.col}/${write.id}`
        if (write.inc) waiting.set(key, [...(waiting.get(key) ?? []), write])
      }
    }
    const revs = this.#database.all<{ col: Collection; id: string }>('SELECT col, id FROM docs ORDER BY rev')
    for (const { col, id } of revs) {
      const set = { ...this.#read(col, id) }
      for (const { inc = {} } of waiting.get(`${col}/${id}`) ?? [])
        for (const [field, amount] of Object.entries(inc)) set[field] = addNumber(set[field], -amount)
      yield { col, id, set }
    }
  }

  /**
   * Stores downloaded documents as they are, with the mark up to which they go. Refused while changes wait for their
   * upload: the server does not know those yet, so its documents would undo them. Each counts as news, even when it is
   * the same here: a device that was away may have got an older one from the server meanwhile.
   */
  applyCloudDocs(col: Collection, docs: { id: unknown; data?: unknown }[], mark: number): boolean {
    return this.tx(() => {
      if (this.outboxCount() > 0) return false
      let rev = this.rev
      for (const { id, data } of docs) {
        if (isDocumentId(id)) this.#store(col, id, isMap(data) ? data : {}, ++rev)
      }
      this.setMeta('rev', rev)
      this.setMeta(`cloud_mark_${col}`, mark)
      return true
    })
  }
}

function readFields(text: string): Fields {
  try {
    const value = JSON.parse(text)
    return isMap(value) ? value : {}
  } catch {
    return {}
  }
}
