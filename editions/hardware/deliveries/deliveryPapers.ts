import { formatDate } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted, joinInOrder } from '#core/formats/texts.ts'
import {
  barcodeTextOf,
  filledRows,
  type LabelValue,
  linesBlock,
  moneyText,
  type ReceiptData,
  type ReceiptItemLine,
  receiptData,
} from '#core/receipts/receipt.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { amountLine, centredLines, printerSafeText, slipLines } from '#documents/print/slipText.ts'
import type { Paper } from '#editions/shared/papers/paper.tsx'
import { letterhead, type TradeStore } from '#editions/shopTemplate/BooksStore.ts'
import { type BooksBill, billNumberText } from '#editions/shopTemplate/bills/bill.ts'
import { cityOf, type DeliveryOrder, goodsIn, goodsSummary } from '#editions/shopTemplate/deliveries/delivery.ts'
import { inBaseUnits } from '#editions/shopTemplate/papers/billPaper.ts'
import { billPartyName, customerName } from '#editions/shopTemplate/parties/balances.ts'
import { placeLabel } from '#editions/shopTemplate/stock/stockMove.ts'
import { billLayout } from '../billLayout.ts'

/** The message to the driver. */
export function deliveryWhatsAppText(books: TradeStore, delivery: DeliveryOrder): string {
  const { no, cust, site, address, items, charge } = delivery
  const shop = letterhead(books)
  const phone = books.customers.get(cust)?.phone
  const place = [site, address, cityOf(shop.address)].filter(Boolean).join(', ')
  return [
    `*Delivery ${books.kind.delivery.numberText(no)} — ${shop.shopName}*`,
    `Customer: ${joinInOrder([customerName(books, cust), phone && `(${phone})`], ' ')}`,
    site && `Site: ${site}`,
    address && `Pata: ${address}`,
    `Maal: ${items}`,
    charge > 0 && `Kiraya: ${moneyText(shop.currency, charge)}`,
    (site || address) && `Map: https://www.google.com/maps/search/?api=1&query=${encodeURIComponent(place)}`,
  ]
    .filter(Boolean)
    .join('\n')
}

/** What a challan is made of: a bill, a delivery, or both. */
interface Dispatch {
  bill?: BooksBill
  delivery?: DeliveryOrder
}

/** The gate pass that goes with the goods. It shows no rate and no amount in any of its forms. */
export function challanPaper(books: TradeStore, dispatch: Dispatch): Paper {
  const receipt = challanReceipt(books, dispatch)
  return {
    receipt,
    slip: (paperSize) => challanSlipText(receipt, paperSize === '58mm' ? 32 : 42),
    text: challanWhatsAppText(receipt),
    phone: partyOf(books, dispatch).phone,
  }
}

/** What a delivery takes along, as long as its form says nothing else. The driver is told how many more there are. */
export const firstGoods = ({ lines }: BooksBill): string =>
  dotted(goodsSummary(lines.slice(0, 4)), lines.length > 4 && `+ ${lines.length - 4} aur`)

/** The bill whose lines the guard counts: none where the form names other goods, such as the first half of them. */
const countedBill = ({ bill, delivery }: Dispatch): BooksBill | undefined =>
  bill && (!delivery?.items || delivery.items === firstGoods(bill)) ? bill : undefined

function challanLines(books: TradeStore, dispatch: Dispatch): ReceiptItemLine[] {
  const bill = countedBill(dispatch)
  const blank = { qtyText: '', rateText: '', amountText: '', tags: [], subText: '' }
  if (!bill) return goodsIn(dispatch.delivery?.items ?? '').map((name) => ({ ...blank, name }))
  return bill.lines.map((line) => ({
    ...blank,
    name: line.name,
    qtyText: quantityText(line.qty, line.unit),
    subText: dotted(billLayout.lineNote(line), inBaseUnits(books, line)),
  }))
}

/** "25 bori + 3 gallon": what the guard counts. */
const goodsByUnit = (bill: BooksBill): string =>
  [...Map.groupBy(bill.lines, ({ unit }) => unit)]
    .map(([unit, lines]) =>
      quantityText(
        sumOf(lines, ({ qty }) => qty),
        unit,
      ),
    )
    .join(' + ')

function partyOf(books: TradeStore, { bill, delivery }: Dispatch) {
  const cust = bill?.cust || (delivery?.cust ?? '')
  return {
    name: bill && !cust ? billPartyName(books, bill) : customerName(books, cust),
    phone: books.customers.get(cust)?.phone || (bill?.phone ?? ''),
  }
}

const blankLine = '______________'

function challanReceipt(books: TradeStore, dispatch: Dispatch): ReceiptData {
  const { bill, delivery } = dispatch
  const billNumber = bill ? billNumberText(books, bill) : ''
  const number = barcodeTextOf(`CH-${delivery ? books.kind.delivery.numberText(delivery.no) : billNumber}`)
  const date = delivery?.date ?? bill?.date ?? Date.now()
  const { name, phone } = partyOf(books, dispatch)
  const { address, driver, vehicle, phone: driverPhone, ...sent } = delivery ?? books.kind.families.deliveries.make()
  const site = sent.site || (bill?.site ?? '')
  const items = challanLines(books, dispatch)
  const counted = countedBill(dispatch)
  const signed = (title: string, who = '', more: LabelValue[] = []) => ({
    ...linesBlock(title),
    pairs: [['Naam', who || blankLine], ...more, ['Dastakhat', blankLine]] satisfies LabelValue[],
  })
  return receiptData({
    ...letterhead(books),
    kind: 'invoice',
    title: 'DELIVERY CHALLAN',
    page: 'challan',
    subtitle: 'Gate Pass • bina rate',
    billNo: number,
    barcodeText: number,
    date,
    customerName: name,
    customerPhone: [phone, site, address].filter(Boolean).join('\n'),
    paymentMethod: '',
    metaRows: [
      ['Challan #', number],
      ['Bill #', billNumber],
      ['Tareekh', formatDate(date, 'dd/MM/yyyy, hh:mm a')],
      ['Customer', name, 'offPage'],
      ['Phone', phone, 'offPage'],
      ['Site', site, 'offPage'],
      ['Pata', address, 'offPage'],
      ['Driver', driver, 'offPage'],
      ['Gari #', vehicle, 'offPage'],
      ['Driver phone', driverPhone, 'offPage'],
      ['Maal', bill && books.settings.godam ? placeLabel(bill.loc) : '', 'offPage'],
    ],
    items,
    qtyOnly: true,
    summaryRows: [],
    totalLabel: 'KUL ITEMS',
    total: 0,
    totalTextOverride: `${items.length}`,
    paidRows: counted ? [['Kul maal', goodsByUnit(counted)]] : [],
    blocks: [
      linesBlock('Zaroori', 'Maal gin kar wasool karein.', 'Kami / toot phoot abhi batayein.'),
      signed('Wasool karne wala'),
      signed('Driver / gari', driver, filledRows([['Gari #', vehicle]])),
    ],
    qrData: receiptQrPayload('HW', 'CH', number, items.length, new Date(date)),
    qrTitle: 'Gate pass check',
    qrCaption: 'Maal nikalte waqt munshi / guard ye parchi check kare.',
    stamp: 'GATE PASS',
    settled: true,
  })
}

const labelled = (rows: readonly LabelValue[]) => rows.map((row) => row.join(': '))

function challanSlipText(receipt: ReceiptData, width: number): string {
  const rule = '-'.repeat(width)
  const head = (...texts: string[]) => texts.flatMap((text) => centredLines(printerSafeText(text), width))
  const row = (label: string, value: string) => amountLine(label, printerSafeText(value), width)
  const goods = receipt.items.flatMap(({ name, qtyText, subText }, at) =>
    [`${at + 1}. ${name}`, qtyText && row('', qtyText), subText && `   ${subText}`].filter(Boolean),
  )
  const lines = [
    ...head(receipt.shopName.toUpperCase(), receipt.address, receipt.phone),
    ...[rule, ...head('DELIVERY CHALLAN / GATE PASS', '(bina rate)'), rule],
    ...receipt.metaRows.map(([label, value]) => row(`${label}:`, value)),
    ...[rule, row('ITEM', 'MIQDAR'), rule, ...goods, rule],
    row(receipt.totalLabel, receipt.totalTextOverride),
    ...labelled(receipt.paidRows),
    ...[rule, 'Maal gin kar wasool karein.', 'Kami / toot phoot abhi batayein.', ''],
    ...['Wasool karne wala: ____________', '', 'Dastakhat: ____________________', ''],
    ...['Driver dastakhat: _____________', rule],
  ]
  return slipLines(lines, width)
}

const challanWhatsAppText = ({ shopName, billNo, metaRows, items, paidRows }: ReceiptData): string =>
  [
    `*${shopName}*`,
    `*Delivery Challan / Gate Pass* ${billNo}`,
    ...labelled(metaRows.slice(1)),
    '',
    ...items.map(({ name, qtyText }, at) => `${at + 1}. ${name}${qtyText && ` — *${qtyText}*`}`),
    ...labelled(paidRows),
    '',
    'Maal gin kar wasool karein.',
  ].join('\n')
