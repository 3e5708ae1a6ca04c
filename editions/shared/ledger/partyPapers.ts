import { allTime, type DateRange, formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { halfRupee, showsAsZero } from '#core/formats/tolerances.ts'
import {
  balanceToday,
  barcodeTextOf,
  type LabelValue,
  linesBlock,
  moneyText,
  type ReceiptData,
  receiptData,
} from '#core/receipts/receipt.ts'

import { receiptDateTime } from '#core/receipts/receiptHeader.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { rangeText } from '#kit/formats/dateText.ts'

import type { Letterhead } from '../settings/settingsDocument.ts'
import { type Movement, type Running, windowRows } from './ledger.ts'

// A kind whose paper differs in a field spreads over it: `{ ...statementReceipt(…), subtitle: 'Distributor Statement' }`.

const qrCaption = 'Hisaab ke liye shop par rabta karein.'
const printedRows = 18

interface Statement {
  /** the second field of the QR code, such as `APKHATA` */
  qrKind: string
  name: string
  phone: string
  isSupplier?: boolean
  /** the whole khata, oldest first; only the last rows are printed, unless days were chosen */
  rows: readonly Running<Movement & { title: string }>[]
  /** today's */
  balance: number
  /** where the rows are of one part of a khata: the whole one's balance today, for who is ahead there is asked for nothing */
  whole?: number
  days?: DateRange
  /** after the statement's number and date */
  metaRows?: readonly LabelValue[]
  now?: number
}

/** What a paper says to who owes nothing. */
export const clearText = (currency: string, balance: number, text = 'Khata clear hai!'): string =>
  balance < -halfRupee ? `Advance baqi: ${moneyText(currency, -balance)}` : text

const customerWords = { party: 'Customer', goods: 'Bill', paid: 'Wusool', request: 'Baqi raqam jald ada farma dein.' }
const supplierWords = { party: 'Supplier', goods: 'Maal', paid: 'Diye', request: 'Hisaab check kar ke confirm karein.' }

/** A party's khata as a paper. */
export function statementReceipt(letterhead: Letterhead, statement: Statement): ReceiptData {
  const { name, isSupplier, days, balance, whole = balance, metaRows = [], now = Date.now() } = statement
  const words = isSupplier ? supplierWords : customerWords
  const { rows, opening, closing, debit, credit } = windowRows(statement.rows, days ?? allTime)
  const atEnd = days ? closing : balance
  const printed = days ? rows : rows.slice(-printedRows)
  const number = `ST-${formatDate(now, 'MMdd')}`
  const owed = Math.min(balance, whole)
  const isOwed = owed > halfRupee
  const side = (amount: number) => (amount === 0 ? '' : amountText(amount))
  const money = (amount: number) => moneyText(letterhead.currency, amount)
  return receiptData({
    ...letterhead,
    kind: 'statement',
    title: 'KHATA',
    subtitle: `${words.party} Statement`,
    billNo: number,
    barcodeText: number,
    date: now,
    customerName: name,
    customerPhone: statement.phone,
    paymentMethod: '',
    metaRows: [
      ['Statement #', number],
      ['Banaya', formatDate(now, 'dd MMM yyyy')],
      ['Muddat', days ? rangeText(days) : ''],
      ...metaRows,
      [words.party, name, 'offPage'],
    ],
    tableHeader: ['Tareekh', 'Tafseel', words.goods, words.paid, 'Baqi'],
    tableRows: [
      ...(days ? [['', 'Pichla baqi', '', '', amountText(opening)]] : []),
      ...printed.map((row) => [
        row.date > 0 ? formatDate(row.date, 'dd MMM yy') : '',
        row.title,
        side(row.debit),
        side(row.credit),
        amountText(row.balance),
      ]),
    ],
    summaryRows: [
      // some designs leave the table out
      ...(showsAsZero(opening) ? [] : [['Pichla baqi', money(opening)] as const]),
      [`Kul ${words.goods.toLowerCase()}`, money(debit)],
      [`Kul ${words.paid.toLowerCase()}`, money(credit)],
    ],
    totalLabel: 'BAQI',
    total: Math.max(atEnd, 0),
    paidRows: balanceToday(letterhead.currency, atEnd, balance),
    stamp: isOwed ? 'BAQI' : 'CLEAR',
    settled: !isOwed,
    blocks: [
      linesBlock(
        'Guzarish',
        ...(isOwed ? [] : [clearText(letterhead.currency, owed)]),
        ...(isSupplier || isOwed ? [words.request] : []),
      ),
    ],
    qrData: receiptQrPayload(statement.qrKind, name, atEnd),
    qrTitle: 'Khata',
    qrCaption,
  })
}

interface PartyPayment {
  /** the second field of the QR code, such as `APPAY` */
  qrKind: string
  name: string
  isSupplier?: boolean
  /** below 0 what had been paid in advance went back */
  amount: number
  /** the party's balance after this payment */
  balance: number
  date: number
  /** when it was saved, which gives the receipt its number */
  createdAt: number
  /** as the user reads it */
  method: string
  /** between the party and the method, such as the vehicle; rows without a value are left out */
  about?: readonly LabelValue[]
  reference?: LabelValue
}

/** The receipt for money that came in, from a customer as a rule, or the voucher for money that was paid out. */
export function paymentReceipt(letterhead: Letterhead, payment: PartyPayment): ReceiptData {
  const { name, isSupplier, amount, balance, date, method, about = [], reference } = payment
  const isPaidOut = !!isSupplier !== amount < 0
  const number = `${isPaidOut ? 'PAY' : 'RCV'}-${formatDate(payment.createdAt || date, 'MMddHHmm')}`
  const isOwed = balance > halfRupee
  const before = balance + amount
  const money = (value: number) => moneyText(letterhead.currency, value)
  return receiptData({
    ...letterhead,
    kind: 'receipt',
    title: isPaidOut ? 'PAYMENT VOUCHER' : 'PAYMENT RASEED',
    subtitle: amount < 0 ? 'Advance Wapas' : isSupplier ? 'Supplier Payment' : 'Wasooli Raseed',
    billNo: number,
    barcodeText: barcodeTextOf(number),
    date,
    customerName: name,
    customerPhone: '',
    paymentMethod: method,
    metaRows: [
      ['Raseed No', number],
      ['Tareekh', formatDate(date, receiptDateTime)],
      [isSupplier ? 'Supplier' : 'Customer', name],
      ...about,
      ['Tareeqa', method, 'offPage'],
      ...(reference ? [reference] : []),
    ],
    summaryRows: [[before < -halfRupee ? 'Pichla advance' : 'Pichla baqi', money(Math.abs(before))]],
    totalLabel: isPaidOut ? 'ADA KIYA' : 'WUSOOL',
    total: Math.abs(amount),
    dueRow: ['BAQI', money(Math.max(balance, 0))],
    blocks: [linesBlock('Shukriya', isOwed ? `Baqi ${money(balance)}` : clearText(letterhead.currency, balance))],
    stamp: isOwed ? `BAQI ${money(balance)}` : 'CLEAR',
    settled: !isOwed,
    qrData: receiptQrPayload(payment.qrKind, number, Math.abs(amount)),
    qrTitle: 'Raseed',
    qrCaption,
  })
}
