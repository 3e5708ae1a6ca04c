import { present } from '#core/formats/present.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { columnSum, type ReportCell, type ReportSection } from '#kit/data/report.ts'

/**
 * A column with its heading beside its content, so that leaving one out for a user shifts nothing. `amount` is money,
 * `sum` is a number that the total row adds up, and `right` only aligns.
 */
export type TableColumn<Row> = readonly [
  heading: string,
  cell: (row: Row) => ReportCell,
  kind?: 'amount' | 'sum' | 'right',
]

type Columns<Row> = readonly (TableColumn<Row> | false)[]

export function tableOf<Row>(records: readonly Row[], offered: Columns<NoInfer<Row>>, title?: string): ReportSection {
  const columns = present(...offered)
  const placesOf = (...kinds: string[]) => columns.flatMap(([, , kind = ''], at) => (kinds.includes(kind) ? at : []))
  const rows = records.map((record) => columns.map(([, cell]) => cell(record)))
  const summed = placesOf('sum')
  const totalOf = (at: number) => (summed.includes(at) ? columnSum(rows, at) : at === 0 ? 'TOTAL' : '')
  return {
    title,
    headers: columns.map(([heading]) => heading),
    rows,
    amounts: placesOf('amount', 'sum'),
    right: placesOf('right'),
    total: summed.length > 0 ? columns.map((_, at) => totalOf(at)) : undefined,
    marked: true,
  }
}

/** A sheet of a workbook; its numbers are whole. */
export function sheetOf<Row>(name: string, records: readonly Row[], columns: Columns<NoInfer<Row>>): WorksheetSpec {
  const { headers, rows } = tableOf(records, columns)
  const text = (cell: ReportCell) => (typeof cell === 'number' ? String(roundRupees(cell)) : cell)
  return { name, header: headers, rows: rows.map((row) => row.map(text)) }
}
