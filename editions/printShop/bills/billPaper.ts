import { formatDate } from '#core/formats/dates.ts'
import { exactText, rateText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import {
  barcodeTextOf,
  cancelledStamp,
  filledRows,
  type LabelValue,
  linesBlock,
  moneyText,
  type ReceiptData,
  type ReceiptItemLine,
  receiptData,
} from '#core/receipts/receipt.ts'
import { receiptDateTime } from '#core/receipts/receiptHeader.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { printReceiptPage } from '#documents/print/printReceiptPage.ts'
import { pairLines, slipLines } from '#documents/print/slipText.ts'
import { attempt } from '#documents/reports/exportReport.ts'
import { openWhatsAppChat, type Paper, printNewPaper, printPaper, sendPaper } from '#editions/shared/papers/paper.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { customers } from '../khata/customer.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { dueMomentText } from '../orders/dueLabel.ts'
import { hasTime, orderTax, orderTotal, type PrintOrder } from '../orders/order.ts'
import {
  hasSize,
  isPacked,
  lineAmount,
  measureText,
  type PrintOrderLine,
  piecesText,
  sizeText,
} from '../orders/orderLine.ts'
import { isByArea, unitLabel } from '../rates/rate.ts'
import { shortNumberText } from '../records.ts'

/** An order's bill in all its forms. */
export const billPaper = (khata: PrintKhata, order: PrintOrder): Paper => ({
  receipt: orderBillReceipt(khata, order),
  slip: () => orderBillText(khata, order),
  text: orderBillWhatsAppText(khata, order),
})

const billOutputs = [
  { key: 'slip', label: 'Slip print', icon: 'printer' },
  { key: 'png', label: 'Tasveer bhejein', icon: 'photo' },
  { key: 'a4', label: 'A4 bill', icon: 'a4' },
  { key: 'text', label: 'WhatsApp text', icon: 'whatsapp' },
] as const

export type BillOutput = (typeof billOutputs)[number]['key']

/** Hands the bill of an order that was just saved out in the `given` way; without one it asks. */
export async function showOrderBillMenu(khata: PrintKhata, order: PrintOrder, given?: BillOutput): Promise<void> {
  const { shop } = khata
  const output = given ?? (await chooseOption({ title: `Bill ${khata.label(order)}`, options: [...billOutputs] }))
  if (!output) return
  await shop.until(() => khata.loaded)
  const paper = billPaper(khata, order)
  const ways = {
    slip: () => (given ? printNewPaper : printPaper)(shop, paper),
    png: () => sendPaper(shop, paper),
    a4: () => printReceiptPage(shop, paper.receipt, `Bill_${barcodeTextOf(paper.receipt.billNo)}`),
    text: () => openWhatsAppChat(paper.receipt.customerPhone, paper.text ?? ''),
  }
  await attempt(ways[output])
}

const deliveryText = ({ due }: PrintOrder, between: string) =>
  due > 0 ? formatDate(due, hasTime(due) ? `dd MMM${between}hh:mm a` : 'dd MMM') : ''

function orderBillReceipt(khata: PrintKhata, order: PrintOrder): ReceiptData {
  const { letterhead } = khata
  const amount = (value: number) => moneyText(letterhead.currency, value, { exact: true })
  const customer = khata.get(customers, order.cust)
  const billNo = khata.label(order)
  const [total, paid, open] = [orderTotal(order), khata.paidOn(order), khata.openAmount(order)]
  const terms = khata.settings.terms.trim()
  return receiptData({
    ...letterhead,
    kind: 'invoice',
    title: 'INVOICE',
    subtitle: 'Printing Bill',
    billNo,
    barcodeText: barcodeTextOf(billNo),
    date: order.date,
    customerName: customer?.name ?? 'Customer',
    customerPhone: customer?.phone ?? '',
    metaRows: [
      ['Bill No', billNo],
      ['Tareekh', formatDate(order.date, receiptDateTime)],
      ['Customer', customer?.name ?? ''],
      ['Mobile', customer?.phone ?? '', 'offPage'],
      ['Delivery', deliveryText(order, ', ')],
    ],
    itemHeader: 'Kaam / Size',
    items: order.lines.map(receiptLine),
    summaryRows: [
      [`Kul (${counted(order.lines.length, 'line')})`, amount(sumOf(order.lines, paperAmount))],
      ...discountAndTax(order, amount),
    ],
    totalLabel: 'TOTAL',
    total,
    paidRows: [['Advance / Wusool', amount(paid)]],
    dueRow: isDue(open) ? ['BAQI', amount(open)] : undefined,
    paymentMethod: paid > 0 ? 'Advance' : 'Udhaar',
    settled: !order.cancelled && !isDue(open),
    stamp: order.cancelled ? cancelledStamp : isDue(open) ? 'BAQI' : 'PAID',
    returned: order.cancelled,
    blocks: terms ? [linesBlock('Note', terms)] : [],
    qrData: receiptQrPayload('XK', billNo, total, new Date(order.date)),
    qrTitle: 'Bill check karein',
    qrCaption: 'Order ka haal poochne ke liye bill number batayein.',
  })
}

/** A line as the paper shows it. Sizes in inches give any fraction of a rupee, and the lines have to add up. */
const paperAmount = (line: PrintOrderLine) => roundMoney(lineAmount(line))

/** What leads from the lines to the total. */
const discountAndTax = (order: PrintOrder, amount: (value: number) => string): LabelValue[] =>
  filledRows([
    ['Discount', order.disc > 0 ? `- ${amount(order.disc)}` : ''],
    [`Tax ${shortNumberText(order.taxPct)}%`, orderTax(order) > 0 ? amount(orderTax(order)) : ''],
  ])

const receiptLine = (line: PrintOrderLine): ReceiptItemLine => ({
  name: line.name,
  qtyText: piecesText(line),
  rateText: rateText(line.price),
  amountText: exactText(paperAmount(line)),
  tags: [],
  subText: dotted(sizeText(line), measureText(line), rateBasis(line), line.note),
})

/** A bill prints pieces beside the rate. Where the rate is for something else it says so, or the amount looks wrong. */
const rateBasis = (line: PrintOrderLine) => (isByArea(line.unit) || isPacked(line)) && `Rate per ${unitLabel(line)}`

function orderBillWhatsAppText(khata: PrintKhata, order: PrintOrder): string {
  const { shopName, currency } = khata.letterhead
  const amount = (value: number) => moneyText(currency, value, { exact: true })
  const lineText = (line: PrintOrderLine) =>
    `• ${line.name}${hasSize(line) ? ` (${sizeText(line)})` : ''} x ${piecesText(line)} = ${amount(paperAmount(line))}`
  return [
    `*${shopName}*`,
    `Bill ${khata.label(order)} • ${dateText(order.date)}`,
    `Customer: ${khata.customerName(order.cust)}`,
    ...(order.cancelled ? [`*${cancelledStamp}*`] : []),
    '',
    ...order.lines.map(lineText),
    '',
    ...discountAndTax(order, amount).map((row) => row.join(': ')),
    `Total: ${amount(orderTotal(order))}`,
    `Wusool: ${amount(khata.paidOn(order))}`,
    `*Baqi: ${amount(khata.openAmount(order))}*`,
    ...(order.due > 0 ? [`Delivery: ${dueMomentText(order.due)}`] : []),
    '',
    'Shukriya!\n',
  ].join('\n')
}

/** Always 32 columns, which every slip printer has. */
function orderBillText(khata: PrintKhata, order: PrintOrder): string {
  const { shopName, address, phone } = khata.letterhead
  const rule = '-'.repeat(32)
  const row = (label: string, amount: number) => pairLines(label, exactText(amount), 32)
  const lineRows = (line: PrintOrderLine) => {
    const quantity = isByArea(line.unit) && line.qty === 1 ? '' : `x${piecesText(line)}`
    return [line.name, ...row(`  ${`${sizeText(line)} ${quantity}`.trim()}`, paperAmount(line))]
  }
  const lines = [
    shopName.toUpperCase(),
    address,
    phone,
    rule,
    `${khata.label(order)}   ${formatDate(order.date, 'dd/MM/yy hh:mm a')}`,
    `Customer: ${khata.customerName(order.cust)}`,
    ...(order.cancelled ? [`*** ${cancelledStamp} ***`] : []),
    rule,
    ...order.lines.flatMap(lineRows),
    rule,
    ...discountAndTax(order, exactText).flatMap(([label, value]) => pairLines(label, value, 32)),
    ...row('TOTAL', orderTotal(order)),
    ...row('Wusool', khata.paidOn(order)),
    ...row('BAQI', khata.openAmount(order)),
    rule,
    ...(order.due > 0 ? [`Delivery: ${deliveryText(order, ' ')}`] : []),
    'Shukriya! Dobara tashreef layein',
    'Software: Tallivo',
  ]
  return slipLines(lines, 32)
}
