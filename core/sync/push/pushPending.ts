import type { Fields } from '../../database/documents/collections.ts'
import type { Calls } from '../../database/operations.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import type { giveWay } from '../pull/syncPull.ts'
import { commitsOfChange } from './batchWrites.ts'
import { type BlockedDocs, block } from './blockedDocs.ts'
import { leftOutBy } from './leftOut.ts'
import { lacksCollection, sendCommit } from './sendCommit.ts'
import { sendInParts } from './sendInParts.ts'
import type { endSending, nextToSend, readyOutbox } from './syncPush.ts'

type PushOperations = {
  readyOutbox: typeof readyOutbox
  nextToSend: typeof nextToSend
  endSending: typeof endSending
  giveWay: typeof giveWay
}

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
  /** how many presses were left out, because another device had done the same first */
  leftOut: number
}

/** Sends what waits in the outbox, oldest first, each change under a key of its own. */
export async function pushPending(db: Calls<PushOperations>, ask: ApiClient, syncUser: string): Promise<PushResult> {
  const blocked: BlockedDocs = {}
  let leftOut = 0
  let error = ''
  /** collections that the target is too old for */
  const held: string[] = []
  let forbidden = 0
  await db.readyOutbox()
  for (let next = await db.nextToSend(0, blocked, held); next; next = await db.nextToSend(next.row, blocked, held)) {
    const { row, opKey, writes } = next
    if (!opKey) {
      block(blocked, writes)
      continue
    }
    try {
      const answers: Fields[] = []
      for (const commit of commitsOfChange(opKey, writes))
        answers.push(
          ...(await sendInParts(commit, (part) => sendCommit(ask, part.opKey, part.writes, (write) => write.base))),
        )
      const overtaken = await leftOutBy(ask, opKey, writes, answers)
      if (overtaken) await db.giveWay(syncUser, writes, overtaken)
      if (overtaken?.isCertain) leftOut++
      await db.endSending(row, 'SENT')
      forbidden = 0
    } catch (failure) {
      if (!(failure instanceof ApiError)) throw failure
      if (failure.endsRun) throw failure
      error = failure.message
      if (failure.isTemporary) {
        await db.endSending(row, 'NEW', error)
        return { reached: false, error, leftOut }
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
  return { reached: true, error: held.length > 0 ? serverUpdateNeeded : error, leftOut }
}
