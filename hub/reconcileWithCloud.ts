import { fetchStoreInfo } from '../core/sync/client/storeInfo.ts'
import type { Recovery } from '../core/sync/position.ts'
import { type Collection, revCursor, type SyncWrite, uploadKey } from '../core/sync/protocol.ts'
import type { ApiCall } from '../core/sync/pull/fetchChanges.ts'
import { batchWrites } from '../core/sync/push/batchWrites.ts'
import { cloudCursor, resetCloudState } from './cloudCursors.ts'
import type { HubStore } from './HubStore.ts'
import { cloudPositions } from './history.ts'
import { addNumber } from './mergeWrite.ts'
import { addToOutbox } from './outbox.ts'
import { readDocument } from './storedDocuments.ts'

/** Notices an internet server that has not got what this shop already sent to one, and begins anew with it. */
export async function reconcileWithCloud(store: HubStore, url: string, call: ApiCall): Promise<void> {
  const cloud = await fetchStoreInfo(call)
  const known = store.meta('cloud_store')
  const isOther = cloud !== undefined && known !== undefined && cloud.name !== known
  const lostData = cloud !== undefined && cloud.rev < cloudCursor(store, revCursor)
  if (store.meta('cloud_url') !== url || isOther || lostData) beginWith(store, url, cloud?.isEmpty === true)
  if (cloud?.name !== undefined) store.setMeta('cloud_store', cloud.name)
}

/** The server was put back to an older copy: it gets everything again, to take the place of what the copy holds. */
export const recoverCloud = (store: HubStore, url: string): void => beginWith(store, url, false, cloudPositions(store))

/**
 * A server that takes the place of another gets everything there is: an empty one as it stands, in place of the single
 * changes still waiting; another only what it lacks.
 */
function beginWith(store: HubStore, url: string, isEmpty: boolean, recover?: Recovery): void {
  store.tx(() => {
    const replacesAnother = store.meta('cloud_url') !== undefined
    resetCloudState(store)
    store.setMeta('cloud_url', url)
    store.setMeta('cloud_began_empty', isEmpty ? 1 : 0)
    store.nextGeneration()
    if (!replacesAnother) return
    if (isEmpty) for (const table of ['outbox', 'refused']) store.database.all(`DELETE FROM ${table}`)
    const key = uploadKey('first', store.hubId, store.now())
    for (const { first, writes } of batchWrites(everything(store, recover)))
      addToOutbox(store, `${key}:${first}`, writes)
  })
}

/** All documents, without the additions that still wait to be sent: those follow by themselves. */
function* everything(store: HubStore, recover?: Recovery): Generator<SyncWrite> {
  const waiting = waitingAdditions(store)
  const documents = store.database.all<{ col: Collection; id: string }>('SELECT col, id FROM docs ORDER BY rev')
  for (const { col, id } of documents) {
    const set = { ...readDocument(store, col, id).data }
    for (const { inc = {} } of waiting.get(`${col}/${id}`) ?? [])
      for (const [field, amount] of Object.entries(inc)) set[field] = addNumber(set[field], -amount)
    yield { col, id, set, ...(recover && { onlyIfMissing: true, recover }) }
  }
}

/** By `collection/id`. */
function waitingAdditions({ database }: HubStore): Map<string, SyncWrite[]> {
  const batches = database.all<{ writes: string }>('SELECT writes FROM outbox UNION ALL SELECT writes FROM refused')
  const additions = batches.flatMap(({ writes }) => (JSON.parse(writes) as SyncWrite[]).filter((write) => write.inc))
  return Map.groupBy(additions, ({ col, id }) => `${col}/${id}`)
}
