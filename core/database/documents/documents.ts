import type { DataMap } from '../field.ts'
import { enqueue } from '../outbox.ts'
import { refuse } from '../refusal.ts'
import type { Tx } from '../Tx.ts'
import { isDocCollection, isDocumentId, isRemoved } from './collections.ts'
import { type DocFamily, type DocWrite, isLive } from './docFamily.ts'
import { changedItems } from './listItems.ts'

/** One document of a family; none when it is missing or was deleted. */
export function liveDoc<V>(tx: Tx, family: DocFamily<V>, uid: string): ReturnType<DocFamily<V>['read']> | undefined {
  const doc = tx.getDoc(family.collection, uid)
  return doc && isLive(doc) && family.has(doc) ? family.read(doc) : undefined
}

/**
 * Merges the data into the stored document (top-level keys; nested values are replaced whole) and queues the keys that
 * it names. A key set to `undefined` is removed. With `onlyIfMissing` the receiver keeps a document that it already has.
 */
export function upsertDoc(tx: Tx, write: DocWrite, onlyIfMissing = false): string {
  const uid = write.uid || tx.newDocId(write.prefix)
  if (!canSync(write.collection, uid)) refuse('Ye record save nahi ho sakta: is ki key ya qism ghalat hai.')
  const stored = tx.getDoc(write.collection, uid)
  const { updatedAt = tx.now } = write
  const data: DataMap = { ...stored?.data, ...write.data, uid, updatedAt }
  for (const key in write.data) if (data[key] === undefined) delete data[key]
  tx.putDoc({ collection: write.collection, uid, updatedAt, data })
  const keys = editedKeys(stored?.data, write.data)
  const before = write.asSeen ? { ...stored?.data, [write.asSeen]: [] } : stored?.data
  const edit = keys && { keys, items: itemsOf(keys, before, data), onlyFrom: write.onlyFrom }
  enqueue(tx, 'DOC', write.collection, uid, onlyIfMissing ? { onlyIfMissing } : edit)
  return uid
}

/** Of the edited lists, the elements that the edit changed. */
function itemsOf(keys: readonly string[], before: DataMap = {}, after: DataMap): DataMap | undefined {
  const items = keys.flatMap((key) => {
    const ids = changedItems(before[key], after[key])
    return ids ? [[key, ids]] : []
  })
  return items.length > 0 ? Object.fromEntries(items) : undefined
}

const canSync = (collection: string, uid: string) => isDocCollection(collection) && isDocumentId(uid)

/** Undefined when the write makes the document or enters a removed one again: then all of it is sent. */
function editedKeys(stored: DataMap | undefined, written: DataMap): string[] | undefined {
  const changesDeletion = 'deleted' in written && (written.deleted === true) !== (stored?.deleted === true)
  if (!stored || (changesDeletion && isRemoved(stored))) return undefined
  // `deleted: false` on a live document must not undo a deletion that another device has made meanwhile.
  return Object.keys(written).filter((key) => key !== 'deleted' || changesDeletion)
}

export function writeDocs(tx: Tx, writes: readonly DocWrite[]): string[] {
  return writes.map((write) => upsertDoc(tx, write))
}

export function deleteDoc(tx: Tx, collection: string, uid: string): void {
  tx.removeDoc(collection, uid)
  if (canSync(collection, uid)) enqueue(tx, 'DOC_DELETE', collection, uid, {})
}

const removals = `(SELECT col, uid FROM removals
  UNION ALL SELECT entityType, refUid FROM pending_sync WHERE opType = 'DOC_DELETE')`

/** Whether this device knows that the document was removed, here or elsewhere. */
export const wasRemoved = (tx: Tx, collection: string, uid: string): boolean =>
  tx.query(`SELECT 1 FROM ${removals} WHERE col = ? AND uid = ?`, collection, uid).length > 0

/** The keys of all documents of a collection of which it knows that. Some may have been entered again. */
export const removedKeys = (tx: Tx, collection: string): string[] =>
  tx.query(`SELECT uid FROM ${removals} WHERE col = ?`, collection).map(({ uid }) => String(uid))

/** Stores a document that another device wrote; nothing is queued. */
export function applyPulledDoc(tx: Tx, collection: string, uid: string, data: DataMap): void {
  if (isRemoved(data)) {
    tx.removeDoc(collection, uid)
    return
  }
  const updatedAt = typeof data.updatedAt === 'number' ? Math.trunc(data.updatedAt) : 0
  tx.putDoc({ collection, uid, updatedAt, data: { ...data, uid } })
}
