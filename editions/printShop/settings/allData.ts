/*
 * Defines what a print shop's backup covers and how all its data becomes a workbook. For the
 * workbook a khata is made from the shop, its lists are read, and each list goes through sheet,
 * which turns records and columns into headers and rows of cells. Bills, payments and expenses
 * reuse the report columns, so a change to those shows up here too; some sheets add a column of
 * their own at the end.
 */
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import type { EditionBackup, FullWorkbook } from '#editions/shared/backup/editionBackup.tsx'
import { type ReportCell, type TableColumn, tableOf } from '#kit/data/report.ts'
import { expenses } from '../expenses/expense.ts'
import { customers } from '../khata/customer.ts'
import { historyFamilies, PrintKhata } from '../khata/PrintKhata.ts'
import { materials } from '../materials/material.ts'
import { dueMomentText } from '../orders/dueLabel.ts'
import { orders } from '../orders/order.ts'
import { lineAmount, lineSqFt, sizeText } from '../orders/orderLine.ts'
import { payments } from '../payments/payment.ts'
import { isByArea, priceLabel, rates, unitLabel } from '../rates/rate.ts'
import { shortNumberText } from '../records.ts'
import { billColumns, expenseColumns, paymentColumns } from '../reports/recordColumns.ts'

/**
 * The settings document and the staff live in xk_cfg, so they are part of the backup along with
 * the other two collections.
 */
export const printBackup: EditionBackup = {
  name: 'Inkvora',
  stem: 'inkvora',
  collections: ['xk_cfg', 'xk_ord', 'xk_log'],
}

/**
 * Names historyFamilies as the families the workbook needs, since its sheets read full lists of
 * orders, payments and expenses.
 */
export const printWorkbook: FullWorkbook = {
  stem: 'Inkvora_Poora_Data',
  title: 'Inkvora data',
  families: historyFamilies,
  sheets(shop) {
    // Built here from the shop, so the export depends on no screen being open.
    const khata = new PrintKhata(shop)
    return [...billSheets(khata), ...moneySheets(khata), ...goodsSheets(khata)]
  },
}

/**
 * NoInfer makes the records alone decide the row type. A column that reads a field the records
 * lack is then a type error, instead of widening the type.
 */
function sheet<Row>(name: string, records: readonly Row[], columns: TableColumn<NoInfer<Row>>[]): WorksheetSpec {
  const { headers, rows } = tableOf(records, columns)
  // Numbers are written through shortNumberText and other cells pass unchanged. The 'amount' mark
  // of shared columns is not used here, as tableOf's headers and rows are all that is taken.
  const text = (cell: ReportCell) => (typeof cell === 'number' ? shortNumberText(cell) : cell)
  return { name, header: headers, rows: rows.map((row) => row.map(text)) }
}

/**
 * The second sheet has one row for each line of a bill, so a bill with three lines repeats its
 * label three times and one without lines has no row. Square feet stay blank for units that are
 * not priced by area.
 */
const billSheets = (khata: PrintKhata) => [
  sheet('Bills', khata.all(orders), [...billColumns(khata), ['Delivery', ({ due }) => dueMomentText(due)]]),
  sheet(
    'Bill lines',
    khata.all(orders).flatMap((order) => order.lines.map((line) => ({ order, line }))),
    [
      ['Bill', ({ order }) => khata.label(order)],
      ['Kaam', ({ line }) => line.name],
      ['Qisam', ({ line }) => line.cat],
      ['Size', ({ line }) => sizeText(line)],
      ['Sq ft', ({ line }) => (isByArea(line.unit) ? lineSqFt(line) : '')],
      ['Tadaad', ({ line }) => line.qty],
      ['Rate', ({ line }) => priceLabel(line, line.price)],
      ['Raqam', ({ line }) => lineAmount(line)],
    ],
  ),
]

/**
 * Work, paid and balance are worked out by the khata from the customer's uid; the opening amount
 * is read from the customer.
 */
const moneySheets = (khata: PrintKhata) => [
  sheet('Customers', khata.all(customers), [
    ['Naam', ({ name }) => name],
    ['Phone', ({ phone }) => phone],
    ['Address', ({ address }) => address],
    ['Opening', ({ opening }) => opening],
    ['Kul kaam', ({ uid }) => khata.workTotal(uid)],
    ['Wusool', ({ uid }) => khata.paidTotal(uid)],
    ['Baqi', ({ uid }) => khata.balance(uid)],
  ]),
  sheet('Payments', khata.all(payments), [...paymentColumns(khata), ['Note', ({ note }) => note]]),
  sheet('Kharcha', khata.all(expenses), expenseColumns),
]

/**
 * Stock figures come from khata.stockOf for each material, beside the opening quantity stored with
 * it.
 */
const goodsSheets = (khata: PrintKhata) => [
  sheet('Rate list', khata.all(rates), [
    ['Kaam / material', ({ name }) => name],
    ['Qisam', ({ cat }) => cat],
    ['Unit', unitLabel],
    ['Rate', ({ rate }) => rate],
    ['Laagat', ({ cost }) => cost],
  ]),
  sheet('Stock', khata.all(materials), [
    ['Material', ({ name }) => name],
    ['Qisam', ({ kind }) => kind],
    ['Shuru', ({ opening }) => opening],
    ['Aaya (+)', (material) => khata.stockOf(material).moved],
    ['Orders mein laga', (material) => khata.stockOf(material).used],
    ['Baqi', (material) => khata.stockOf(material).left],
    ['Unit', ({ unit }) => unit],
  ]),
]
