import sqlite3InitModule, { type BindableValue, type Database, type PreparedStatement } from '@sqlite.org/sqlite-wasm'
import type { SqlValue } from '../recordTable.ts'
import type { DatabaseFiles, Sqlite } from './sqlite.ts'
import { storageProblem } from './storageProblem.ts'

const lockName = 'tallivo-shop-data'
/** A page that is just being reloaded lets go of its files a moment later. */
const longestHandOver = 5_000

type Pool = Awaited<ReturnType<typeof installPool>>

/** Kept when the shop fails to open: a second attempt would otherwise be blocked by our own lock and files. */
let hasLock = false
let pool: Pool | undefined

/** Database files in the page's own storage. Only one page at a time may have them. */
export async function pageFiles(): Promise<DatabaseFiles> {
  if (!hasLock) await takeLock()
  return filesIn(await openPool())
}

function filesIn(pool: Pool): DatabaseFiles {
  return {
    open: (name) => wrap(new pool.OpfsSAHPoolDb(path(name))),
    attach: (database, name, schema) => database.exec(`ATTACH '${path(name)}' AS ${schema}`),
    names: () =>
      pool
        .getFileNames()
        .map((name) => name.slice(1))
        .filter((name) => name.endsWith('.db')),
    read: (name) => pool.exportFile(path(name)),
    write: (name, bytes) => {
      pool.importDb(path(name), bytes)
    },
    remove: (name) => {
      pool.unlink(path(name))
    },
  }
}

const path = (name: string) => `/${name}`

async function takeLock(): Promise<void> {
  const taken = await new Promise<boolean>((resolve) => {
    navigator.locks
      .request(lockName, { signal: AbortSignal.timeout(longestHandOver) }, () => {
        resolve(true)
        return new Promise(() => {})
      })
      .catch(() => resolve(false))
  })
  if (!taken) throw storageProblem('busy')
  hasLock = true
}

async function installPool() {
  const sqlite3 = await sqlite3InitModule()
  // Without `preserveOnInitFailure`, one file that is locked for a moment makes the pool delete all files.
  return sqlite3.installOpfsSAHPoolVfs({ name: 'tallivo', preserveOnInitFailure: true })
}

async function openPool() {
  try {
    pool ??= await installPool()
    // With fewer, a commit can fail while a backup is being restored.
    await pool.reserveMinimumCapacity(16)
    return pool
  } catch (error) {
    throw storageProblem((error as Error).name === 'QuotaExceededError' ? 'full' : 'refused', error)
  }
}

function wrap(database: Database): Sqlite {
  const statements = new Map<string, PreparedStatement>()
  const prepare = (sql: string) => {
    const known = statements.get(sql)
    if (known) return known
    const statement = database.prepare(sql)
    statements.set(sql, statement)
    return statement
  }
  // Asking SQLite for the names of the columns again with every row takes longer than reading the values.
  const columnNames = new Map<PreparedStatement, string[]>()
  const rowOf = (statement: PreparedStatement) => {
    const names = columnNames.get(statement) ?? statement.getColumnNames()
    columnNames.set(statement, names)
    const row: Record<string, unknown> = {}
    for (let column = 0; column < names.length; column++) row[names[column]] = statement.get(column)
    return row
  }
  const guarded = <T>(work: () => T): T => {
    try {
      return work()
    } catch (error) {
      throw explained(error)
    }
  }
  return {
    all: <T>(sql: string, ...params: SqlValue[]) =>
      guarded(() => {
        const statement = prepare(sql)
        try {
          if (params.length > 0) statement.bind(params as BindableValue[])
          const rows: T[] = []
          while (statement.step()) rows.push(rowOf(statement) as T)
          return rows
        } finally {
          statement.reset(true)
        }
      }),
    exec: (sql) => {
      // it may change the tables
      columnNames.clear()
      guarded(() => database.exec(sql))
    },
    close: () => {
      for (const statement of statements.values()) statement.finalize()
      database.close()
    },
  }
}

/** SQLITE_FULL and SQLITE_IOERR; a browser reports full storage as the second. */
const diskProblems = [13, 10]
/** SQLITE_CORRUPT and SQLITE_NOTADB */
const damages = [11, 26]

function explained(error: unknown): unknown {
  const code = ((error as { resultCode?: number }).resultCode ?? 0) & 0xff
  if (damages.includes(code)) return storageProblem('damaged', error)
  return diskProblems.includes(code) ? storageProblem('full', error) : error
}
