import type { Fields } from '../../database/documents/collections.ts'
import { ApiError } from '../client/ApiError.ts'
import { type CommitRequest, maxRequestBytes } from '../protocol.ts'

/**
 * Sends a batch, and one that is too large on its way in two halves, these again if need be. They are cut by count alone:
 * whenever it is sent again, each key stands for the same writes. Gives the answers.
 */
export async function sendInParts(
  batch: CommitRequest,
  send: (part: CommitRequest) => Promise<Fields>,
): Promise<Fields[]> {
  const { opKey, writes, fresh } = batch
  try {
    if (writes.length > 1 && byteLength(writes) > maxRequestBytes) throw new ApiError(413, 'too_large', '')
    return [await send(batch)]
  } catch (error) {
    if (!(error instanceof ApiError && error.code === 413 && writes.length > 1)) throw error
    const middle = Math.ceil(writes.length / 2)
    const first = await sendInParts({ opKey: `${opKey}:a`, writes: writes.slice(0, middle), fresh }, send)
    return [...first, ...(await sendInParts({ opKey: `${opKey}:b`, writes: writes.slice(middle) }, send))]
  }
}

const byteLength = (value: object) => new TextEncoder().encode(JSON.stringify(value)).length
