import { existsSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { openNodeSqlite } from '#core/database/files/nodeFiles.ts'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { isDamage } from '#core/database/files/storageProblem.ts'

/** For damage that SQLite itself does not see. */
export const damageOf = (what: string): Error => Object.assign(new Error(`${what}: damaged`), { errcode: 11 })

const noteOf = (path: string) => `${path}.damaged`

/** For damage that shows only later, while records are read: the next opening begins anew. */
export const noteDamage = (path: string): void => writeFileSync(noteOf(path), '')

/** Answers the new name. */
function setAside(path: string): string {
  let count = 1
  while (existsSync(`${path}.damaged${count}`)) count++
  const aside = `${path}.damaged${count}`
  for (const part of ['', '-wal', '-shm']) if (existsSync(path + part)) renameSync(path + part, aside + part)
  console.error(`A damaged database was set aside as ${aside}`)
  return aside
}

/**
 * Opens a database whose content the shop's devices have too. A damaged one is set aside, and they fill the new one again;
 * the tables or rows in `keep` are taken over as far as they can still be read.
 */
export function openOrBeginAnew(path: string, prepare: (database: Sqlite) => void, keep: readonly string[]): Sqlite {
  const open = () => {
    const database = openNodeSqlite(path)
    try {
      prepare(database)
      return database
    } catch (error) {
      database.close()
      throw error
    }
  }
  try {
    if (!existsSync(noteOf(path))) return open()
  } catch (error) {
    if (!isDamage(error)) throw error
  }
  const aside = setAside(path)
  rmSync(noteOf(path), { force: true })
  const database = open()
  for (const rows of keep) takeOver(database, aside, rows)
  return database
}

/** Copies a table, or those of its rows that are described behind its name, from another file. */
export function takeOver(database: Sqlite, path: string, rows: string): void {
  const [table] = rows.split(' ')
  try {
    database.all('ATTACH ? AS damaged', path)
    database.exec(`INSERT OR REPLACE INTO main.${table} SELECT * FROM damaged.${rows}`)
  } catch (error) {
    console.error(`${table} of the damaged database is lost: ${(error as Error).message}`)
  }
  try {
    database.exec('DETACH damaged')
  } catch {
    // it could not even be attached
  }
}
