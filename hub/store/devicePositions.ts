import { ApiError } from '#core/sync/client/ApiError.ts'
import { readPosition, rolledBack } from '#core/sync/position.ts'
import type { ApiCall } from '#core/sync/pull/fetchChanges.ts'
import type { HubStore } from './HubStore.ts'

/*
 * A device that comes to the Main device from the internet server may have seen more there than the Main device has, and
 * may not go there again. It reports its position, and the Main device finds out for it whether the server was put back or set up
 * anew.
 */

export function noteDevicePosition({ database }: HubStore, reported: unknown): void {
  const position = readPosition(reported)
  if (!position || position.store.length > 100) return
  const { store, rev, at } = position
  database.all('INSERT OR IGNORE INTO device_positions (position) VALUES (?)', JSON.stringify({ store, rev, at }))
}

export const uncheckedPositions = ({ database }: HubStore): string[] =>
  database
    .all<{ position: string }>('SELECT position FROM device_positions WHERE NOT checked')
    .map((row) => row.position)

/** Call it after a complete download: a position that still holds then is covered by the Main device's own. */
export async function checkPositions(store: HubStore, call: ApiCall, positions: readonly string[]): Promise<void> {
  for (const position of positions) {
    try {
      await call('sync', { body: { rev: 0, cursors: {}, position: JSON.parse(position) } })
    } catch (error) {
      if (!(error instanceof ApiError && error.error === rolledBack)) throw error
      store.nextGeneration()
    }
    store.database.all('UPDATE device_positions SET checked = 1 WHERE position = ?', position)
  }
}
