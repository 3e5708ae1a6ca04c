import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { ReportSection } from '#kit/data/report.ts'
import type { DayRange } from './dayRange.ts'

/** What a report is made for. */
export interface ReportQuestion {
  shop: ShopController
  range: DayRange
  /** of the passport report; 0 for all */
  months: number
  today: string
  showsProfit: boolean
}

export type TourReport = ReportSection

/** A column of texts, or of numbers that are added up in the totals row unless it is `noTotal`. */
type ReportColumn<Row> =
  { header: string; text: (row: Row) => string } | { header: string; number: (row: Row) => number; noTotal?: boolean }

export const textColumn = <Row>(header: string, text: (row: Row) => string): ReportColumn<Row> => ({ header, text })

export const sumColumn = <Row>(header: string, number: (row: Row) => number): ReportColumn<Row> => ({ header, number })

/** Numbers whose sum would mean nothing, such as rates. */
export const rateColumn = <Row>(header: string, number: (row: Row) => number): ReportColumn<Row> => ({
  header,
  number,
  noTotal: true,
})

/** The table of some records. A column that does not apply may stand in the list as `false`. */
export function tableOf<Row>(
  records: readonly Row[],
  listed: readonly (ReportColumn<NoInfer<Row>> | false)[],
  totalLabel = 'TOTAL',
): TourReport {
  const columns = listed.filter((column) => column !== false)
  const rows = records.map((record) =>
    columns.map((column) => ('text' in column ? column.text : column.number)(record)),
  )
  const amounts = columns.flatMap((column, at) => ('number' in column ? [at] : []))
  const sums = columns.map((column, at): string | number =>
    'number' in column && !column.noTotal ? sumOf(rows, (row) => Number(row[at])) : '',
  )
  const total = amounts.length > 0 && rows.length > 0 ? sums.with(0, totalLabel) : undefined
  return { headers: columns.map(({ header }) => header), rows, amounts, total }
}
