import type { Calls } from '../../database/operations.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import { commitsOfChange } from './batchWrites.ts'
import { type BlockedDocs, block } from './blockedDocs.ts'
import { lacksCollection, sendCommit } from './sendCommit.ts'
import { sendInParts } from './sendInParts.ts'
import type { endSending, nextToSend, readyOutbox } from './syncPush.ts'

type PushOperations = { readyOutbox: typeof readyOutbox; nextToSend: typeof nextToSend; endSending: typeof endSending }

/** Shown while documents wait for a newer server. */
export const serverUpdateNeeded = 'Server update chahiye, purana server kuch records nahi leta'

/** After this many 402 or 403 answers in a row the account itself is blocked, so the run stops trying. */
const maxForbidden = 20
const isForbidden = ({ code }: ApiError) => code === 402 || code === 403

export interface PushResult {
  /** false when the target could not be reached or was busy: later changes were not tried */
  reached: boolean
  /** why the last change did not go through */
  error: string
}

/** Sends what waits in the outbox, oldest first, each change under a key of its own. */
export async function pushPending(db: Calls<PushOperations>, ask: ApiClient, syncUser: string): Promise<PushResult> {
  const blocked: BlockedDocs = {}
  let error = ''
  /** collections that the target is too old for */
  const held: string[] = []
  let forbidden = 0
  await db.readyOutbox()
  const nextAfter = (row: number) => db.nextToSend(row, blocked, held, syncUser)
  for (let next = await nextAfter(0); next; next = await nextAfter(next.row)) {
    const { row, opKey, writes } = next
    if (!opKey) {
      block(blocked, writes)
      continue
    }
    try {
      let isNew = true
      for (const commit of commitsOfChange(opKey, writes)) {
        const answers = await sendInParts(commit, (part) =>
          sendCommit(ask, part.opKey, part.writes, (write) => write.base),
        )
        isNew &&= answers.every(({ duplicate, kept }) => !duplicate && kept === undefined)
      }
      await db.endSending(row, 'SENT', '', { by: syncUser, age: writes[0].age ?? 0, isNew })
      forbidden = 0
    } catch (failure) {
      if (!(failure instanceof ApiError)) throw failure
      if (failure.endsRun) throw failure
      error = failure.message
      if (failure.isTemporary) {
        await db.endSending(row, 'NEW', error)
        return { reached: false, error }
      }
      console.warn(`Server rejected ${writes[0].col}/${writes[0].id}: ${failure.message}`)
      const isOldServer = await lacksCollection(ask, failure, writes)
      if (isOldServer) held.push(writes[0].col)
      await db.endSending(row, isOldServer ? 'HOLD' : 'FAILED', isOldServer ? serverUpdateNeeded : error)
      block(blocked, writes)
      forbidden = isForbidden(failure) ? forbidden + 1 : 0
      if (forbidden === maxForbidden) break
    }
  }
  return { reached: true, error: held.length > 0 ? serverUpdateNeeded : error }
}
