import { formatDate } from '../formats/dates.ts'
import { exactText } from '../formats/numberText.ts'
import { sumOf } from '../formats/sumOf.ts'
import { halfRupee, isPositive, showsAsZero } from '../formats/tolerances.ts'
import type { KhataEntry } from '../khata/khata.ts'
import { balanceToday, type LabelValue, linesBlock, moneyText, type ReceiptData, receiptData } from './receipt.ts'
import { type ReceiptShop, receiptHeader } from './receiptHeader.ts'
import { receiptQrPayload } from './receiptQrPayload.ts'

type Row = Pick<KhataEntry, 'at' | 'title' | 'debit' | 'credit' | 'balance'>

interface LedgerStatement {
  isSupplier: boolean
  partyName: string
  /** phone, address: what there is */
  contacts: readonly string[]
  /** oldest first, each with its running balance */
  rows: readonly Row[]
  openingBalance: number
  balance: number
  /** what is owed today, where the period ended earlier */
  balanceNow?: number
  /** empty: from the beginning to today */
  period: string
  /** The newest are shown. More than the usual 40 would be too small to read in a picture. */
  mostRows?: number
}

/** The khata of a customer or supplier as a document. */
export function ledgerStatementReceipt(shop: ReceiptShop, statement: LedgerStatement, now = Date.now()): ReceiptData {
  const { isSupplier, balance, balanceNow = balance, rows } = statement
  const money = (amount: number) => moneyText(shop.currency, amount, { exact: true })
  const number = `${isSupplier ? 'SS' : 'CS'}-${formatDate(now, 'MMdd')}`
  const debits = money(sumOf(rows, (row) => row.debit))
  const credits = money(sumOf(rows, (row) => row.credit))
  const texts = isSupplier ? supplierTexts : customerTexts
  const settled = balanceNow <= halfRupee
  const sums: LabelValue[] = [
    // some designs leave the table out
    ...(isPositive(Math.abs(statement.openingBalance))
      ? [[openingLabel, money(statement.openingBalance)] as const]
      : []),
    [texts.debits, debits],
    [texts.credits, credits],
  ]
  return receiptData({
    ...receiptHeader(shop),
    kind: 'statement',
    title: 'KHATA',
    subtitle: texts.subtitle,
    billNo: number,
    date: now,
    customerName: statement.partyName,
    customerPhone: statement.contacts.filter(Boolean).join('\n'),
    paymentMethod: '',
    metaRows: [
      ['Statement #', number],
      ['Banaya', formatDate(now, 'dd MMM yyyy')],
      ['Muddat', statement.period || 'Shuru se aaj tak'],
      [texts.party, statement.partyName, 'offPage'],
    ],
    summaryRows: sums,
    totalLabel: balance >= 0 ? texts.owed : texts.advance,
    total: Math.abs(balance),
    exact: true,
    paidRows: balanceToday(shop.currency, balance, balanceNow, { exact: true }),
    // who owes nothing is not asked to pay
    blocks: isSupplier || !settled ? [linesBlock('Note', ...texts.notes)] : [],
    qrData: receiptQrPayload('KHATA', statement.partyName, balance, new Date(now)),
    qrTitle: 'Hisaab',
    qrCaption: 'Statement ki tasdeeq ke liye QR.',
    barcodeText: number,
    stamp: showsAsZero(balanceNow) ? 'CLEAR' : balanceNow > 0 ? texts.owedStamp : texts.advanceStamp,
    settled,
    tableHeader: texts.columns,
    tableRows: tableRows(statement),
  })
}

const customerTexts = {
  subtitle: 'Customer Statement',
  party: 'Customer',
  debits: 'Kul bills / udhaar',
  credits: 'Kul wasool',
  owed: 'BAQI UDHAAR',
  advance: 'ADVANCE (CUSTOMER KA)',
  owedStamp: 'ADA KARNA HAI',
  advanceStamp: 'ADVANCE',
  columns: ['Tareekh', 'Tafseel', 'Bill / udhaar', 'Wasool', 'Baqi'],
  notes: ['Baqi raqam jald ada farma dein.', 'Online payment ke baad screenshot isi number par WhatsApp karein.'],
}

const supplierTexts: typeof customerTexts = {
  subtitle: 'Supplier Statement',
  party: 'Supplier',
  debits: 'Kul khareed',
  credits: 'Kul diye / wapas',
  owed: 'SUPPLIER KO DENA',
  advance: 'SUPPLIER SE LENA',
  owedStamp: 'DENA HAI',
  advanceStamp: 'LENA HAI',
  columns: ['Tareekh', 'Tafseel', 'Khareed', 'Diye / wapas', 'Baqi'],
  notes: ['Apne khate se mila lein. Farq ho to foran batayein.'],
}

const openingLabel = 'Pichla balance'

const sideText = (amount: number) => (isPositive(amount) ? exactText(amount) : '')

/** The newest rows; what was left out stands in the opening balance. */
function tableRows({ rows, openingBalance, mostRows = 40 }: LedgerStatement): string[][] {
  const shown = rows.slice(-mostRows)
  const leftOut = rows[rows.length - shown.length - 1]
  const opening = leftOut?.balance ?? openingBalance
  const table = shown.map((row) => [
    formatDate(row.at, 'dd MMM yy'),
    row.title,
    sideText(row.debit),
    sideText(row.credit),
    exactText(row.balance),
  ])
  return leftOut || isPositive(Math.abs(opening)) ? [['', openingLabel, '', '', exactText(opening)], ...table] : table
}
