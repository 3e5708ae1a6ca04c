import type { SqlValue } from '../recordTable.ts'

export type Row = Record<string, SqlValue>

/** One open SQLite connection, the same in the page's worker and in Node. */
export interface Sqlite {
  /** runs a statement and gives its rows */
  all<T = Row>(sql: string, ...params: SqlValue[]): T[]
  /** runs statements that take no values and give no rows */
  exec(sql: string): void
  close(): void
}

/** The database files of one device. A name is a bare file name. */
export interface DatabaseFiles {
  open(name: string): Sqlite
  /** makes a second file part of an open connection, so that both change in one transaction */
  attach(database: Sqlite, name: string, schema: string): void
  names(): string[]
  read(name: string): Uint8Array
  write(name: string, bytes: Uint8Array): void
  remove(name: string): void
}

export const userVersion = (database: Sqlite): number =>
  database.all<{ user_version: number }>('PRAGMA user_version')[0].user_version

/** Everything in the body is stored, or nothing. `DEFERRED` is only for a database that no other connection writes. */
export function inTransaction<T>(database: Sqlite, body: () => T, locking: 'IMMEDIATE' | 'DEFERRED' = 'IMMEDIATE'): T {
  database.exec(`BEGIN ${locking}`)
  try {
    const result = body()
    database.exec('COMMIT')
    return result
  } catch (error) {
    // A full disk may have ended the transaction already; the first error is the one that tells why.
    try {
      database.exec('ROLLBACK')
    } catch {}
    throw error
  }
}
