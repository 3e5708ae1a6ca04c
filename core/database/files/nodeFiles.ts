import { randomUUID } from 'node:crypto'
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync, type StatementSync } from 'node:sqlite'
import type { SqlValue } from '../recordTable.ts'
import type { DatabaseFiles, Sqlite } from './sqlite.ts'

/** SQLite in Node, with its statements kept ready. `:memory:` opens a database that lives in memory only. */
export function openNodeSqlite(path: string): Sqlite {
  const database = new DatabaseSync(path)
  const statements = new Map<string, StatementSync>()
  return {
    all<T>(sql: string, ...params: SqlValue[]) {
      let statement = statements.get(sql)
      if (!statement) {
        statement = database.prepare(sql)
        statements.set(sql, statement)
      }
      return statement.all(...params) as T[]
    },
    exec: (sql) => database.exec(sql),
    close: () => {
      if (database.isOpen) database.close()
    },
  }
}

/** Databases in memory by their names. One lives as long as a connection to it, so each is held open here. */
function memoryPaths(): (name: string) => string {
  const group = randomUUID()
  const held = new Map<string, DatabaseSync>()
  return (name) => {
    const path = `file:${group}-${name}?mode=memory&cache=shared`
    if (!held.has(name)) held.set(name, new DatabaseSync(path))
    return path
  }
}

/** Database files in a folder, or in memory when none is given. */
export function nodeFiles(folder?: string): DatabaseFiles {
  if (folder) mkdirSync(folder, { recursive: true })
  const path = folder ? (name: string) => join(folder, name) : memoryPaths()
  return {
    open: (name) => openNodeSqlite(path(name)),
    attach: (database, name, schema) => database.exec(`ATTACH '${path(name).replaceAll("'", "''")}' AS ${schema}`),
    names: () => (folder ? readdirSync(folder).filter((name) => name.endsWith('.db')) : []),
    read: (name) => new Uint8Array(readFileSync(path(name))),
    write: (name, bytes) => writeFileSync(path(name), bytes),
    remove: (name) => {
      for (const file of [path(name), `${path(name)}-journal`]) rmSync(file, { force: true })
    },
  }
}
