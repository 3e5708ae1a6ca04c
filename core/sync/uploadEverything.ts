import type { Calls } from '../database/DatabaseLink.ts'
import type { nextUploadBatch, UploadKind } from '../operations/syncUpload.ts'
import { ApiError } from './ApiError.ts'
import type { ApiClient } from './apiClient.ts'
import type { MissingRequest, SyncWrite } from './protocol.ts'

/**
 * Sends every record and document this device holds, or of them what the target lacks; what waits in the outbox comes
 * after it. An upload that fails goes on at the next call.
 */
export async function uploadEverything(
  db: Calls<{ nextUploadBatch: typeof nextUploadBatch }>,
  ask: ApiClient,
  syncUser: string,
  wanted: UploadKind,
): Promise<void> {
  for (let batch = await db.nextUploadBatch(syncUser, wanted, false); batch; ) {
    const { opKey, kind } = batch
    const writes = kind === 'missing' ? await missingOf(ask, batch.writes) : batch.writes
    if (writes.length > 0) await ask('commit', { body: { opKey, writes } })
    batch = await db.nextUploadBatch(syncUser, kind, true)
  }
}

async function missingOf(ask: ApiClient, writes: SyncWrite[]): Promise<SyncWrite[]> {
  const body: MissingRequest = { ids: writes.map(({ col, id }) => [col, id]) }
  try {
    const { missing } = await ask('missing', { body })
    const numbers = new Set(Array.isArray(missing) ? missing : [])
    return writes.filter((_, number) => numbers.has(number)).map((write) => ({ ...write, onlyIfMissing: true }))
  } catch (error) {
    // An old server cannot say, and to send it everything in vain would take too long.
    if (error instanceof ApiError && error.isUnknownAction) return []
    throw error
  }
}
