import { docsTable } from '../../database/documents/docFamily.ts'
import type { Calls } from '../../database/operations.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import { isDocCollection, otherStore, revCursor } from '../protocol.ts'
import { syncedRecords } from '../syncedRecords.ts'
import { fetchChanges, type ServerState } from './fetchChanges.ts'
import type { applyPulled, endPull, pullCursors, showPulled } from './syncPull.ts'

type PullOperations = {
  pullCursors: typeof pullCursors
  applyPulled: typeof applyPulled
  showPulled: typeof showPulled
  endPull: typeof endPull
}

/** So many documents are stored at a time: the counter can sell between two slices. */
const sliceSize = 250
/** After so many the page no longer takes each record into its lists, but reads each table when it is complete. */
const maxShown = 2000

/** Brings what other devices changed. `coming` is told when there is something to store. */
export async function pullChanges(
  db: Calls<PullOperations>,
  ask: ApiClient,
  syncUser: string,
  serverState: ServerState,
  coming: () => void,
): Promise<void> {
  const { now, ...from } = await db.pullCursors(syncUser)
  let count = 0
  let unseen = ''
  const show = async (next = '') => {
    if (unseen && unseen !== next) await db.showPulled([unseen, 'tallies'])
    unseen = next
  }
  try {
    for await (const { col, docs, last, upstream } of fetchChanges(ask, from, serverState, now)) {
      if (col === revCursor) {
        // An old copy of it was put back: what came after that is only here.
        if (last < from.rev) throw new ApiError(409, otherStore, 'Server ka data purana hai, dobara bheja jayega.')
        if (last !== from.rev) await db.endPull(syncUser, last)
        continue
      }
      if (docs.length > 0) coming()
      count += docs.length
      const isQuiet = count > maxShown
      if (isQuiet) await show(isDocCollection(col) ? docsTable(col) : syncedRecords[col].table.name)
      for (let at = 0; at === 0 || at < docs.length; at += sliceSize) {
        const slice = docs.slice(at, at + sliceSize)
        const isEnd = at + sliceSize >= docs.length
        await db.applyPulled(syncUser, col, slice, isEnd ? last : slice[sliceSize - 1].rev, { upstream, isQuiet })
      }
    }
  } finally {
    await show()
  }
}
