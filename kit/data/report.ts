import { amountText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { roundMoney, roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { currentTheme } from '../theme/currentTheme.ts'

export type ReportCell = string | number
export type ReportRow = readonly ReportCell[]

/** One table of a report. */
export interface ReportSection {
  title?: string
  headers: readonly string[]
  rows: readonly ReportRow[]
  /** indexes of the columns whose numbers are money: shown in whole rupees, exact in a spreadsheet */
  amounts?: readonly number[]
  /** indexes of further columns that are aligned to the right; a column of numbers always is */
  right?: readonly number[]
  /** index of a column of percentages that a table on the screen draws as bars */
  bars?: number
  total?: ReportRow
}

/** A report or an exported list. Screen, printer, PDF, workbook and chat text are all made from this value. */
export interface Report {
  title: string
  /** the period, or the date and counts */
  subtitle?: string
  sections: readonly ReportSection[]
  summary?: readonly (readonly [label: string, value: string])[]
}

/**
 * A column with its heading beside its content, so that leaving one out shifts nothing. The total row adds up `sum`, which
 * is money, and `count`, which is not; `{ total }` is what else stands in it, such as the row's own name. `amount` is money
 * that is not added up, and `right` only aligns.
 */
export type TableColumn<Row> = readonly [
  heading: string,
  cell: (row: Row) => ReportCell,
  kind?: 'amount' | 'sum' | 'count' | 'right' | { total: ReportCell },
]

/** The table of some records. A column that does not apply may stand in the list as `false`. */
export function tableOf<Row>(
  records: readonly Row[],
  offered: readonly (TableColumn<NoInfer<Row>> | false)[],
  title?: string,
): ReportSection {
  const columns = present(...offered)
  const placesOf = (...kinds: unknown[]) => columns.flatMap(([, , kind], at) => (kinds.includes(kind) ? at : []))
  const rows = records.map((record) => columns.map(([, cell]) => cell(record)))
  const total = columns.map(([, , kind], at) => {
    if (typeof kind === 'object') return kind.total
    return kind === 'sum' || kind === 'count' ? columnSum(rows, at) : ''
  })
  return {
    title,
    headers: columns.map(([heading]) => heading),
    rows,
    amounts: placesOf('amount', 'sum'),
    right: placesOf('right'),
    total: total.some((cell) => cell !== '') ? total.with(0, total[0] || 'TOTAL') : undefined,
  }
}

export const isRightAligned = ({ rows, amounts, right }: ReportSection, column: number): boolean =>
  typeof rows[0]?.[column] === 'number' || !!amounts?.includes(column) || !!right?.includes(column)

/** A cell as people read it: "1,150". */
export function cellText(section: ReportSection, row: ReportRow, column: number): string {
  const cell = row[column] ?? ''
  if (typeof cell === 'string') return cell
  if (section.amounts?.includes(column) || Number.isInteger(cell)) return amountText(cell)
  return amountText(cell, 3).replace(/\.?0+$/, '')
}

/** Columns share the width by the length of their texts in the first rows. */
export function columnShares(section: ReportSection): number[] {
  const sample = [...section.rows.slice(0, 50), section.total ?? []]
  const longest = (column: number) => Math.max(...sample.map((row) => cellText(section, row, column).length))
  return section.headers.map((label, column) => 4 + Math.min(28, Math.max(label.length, longest(column))))
}

/** A cell to sort and calculate with. In a right-aligned column a text such as "Rs 1,150" is the number 1150. */
export function cellValue(section: ReportSection, row: ReportRow, column: number): ReportCell {
  const cell = row[column] ?? ''
  if (typeof cell === 'number') return (section.amounts?.includes(column) ? roundMoney : roundTo3Decimals)(cell)
  if (!isRightAligned(section, column)) return cell
  const plain = withoutCurrency(cell).replaceAll(',', '')
  // a leading zero makes it a phone number or a code
  return /^-?(0|[1-9]\d{0,10})(\.\d+)?$/.test(plain) ? Number(plain) : cell
}

export const withoutCurrency = (text: string): string =>
  text.replaceAll(currentTheme().currency, '').replace(/\bRs\.? /g, '')

/** The sum of a column of numbers, for a total row. */
export const columnSum = (rows: readonly ReportRow[], column: number): number =>
  sumOf(rows, (row) => (typeof row[column] === 'number' ? row[column] : 0))

/** A table that ends with the row "Kul", which adds up the `amounts` and the `counts` columns. */
export function withTotal(section: ReportSection, counts: readonly number[] = []): ReportSection {
  const summed = [...(section.amounts ?? []), ...counts]
  const cell = (at: number) => (at === 0 ? 'Kul' : summed.includes(at) ? columnSum(section.rows, at) : '')
  return { ...section, total: section.headers.map((_, at) => cell(at)) }
}

/** Sorts the rows by a column of numbers. */
export const largestFirst = (rows: ReportRow[], column: number): ReportRow[] =>
  rows.sort((a, b) => Number(b[column]) - Number(a[column]))
