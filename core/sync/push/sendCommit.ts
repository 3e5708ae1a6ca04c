import { ApiError } from '../client/ApiError.ts'
import { type Fields, missingDocument, type SyncWrite } from '../protocol.ts'
import type { ApiCall } from '../pull/fetchChanges.ts'

/**
 * Commits one batch. Edits go with their changed keys only; when the receiver lacks a document, the batch is sent again
 * with the whole documents from `baseOf`.
 */
export async function sendCommit(
  call: ApiCall,
  opKey: string,
  writes: readonly SyncWrite[],
  baseOf: (write: SyncWrite) => Fields | undefined,
): Promise<Fields> {
  try {
    return await call('commit', { body: { opKey, writes: writes.map(({ base: _base, ...write }) => write) } })
  } catch (error) {
    if (!(error instanceof ApiError && error.error === missingDocument)) throw error
    const withBases = writes.map((write) => (write.edit ? { ...write, base: baseOf(write) } : write))
    return call('commit', { body: { opKey, writes: withBases } })
  }
}
