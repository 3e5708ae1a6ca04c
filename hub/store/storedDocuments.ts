import { type Collection, type Fields, isCollection } from '#core/database/documents/collections.ts'
import { parseMap } from '#core/database/field.ts'
import { asMarks, type Marks, marksText, noMarks } from '#core/sync/marks.ts'
import type { MissingAnswer } from '#core/sync/protocol.ts'
import { checkDocument, checkStoredBytes, type ReadBudget, readBudget } from '../api/requestLimits.ts'
import type { HubStore } from './HubStore.ts'
import { isThere } from './mergeWrite.ts'
import { damageOf } from './openOrBeginAnew.ts'
import { badRequest } from './validateWrites.ts'
import { noWriters, parseWriters, type Writers, writersText } from './writers.ts'

interface StoredDocument {
  /** none: there is no such document */
  data?: Fields
  rev: number
  writers: Writers
  marks: Marks
}

export function readDocument({ database }: HubStore, col: Collection, id: string, budget?: ReadBudget): StoredDocument {
  const sql = 'SELECT data, rev, writers, marks FROM docs WHERE col = ? AND id = ?'
  const row = database.all<{ data: string; rev: number; writers: string; marks: string }>(sql, col, id)[0]
  if (!row) return { rev: 0, writers: noWriters(), marks: noMarks() }
  budget?.(row.data)
  for (const text of [row.writers, row.marks]) if (text) budget?.(text)
  const data = parseMap(row.data)
  // The next write would take it for empty, and store only what it adds.
  if (row.data !== '{}' && Object.keys(data).length === 0) throw damageOf(`${col}/${id}`)
  return { data, rev: row.rev, writers: parseWriters(row.writers), marks: asMarks(parseMap(row.marks)) }
}

/** A small request can name one huge document again and again. It is refused before the first of them is read. */
export function checkRepeatedReads({ database }: HubStore, named: readonly { col: string; id: string }[]): void {
  const sql = 'SELECT octet_length(data) AS size FROM docs WHERE col = ? AND id = ?'
  let bytes = 0
  for (const [{ col, id }, ...again] of Map.groupBy(named, ({ col, id }) => `${col}/${id}`).values()) {
    if (again.length > 0) bytes += (database.all<{ size: number }>(sql, col, id)[0]?.size ?? 0) * (again.length + 1)
  }
  checkStoredBytes(bytes)
}

export function storeDocument(
  { database }: HubStore,
  col: Collection,
  id: string,
  { data = {}, rev, writers, marks }: StoredDocument,
): void {
  const json = JSON.stringify(data)
  checkDocument(json)
  database.all(
    'INSERT OR REPLACE INTO docs (col, id, data, rev, deleted, writers, marks) VALUES (?, ?, ?, ?, ?, ?, ?)',
    col,
    id,
    json,
    rev,
    data.deleted === true ? 1 : 0,
    writersText(writers),
    marksText(marks),
  )
}

/** With the deleted ones. */
export const recordCount = ({ database }: HubStore): number =>
  database.all<{ n: number }>('SELECT count(*) AS n FROM docs')[0].n

/** Which of the documents that a device names have not come here. */
export function findMissing(store: HubStore, ids: unknown): MissingAnswer {
  if (!Array.isArray(ids) || ids.length > 1000) throw badRequest('Invalid ids.')
  const named = ids.flatMap((id: unknown, number) =>
    Array.isArray(id) && isCollection(id[0]) ? [{ col: id[0], id: String(id[1]), number }] : [],
  )
  checkRepeatedReads(store, named)
  const budget = readBudget()
  const missing = named.filter(({ col, id }) => !isThere(col, readDocument(store, col, id, budget).data))
  return { ok: true, missing: missing.map(({ number }) => number) }
}
