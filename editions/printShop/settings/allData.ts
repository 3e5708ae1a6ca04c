import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import type { EditionBackup, FullWorkbook } from '#editions/shared/backup/editionBackup.tsx'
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
import {
  billCells,
  billHeaders,
  expenseCells,
  expenseHeaders,
  paymentCells,
  paymentHeaders,
} from '../reports/recordCells.ts'

export const printBackup: EditionBackup = {
  name: 'Inkvora',
  stem: 'inkvora',
  collections: ['xk_cfg', 'xk_ord', 'xk_log'],
}

export const printWorkbook: FullWorkbook = {
  stem: 'Inkvora_Poora_Data',
  title: 'Inkvora data',
  families: historyFamilies,
  sheets(shop) {
    const khata = new PrintKhata(shop)
    return [...billSheets(khata), ...moneySheets(khata), ...goodsSheets(khata)]
  },
}

function sheet<Row>(
  name: string,
  header: string[],
  rows: readonly Row[],
  cells: (row: Row) => (string | number)[],
): WorksheetSpec {
  return {
    name,
    header,
    rows: rows.map((row) => cells(row).map((cell) => (typeof cell === 'number' ? shortNumberText(cell) : cell))),
  }
}

const billSheets = (khata: PrintKhata) => [
  sheet('Bills', [...billHeaders, 'Delivery'], khata.all(orders), (order) => [
    ...billCells(khata, order),
    dueMomentText(order.due),
  ]),
  sheet(
    'Bill lines',
    ['Bill', 'Kaam', 'Qisam', 'Size', 'Sq ft', 'Tadaad', 'Rate', 'Raqam'],
    khata.all(orders).flatMap((order) => order.lines.map((line) => ({ order, line }))),
    ({ order, line }) => [
      khata.label(order),
      line.name,
      line.cat,
      sizeText(line),
      isByArea(line.unit) ? lineSqFt(line) : '',
      line.qty,
      priceLabel(line, line.price),
      lineAmount(line),
    ],
  ),
]

const moneySheets = (khata: PrintKhata) => [
  sheet(
    'Customers',
    ['Naam', 'Phone', 'Address', 'Opening', 'Kul kaam', 'Wusool', 'Baqi'],
    khata.all(customers),
    ({ uid, name, phone, address, opening }) => [
      name,
      phone,
      address,
      opening,
      khata.workTotal(uid),
      khata.paidTotal(uid),
      khata.balance(uid),
    ],
  ),
  sheet('Payments', [...paymentHeaders, 'Note'], khata.all(payments), (payment) => [
    ...paymentCells(khata, payment),
    payment.note,
  ]),
  sheet('Kharcha', expenseHeaders, khata.all(expenses), expenseCells),
]

const goodsSheets = (khata: PrintKhata) => [
  sheet('Rate list', ['Kaam / material', 'Qisam', 'Unit', 'Rate', 'Laagat'], khata.all(rates), (rate) => [
    rate.name,
    rate.cat,
    unitLabel(rate),
    rate.rate,
    rate.cost,
  ]),
  sheet(
    'Stock',
    ['Material', 'Qisam', 'Shuru', 'Aaya (+)', 'Orders mein laga', 'Baqi', 'Unit'],
    khata.all(materials),
    (material) => {
      const { moved, used, left } = khata.stockOf(material)
      return [material.name, material.kind, material.opening, moved, used, left, material.unit]
    },
  ),
]
