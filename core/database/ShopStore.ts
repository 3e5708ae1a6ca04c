import type { RecordTable } from '../records/recordTable.ts'
import { Refusal } from './refusal.ts'
import { generalTables, prepareSchema } from './schema.ts'
import { type DatabaseFiles, inTransaction, type Sqlite } from './sqlite.ts'
import { type Changes, type Source, systemSource, Tx, tableAsJson } from './Tx.ts'

/** One press of the user: a plain function over a transaction. It waits for nothing. */
// biome-ignore lint/suspicious/noExplicitAny: an operation takes whatever its callers hand it
export type Operation = (tx: Tx, ...args: any[]) => unknown
export type Operations = Record<string, Operation>

export interface Done {
  result: unknown
  changes: Changes
}

const preferencesFile = 'preferences.db'
const firstShopFile = 'shop.db'

/** The shop's data on one device: the open database with the preferences beside it, and the operations on them. */
export class ShopStore {
  private database: Sqlite
  private readonly files: DatabaseFiles
  private readonly operations: Operations
  private readonly source: Source

  constructor(files: DatabaseFiles, operations: Operations, source: Source = systemSource) {
    this.files = files
    this.operations = operations
    this.source = source
    this.database = this.open(currentFile(files))
  }

  /** Runs one operation in one transaction; a refusal undoes it and is its answer. */
  run(name: string, args: readonly unknown[]): Done {
    const operation = this.operations[name]
    if (!operation) throw new Error(`There is no operation named ${name}.`)
    const tx = new Tx(this.database, this.source)
    try {
      const result = inTransaction(this.database, () => operation(tx, ...args))
      return { result, changes: tx.changes() }
    } catch (error) {
      if (error instanceof Refusal) return { result: error.answer, changes: { rows: [], again: [], queued: false } }
      throw error
    }
  }

  /** Records of a table after the given id, as JSON text; `docs` and `preferences` come by their row numbers. */
  readTable(name: string, after: number, limit: number): string {
    if (name === 'docs') return docsAsJson(this.database, after, limit)
    if (name === 'preferences') return preferencesAsJson(this.database)
    const table = generalTables.find((table) => table.name === name)
    if (!table) throw new Error(`There is no table named ${name}.`)
    return tableAsJson(this.database, table as RecordTable, after, limit)
  }

  /** The whole database file. */
  exportFile(): Uint8Array {
    return this.files.read(currentFile(this.files))
  }

  close(): void {
    this.database.close()
  }

  private open(name: string): Sqlite {
    const database = this.files.open(name)
    try {
      prepareSchema(database)
      this.files.attach(database, preferencesFile, 'prefs')
      database.exec(createPreferences('prefs.'))
      return database
    } catch (error) {
      database.close()
      throw error
    }
  }
}

const createPreferences = (schema = '') =>
  `CREATE TABLE IF NOT EXISTS ${schema}preferences (key TEXT PRIMARY KEY NOT NULL, value TEXT NOT NULL) WITHOUT ROWID`

/** The file that holds the shop's data now; a restore writes a new one and then changes this name. */
function currentFile(_files: DatabaseFiles): string {
  return firstShopFile
}

function docsAsJson(database: Sqlite, after: number, limit: number): string {
  const sql = `SELECT json_group_array(json_object('row', rowid, 'collection', col, 'uid', uid, 'updatedAt', updatedAt,
    'data', CASE WHEN json_valid(data) THEN json(data) ELSE json('{}') END)) AS rows
    FROM (SELECT rowid, * FROM docs WHERE rowid > ? ORDER BY rowid LIMIT ?)`
  return database.all<{ rows: string }>(sql, after, limit)[0].rows
}

function preferencesAsJson(database: Sqlite): string {
  const sql = 'SELECT json_group_object(key, json(value)) AS preferences FROM prefs.preferences'
  return database.all<{ preferences: string }>(sql)[0].preferences
}
