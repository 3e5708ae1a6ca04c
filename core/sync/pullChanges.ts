import type { Calls } from '../database/DatabaseLink.ts'
import type { forgetTarget } from '../operations/ownership.ts'
import type { applyPulled, endPull, pullMarks, showPulled } from '../operations/syncPull.ts'
import type { ApiClient } from './apiClient.ts'
import { fetchChanges, type ServerMemory } from './fetchChanges.ts'
import { isDocCollection, overallMark } from './protocol.ts'
import { syncedRecords } from './syncedRecords.ts'

type PullOperations = {
  pullMarks: typeof pullMarks
  applyPulled: typeof applyPulled
  showPulled: typeof showPulled
  endPull: typeof endPull
  forgetTarget: typeof forgetTarget
}

/** So many documents are stored at a time: the counter can sell between two slices. */
const sliceSize = 500
/** After so many the page no longer takes each record into its lists, but reads each table when it is complete. */
const mostShown = 2000

/** The target has less than it had: it was set up anew, or from an old backup. The next run gives it what it lacks. */
async function meetAgain(db: Calls<PullOperations>, syncUser: string): Promise<never> {
  await db.forgetTarget(syncUser)
  throw new Error('Server ka data purana hai, dobara bheja jayega')
}

/** Brings what other devices changed. `coming` is told when there is something to store. */
export async function pullChanges(
  db: Calls<PullOperations>,
  ask: ApiClient,
  syncUser: string,
  memory: ServerMemory,
  coming: () => void,
): Promise<void> {
  const { now, ...marks } = await db.pullMarks(syncUser)
  let count = 0
  let unseen = ''
  const show = async (next = '') => {
    if (unseen && unseen !== next) await db.showPulled([unseen])
    unseen = next
  }
  try {
    for await (const { col, docs, last, upstream } of fetchChanges(ask, marks, memory, now)) {
      if (col === overallMark) {
        if (last < marks.rev) await meetAgain(db, syncUser)
        if (last !== marks.rev) await db.endPull(syncUser, last)
        continue
      }
      if (docs.length > 0) coming()
      count += docs.length
      const isQuiet = count > mostShown
      if (isQuiet) await show(isDocCollection(col) ? 'docs' : syncedRecords[col].table.name)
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
