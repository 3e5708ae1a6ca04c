import { openNodeSqlite } from '#core/database/files/nodeFiles.ts'
import { inTransaction, type Row, type Sqlite } from '#core/database/files/sqlite.ts'

/** SQLITE_FULL: what could not be written now must not count as lost. */
export const isFull = (error: unknown) => (Object(error).errcode & 0xff) === 13

/**
 * Copies a table, or those of its rows that are described behind its name, from another file, as far as they can still be
 * read. Tells whether that was all of them.
 */
export function takeOver(database: Sqlite, path: string, rows: string): boolean {
  const [table] = rows.split(' ')
  try {
    database.all('ATTACH ? AS damaged', path)
    database.exec(`INSERT OR REPLACE INTO main.${table} SELECT * FROM damaged.${rows}`)
    return true
  } catch (error) {
    if (isFull(error)) throw error
    console.error(`Some of ${table} in the damaged database is lost: ${(error as Error).message}`)
  } finally {
    try {
      database.exec('DETACH damaged')
    } catch {
      // it could not even be attached
    }
  }
  const damaged = openNodeSqlite(path)
  try {
    inTransaction(database, () => copySingly(database, damaged, rows))
  } finally {
    damaged.close()
  }
  return false
}

/** Row by row, past those that lie on a damaged page. */
function copySingly(database: Sqlite, damaged: Sqlite, rows: string): void {
  const [table] = rows.split(' ')
  const readOne = `SELECT * FROM ${rows} ${rows === table ? 'WHERE' : 'AND'} rowid = ?`
  const find = (from: number) => {
    const sql = `SELECT rowid AS id FROM ${table} WHERE rowid >= ? ORDER BY rowid LIMIT 1`
    const id = damaged.all<{ id: number }>(sql, from)[0]?.id
    if (id !== undefined && id < from) throw new Error('Out of order.')
    return id
  }
  for (let id = nextReadable(find, 0); id !== undefined; id = nextReadable(find, id + 1)) {
    try {
      for (const row of damaged.all<Row>(readOne, id)) {
        const names = Object.keys(row)
        const sql = `INSERT OR REPLACE INTO ${table} (${names}) VALUES (${names.map(() => '?')})`
        database.all(sql, ...Object.values(row))
      }
    } catch (error) {
      if (isFull(error)) throw error
    }
  }
}

/** What `find` gives from this place on, or from the nearest one behind it at which it does not fail. */
function nextReadable(find: (from: number) => number | undefined, from: number): number | undefined {
  const fails = (place: number) => {
    try {
      find(place)
      return false
    } catch {
      return true
    }
  }
  let failed = from - 1
  let step = 1
  while (fails(failed + step)) {
    failed += step
    step *= 2
    if (failed > Number.MAX_SAFE_INTEGER / 4) return undefined
  }
  while (step > 1) {
    const half = Math.floor(step / 2)
    if (fails(failed + half)) {
      failed += half
      step -= half
    } else step = half
  }
  return find(failed + 1)
}
