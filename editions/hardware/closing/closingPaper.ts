import { formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { type LabelValue, linesBlock, moneyText, type ReceiptData, receiptData } from '#core/receipts/receipt.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { amountLine, slipLines } from '#documents/print/slipText.ts'
import { noteFields } from '#editions/shared/closing/drawerCount.ts'
import type { Paper } from '#editions/shared/papers/paper.tsx'
import { letterhead } from '#editions/shopTemplate/BooksStore.ts'
import type { HardwareStore } from '../kind.ts'
import { closingLineLabel } from './closingBreakdown.ts'
import { closingCarry, closingDifference, closingStatus, type DayClosing, dayClosings } from './dayClosing.ts'

const stamps = { even: 'BARABAR', short: 'SHORT', over: 'OVER' }

export function closingPaper(books: HardwareStore, closing: DayClosing): Paper {
  const receipt = closingReceipt(books, closing)
  return { receipt, slip: (paperSize) => closingSlipText(receipt, closing.note, paperSize === '58mm' ? 32 : 42) }
}

function closingReceipt(books: HardwareStore, closing: DayClosing): ReceiptData {
  const { day, deposit, note } = closing
  const head = letterhead(books)
  const row = (label: string, amount: number): LabelValue => [label, moneyText(head.currency, amount)]
  const status = closingStatus(closing, books.settings.closingTolerance)
  const difference = Math.abs(closingDifference(closing))
  const notes = noteFields.flatMap((key) => {
    const count = closing.notes[key]
    if (!(count > 0)) return []
    return [key === 'coins' ? row(`Sikke x ${count}`, count) : row(`Rs ${key} x ${count}`, count * Number(key))]
  })
  const parts = Object.entries(closing.parts).filter(([, amount]) => isDue(Math.abs(amount)))
  return receiptData({
    ...head,
    kind: 'receipt',
    title: 'DAY CLOSING',
    page: 'report',
    subtitle: 'Galle ka hisaab',
    billNo: closing.uid.replace(dayClosings.prefix, 'DC-'),
    barcodeText: formatDate(day, 'yyyyMMdd'),
    date: day,
    customerName: '',
    customerPhone: '',
    paymentMethod: '',
    metaRows: [
      ['Tareekh', formatDate(day, 'dd/MM/yyyy')],
      ['Band kiya', formatDate(closing.createdAt || Date.now(), 'hh:mm a')],
      ['Kis ne', closing.by],
    ],
    summaryRows: [
      row('Opening (galla)', closing.opening),
      ...parts.map(([key, amount]) => row(closingLineLabel(key), amount)),
      row('Hona chahiye', closing.expected),
    ],
    totalLabel: 'GINA HUA CASH',
    total: closing.counted,
    paidRows: [
      row(status === 'even' ? 'Farq' : stamps[status], difference),
      ...(deposit > 0 ? [row('Bank / ghar', deposit)] : []),
      row('Kal ke liye galla', closingCarry(closing)),
    ],
    dueRow: status === 'short' ? row('CASH SHORT', difference) : undefined,
    blocks: [
      ...(notes.length > 0 ? [{ ...linesBlock('Note ginti'), pairs: notes }] : []),
      ...(note ? [linesBlock('Note', note)] : []),
    ],
    qrData: receiptQrPayload('HW', 'DC', new Date(day), closing.counted),
    qrTitle: 'Day closing',
    qrCaption: 'Rozana galla gin kar band karein.',
    stamp: stamps[status],
    settled: status !== 'short',
  })
}

function closingSlipText(receipt: ReceiptData, note: string, width: number): string {
  const [rule, doubleRule] = ['-'.repeat(width), '='.repeat(width)]
  const rows = (pairs: readonly LabelValue[]) =>
    pairs.map(([label, amount]) => amountLine(label, amount.replace(`${receipt.currency} `, ''), width))
  const lines = [
    ...[receipt.shopName.toUpperCase(), `DAY CLOSING - ${formatDate(receipt.date, 'dd/MM/yyyy')}`, rule],
    ...rows(receipt.summaryRows),
    ...[doubleRule, amountLine(receipt.totalLabel, amountText(receipt.total), width), doubleRule],
    ...rows(receipt.paidRows),
    ...(note ? [`Note: ${note}`] : []),
    ...[rule, 'Dastakhat: ______________'],
  ]
  return slipLines(lines, width)
}
