import type { DataMap } from '../field.ts'
import type { Tx } from '../Tx.ts'
import type { OnlyFrom } from './collections.ts'
import { type Doc, type DocFamily, isLive } from './docFamily.ts'
import { type DocRow, docDate, docNumber, familyRows, keyRange, readDocRow } from './docQueries.ts'
import { deleteDoc, liveDoc, upsertDoc } from './documents.ts'
import { markedNumber } from './numberMark.ts'
import { noteChange } from './toldChanges.ts'

// What operations do with the documents of a family. One document is read with `liveDoc`.

/**
 * Stores a new document and gives it as stored. With the uid that a form made when it opened, a second press finds the
 * first one's document and writes nothing.
 */
export function createDoc<V>(tx: Tx, family: DocFamily<V>, values: NoInfer<Partial<V>>, uid?: string): Doc<V> {
  // Throws for a family that no data.ts lists: its documents would reach no list and no sum.
  tx.families.named(family.name)
  if (uid && !family.has({ collection: family.collection, uid })) throw new Error(`${uid} is no key of ${family.name}.`)
  const stored = uid ? tx.getDoc(family.collection, uid) : undefined
  if (stored && isLive(stored)) return family.read(stored)
  const defaults = { ...(family.time && { [family.time]: tx.now }), ...(stored && { deleted: false }) }
  return liveDoc(tx, family, upsertDoc(tx, family.write({ ...defaults, ...values }, uid)))!
}

/**
 * Writes those of the given fields that differ from what is stored, and gives the document as it is now. None when it
 * has been deleted: nothing is written then. `onlyFrom` holds on other devices.
 */
export function changeDoc<V>(
  tx: Tx,
  family: DocFamily<V>,
  uid: string,
  values: NoInfer<Partial<V>>,
  onlyFrom?: OnlyFrom,
): Doc<V> | undefined {
  const stored = liveDoc(tx, family, uid)
  if (!stored) return undefined
  const differs = ([key, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(stored[key as keyof V])
  const changed = Object.entries(values).filter(differs)
  if (changed.length === 0) return stored
  upsertDoc(tx, { ...family.write(Object.fromEntries(changed) as Partial<V>, uid), onlyFrom })
  const after = liveDoc(tx, family, uid)
  noteChange(tx, family, stored, after)
  return after
}

/**
 * Deletes a document in its family's way and gives it as it was; none when it was gone already. A document that is only
 * marked also gets `marks`, such as who deleted it. `deleteDoc` removes one for good.
 */
export function removeDoc<V>(tx: Tx, family: DocFamily<V>, uid: string, marks: DataMap = {}): Doc<V> | undefined {
  const stored = liveDoc(tx, family, uid)
  if (!stored) return undefined
  const { collection } = family
  if (family.deletion === 'remove') deleteDoc(tx, collection, uid)
  else upsertDoc(tx, { collection, uid, data: { ...marks, deleted: true, deletedAt: tx.now } })
  return stored
}

/** The keys of the documents that are only marked as deleted. */
export function markedKeys(tx: Tx, family: DocFamily): string[] {
  const [rows, ...range] = keyRange(family.collection, family.prefix)
  const marked = tx.query(`SELECT uid ${rows} AND iif(json_valid(data), data ->> 'deleted', 0)`, ...range)
  return marked.map(({ uid }) => String(uid))
}

/** Takes a marked document back out of the recycle bin; none when it is not there. */
export function restoreDoc<V>(tx: Tx, family: DocFamily<V>, uid: string): Doc<V> | undefined {
  const { collection } = family
  const stored = tx.getDoc(collection, uid)
  if (!stored || isLive(stored) || !family.has(stored)) return undefined
  upsertDoc(tx, { collection, uid, data: { deleted: false, restoredAt: tx.now } })
  return liveDoc(tx, family, uid)
}

/** The live documents in the family's order; with `keyStart` only those whose keys go on like this after the prefix. */
export function liveDocs<V>(tx: Tx, family: DocFamily<V>, keyStart = ''): Doc<V>[] {
  const docs = tx.listDocs(family.collection, family.keyOf(keyStart))
  return docs
    .filter((doc) => family.has(doc) && isLive(doc))
    .map(family.read)
    .sort(family.compare)
}

/**
 * The live documents of a period, both ends included, in the family's order. A document's date is its `date`, else its
 * `at`, else its `createdAt`; give the ends as it is stored, in milliseconds or as "yyyy-MM-dd".
 */
export function docsBetween<V, T extends number | string>(tx: Tx, family: DocFamily<V>, from: T, to: T): Doc<V>[] {
  const [rows, ...values] = familyRows(family, 'date')
  const found = tx.query<DocRow>(`SELECT * ${rows} AND ${docDate} BETWEEN ? AND ?`, ...values, from, to)
  return found.map(readDocRow).filter(isLive).map(family.read).sort(family.compare)
}

/** The `no` for a new document that goes onto paper. */
export const nextPaperNo = (tx: Tx, family: DocFamily, options?: { withDeleted?: boolean }): number =>
  markedNumber(tx, nextNo(tx, family, options))

/** One more than the highest `no` of the family's live documents. `withDeleted` also counts those that are marked. */
export function nextNo(tx: Tx, family: DocFamily, { withDeleted = false } = {}): number {
  const [rows, ...values] = familyRows(family, 'no')
  const live = withDeleted ? '' : "AND iif(json_valid(data), json_type(data, '$.deleted'), NULL) IS NOT 'true'"
  // As a fraction, because a damaged number may be too big for a whole one of JavaScript.
  const sql = `SELECT ${docNumber} * 1.0 AS no ${rows} AND ${docNumber} IS NOT NULL ${live} ORDER BY ${docNumber} DESC LIMIT 1`
  return Math.max(0, tx.query<{ no: number }>(sql, ...values)[0]?.no ?? 0) + 1
}
