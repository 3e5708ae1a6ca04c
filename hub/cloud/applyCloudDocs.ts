import { type Collection, isDocumentId } from '#core/database/documents/collections.ts'
import { asMap } from '#core/database/field.ts'
import { asMarks } from '#core/sync/marks.ts'
import { saveCloudCursor } from '../store/cloudCursors.ts'
import type { HubStore } from '../store/HubStore.ts'
import { advanceTo } from '../store/history.ts'
import { outboxCount } from '../store/outbox.ts'
import { asJoined } from '../store/recordTotals.ts'
import { storeDocument } from '../store/storedDocuments.ts'
import { noWriters } from '../store/writers.ts'

/**
 * Stores documents of the internet server as they are, with the cursor they reach. Refused while changes wait for
 * their upload: the server does not know those yet, so its documents would undo them. Each gets a new revision, even if
 * unchanged: a device that was away may have got an older one from the server meanwhile.
 */
export function applyCloudDocs(
  store: HubStore,
  col: Collection,
  docs: { id: unknown; data?: unknown; marks?: unknown }[],
  cursor: number,
): boolean {
  return store.tx(() => {
    if (outboxCount(store) > 0) return false
    let { rev } = store
    for (const { id, data, marks } of docs) {
      if (!isDocumentId(id)) continue
      const { totals, edits } = asMarks(marks)
      storeDocument(store, col, id, {
        data: asMap(data),
        rev: ++rev,
        writers: noWriters(),
        marks: { totals: asJoined(totals), edits },
      })
    }
    advanceTo(store, rev)
    saveCloudCursor(store, col, cursor)
    return true
  })
}
