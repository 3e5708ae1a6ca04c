import { parseMap } from '../field.ts'
import type { SqlValue } from '../recordTable.ts'
import { type DocFamily, isSingleKey, type StoredDoc } from './docFamily.ts'

// SQLite uses an index on an expression only for a query with the very same expression, so each is written once.

/** A key up to its first underscore; empty for a key without one. */
export const keyPrefix = "substr(uid, 1, instr(uid, '_'))"
/** One damaged document must not fail the whole index. */
export const guarded = (value: string) => `iif(json_valid(data), ${value}, NULL)`
/** Cast, because the text "7" would sort after the number 900. */
export const docNumber = guarded("CAST(json_extract(data, '$.no') AS INTEGER)")
export const docDate = guarded(
  "coalesce(json_extract(data, '$.date'), json_extract(data, '$.at'), json_extract(data, '$.createdAt'))",
)
/** The garment article that a document of `variants` belongs to. */
export const docArticle = guarded("trim(json_extract(data, '$.article'))")

export const docIndexes = [
  `CREATE INDEX IF NOT EXISTS index_docs_article ON docs (${docArticle}) WHERE col = 'variants'`,
  `CREATE INDEX IF NOT EXISTS index_docs_no ON docs (col, ${keyPrefix}, ${docNumber}) WHERE ${docNumber} IS NOT NULL`,
  `CREATE INDEX IF NOT EXISTS index_docs_date ON docs (col, ${keyPrefix}, ${docDate})`,
]

/** The `FROM … WHERE …` of a query with its values. More conditions can be appended. */
type Selection = [sql: string, ...values: SqlValue[]]

/** The documents whose keys begin with the text, found as a range of the primary key. */
export const keyRange = (collection: string, start: string): Selection => [
  'FROM docs WHERE col = ? AND uid >= ? AND uid < ?',
  collection,
  start,
  `${start}\u{10FFFF}`,
]

/** The documents of a family, through one of the two indexes where its prefix allows that. */
export function familyRows({ collection, prefix, randomKeys }: DocFamily, index: 'no' | 'date'): Selection {
  if (isSingleKey(prefix)) return ['FROM docs WHERE col = ? AND uid = ?', collection, prefix]
  const indexed = `FROM docs INDEXED BY index_docs_${index} WHERE col = ?`
  if (prefix === '' && !randomKeys) return [indexed, collection]
  const isIndexed = prefix.indexOf('_') === prefix.length - 1
  return isIndexed ? [`${indexed} AND ${keyPrefix} = ?`, collection, prefix] : keyRange(collection, prefix)
}

export interface DocRow {
  col: string
  uid: string
  data: string
  updatedAt: number
}

export function readDocRow(row: DocRow): StoredDoc {
  return { collection: row.col, uid: row.uid, updatedAt: row.updatedAt, data: parseMap(row.data) }
}
