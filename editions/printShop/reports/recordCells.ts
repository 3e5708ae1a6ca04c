import { sumOf } from '#core/formats/sumOf.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import type { PrintExpense } from '../expenses/expense.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { jobSummary, orderTotal, type PrintOrder, stateText } from '../orders/order.ts'
import { methodLabels, methodText, type PrintPayment } from '../payments/payment.ts'

// A record as a row of a table: the same in a list's export, in a report and in the workbook.

export const billHeaders = ['Bill', 'Tareekh', 'Customer', 'Kaam', 'Total', 'Wusool', 'Baqi', 'Haal']

export const billCells = (khata: PrintKhata, order: PrintOrder) => [
  khata.label(order),
  dateText(order.date),
  khata.customerName(order.cust),
  jobSummary(order),
  orderTotal(order),
  khata.paidOn(order),
  khata.openAmount(order),
  stateText(order),
]

export const paymentHeaders = ['Tareekh', 'Customer', 'Tareeqa', 'Ref', 'Raqam']

export const paymentCells = (khata: PrintKhata, payment: PrintPayment) => [
  dateTimeText(payment.date),
  khata.customerName(payment.cust),
  methodText(payment),
  payment.ref,
  payment.amount,
]

export const expenseHeaders = ['Tareekh', 'Qisam', 'Detail', 'Tareeqa', 'Raqam']

export const expenseCells = ({ date, cat, note, method, amount }: PrintExpense) => [
  dateText(date),
  cat,
  note,
  methodLabels[method],
  amount,
]

export const totalAmount = (rows: readonly { amount: number }[]): number => sumOf(rows, ({ amount }) => amount)

/** The sum for each name, in the order in which the names first occur. */
export const amountsBy = <Row extends { amount: number }>(rows: readonly Row[], nameOf: (row: Row) => string) =>
  [...Map.groupBy(rows, nameOf)].map(([name, group]): [string, number] => [name, totalAmount(group)])
