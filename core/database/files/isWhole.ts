import type { DatabaseFiles, Sqlite } from './sqlite.ts'
import { isDamage } from './storageProblem.ts'

export const isSound = (database: Sqlite): boolean =>
  database.all<{ quick_check: string }>('PRAGMA quick_check(1)')[0].quick_check === 'ok'

/** Reads every page of a file that is not open. */
export function isWhole(files: DatabaseFiles, name: string): boolean {
  let database: Sqlite | undefined
  try {
    database = files.open(name)
    return isSound(database)
  } catch (error) {
    if (isDamage(error)) return false
    throw error
  } finally {
    database?.close()
  }
}
