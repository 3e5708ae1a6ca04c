import { formatDate } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { LabelValue } from '#core/receipts/receipt.ts'
import { type ReceiptShop, receiptDateTime } from '#core/receipts/receiptHeader.ts'
import { type BillPayment, billPayment } from '#core/receipts/saleInvoiceReceipt.ts'
import { paperName } from '#core/sales/billLine.ts'
import type { Sale, SaleItem } from '#core/sales/sale.ts'
import { amountLine, centredLines, pairLines, rightCell, wrapLines } from './slipText.ts'

interface Invoice {
  shop: ReceiptShop
  sale: Sale
  items: readonly SaleItem[]
  /** else all that was paid counts as cash */
  payment?: BillPayment
  /** rows under the discount */
  extraLines?: readonly LabelValue[]
  /** rows under what is still owed: the customer's other bills */
  khata?: readonly LabelValue[]
  /** letters in a line, held to 24 to 64 */
  width: number
}

/** A bill as plain text, for printers and shops that want no picture. */
export function retailInvoiceText(invoice: Invoice): string {
  const { shop, sale, items, extraLines = [], khata = [], width, payment = billPayment(sale, {}) } = invoice
  const columns = Math.min(Math.max(width, 24), 64)
  const rule = '-'.repeat(columns)
  const frame = '='.repeat(columns)
  const row = threeColumns(columns)
  const middle = (text: string) => centredLines(text, columns)
  const pair = (label: string, amount: number) => pairLines(label, `${shop.currency} ${money(amount)}`, columns)
  const pieces = sumOf(items, (item) => item.quantity)
  const rows = (pairs: readonly LabelValue[]) => pairs.flatMap(([label, value]) => pairLines(label, value, columns))
  const lines = [
    frame,
    ...middle(shop.name.trim() || 'My Shop'),
    ...middle(shop.address),
    ...(shop.phone.trim() ? middle(`PHONE : ${shop.phone.trim()}`) : []),
    '',
    ...middle('Retail Invoice'),
    '',
    `Date : ${formatDate(sale.timestamp, receiptDateTime)}`,
    ...wrapLines(`Customer : ${sale.customerName}`, columns),
    `Bill No: ${sale.billNumber}`,
    ...(payment.method ? [`Payment Mode: ${payment.method}`] : []),
    rule,
    ...row('Item', 'Qty', 'Amt'),
    rule,
    ...items.flatMap((item) => itemLines({ ...item, productName: paperName(shop, item) }, columns)),
    rule,
    ...row('Sub Total', quantityText(pieces), money(sale.totalAmount)),
    ...(sale.discountAmount > 0 ? pairLines('(-) Discount', money(sale.discountAmount), columns) : []),
    ...rows(extraLines),
    rule,
    ...pair('TOTAL', sale.grandTotal),
    rule,
    ...pair('Paid :', sale.amountPaid),
    ...(payment.phone ? pair(...payment.phone) : []),
    ...(payment.cash > 0 || sale.amountPaid === 0 ? pair('Cash tendered:', payment.cash) : []),
    ...(sale.changeGiven > 0 ? pair('Change:', sale.changeGiven) : []),
    ...(sale.balanceDue > 0 ? pair('UDHAAR:', sale.balanceDue) : []),
    ...rows(khata),
    ...(sale.isReturned ? middle('*** RETURNED ***') : []),
    '',
    rightCell('E & O.E', columns),
    frame,
  ]
  return `${lines.join('\n')}\n`
}

const money = (amount: number) => amount.toFixed(2)

/** Name, quantity and amount in a line. A long name goes on in the next. */
function threeColumns(columns: number) {
  const [quantity, amount] = columns >= 48 ? [7, 10] : [6, 9]
  return (first: string, second: string, third: string) => {
    const end = `${second.padStart(quantity)} ${third.padStart(amount)}`
    const [begin = '', ...more] = wrapLines(first, columns - end.length - 1)
    return [amountLine(begin, end, columns), ...more.map((line) => `  ${line}`)]
  }
}

/** Anything but a single piece says its rate in a line of its own, and so do phones their IMEIs where a line is too short. */
function itemLines({ productName, quantity, salePrice, totalPrice }: SaleItem, columns: number): string[] {
  const pieces = quantityText(quantity)
  const row = threeColumns(columns)
  const whole = row(productName, pieces, money(totalPrice))
  const [, model, imeis] = (whole.length === 1 ? null : /^(.+) \(((?:IMEI|Serial) .+)\)$/.exec(productName)) ?? []
  return [
    ...(model ? row(model, pieces, money(totalPrice)) : whole),
    ...(imeis ? wrapLines(imeis, columns - 2).map((line) => `  ${line}`) : []),
    ...(pieces === '1' ? [] : [`  ${pieces} x ${money(salePrice)}`]),
  ]
}
