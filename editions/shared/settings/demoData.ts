import { docFamily, isLive, isSingleKey, type StoredDoc } from '#core/database/documents/docFamily.ts'
import { deleteDoc, liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { asMap, type DataMap, integer, text } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'

/** What an example wrote into an empty shop. While there is one, it can be taken back. */
export const demoNote = docFamily('profile', 'demo_data', {
  /** stands before the kind's collections */
  prefix: text(),
  at: integer(),
  /** the keys of the documents that it made, by collection */
  made: { read: (value): Record<string, string[]> => asMap(value) as Record<string, string[]> },
  /** the settings that it changed, before and after */
  before: { read: asMap },
  after: { read: asMap },
})

const settingsIn = (tx: Tx, prefix: string): DataMap => tx.getDoc(`${prefix}_cfg`, 'set_main')?.data ?? {}
const isEqual = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

const documentKeys = (tx: Tx, prefix: string) =>
  tx.query<{ col: string; uid: string }>('SELECT col, uid FROM docs WHERE col GLOB ?', `${prefix}_*`)

/** Fills the shop with an example and notes what came from it. */
export function fillWithDemo(tx: Tx, prefix: string, fill: (tx: Tx) => void): void {
  const known = new Set(documentKeys(tx, prefix).map(({ uid }) => uid))
  const before = settingsIn(tx, prefix)
  fill(tx)
  const after = settingsIn(tx, prefix)
  const isRecord = (col: string, uid: string) => !isSingleKey(tx.families.of(col, uid)?.prefix ?? '')
  const made = documentKeys(tx, prefix).filter(({ col, uid }) => !known.has(uid) && isRecord(col, uid))
  const changed = Object.keys(after).filter((key) => key !== 'updatedAt' && !isEqual(before[key], after[key]))
  const only = (data: DataMap) => Object.fromEntries(changed.map((key) => [key, data[key]]))
  const byCollection = Object.fromEntries(
    [...Map.groupBy(made, ({ col }) => col)].map(([col, docs]) => [col, docs.map(({ uid }) => uid)]),
  )
  upsertDoc(tx, demoNote.write({ prefix, at: tx.now, made: byCollection, before: only(before), after: only(after) }))
}

/** Which of these documents the shop's own ones name. A cancelled bill no longer counts. */
function namedByOthers(tx: Tx, prefix: string, uids: readonly string[]): string[] {
  const data = "iif(json_valid(docs.data), docs.data, '{}')"
  const ours = 'SELECT value FROM json_each(?)'
  const rows = tx.query<{ uid: string }>(
    `SELECT DISTINCT iif(part.key IN (${ours}), part.key, part.atom) AS uid FROM docs, json_tree(${data}) AS part
     WHERE docs.col GLOB ? AND docs.uid NOT IN (${ours}) AND (part.key IN (${ours}) OR part.atom IN (${ours}))
       AND json_extract(${data}, '$.deleted') IS NOT 1 AND json_extract(${data}, '$.cancelled') IS NOT 1`,
    ...[JSON.stringify(uids), `${prefix}_*`, JSON.stringify(uids), JSON.stringify(uids), JSON.stringify(uids)],
  )
  return rows.map(({ uid }) => uid)
}

/**
 * Takes back what the example wrote. What the shop's own records name stays, with all that belongs to it, and so do items,
 * rates and parties that were changed since. Answers how many stayed.
 */
export function takeBackDemo(tx: Tx): number {
  const note = liveDoc(tx, demoNote, demoNote.prefix)
  if (!note) return 0
  const { prefix, at, made, before, after } = note
  const docs = new Map<string, StoredDoc>()
  for (const [collection, uids] of Object.entries(made))
    for (const uid of uids) {
      const doc = tx.getDoc(collection, uid)
      if (doc && isLive(doc)) docs.set(uid, doc)
    }
  const isOwnNow = ({ collection, updatedAt }: StoredDoc) => collection === `${prefix}_cfg` && updatedAt !== at
  const changed = [...docs.values()].filter(isOwnNow)
  const kept = new Set([...namedByOthers(tx, prefix, [...docs.keys()]), ...changed.map(({ uid }) => uid)])
  // A set also visits what is added to it on the way.
  for (const uid of kept) {
    const content = JSON.stringify(docs.get(uid)?.data)
    for (const other of docs.keys()) if (content.includes(`"${other}"`)) kept.add(other)
  }
  for (const [uid, { collection }] of docs) if (!kept.has(uid)) deleteDoc(tx, collection, uid)

  const now = settingsIn(tx, prefix)
  const untouched = Object.keys(after).filter((key) => isEqual(now[key], after[key]))
  const data = Object.fromEntries(untouched.map((key) => [key, before[key]]))
  if (untouched.length > 0) upsertDoc(tx, { collection: `${prefix}_cfg`, uid: 'set_main', data })
  deleteDoc(tx, demoNote.collection, demoNote.prefix)
  return kept.size
}
