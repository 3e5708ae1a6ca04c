import { type Collection, isDocCollection } from '../../database/documents/collections.ts'
import { docsTable } from '../../database/documents/docFamily.ts'
import type { Calls } from '../../database/operations.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import { otherStore, revCursor } from '../protocol.ts'
import { syncedRecords } from '../syncedRecords.ts'
import { fetchChanges, fetchEssentials, type ServerState } from './fetchChanges.ts'
import { joinLargePages, slicesOf } from './pullSlices.ts'
import type { applyPulled, endPull, pullCursors, showPulled } from './syncPull.ts'

type PullOperations = {
  pullCursors: typeof pullCursors
  applyPulled: typeof applyPulled
  showPulled: typeof showPulled
  endPull: typeof endPull
}

/** Above this many documents the page reloads each finished table instead of patching its lists row by row. */
const maxShown = 2000

const tableOf = (col: Collection) => (isDocCollection(col) ? docsTable(col) : syncedRecords[col].table.name)

/** Lets a new device open the shop and sell while bills and photos are still on their way. */
async function pullEssentials(
  db: Calls<PullOperations>,
  ask: ApiClient,
  syncUser: string,
  coming: () => void,
): Promise<void> {
  const came = new Set<string>()
  try {
    for await (const page of fetchEssentials(ask)) {
      if (page.col === revCursor || page.docs.length === 0) continue
      coming()
      came.add(tableOf(page.col))
      for (const { docs } of slicesOf(page)) await db.applyPulled(syncUser, page.col, docs, 0, { isQuiet: true })
      if (page.col === 'profile') await db.showPulled([...came])
    }
  } catch (error) {
    if (!(error instanceof ApiError && error.isUnknownAction)) throw error
  } finally {
    await db.showPulled([...came])
  }
}

/** Pulls the changes of other devices. `coming` is called when there is something to store. */
export async function pullChanges(
  db: Calls<PullOperations>,
  ask: ApiClient,
  syncUser: string,
  serverState: ServerState,
  coming: () => void,
): Promise<void> {
  const { now, isNew, ...from } = await db.pullCursors(syncUser)
  if (isNew) await pullEssentials(db, ask, syncUser, coming)
  let count = 0
  let unseen = ''
  const show = async (next = '') => {
    if (unseen && unseen !== next) await db.showPulled([unseen, 'tallies'])
    unseen = next
  }
  try {
    for await (const page of joinLargePages(fetchChanges(ask, from, serverState, now))) {
      const { col, docs, last, upstream, ahead } = page
      if (col === revCursor) {
        // A server without positions reveals a rollback only by a revision that has gone down.
        if (last < from.rev) throw new ApiError(409, otherStore, 'Server ka data purana hai, dobara bheja jayega.')
        if (last !== from.rev) await db.endPull(syncUser, last)
        continue
      }
      if (docs.length > 0) coming()
      count += docs.length
      const isQuiet = count > maxShown
      if (isQuiet) await show(tableOf(col))
      for (const slice of slicesOf(page)) {
        const time = ahead === undefined ? undefined : Date.now() + ahead
        await db.applyPulled(syncUser, col, slice.docs, slice.cursor, { upstream, isQuiet, time })
      }
    }
  } finally {
    await show()
  }
}
