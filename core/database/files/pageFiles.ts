import sqlite3InitModule, { type Database, type PreparedStatement, type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { SqlValue } from '../recordTable.ts'
import type { DatabaseFiles, Sqlite } from './sqlite.ts'
import { isDamageCode, storageProblem } from './storageProblem.ts'

const lockName = 'tallivo-shop-data'
/** A page that is just being reloaded lets go of its files a moment later. */
const longestHandOver = 5_000

type Pool = Awaited<ReturnType<typeof installPool>>

/** Kept when the shop fails to open: a second attempt would otherwise be blocked by our own lock and files. */
let hasLock = false
let pool: Pool | undefined
let sqlite3: Sqlite3Static

/** Database files in the page's own storage. Only one page at a time may have them. */
export async function pageFiles(): Promise<DatabaseFiles> {
  if (!isSecureContext) throw storageProblem('notSecure')
  if (!hasLock) await takeLock()
  return filesIn(await openPool())
}

function filesIn(pool: Pool): DatabaseFiles {
  return {
    open: (name) => wrap(new pool.OpfsSAHPoolDb(path(name))),
    attach: (database, name, schema) => {
      database.exec(`ATTACH '${path(name)}' AS ${schema}`)
      for (const file of ['main', schema]) keepJournal(database, file)
    },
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
      for (const file of [path(name), `${path(name)}-journal`]) pool.unlink(file)
    },
  }
}

const path = (name: string) => `/${name}`

/**
 * Nobody else has the files, so SQLite may keep its lock, and with it one journal file. Making and deleting a journal
 * costs the browser more than the rest of a small commit.
 */
const keepJournal = (database: Sqlite, schema: string) =>
  database.exec(`PRAGMA ${schema}.locking_mode = EXCLUSIVE; PRAGMA ${schema}.journal_size_limit = 4000000`)

async function takeLock(): Promise<void> {
  const taken = await new Promise<boolean>((resolve) => {
    navigator.locks
      .request(lockName, { signal: AbortSignal.timeout(longestHandOver) }, () => {
        resolve(true)
        return new Promise(() => {})
      })
      .catch(() => resolve(false))
  })
  if (taken) hasLock = true
  else if (await isLocked()) throw storageProblem('busy')
  // a busy computer had not even answered
  else await takeLock()
}

const isLocked = async () => (await navigator.locks.query()).held!.some(({ name }) => name === lockName)

async function installPool() {
  sqlite3 = await sqlite3InitModule()
  // Without `preserveOnInitFailure`, one file that is locked for a moment makes the pool delete all files.
  return sqlite3.installOpfsSAHPoolVfs({ name: 'tallivo', preserveOnInitFailure: true })
}

/** With a full disk Chromium finds its own folder in an unexpected state. */
const diskErrors = ['QuotaExceededError', 'InvalidStateError']

async function openPool() {
  try {
    pool ??= await installPool()
    // With fewer, a commit can fail while a backup is being restored.
    await pool.reserveMinimumCapacity(16)
    return pool
  } catch (error) {
    throw storageProblem(diskErrors.includes((error as Error).name) ? 'full' : 'refused', error)
  }
}

const encoder = new TextEncoder()

/** A call of the encoder costs more than copying a key or a name letter by letter. */
const shortText = 100

/** Writes the text as UTF-8 and gives the number of its bytes. */
function encodeAt(heap: Uint8Array, address: number, text: string): number {
  let at = 0
  if (text.length <= shortText)
    for (; at < text.length && text.charCodeAt(at) < 0x80; at++) heap[address + at] = text.charCodeAt(at)
  return at === text.length ? at : encoder.encodeInto(text, heap.subarray(address)).written
}

/** Encodes straight into SQLite's memory. The library makes a buffer for each text, which is a fifth of a bulk write. */
function bindText(statement: PreparedStatement, place: number, text: string): void {
  const { wasm, capi } = sqlite3
  // UTF-8 needs at most three bytes for a character; an empty text needs an address too
  const address = wasm.alloc(text.length * 3 + 1)
  const written = encodeAt(wasm.heap8u(), address, text)
  const code = wasm.exports.sqlite3_bind_text(statement.pointer, place, address, written, capi.SQLITE_WASM_DEALLOC)
  if (code !== capi.SQLITE_OK) throw new sqlite3.SQLite3Error(code)
}

/** The library's checks and conversions around this call take many times as long as the call. */
function bindInteger(statement: PreparedStatement, place: number, integer: number): void {
  const code = sqlite3.wasm.exports.sqlite3_bind_int64(statement.pointer, place, BigInt(integer))
  if (code !== sqlite3.capi.SQLITE_OK) throw new sqlite3.SQLite3Error(code)
}

/** The library copies bytes twice, and fresh memory is most of what reading the history costs. */
function columnValue(statement: PreparedStatement, column: number): unknown {
  const { wasm, capi } = sqlite3
  const pointer = statement.pointer!
  if (wasm.exports.sqlite3_column_type(pointer, column) !== capi.SQLITE_BLOB) return statement.get(column)
  const address = Number(capi.sqlite3_column_blob(pointer, column))
  return wasm.heap8u().slice(address, address + capi.sqlite3_column_bytes(pointer, column))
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
    for (let column = 0; column < names.length; column++) row[names[column]] = columnValue(statement, column)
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
          for (const [at, value] of params.entries()) {
            if (typeof value === 'string') bindText(statement, at + 1, value)
            else if (typeof value === 'number' && Number.isSafeInteger(value)) bindInteger(statement, at + 1, value)
            else statement.bind(at + 1, value)
          }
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

function explained(error: unknown): unknown {
  const code = ((error as { resultCode?: number }).resultCode ?? 0) & 0xff
  if (isDamageCode(code)) return storageProblem('damaged', error)
  return diskProblems.includes(code) ? storageProblem('full', error) : error
}
