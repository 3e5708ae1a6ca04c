import { existsSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { openNodeSqlite } from '#core/database/files/nodeFiles.ts'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { isDamage } from '#core/database/files/storageProblem.ts'
import { takeOver } from './takeOver.ts'

/** For damage that SQLite itself does not see. */
export const damageOf = (what: string): Error => Object.assign(new Error(`${what}: damaged`), { errcode: 11 })

const noteOf = (path: string) => `${path}.damaged`

/** For damage that shows only later, while records are read: the next opening begins anew. */
export const noteDamage = (path: string): void => writeFileSync(noteOf(path), '')

/** What SQLite keeps beside a database. */
const besides = ['-wal', '-shm']

function setAside(path: string): void {
  let count = 1
  while (existsSync(`${path}.damaged${count}`)) count++
  const aside = `${path}.damaged${count}`
  for (const part of ['', ...besides]) if (existsSync(path + part)) renameSync(path + part, aside + part)
  console.error(`A damaged database was set aside as ${aside}`)
}

/** Copies rows, as `takeOver` does, out of the damaged database. */
export type Take = (rows: string) => boolean

/**
 * Opens a database whose content the shop's devices have too. A damaged one is set aside, and they fill the new one again;
 * `salvage` takes over before what can still be read.
 */
export function openOrBeginAnew(
  path: string,
  prepare: (database: Sqlite) => void,
  salvage: (database: Sqlite, take: Take) => void,
): Sqlite {
  const open = (file = path) => {
    const database = openNodeSqlite(file)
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
    noteDamage(path)
  }
  // If this is interrupted, or the disk is full, the next opening does it again: the note goes last.
  const next = `${path}.new`
  const removeNext = () => {
    for (const part of ['', ...besides]) rmSync(next + part, { force: true })
  }
  if (existsSync(path)) {
    removeNext()
    const database = open(next)
    let isDone = false
    try {
      salvage(database, (rows) => takeOver(database, path, rows))
      isDone = true
    } finally {
      database.close()
      // the shop itself needs the room
      if (!isDone) removeNext()
    }
    setAside(path)
  }
  for (const part of besides) rmSync(path + part, { force: true })
  if (existsSync(next)) renameSync(next, path)
  rmSync(noteOf(path), { force: true })
  return open()
}
