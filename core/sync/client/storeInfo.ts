import { collections } from '../../database/documents/collections.ts'
import type { SyncRequest } from '../protocol.ts'
import type { ApiCall } from '../pull/fetchChanges.ts'
import { ApiError } from './ApiError.ts'

export interface StoreInfo {
  /** identifies the store across runs */
  name?: string
  rev: number
  isEmpty: boolean
}

/** Asks a server about its store before anything is exchanged. Undefined when the server is too old to say. */
export async function fetchStoreInfo(call: ApiCall): Promise<StoreInfo | undefined> {
  const cursors = Object.fromEntries(collections.map((col) => [col, 0]))
  const body: SyncRequest = { rev: 0, cursors, limit: 1 }
  try {
    const { store, rev, cols } = await call('sync', { body })
    const name = typeof store === 'string' ? store : undefined
    return { name, rev: Number(rev), isEmpty: Object.keys(cols ?? {}).length === 0 }
  } catch (error) {
    if (error instanceof ApiError && error.isUnknownAction) return undefined
    throw error
  }
}
