import { type Collection, type Cursors, collections, overallMark, type SyncWrite } from '../core/sync/protocol.ts'
import type { HubStore } from './HubStore.ts'

/*
 * How far a Main device has read the internet server, by collection. All that it remembers of that server begins alike,
 * so that it is forgotten together.
 */

const markKey = (col: Collection | typeof overallMark) => `cloud_mark_${col}` as const

export const cloudMark = (store: HubStore, col: Collection | typeof overallMark): number =>
  Number(store.meta(markKey(col)) ?? 0)

export function cloudMarks(store: HubStore): { rev: number; cursors: Cursors } {
  const cursors = Object.fromEntries(collections.map((col) => [col, cloudMark(store, col)]))
  return { rev: cloudMark(store, overallMark), cursors }
}

export function saveCloudMark(store: HubStore, col: Collection | typeof overallMark, mark: number): void {
  store.setMeta(markKey(col), mark)
}

/** The server left documents as they were that this store has changed: they are downloaded once more. */
export function readCloudAgain(store: HubStore, writes: SyncWrite[], since: number): void {
  const passed = [...new Set(writes.map((write) => write.col))].filter((col) => cloudMark(store, col) >= since)
  if (passed.length === 0) return
  store.tx(() => {
    for (const col of passed) saveCloudMark(store, col, Math.max(since - 1, 0))
    saveCloudMark(store, overallMark, 0)
  })
}

export function forgetCloud({ database }: HubStore): void {
  database.all(`DELETE FROM meta WHERE k LIKE 'cloud\\_%' ESCAPE '\\'`)
}
