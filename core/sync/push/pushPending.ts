import type { Calls } from '../../database/DatabaseLink.ts'
import { type Behind, leaveBehind } from '../behind.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import type { endSending, nextToSend, readyOutbox } from './syncPush.ts'

type PushOperations = { readyOutbox: typeof readyOutbox; nextToSend: typeof nextToSend; endSending: typeof endSending }

/** Its first words tell the status line what it is about. */
export const serverUpdateNeeded = 'Server update chahiye, purana server kuch records nahi leta'

/** After so many of these one behind the other the target wants nothing from this account, and the rest can wait. */
const mostForbidden = 20
const isForbidden = ({ code }: ApiError) => code === 402 || code === 403

export interface PushResult {
  /** false when the target could not be reached or was busy: later changes were not tried */
  reached: boolean
  /** why the last change did not go through */
  error: string
}

/** Sends what waits in the outbox, oldest first, each change under a key of its own. */
export async function pushPending(db: Calls<PushOperations>, ask: ApiClient): Promise<PushResult> {
  const behind: Behind = {}
  let error = ''
  let held = false
  let forbidden = 0
  await db.readyOutbox()
  for (let next = await db.nextToSend(0, behind, held); next; next = await db.nextToSend(next.row, behind, held)) {
    const { row, opKey, writes, isDocument } = next
    if (!opKey) {
      leaveBehind(behind, writes)
      continue
    }
    try {
      await ask('commit', { body: { opKey, writes } })
      await db.endSending(row, 'SENT')
      forbidden = 0
    } catch (failure) {
      if (!(failure instanceof ApiError)) throw failure
      if (failure.isParting) throw failure
      error = failure.message
      if (failure.isTemporary) {
        await db.endSending(row, 'NEW', error)
        return { reached: false, error }
      }
      console.warn(`Server rejected ${writes[0].col}/${writes[0].id}: ${failure.message}`)
      const isOldServer = isDocument && failure.code === 400
      held ||= isOldServer
      await db.endSending(row, isOldServer ? 'HOLD' : 'FAILED', isOldServer ? serverUpdateNeeded : error)
      leaveBehind(behind, writes)
      forbidden = isForbidden(failure) ? forbidden + 1 : 0
      if (forbidden === mostForbidden) break
    }
  }
  return { reached: true, error: held ? serverUpdateNeeded : error }
}
