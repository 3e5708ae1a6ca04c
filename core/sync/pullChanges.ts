import type { Calls } from '../database/DatabaseLink.ts'
import type { applyPulled, endPull, pullMarks } from '../operations/syncPull.ts'
import type { ApiClient } from './apiClient.ts'
import { fetchChanges, type ServerMemory } from './fetchChanges.ts'
import { overallMark } from './protocol.ts'

type PullOperations = { pullMarks: typeof pullMarks; applyPulled: typeof applyPulled; endPull: typeof endPull }

/** So many documents are stored at a time: the counter can sell between two slices. */
const sliceSize = 500

/** Brings what other devices changed. `coming` is told when there is something to store. */
export async function pullChanges(
  db: Calls<PullOperations>,
  ask: ApiClient,
  syncUser: string,
  memory: ServerMemory,
  coming: () => void,
): Promise<void> {
  const { now, ...marks } = await db.pullMarks(syncUser)
  for await (const { col, docs, last, upstream } of fetchChanges(ask, marks, memory, now)) {
    if (col === overallMark) {
      if (last !== marks.rev) await db.endPull(syncUser, last)
      continue
    }
    if (docs.length > 0) coming()
    for (let at = 0; at === 0 || at < docs.length; at += sliceSize) {
      const slice = docs.slice(at, at + sliceSize)
      const isEnd = at + sliceSize >= docs.length
      await db.applyPulled(syncUser, col, slice, isEnd ? last : slice[sliceSize - 1].rev, upstream)
    }
  }
}
