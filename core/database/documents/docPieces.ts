import { parseMap } from '../field.ts'
import type { Sqlite } from '../files/sqlite.ts'
import type { DocFamily, StoredDoc } from './docFamily.ts'
import { docDate, familyRows } from './docQueries.ts'

/** Some documents of a family in bulk: three texts are much faster to get out of SQLite than a thousand rows. */
export interface DocPiece {
  /** how many of the wanted rows the piece covers */
  taken: number
  uids: string
  times: string
  /** UTF-8. Bytes are handed to the page as they are, while a text would be decoded once and copied twice. */
  data: Uint8Array<ArrayBuffer>
}

const docsPerPiece = 5_000
const bytesPerPiece = 400_000
/** A control character, which valid JSON never contains. */
const separator = 30

/** The row ids to ask for from `at` on: a few more than the last piece took, so that few are measured in vain. */
export const nextRowIds = (rowIds: readonly number[], at: number, taken = docsPerPiece): number[] =>
  rowIds.slice(at, at + Math.min(docsPerPiece, Math.ceil(taken * 1.1)))

/** The row ids of a family's documents, newest first, as JSON text. Only an index is read. */
export function docRowIds(database: Sqlite, family: DocFamily): string {
  const [rows, ...values] = familyRows(family, 'date')
  const sql = `SELECT json_group_array(id) AS ids FROM (SELECT rowid AS id ${rows} ORDER BY ${docDate} DESC, rowid DESC)`
  return database.all<{ ids: string }>(sql, ...values)[0].ids
}

export function hasDocs(database: Sqlite, family: DocFamily): boolean {
  const [rows, ...values] = familyRows(family, 'date')
  return database.all(`SELECT 1 ${rows} LIMIT 1`, ...values).length > 0
}

/** As many of the wanted rows as fit into one piece, and at least one. */
export function docPiece(database: Sqlite, collection: string, rowIds: readonly number[]): DocPiece {
  const rows = 'FROM json_each(?) AS wanted CROSS JOIN docs ON docs.rowid = wanted.value WHERE +col = ?'
  const select = <T>(columns: string, count: number) =>
    database.all<T>(`SELECT ${columns} ${rows}`, JSON.stringify(rowIds.slice(0, count)), collection)[0]
  let taken = rowIds.length
  while (taken > 1) {
    const { bytes } = select<{ bytes: number }>('total(octet_length(data)) AS bytes', taken)
    if (bytes <= bytesPerPiece) break
    taken = Math.max(1, Math.floor((0.9 * taken * bytesPerPiece) / bytes))
  }
  const texts = select<Omit<DocPiece, 'taken'>>(
    `json_group_array(uid) AS uids, json_group_array(updatedAt) AS times,
     CAST(coalesce(group_concat(iif(instr(data, char(${separator})), '', data), char(${separator})), '') AS BLOB) AS data`,
    taken,
  )
  return { ...texts, taken }
}

const decoder = new TextDecoder('utf-8', { ignoreBOM: true })
const bytesPerText = 8_000
/** from a letter beyond ASCII to the end of its JSON string */
const nonAscii = /[\x80-\xff][^"]*/g

/**
 * A decoder's texts each take fresh memory outside the engine's heap, which costs more than parsing them. So it gets
 * only what is not ASCII, and documents too long to be a function's arguments.
 */
function decode(bytes: Uint8Array): string {
  if (bytes.length > 2 * bytesPerText) return decoder.decode(bytes)
  const byteForByte: string = Reflect.apply(String.fromCharCode, undefined, bytes)
  return byteForByte.replace(nonAscii, ({ length }, at) => decoder.decode(bytes.subarray(at, at + length)))
}

function textsOf(bytes: Uint8Array): string[] {
  const texts: string[] = []
  for (let start = 0; start <= bytes.length; ) {
    const next = bytes.indexOf(separator, start + bytesPerText)
    const end = next < 0 ? bytes.length : next
    texts.push(...decode(bytes.subarray(start, end)).split(String.fromCharCode(separator)))
    start = end + 1
  }
  return texts
}

/** The documents of a piece, which is used up. A row id may have gone to another family's document meanwhile; that one is left out. */
export function docsOf(family: DocFamily, piece: DocPiece): StoredDoc[] {
  const { collection } = family
  const times: number[] = JSON.parse(piece.times)
  const texts = textsOf(piece.data)
  // Frees the bytes now, so that the next piece can have their memory. An older Safari does it later.
  piece.data.buffer.transfer?.(0)
  return (JSON.parse(piece.uids) as string[])
    .map((uid, at) => ({ collection, uid, updatedAt: times[at], data: parseMap(texts[at]) }))
    .filter(family.has)
}

/** Every document of a family, without ever holding all of them. */
export function* allDocsOf(database: Sqlite, family: DocFamily): Generator<StoredDoc> {
  const rowIds: number[] = JSON.parse(docRowIds(database, family))
  let piece: DocPiece | undefined
  for (let at = 0; at < rowIds.length; at += piece.taken) {
    piece = docPiece(database, family.collection, nextRowIds(rowIds, at, piece?.taken))
    yield* docsOf(family, piece)
  }
}
