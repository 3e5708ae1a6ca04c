import { isDocumentId } from '../../database/documents/collections.ts'
import type { Calls } from '../../database/operations.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import { asMarks, marksText } from '../marks.ts'
import type { MissingRequest, SyncWrite } from '../protocol.ts'
import { sumsOf } from '../syncedRecords.ts'
import { editedOf } from './ownMarks.ts'
import { sendInParts } from './sendInParts.ts'
import type { nextUploadBatch, UploadKind } from './syncUpload.ts'

/**
 * Uploads this device's records and documents as `UploadKind` describes; what waits in the outbox comes
 * after it. An upload that fails goes on at the next call.
 *
 * `since` is the revision of a target that was empty. When nobody else changed anything there meanwhile, the answer is
 * its revision at the end: there is nothing to be read up to that one.
 */
export async function fullPush(
  db: Calls<{ nextUploadBatch: typeof nextUploadBatch }>,
  ask: ApiClient,
  syncUser: string,
  wanted: UploadKind,
  since = Number.NaN,
): Promise<number | undefined> {
  let rev = since
  for (let batch = await db.nextUploadBatch(syncUser, wanted, false); batch; ) {
    const { opKey, kind, fresh } = batch
    // One key that no receiver takes would have the whole batch refused.
    const valid = batch.writes.filter(({ id }) => isDocumentId(id))
    const writes = kind === 'missing' ? await missingOf(ask, valid) : kind === 'first' ? valid.map(asAddition) : valid
    if (writes.length > 0) {
      const answers = await sendInParts({ opKey, writes, fresh }, (body) => ask('commit', { body }))
      const isAsHere = answers.every(({ kept }) => kept === undefined) && answers.at(-1)!.rev === rev + writes.length
      rev = isAsHere ? rev + writes.length : Number.NaN
    }
    batch = await db.nextUploadBatch(syncUser, kind, true)
  }
  return Number.isNaN(rev) ? undefined : rev
}

/** Of a record that the target has, what may be later here or missing there. */
function joined({ col, id, set = {}, marks, joins }: SyncWrite): SyncWrite[] {
  const { totals, edits } = asMarks(marks)
  if (!joins || !marksText({ totals, edits })) return []
  const figures = sumsOf(col).map((name) => [name, set[name]])
  const fields = { uid: id, ...editedOf(set, edits), ...Object.fromEntries(figures) }
  return [{ col, id, set: fields, marks, joins, onlyIfMissing: true }]
}

/** Somebody else may have begun to fill the same target. */
const asAddition = (write: SyncWrite): SyncWrite => ({ ...write, onlyIfMissing: true })

async function missingOf(ask: ApiClient, writes: SyncWrite[]): Promise<SyncWrite[]> {
  const body: MissingRequest = { ids: writes.map(({ col, id }) => [col, id]) }
  try {
    const { missing } = await ask('missing', { body })
    const numbers = new Set(Array.isArray(missing) ? missing : [])
    return writes.flatMap((write, number) => (numbers.has(number) ? asAddition(write) : joined(write)))
  } catch (error) {
    // An old server cannot say, and to send it everything in vain would take too long.
    if (error instanceof ApiError && error.isUnknownAction) return []
    throw error
  }
}
