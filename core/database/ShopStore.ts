import { keptLogins } from '../account/keptLogins.ts'
import { becomeNewDevice, emptyShop } from '../account/ownership.ts'
import { errorText, sameName } from '../formats/texts.ts'
import { keepBillSequence } from '../sales/billNumber.ts'
import { adoptOrigin, removeOrigin, writeOrigin } from '../sync/push/backupOrigin.ts'
import { type DocPiece, docPiece, docRowIds, hasDocs } from './documents/docPieces.ts'
import { Families } from './documents/Families.ts'
import { prepareLookups } from './documents/lookups.ts'
import { prepareTallies, readTallies } from './documents/tallies.ts'
import { checkBackupFile } from './files/checkBackupFile.ts'
import { isWhole } from './files/isWhole.ts'
import { type DatabaseFiles, inTransaction, type Sqlite } from './files/sqlite.ts'
import { storageProblem } from './files/storageProblem.ts'
import { type Data, type OperationTable, operationTable } from './operations.ts'
import { Refusal } from './refusal.ts'
import { generalTables, prepareSchema } from './schema.ts'
import { type Source, systemSource } from './source.ts'
import { type TablePiece, tablePiece } from './TablePiece.ts'
import { type Changes, Tx } from './Tx.ts'

/** The account whose data a database file holds. */
const ownerOf = (database: Sqlite) => {
  const fields = ['email', 'shopName'].map((name) => `data ->> '${name}' AS ${name}`)
  const sql = `SELECT ${fields} FROM docs WHERE col = 'profile' AND uid = 'main'`
  return database.all<{ email: string; shopName: string }>(sql).at(0)
}

export interface Done {
  result: unknown
  changes: Changes
}

const preferencesFile = 'preferences.db'
const firstShopFile = 'shop.db'

const createPreferences = `
  CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY NOT NULL, value TEXT NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS shop_file (name TEXT NOT NULL);`

/**
 * The shop's data on one device: the open database with the preferences beside it, and the operations on them.
 *
 * The preferences' file also names the file that holds the shop. A restore writes a new file, checks it, and then
 * changes that name: whatever happens on the way, one of the two is whole and in use.
 */
export class ShopStore {
  readonly families: Families
  private opened?: Sqlite
  private shopFile: string
  private readonly files: DatabaseFiles
  private readonly operations: OperationTable
  private readonly source: Source

  constructor(files: DatabaseFiles, data: readonly Data[], source: Source = systemSource) {
    this.files = files
    this.operations = operationTable(data)
    this.families = new Families(data)
    this.source = source
    this.replaceLostPreferences()
    this.shopFile = this.shopFiles()[0] ?? firstShopFile
    try {
      this.opened = this.openCurrent()
    } catch {
      // The next call that needs the data reports the error. A backup can still be restored.
      return
    }
    const kept = [preferencesFile, ...this.shopFiles()]
    for (const name of files.names()) if (!kept.includes(name) && name !== this.shopFile) files.remove(name)
  }

  /** Runs one operation in one transaction; a refusal undoes a write and is its answer. */
  run(name: string, args: readonly unknown[]): Done {
    const operation = this.operations.get(name)
    if (!operation) throw new Error(`There is no operation named ${name}.`)
    const tx = new Tx(this.database, this.source, this.families)
    try {
      // Locking both files beforehand would make every commit, even that of a read, write a journal for the two of them.
      const result = inTransaction(this.database, () => operation.run(tx, ...args), 'DEFERRED')
      return { result, changes: tx.changes() }
    } catch (error) {
      if (error instanceof Refusal && operation.mayRefuse)
        return { result: error.answer, changes: { rows: [], again: [], queued: false } }
      throw error
    }
  }

  /** Records of a table after the given id, as JSON text. */
  readTable(name: string, after: number, limit: number): TablePiece {
    const table = generalTables.find((table) => table.name === name)
    if (!table) throw new Error(`There is no table named ${name}.`)
    return tablePiece(this.database, table, after, limit)
  }

  /** Those of the named families that have documents for the page's lists. */
  filledFamilies(names: readonly string[]): string[] {
    return names.filter((name) => {
      const family = this.families.named(name)
      return family.load !== 'onDemand' && hasDocs(this.database, family)
    })
  }

  readDocRowIds(family: string): string {
    return docRowIds(this.database, this.families.named(family))
  }

  readDocs(collection: string, rowIds: readonly number[]): DocPiece {
    return docPiece(this.database, collection, rowIds)
  }

  readTallies(): string {
    return readTallies(this.database)
  }

  /** This device's settings as JSON text of one object. */
  readPreferences(): string {
    const sql = 'SELECT json_group_object(key, json(value)) AS preferences FROM prefs.preferences'
    return this.database.all<{ preferences: string }>(sql)[0].preferences
  }

  /** The whole database file. One with a damaged page would be refused on the day when it is needed. */
  exportFile(): Uint8Array {
    // Nobody else may have the file while it is read.
    this.close()
    if (!isWhole(this.files, this.shopFile)) throw storageProblem('damaged')
    this.tryTx(writeOrigin)
    try {
      return this.files.read(this.shopFile)
    } finally {
      this.tryTx(removeOrigin)
    }
  }

  /** The name of the shop whose backup this is, when it is not the one on this device. */
  otherShopIn(bytes: Uint8Array): string | undefined {
    const name = `backup-${this.source.newUid()}.db`
    try {
      this.files.write(name, bytes)
      const theirs = this.withFile(name, ownerOf)
      const ours = ownerOf(this.database)
      return theirs && ours && !sameName(theirs.email, ours.email) ? theirs.shopName : undefined
    } catch {
      // The restore will say what is wrong with the file.
      return undefined
    } finally {
      this.drop(name)
    }
  }

  /** Puts a backup in the place of the shop's data, or gives the reason why not. */
  restoreFile(bytes: Uint8Array): string | undefined {
    const restored = `shop-${this.source.newUid()}.db`
    try {
      const problem = checkBackupFile(this.files, restored, bytes)
      if (problem) return this.dropped(restored, problem)
    } catch (error) {
      return this.dropped(restored, `Restore failed: ${errorText(error)}`)
    }
    const lastChange = this.keepNumbers()
    const keepAccount = this.ownAccount()
    const replaced = this.shopFile
    this.close()
    try {
      this.opened = this.openShop(restored)
      this.switchTo(restored, lastChange, keepAccount)
    } catch (error) {
      this.close()
      return this.dropped(restored, `Restore failed: ${errorText(error)}`)
    }
    this.files.remove(replaced)
    return undefined
  }

  /**
   * Leaves a damaged shop in its file and begins an empty one. After the next sign-in it is filled from the server or the
   * Main device, like that of a new computer.
   */
  beginEmpty(): void {
    const name = `shop-${this.source.newUid()}.db`
    this.close()
    this.opened = this.openShop(name)
    inTransaction(this.database, () => {
      const tx = new Tx(this.database, this.source, this.families)
      emptyShop(tx)
      becomeNewDevice(tx)
      this.database.exec("DELETE FROM prefs.preferences WHERE key GLOB 'auth_session_*' OR key GLOB 'lan_session_*'")
      this.database.all('INSERT INTO prefs.shop_file (name) VALUES (?)', name)
    })
    this.shopFile = name
  }

  hasFiles(): boolean {
    try {
      return this.files.read(preferencesFile).length > 0
    } catch {
      return false
    }
  }

  close(): void {
    this.opened?.close()
    this.opened = undefined
  }

  /** Tries to open the database again after a failure, whose cause may be gone. */
  private get database(): Sqlite {
    this.opened ??= this.openCurrent()
    return this.opened
  }

  /** For work that an export can do without: a full disk must not prevent a copy. */
  private tryTx(work: (tx: Tx) => void): void {
    try {
      inTransaction(this.database, () => work(new Tx(this.database, this.source, this.families)))
    } catch (error) {
      console.warn(`Backup without its origin: ${errorText(error)}`)
    }
  }

  /** Saves the bill sequence, so that no number is reused after a restore. Returns the last outbox id, if it can be read. */
  private keepNumbers(): number | undefined {
    try {
      inTransaction(this.database, () => keepBillSequence(new Tx(this.database, this.source, this.families)))
      const sql = "SELECT seq FROM sqlite_sequence WHERE name = 'pending_sync'"
      return this.database.all<{ seq: number }>(sql)[0]?.seq ?? 0
    } catch {
      // The current file may be damaged; the restore must go on anyway.
      return undefined
    }
  }

  /** Who the account is stays, whatever the backup says, and who gets in: its kind of business was chosen once. */
  private ownAccount(): ((restored: Tx) => void) | undefined {
    try {
      const tx = new Tx(this.database, this.source, this.families)
      const [profile, keepLogins] = [tx.getDoc('profile', 'main'), keptLogins(tx)]
      return (restored) => {
        if (profile) restored.putDoc(profile)
        keepLogins(restored)
      }
    } catch {
      return undefined
    }
  }

  /**
   * Damaged preferences count as lost: the shop opens with the usual settings, and its owner signs in again. The shop's files
   * are named anew, because the next start clears away those without a name. The first one is the oldest.
   */
  private replaceLostPreferences(): void {
    const names = this.files.names()
    if (names.length === 0 || (names.includes(preferencesFile) && isWhole(this.files, preferencesFile))) return
    this.files.remove(preferencesFile)
    const left = this.files.names().filter((name) => name !== firstShopFile)
    this.withPreferences((preferences) => {
      for (const name of [firstShopFile, ...left]) preferences.all('INSERT INTO shop_file (name) VALUES (?)', name)
    })
  }

  /** The files that the preferences name: the shop's, and behind it damaged ones that were left. */
  private shopFiles(): string[] {
    const sql = 'SELECT name FROM shop_file ORDER BY rowid DESC'
    return this.withPreferences((preferences) => preferences.all<{ name: string }>(sql)).map(({ name }) => name)
  }

  /**
   * A file that is gone or empty where an account had its data is damage like any other. As a new shop it would never ask the
   * server for what was there.
   */
  private openCurrent(): Sqlite {
    const isEmpty = this.withFile(this.shopFile, (shop) => shop.all('SELECT 1 FROM sqlite_master LIMIT 1').length === 0)
    const ownerSql = "SELECT 1 FROM preferences WHERE key = 'data_owner'"
    if (isEmpty && this.withPreferences((preferences) => preferences.all(ownerSql)).length > 0)
      throw storageProblem('damaged')
    return this.openShop(this.shopFile)
  }

  private openShop(name: string): Sqlite {
    const database = this.files.open(name)
    try {
      // In KiB. With SQLite's own 2 MB a busy shop's indexes would be read again for each sale.
      database.exec('PRAGMA cache_size = -16384')
      prepareSchema(database)
      prepareTallies(database, this.families)
      prepareLookups(database, this.families)
      this.files.attach(database, preferencesFile, 'prefs')
      return database
    } catch (error) {
      database.close()
      throw error
    }
  }

  private withPreferences<T>(work: (preferences: Sqlite) => T): T {
    return this.withFile(preferencesFile, (preferences) => {
      preferences.exec(createPreferences)
      return work(preferences)
    })
  }

  private withFile<T>(name: string, work: (file: Sqlite) => T): T {
    const file = this.files.open(name)
    try {
      return work(file)
    } finally {
      file.close()
    }
  }

  /** Makes the restored file the current one and marks it as still to be synced, in one transaction. */
  private switchTo(name: string, lastChange: number | undefined, keepAccount?: (restored: Tx) => void): void {
    inTransaction(this.database, () => {
      // Servers tell by these numbers which of a device's changes is the newer one.
      const counter = "FROM sqlite_sequence WHERE name = 'pending_sync'"
      const own = this.database.all<{ seq: number }>(`SELECT seq ${counter}`)[0]?.seq ?? 0
      this.database.exec(`DELETE ${counter}`)
      this.database.all(
        "INSERT INTO sqlite_sequence (name, seq) VALUES ('pending_sync', ?)",
        Math.max(own, lastChange ?? 0),
      )
      this.database.exec('DELETE FROM prefs.shop_file')
      this.database.all('INSERT INTO prefs.shop_file (name) VALUES (?)', name)
      this.database.exec("REPLACE INTO prefs.preferences (key, value) VALUES ('needs_restore_reconcile', 'true')")
      // The sync cursors belong to the replaced data.
      this.database.exec("DELETE FROM prefs.preferences WHERE key GLOB 'srv_mark_*'")
      const tx = new Tx(this.database, this.source, this.families)
      adoptOrigin(tx)
      if (lastChange === undefined) becomeNewDevice(tx)
      keepAccount?.(tx)
    })
    this.shopFile = name
  }

  private dropped(file: string, problem: string): string {
    this.drop(file)
    return problem
  }

  private drop(file: string): void {
    try {
      this.files.remove(file)
    } catch {
      // The next start clears it away.
    }
  }
}
