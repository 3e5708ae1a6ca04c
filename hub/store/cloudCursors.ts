import { type Collection, collections } from '#core/database/documents/collections.ts'
import { type Cursors, revCursor, type SyncWrite } from '#core/sync/protocol.ts'
import type { HubStore } from './HubStore.ts'

/*
 * How far a Main device has read the internet server, by collection. All keys about that server share a prefix, so
 * that they are reset together.
 */

const cursorKey = (col: Collection | typeof revCursor) => `cloud_mark_${col}` as const

export const cloudCursor = (store: HubStore, col: Collection | typeof revCursor): number =>
  Number(store.meta(cursorKey(col)) ?? 0)

export function cloudCursors(store: HubStore): { rev: number; cursors: Cursors } {
  const cursors = Object.fromEntries(collections.map((col) => [col, cloudCursor(store, col)]))
  return { rev: cloudCursor(store, revCursor), cursors }
}

export function saveCloudCursor(store: HubStore, col: Collection | typeof revCursor, cursor: number): void {
  store.setMeta(cursorKey(col), cursor)
}

/** The server left documents as they were that this store has changed: they are downloaded once more. */
export function readCloudAgain(store: HubStore, writes: SyncWrite[], since: number): void {
  const passed = [...new Set(writes.map((write) => write.col))].filter((col) => cloudCursor(store, col) >= since)
  if (passed.length === 0) return
  store.tx(() => {
    for (const col of passed) saveCloudCursor(store, col, Math.max(since - 1, 0))
    saveCloudCursor(store, revCursor, 0)
  })
}

export function resetCloudState({ database }: HubStore): void {
  database.all(`DELETE FROM meta WHERE k LIKE 'cloud\\_%' ESCAPE '\\'`)
}
