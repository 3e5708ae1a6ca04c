import type { Sqlite } from '../files/sqlite.ts'
import type { Tx } from '../Tx.ts'
import { type Doc, type DocFamily, isLive } from './docFamily.ts'
import { type DocRow, guarded, keyPrefix, readDocRow } from './docQueries.ts'
import type { Families } from './Families.ts'

// Each of a family's `lookups` is a partial SQL index over its documents. SQLite uses such an index only for a query that
// repeats its condition word for word, so collection, prefix and field names stand in the SQL. They are the program's own.

const fieldValue = (field: string) => guarded(`json_extract(data, '$.${field}')`)
const indexName = ({ collection, prefix }: DocFamily, fields: readonly string[]) =>
  `index_docs_${collection}_${prefix}${fields.join('_')}`
const inFamily = ({ collection, prefix }: DocFamily) => `col = '${collection}' AND ${keyPrefix} = '${prefix}'`

/** Makes the indexes that the file lacks. */
export function prepareLookups(database: Sqlite, families: Families): void {
  for (const family of families.all)
    for (const fields of family.lookups)
      database.exec(
        `CREATE INDEX IF NOT EXISTS ${indexName(family, fields)} ON docs (${fields.map(fieldValue).join()}) WHERE ${inFamily(family)}`,
      )
}

/** The query fails, rather than scans, when the family does not declare the lookup. */
const indexedRows = (family: DocFamily, fields: readonly string[]) =>
  `FROM docs INDEXED BY ${indexName(family, fields)} WHERE ${inFamily(family)}`

/** The live documents with this value in a field of the family's `lookups`, in the family's order. */
export function docsWhere<V>(tx: Tx, family: DocFamily<V>, field: string & keyof V, value: string | number): Doc<V>[] {
  const found = tx.query<DocRow>(`SELECT * ${indexedRows(family, [field])} AND ${fieldValue(field)} = ?`, value)
  return found.map(readDocRow).filter(isLive).map(family.read).sort(family.compare)
}

/**
 * The highest number ever stored in a field, documents marked as deleted included; 0 when there is none. With `among`
 * only of the documents with those values, and the lookup is their fields followed by this one.
 */
export function highestOf<V>(
  tx: Tx,
  family: DocFamily<V>,
  field: string & keyof V,
  among: Partial<Record<string & keyof V, string>> = {},
): number {
  const conditions = Object.keys(among).map((name) => `AND ${fieldValue(name)} = ?`)
  const number = fieldValue(field)
  // The range leaves out texts and damaged numbers.
  const sql = `SELECT ${number} AS highest ${indexedRows(family, [...Object.keys(among), field])} ${conditions.join(' ')}
    AND ${number} BETWEEN 0 AND 1e15 ORDER BY ${number} DESC LIMIT 1`
  return Math.trunc(tx.query<{ highest: number }>(sql, ...(Object.values(among) as string[]))[0]?.highest ?? 0)
}
