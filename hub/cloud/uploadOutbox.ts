import { ApiError } from '#core/sync/client/ApiError.ts'
import { isFirstUpload, type SyncWrite } from '#core/sync/protocol.ts'
import type { ApiCall } from '#core/sync/pull/fetchChanges.ts'
import { type BlockedDocs, block, isBlocked } from '#core/sync/push/blockedDocs.ts'
import { lacksCollection, sendCommit } from '#core/sync/push/sendCommit.ts'
import { sendInParts } from '#core/sync/push/sendInParts.ts'
import { readCloudAgain } from '../store/cloudCursors.ts'
import type { HubStore } from '../store/HubStore.ts'
import { nextInOutbox, outboxDone, refusedWrites, setAside } from '../store/outbox.ts'
import { readDocument } from '../store/storedDocuments.ts'

export const serverUpdateNeeded = 'Server update chahiye (naye hosting files upload karein)'

/** Sends what waits. A batch that the server refuses is set aside, with the later changes of its documents. */
export async function uploadOutbox(store: HubStore, call: ApiCall): Promise<void> {
  const blocked: BlockedDocs = {}
  for (const text of refusedWrites(store)) block(blocked, readWrites(text) ?? [])
  const storedData = ({ col, id }: SyncWrite) => readDocument(store, col, id).data
  for (let next = nextInOutbox(store); next; next = nextInOutbox(store)) {
    const { seq, op_key: opKey } = next
    const waited = store.now() - next.created_at
    const writes = readWrites(next.writes)
    if (!writes) {
      outboxDone(store, seq)
      continue
    }
    if (isBlocked(blocked, writes)) {
      block(blocked, writes)
      setAside(store, seq, 'It waits for an earlier change.')
      continue
    }
    try {
      const answers = await sendInParts({ opKey, writes: forCloud(opKey, aged(writes, waited)) }, (part) =>
        sendCommit(call, part.opKey, part.writes, storedData),
      )
      outboxDone(store, seq)
      const kept = answers.flatMap((answer) => (typeof answer.kept === 'number' ? answer.kept : []))
      if (kept.length > 0) readCloudAgain(store, writes, Math.min(...kept))
    } catch (error) {
      if (!(error instanceof ApiError) || error.isTemporary || error.endsRun) throw error
      console.warn(`LAN hub: internet server rejected ${opKey}: ${error.message}`)
      block(blocked, writes)
      setAside(store, seq, (await lacksCollection(call, error, writes)) ? serverUpdateNeeded : error.message)
    }
  }
}

/** A first upload only adds what the server lacks, in a record that both have, too. */
const forCloud = (opKey: string, writes: SyncWrite[]): SyncWrite[] =>
  isFirstUpload(opKey) ? writes.map((write) => ({ ...write, joins: true, onlyIfMissing: true })) : writes

const aged = (writes: SyncWrite[], waited: number): SyncWrite[] =>
  writes.map((write) => (write.age === undefined ? write : { ...write, age: write.age + waited }))

function readWrites(text: string): SyncWrite[] | undefined {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
