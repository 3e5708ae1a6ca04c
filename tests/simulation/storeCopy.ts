import type { Row } from '#core/database/files/sqlite.ts'
import type { HubStore } from '#hub/store/HubStore.ts'

/** All rows of a store by table: what a nightly copy of its file holds. */
export type StoreCopy = Map<string, Row[]>

export function copyStore({ database }: HubStore): StoreCopy {
  const tables = database.all<{ name: string }>("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name")
  return new Map(tables.map(({ name }) => [name, database.all(`SELECT * FROM ${name}`)]))
}

export function putBack(store: HubStore, copy: StoreCopy): void {
  store.tx(() => {
    for (const [table, rows] of copy) {
      store.database.all(`DELETE FROM ${table}`)
      for (const row of rows) {
        const values = Object.values(row)
        store.database.all(`INSERT INTO ${table} (${Object.keys(row)}) VALUES (${values.map(() => '?')})`, ...values)
      }
    }
  })
}
