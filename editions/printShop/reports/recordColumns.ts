/*
 * Describes bills, payments and expenses as table columns: a heading, a function that reads the
 * cell from a record and, for money, the mark 'amount'. Bills and payments need the khata to look
 * up names and sums, so their columns are built for a given khata, while those of expenses are one
 * constant. The two helpers at the end add up amounts, for a whole list or for each name.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import type { TableColumn } from '#kit/data/report.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import type { PrintExpense } from '../expenses/expense.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { jobSummary, orderTotal, type PrintOrder, stateText } from '../orders/order.ts'
import { methodLabels, methodText, type PrintPayment } from '../payments/payment.ts'

// A record as a row of a table: the same in a list's export, in a report and in the workbook.

export const billColumns = (khata: PrintKhata): TableColumn<PrintOrder>[] => [
  ['Bill', (order) => khata.label(order)],
  ['Tareekh', ({ date }) => dateText(date)],
  ['Customer', ({ cust }) => khata.customerName(cust)],
  ['Kaam', jobSummary],
  ['Total', orderTotal, 'amount'],
  ['Wusool', (order) => khata.paidOn(order), 'amount'],
  ['Baqi', (order) => khata.openAmount(order), 'amount'],
  ['Haal', stateText],
]

/**
 * Payments show the time with the day; bills and expenses show the day alone.
 */
export const paymentColumns = (khata: PrintKhata): TableColumn<PrintPayment>[] => [
  ['Tareekh', ({ date }) => dateTimeText(date)],
  ['Customer', ({ cust }) => khata.customerName(cust)],
  ['Tareeqa', methodText],
  ['Ref', ({ ref }) => ref],
  ['Raqam', ({ amount }) => amount, 'amount'],
]

/**
 * Each cell comes from the expense itself, so no khata is needed.
 */
export const expenseColumns: TableColumn<PrintExpense>[] = [
  ['Tareekh', ({ date }) => dateText(date)],
  ['Qisam', ({ cat }) => cat],
  ['Detail', ({ note }) => note],
  ['Tareeqa', ({ method }) => methodLabels[method]],
  ['Raqam', ({ amount }) => amount, 'amount'],
]

/**
 * Asks for nothing but an amount, so payments, expenses and the groups of amountsBy all fit. Rows
 * of Ink 300, Rent 200 and Ink 500 come out of amountsBy as Ink 800, then Rent 200.
 */
export const totalAmount = (rows: readonly { amount: number }[]): number => sumOf(rows, ({ amount }) => amount)

/** The sum for each name, in the order in which the names first occur. */
export const amountsBy = <Row extends { amount: number }>(rows: readonly Row[], nameOf: (row: Row) => string) =>
  [...Map.groupBy(rows, nameOf)].map(([name, group]): [string, number] => [name, totalAmount(group)])
