import type { Collection } from '#core/database/documents/collections.ts'
import { fetchStoreInfo } from '#core/sync/client/storeInfo.ts'
import { type SyncWrite, uploadKey } from '#core/sync/protocol.ts'
import type { ApiCall } from '#core/sync/pull/fetchChanges.ts'
import { batchWrites } from '#core/sync/push/batchWrites.ts'
import { takeFromTotal } from '#core/sync/totals.ts'
import { resetCloudState } from '../store/cloudCursors.ts'
import type { HubStore } from '../store/HubStore.ts'
import { addNumber } from '../store/mergeWrite.ts'
import { addToOutbox } from '../store/outbox.ts'
import { placeOf } from '../store/recordTotals.ts'
import { readDocument } from '../store/storedDocuments.ts'
import { changeOfDevice } from '../store/writers.ts'

/** Starts over when the internet server is a different one. */
export async function reconcileWithCloud(store: HubStore, url: string, call: ApiCall): Promise<void> {
  const cloud = await fetchStoreInfo(call)
  const known = store.meta('cloud_store')
  const isOther = cloud !== undefined && known !== undefined && cloud.name !== known
  if (store.meta('cloud_url') !== url || isOther) beginWith(store, url)
  if (cloud?.name !== undefined) store.setMeta('cloud_store', cloud.name)
}

/** Queues all documents for a server that replaces an earlier one, or was put back to an older copy: it joins them with its own. */
export function beginWith(store: HubStore, url: string): void {
  store.tx(() => {
    const replacesAnother = store.meta('cloud_url') !== undefined
    resetCloudState(store)
    store.setMeta('cloud_url', url)
    store.nextGeneration()
    if (!replacesAnother) return
    const key = uploadKey('first', store.hubId, store.now())
    for (const { first, writes } of batchWrites(everything(store))) addToOutbox(store, `${key}:${first}`, writes)
  })
}

/** All documents, without the additions that still wait to be sent: those follow by themselves. */
function* everything(store: HubStore): Generator<SyncWrite> {
  const waiting = waitingWrites(store)
  const documents = store.database.all<{ col: Collection; id: string }>('SELECT col, id FROM docs ORDER BY rev')
  for (const { col, id } of documents) {
    const { data, marks } = readDocument(store, col, id)
    const set = { ...data }
    const writes = waiting.get(`${col}/${id}`) ?? []
    for (const { inc, place } of writes) {
      for (const [field, amount] of Object.entries(inc)) set[field] = addNumber(set[field], -amount)
      if (place) marks.totals = takeFromTotal(marks.totals, place[0], inc, place[1])
    }
    yield { col, id, set, marks }
  }
}

/** The writes that have not reached the server, by `collection/id`. */
function waitingWrites({ database }: HubStore) {
  const sql = 'SELECT op_key, writes FROM outbox UNION ALL SELECT op_key, writes FROM refused'
  const writes = database.all<{ op_key: string; writes: string }>(sql).flatMap(({ op_key, writes }) =>
    (JSON.parse(writes) as SyncWrite[]).flatMap((write) => {
      const { col, id, inc, by = op_key } = write
      const change = changeOfDevice(by)
      return inc ? { col, id, inc, place: change && placeOf(write, change, op_key) } : []
    }),
  )
  return Map.groupBy(writes, ({ col, id }) => `${col}/${id}`)
}
