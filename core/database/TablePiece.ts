import { onDemandFamilies } from './documents/docFamily.ts'
import type { Field } from './field.ts'
import type { Sqlite } from './files/sqlite.ts'
import { isFlag, type RecordTable, type SqlValue } from './recordTable.ts'

/**
 * Some rows of a table on their way to the page. SQLite itself writes each column as one JSON list: for a shop of five
 * years that is ten times as fast as row by row, and half the text of a list of objects.
 */
export interface TablePiece {
  columns: Record<string, string>
  count: number
  /** where the next piece begins */
  last: number
}

export function tablePiece(database: Sqlite, table: RecordTable, after: number, limit: number): TablePiece {
  const columns = table.columns.map((name) => [name, jsonValue(table.fields[name], `\`${name}\``)] as const)
  const rows = `SELECT id AS place, * FROM \`${table.name}\` WHERE id > ? ORDER BY id LIMIT ?`
  return readPiece(database, columns, rows, after, limit)
}

function jsonValue(field: Field<unknown>, column: string): string {
  if (isFlag(field)) return `json(iif(${column}, 'true', 'false'))`
  // Most amounts are whole, and SQLite writes a whole number much faster than a fraction.
  const whole = `CAST(${column} AS INTEGER)`
  return field.sql?.startsWith('REAL') ? `iif(${column} = ${whole}, ${whole}, ${column})` : column
}

/** Documents that are kept out of the page's memory are left out. */
export function docsPiece(database: Sqlite, after: number, limit: number): TablePiece {
  const kept = onDemandFamilies.map(() => 'NOT (col = ? AND substr(uid, 1, ?) = ?)')
  const families = onDemandFamilies.flatMap((family) => [family.collection, family.prefix.length, family.prefix])
  const columns = [
    ['collection', 'col'],
    ['uid', 'uid'],
    ['updatedAt', 'updatedAt'],
    ['data', "json(iif(json_valid(data), data, '{}'))"],
  ] as const
  const rows = `SELECT rowid AS place, * FROM docs WHERE ${['rowid > ?', ...kept].join(' AND ')} ORDER BY rowid LIMIT ?`
  return readPiece(database, columns, rows, after, ...families, limit)
}

function readPiece(
  database: Sqlite,
  columns: readonly (readonly [name: string, value: string])[],
  rows: string,
  ...params: SqlValue[]
): TablePiece {
  const lists = columns.map(([name, value]) => `json_group_array(${value}) AS \`${name}\``)
  const sql = `SELECT ${lists.join()}, COUNT(*) AS rowCount, MAX(place) AS lastPlace FROM (${rows})`
  const { rowCount, lastPlace, ...texts } = database.all<Record<string, SqlValue>>(sql, ...params)[0]
  return { columns: texts as Record<string, string>, count: Number(rowCount), last: Number(lastPlace) }
}

/** The records of a piece. */
export function rowsOf<R>({ columns, count }: TablePiece): R[] {
  const names = Object.keys(columns)
  const lists = names.map((name) => JSON.parse(columns[name]))
  return Array.from({ length: count }, (_, row) => {
    const record: Record<string, unknown> = {}
    for (let place = 0; place < names.length; place++) record[names[place]] = lists[place][row]
    return record as R
  })
}
