/*
 * Turns records into worksheet specs: a map from headings to functions describes a sheet, and
 * `sheetOf` runs each function on each row. The bill columns come in two halves, so that a kind
 * can put its own between them.
 */
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import type { BooksStore } from '../BooksStore.ts'
import { type BooksBill, billNet, billNumberText, billUnpaid } from '../bills/bill.ts'
import { billOpen } from '../parties/aging.ts'
import { billPartyName, setOffFrom } from '../parties/balances.ts'
import { methodLabel } from '../parties/payment.ts'

/** The columns of a sheet by their headings. */
export type Columns<Row> = Record<string, (row: Row) => string | number>

export function sheetOf<Row>(name: string, rows: readonly Row[], columns: Columns<Row>): WorksheetSpec {
  // Keys and values of one object come in the same order, which keeps each cell under its heading.
  const cells = Object.values(columns)
  const text = (cell: string | number) => (typeof cell === 'number' ? String(roundTo3Decimals(cell)) : cell)
  return { name, header: Object.keys(columns), rows: rows.map((row) => cells.map((cell) => text(cell(row)))) }
}

/** The first and the last columns of every kind's sheet of bills. */
export const billHeadColumns = (books: BooksStore): Columns<BooksBill> => ({
  'Bill #': (bill) => billNumberText(books, bill),
  Tareekh: ({ date }) => dateTimeText(date),
  Customer: (bill) => billPartyName(books, bill),
})

/**
 * With a net of 1000, 100 set off, 300 unpaid and 200 open, Diya is 1000 - 100 - 200 = 700.
 */
export const billMoneyColumns = (books: BooksStore): Columns<BooksBill> => ({
  Total: billNet,
  // at once and since
  Diya: (bill) => billNet(bill) - Math.min(setOffFrom(books, bill), billUnpaid(bill)) - billOpen(books, bill),
  Baqi: (bill) => billOpen(books, bill),
  Tareeqa: ({ method }) => methodLabel(method),
  Status: ({ cancelled }) => (cancelled ? 'Cancel' : ''),
})
