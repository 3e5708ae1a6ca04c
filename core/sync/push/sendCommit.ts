import { type Fields, isDocCollection } from '../../database/documents/collections.ts'
import { ApiError } from '../client/ApiError.ts'
import { missingDocument, type SyncWrite } from '../protocol.ts'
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

/**
 * Whether a batch was refused because the server is older than its collection. The refusal is the same as for one bad
 * document, so the server is asked for the collection itself.
 */
export async function lacksCollection(
  call: ApiCall,
  refusal: ApiError,
  [write]: readonly SyncWrite[],
): Promise<boolean> {
  if (refusal.code !== 400 || !isDocCollection(write?.col)) return false
  const query = { col: write.col, since: String(Number.MAX_SAFE_INTEGER), limit: '1' }
  return call('pull', { query }).then(
    () => false,
    (error) => error instanceof ApiError && error.code === 400,
  )
}
