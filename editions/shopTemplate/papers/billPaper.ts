import { formatDate } from '#core/formats/dates.ts'
import { amountText, quantityText, rateText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { halfRupee, isDue } from '#core/formats/tolerances.ts'
import {
  barcodeTextOf,
  cancelledStamp,
  filledRows,
  type LabelValue,
  linesBlock,
  type MetaRow,
  moneyText,
  type ReceiptData,
  type ReceiptItemLine,
  receiptData,
  usualThanks,
} from '#core/receipts/receipt.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { pairLines, printerSafeText, slipLines } from '#documents/print/slipText.ts'
import type { Paper } from '#editions/shared/papers/paper.tsx'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { type BooksStore, isTrade, letterhead } from '../BooksStore.ts'
import {
  type BooksBill,
  type BooksBillLine,
  baseQty,
  billChange,
  billNet,
  billNumberText,
  billUnpaid,
  lineAmount,
  subtotalOf,
  takeBackOf,
} from '../bills/bill.ts'
import { partyKindOf } from '../items/rates.ts'
import { billOpen } from '../parties/aging.ts'
import { billPartyName, customerBalance, setOffFrom } from '../parties/balances.ts'
import { methodLabel } from '../parties/payment.ts'

/** Where the bills of the kinds differ on paper. Rows with an empty value are left out. */
export interface BillLayout {
  qrCaption: string
  /** the picture's rows after number, date and customer */
  rows(books: BooksStore, bill: BooksBill): MetaRow[]
  /** the slip's lines after the customer */
  slipRows(books: BooksStore, bill: BooksBill): string[]
  /** under a line's name: "Part # 90915" */
  lineNote(line: BooksBillLine): string
  /** after a line's name in the chat text: " [90915]" */
  chatNote(line: BooksBillLine): string
  /** what the freight is called on the picture and on the slip */
  freight: { picture: string; slip: string }
  /** the slip numbers its lines and tells how the bill was paid */
  detailedSlip: boolean
  /** the kind's GST in percent, as it is set now */
  gstPercent?(books: BooksStore): number
  /** the picture's subtitle and tagline, in place of the usual ones */
  heading?(books: BooksStore): Pick<ReceiptData, 'subtitle' | 'tagline'>
  /** the slip's lines under the shop's phone */
  slipHead?(books: BooksStore): string[]
  /** under a line's name on the slip, where that differs from `lineNote` */
  slipNote?(line: BooksBillLine): string
  /** a line's unit as it is shown, where that is not the stored word */
  unitWord?(books: BooksStore, line: BooksBillLine): string
  /** the label of the discount on the picture */
  discountLabel?(bill: BooksBill): string
  /** the picture's "Customer" row, where the kind leaves out more than an unnamed walk-in customer */
  customerRow?(books: BooksStore, bill: BooksBill): string
  /** the chat text tells the time of the sale, and no rates */
  briefChat?: boolean
  /** the last line of the slip and of the chat text */
  thanks?: string
  /** the papers tell only this bill's udhaar, not the customer's whole balance */
  omitsKhata?: boolean
}

type Amounts = [label: string, amount: number][]

/** A bill as picture, text slip and chat text. */
export function billPaper(books: BooksStore, bill: BooksBill, layout: BillLayout): Paper {
  return {
    receipt: booksBillReceipt(books, bill, layout),
    slip: (paperSize) => booksThermalText(books, bill, layout, paperSize === '58mm' ? 32 : 42),
    text: booksBillWhatsAppText(books, bill, layout),
    phone: partyPhone(books, bill),
  }
}

export const partyPhone = (books: BooksStore, sale: Pick<BooksBill, 'cust' | 'phone'>): string =>
  books.customers.get(sale.cust)?.phone ?? sale.phone

/** What stands under the customer's name on a full page, which shows the vehicle or site nowhere else. */
export const partyContact = (books: BooksStore, sale: Pick<BooksBill, 'cust' | 'phone' | 'site'>): string =>
  [partyPhone(books, sale), sale.site && `${books.kind.words.site}: ${sale.site}`].filter(Boolean).join('\n')

/** The name of the rates that a bill used; empty for retail. */
export const specialRate = (books: BooksStore, { rate }: BooksBill): string =>
  isTrade(books) && rate !== 'retail' ? partyKindOf(books.kind, rate).label : ''

/** What the customer owes beside this bill, or what is left of his advance. */
function otherBalance(books: BooksStore, bill: BooksBill, layout: BillLayout): Amounts {
  const others = showsKhata(bill, layout) ? customerBalance(books, bill.cust) - billOpen(books, bill) : 0
  return positive([
    ['Pichla baqi', others],
    ['Advance baqi', -others],
  ])
}

const showsKhata = (bill: BooksBill, layout: BillLayout) => bill.cust !== '' && !layout.omitsKhata

const qtyText = (books: BooksStore, line: BooksBillLine, layout: BillLayout) =>
  quantityText(line.qty, layout.unitWord?.(books, line) ?? line.unit)

/** "= 24 pc" for a line that is not in the item's base unit. */
export function inBaseUnits(books: BooksStore, line: BooksBillLine): string {
  if (line.f === 1 || !isTrade(books)) return ''
  return `= ${quantityText(baseQty(line), books.items.get(line.item)?.base)}`
}

export const receiptLine = (line: BooksBillLine, subText: string): ReceiptItemLine => ({
  name: line.name,
  qtyText: quantityText(line.qty, line.unit),
  rateText: rateText(line.price),
  amountText: amountText(lineAmount(line)),
  tags: [],
  subText,
})

function paidRows(bill: BooksBill): Amounts {
  const { method, paid, given, cancelled } = bill
  if (cancelled) return []
  if (method === 'udhaar') return paid > 0 ? [['Diya', paid]] : []
  if (method !== 'cash') return [[methodLabel(method), paid]]
  if (given > 0)
    return [
      ['Cash', given],
      ['Wapas', billChange(bill)],
    ]
  return paid > 0 && isDue(billUnpaid(bill)) ? [['Cash diya', paid]] : []
}

/** What has lowered the bill through the customer's khata: goods that came back, and what was paid since or in advance. */
function fromKhata(books: BooksStore, bill: BooksBill): Amounts {
  const unpaid = billUnpaid(bill)
  const back = Math.min(setOffFrom(books, bill), unpaid)
  return positive([
    [takeBackOf(books.kind), back],
    ['Khate se wusool', unpaid - back - billOpen(books, bill)],
  ])
}

/** Goods that came back after they had been paid: the money went back, or stands in the khata. */
function paidBack(books: BooksStore, bill: BooksBill): Amounts {
  const word = takeBackOf(books.kind)
  const setOff = setOffFrom(books, bill)
  const back = sumOf(books.returns.where('bill', bill.uid), books.kind.returnTotal)
  return positive([
    [`${word} (raqam lautai)`, back - setOff],
    [`${word} (khate mein)`, setOff - billUnpaid(bill)],
  ])
}

/** Names the percentage of today only where the bill was made with it. */
function gstLabel(books: BooksStore, bill: BooksBill, layout: BillLayout): string {
  const percent = layout.gstPercent?.(books) ?? 0
  const tax = (Math.max(subtotalOf(bill) - bill.disc, 0) * percent) / 100
  return Math.abs(tax - (bill.tax ?? 0)) <= halfRupee ? `GST ${percent}%` : 'GST'
}

const positive = (rows: Amounts): Amounts => rows.filter(([, amount]) => isDue(amount))

function booksBillReceipt(books: BooksStore, bill: BooksBill, layout: BillLayout): ReceiptData {
  const head = letterhead(books)
  const number = billNumberText(books, bill)
  const name = billPartyName(books, bill)
  const unpaid = billOpen(books, bill)
  const inMoney = ([label, amount]: Amounts[number]): LabelValue => [label, moneyText(head.currency, amount)]
  const owed: Amounts = [
    ['KUL BAQI', showsKhata(bill, layout) ? customerBalance(books, bill.cust) : 0],
    ['UDHAAR', unpaid],
  ]
  const terms = books.settings.terms.trim()
  return receiptData({
    ...head,
    kind: 'invoice',
    title: 'BILL',
    subtitle: `${specialRate(books, bill) || 'Sale'} Bill`,
    ...layout.heading?.(books),
    billNo: number,
    barcodeText: barcodeTextOf(number),
    date: bill.date,
    customerName: name,
    customerPhone: partyContact(books, bill),
    paymentMethod: methodLabel(bill.method),
    metaRows: [
      ['Bill #', number],
      ['Tareekh', formatDate(bill.date, 'dd/MM/yyyy, hh:mm a')],
      ['Customer', layout.customerRow?.(books, bill) ?? (bill.cust || bill.custName ? name : '')],
      ...layout.rows(books, bill),
    ],
    itemHeader: books.kind.words.item,
    items: bill.lines.map((line) => ({
      ...receiptLine(line, dotted(layout.lineNote(line), inBaseUnits(books, line))),
      qtyText: qtyText(books, line, layout),
    })),
    summaryRows: filledRows([
      inMoney(['Subtotal', subtotalOf(bill)]),
      [layout.discountLabel?.(bill) ?? 'Discount', bill.disc > 0 ? `- ${moneyText(head.currency, bill.disc)}` : ''],
      ...positive([
        [layout.freight.picture, bill.delivery],
        [gstLabel(books, bill, layout), bill.tax ?? 0],
      ]).map(inMoney),
    ]),
    totalLabel: 'TOTAL',
    total: billNet(bill),
    paidRows: [
      ...[...paidRows(bill), ...fromKhata(books, bill), ...paidBack(books, bill)],
      ...otherBalance(books, bill, layout),
    ].map(inMoney),
    dueRow: owed.filter(([, amount]) => isDue(amount)).map(inMoney)[0],
    blocks: terms ? [linesBlock('Note', terms)] : [],
    qrData: receiptQrPayload(books.kind.prefix.toUpperCase(), number, billNet(bill), new Date(bill.date)),
    qrTitle: 'Bill check',
    qrCaption: layout.qrCaption,
    stamp: bill.cancelled ? cancelledStamp : isDue(unpaid) ? 'UDHAAR' : 'PAID',
    settled: !bill.cancelled && !isDue(unpaid),
    returned: bill.cancelled,
  })
}

/** The slip as plain text, for printers that cannot print pictures. */
function booksThermalText(books: BooksStore, bill: BooksBill, layout: BillLayout, width: number): string {
  const { shopName, address, phone } = letterhead(books)
  const { detailedSlip: detailed } = layout
  const rule = '-'.repeat(width)
  const row = (label: string, value: string) => pairLines(printerSafeText(label), value, width)
  const rows = (amounts: Amounts) => amounts.flatMap(([label, amount]) => row(label, amountText(amount)))
  const indent = detailed ? '   ' : '  '
  const goods = bill.lines.flatMap((line, at) => [
    detailed ? `${at + 1}. ${line.name}` : line.name,
    ...row(`${indent}${qtyText(books, line, layout)} x ${quantityText(line.price)}`, amountText(lineAmount(line))),
    ...[detailed && inBaseUnits(books, line), (layout.slipNote ?? layout.lineNote)(line)].flatMap((note) =>
      note ? indent + note : [],
    ),
  ])
  const unpaid = billOpen(books, bill)
  const others = otherBalance(books, bill, layout)
  const total = amountText(billNet(bill))
  const terms = books.settings.terms.trim()
  const lines = [
    ...[shopName.toUpperCase(), address, phone, ...(layout.slipHead?.(books) ?? []), rule],
    ...row(`Bill ${billNumberText(books, bill)}`, formatDate(bill.date, 'dd/MM/yy hh:mma')),
    `Customer: ${billPartyName(books, bill)}`,
    ...[...layout.slipRows(books, bill), ...(bill.cancelled ? [`*** ${cancelledStamp} ***`] : []), rule],
    ...[...goods, rule],
    ...rows([['Subtotal', subtotalOf(bill)]]),
    ...(bill.disc > 0 ? rows([['Discount', -bill.disc]]) : []),
    ...rows(
      positive([
        [layout.freight.slip, bill.delivery],
        ['GST', bill.tax ?? 0],
      ]),
    ),
    ...(detailed
      ? ['='.repeat(width), ...row('TOTAL Rs', total), '='.repeat(width), ...row('Tareeqa', methodLabel(bill.method))]
      : row('TOTAL', total)),
    ...rows([...paidRows(bill), ...fromKhata(books, bill), ...paidBack(books, bill)]),
    ...rows(isDue(unpaid) ? [['UDHAAR', unpaid]] : []),
    ...rows(others),
    ...rows(others.length > 0 ? positive([['KUL BAQI', customerBalance(books, bill.cust)]]) : []),
    ...[rule, ...(terms || !detailed ? terms.split('\n') : []), layout.thanks ?? usualThanks],
  ]
  return slipLines(lines, width)
}

function booksBillWhatsAppText(books: BooksStore, bill: BooksBill, layout: BillLayout): string {
  const { shopName, currency } = letterhead(books)
  const { site, freight } = books.kind.words
  const rows = (amounts: Amounts) => amounts.map(([label, amount]) => `${label}: ${moneyText(currency, amount)}`)
  const owed: Amounts = [
    ['Udhaar', billOpen(books, bill)],
    ['Kul baqi (khata)', showsKhata(bill, layout) ? customerBalance(books, bill.cust) : 0],
  ]
  const goods = bill.lines.map((line) => {
    const amount = moneyText(currency, lineAmount(line))
    const rate = layout.briefChat ? '' : ` x ${quantityText(line.price)}`
    return `• ${line.name}${layout.chatNote(line)} — ${qtyText(books, line, layout)}${rate} = ${amount}`
  })
  return [
    `*${shopName}*`,
    `Bill ${billNumberText(books, bill)} • ${(layout.briefChat ? dateTimeText : dateText)(bill.date)}`,
    dotted(`Customer: ${billPartyName(books, bill)}`, bill.site && `${site}: ${bill.site}`),
    ...(bill.cancelled ? [`*${cancelledStamp}*`] : []),
    ...['', ...goods, ''],
    ...rows(
      positive([
        ['Discount', bill.disc],
        [freight, bill.delivery],
        ['GST', bill.tax ?? 0],
      ]),
    ),
    `*Total: ${moneyText(currency, billNet(bill))}*`,
    ...rows(isDue(billUnpaid(bill)) ? [...paidRows(bill), ...fromKhata(books, bill)] : []),
    ...rows(paidBack(books, bill)),
    ...rows(owed.filter(([, amount]) => isDue(amount))),
    ...['', layout.thanks ?? `Shukriya! ${shopName}`, ''],
  ].join('\n')
}
