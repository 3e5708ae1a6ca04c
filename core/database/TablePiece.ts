import { blankRecord, type Field } from './field.ts'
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
  const lists = table.listedColumns.map(
    (name) => `json_group_array(${jsonValue(table.fields[name], `\`${name}\``)}) AS \`${name}\``,
  )
  const rows = `FROM \`${table.name}\` WHERE id > ?`
  // A range of ids is a fifth faster than a subquery with a limit, which copies every row.
  const end = `coalesce((SELECT id ${rows} ORDER BY id LIMIT 1 OFFSET ?), ${Number.MAX_SAFE_INTEGER})`
  const sql = `SELECT ${lists.join()}, COUNT(*) AS rowCount, MAX(id) AS lastId ${rows} AND id <= ${end}`
  const { rowCount, lastId, ...texts } = database.all<Record<string, SqlValue>>(sql, after, after, limit - 1)[0]
  return { columns: texts as Record<string, string>, count: Number(rowCount), last: Number(lastId) }
}

function jsonValue(field: Field<unknown>, column: string): string {
  if (isFlag(field)) return `json(iif(${column}, 'true', 'false'))`
  // Most amounts are whole, and SQLite writes a whole number much faster than a fraction.
  const whole = `CAST(${column} AS INTEGER)`
  return field.sql?.startsWith('REAL') ? `iif(${column} = ${whole}, ${whole}, ${column})` : column
}

/** The records of a piece. */
export function rowsOf<R>({ columns, count }: TablePiece): R[] {
  const names = Object.keys(columns)
  const lists = names.map((name) => JSON.parse(columns[name]))
  const blank = blankRecord(names)
  return Array.from({ length: count }, (_, row) => {
    const record = { ...blank }
    let place = 0
    for (const name in record) record[name] = lists[place++][row]
    return record as R
  })
}
