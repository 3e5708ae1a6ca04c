import type { Collection } from '#core/database/documents/collections.ts'
import { inTransaction, type Sqlite } from '#core/database/files/sqlite.ts'
import type { revCursor } from '#core/sync/protocol.ts'
import { openHubDatabase } from './openHubDatabase.ts'

/** What a store remembers beside the documents. */
type MetaKey =
  | 'rev'
  | 'hub_id'
  | 'local_token'
  /** the account whose data this is */
  | 'owner_uid'
  /** how often the devices were made to compare everything anew */
  | 'generation'
  /** the internet server's address, and the name of its store */
  | 'cloud_url'
  | 'cloud_store'
  /** its last position, as JSON */
  | 'cloud_position'
  | `cloud_mark_${Collection | typeof revCursor}`

/**
 * One account's documents, and every change of them numbered. The Main device keeps one, and so does the internet
 * server for each account. What can be done with it is in the files beside this one, as functions of a store.
 */
export class HubStore {
  readonly path: string
  readonly database: Sqlite
  readonly now: () => number
  /** Only the Main device has somewhere to send the changes on to. */
  readonly forwards: boolean
  /** It belongs to the desktop program's own server, which no other device uses. */
  readonly isOwn: boolean
  /** is called after each commit */
  readonly changed: () => void

  constructor(path: string, { now = Date.now, forwards = true, isOwn = false, changed = () => {} } = {}) {
    this.path = path
    this.now = now
    this.forwards = forwards
    this.isOwn = isOwn
    this.changed = changed
    this.database = openHubDatabase(path, forwards)
  }

  close(): void {
    this.database.close()
  }

  /** Everything in the body is stored, or nothing. */
  tx<T>(body: () => T): T {
    return inTransaction(this.database, body)
  }

  meta(key: MetaKey): string | undefined {
    return this.database.all<{ v: string }>('SELECT v FROM meta WHERE k = ?', key)[0]?.v
  }

  setMeta(key: MetaKey, value: string | number): void {
    this.database.all('INSERT OR REPLACE INTO meta (k, v) VALUES (?, ?)', key, String(value))
  }

  get hubId(): string {
    return this.meta('hub_id')!
  }

  /**
   * Tells devices which store their cursors belong to. It changes when the internet server behind this store is replaced or
   * put back: some data may then exist only on single devices, and the new name makes them upload what is missing here.
   */
  get name(): string {
    return `${this.hubId}.${this.meta('generation') ?? 0}`
  }

  /** Gives the store a new name. */
  nextGeneration(): void {
    this.setMeta('generation', Number(this.meta('generation') ?? 0) + 1)
  }

  /** The access token of the page on the Main device itself. */
  get localToken(): string {
    return this.meta('local_token')!
  }

  /** The number of the last change. */
  get rev(): number {
    return Number(this.meta('rev'))
  }
}
