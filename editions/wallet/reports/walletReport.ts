import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { csvText } from '#documents/reports/reportFormats.ts'
import { cashId, labelWalletTxType, type WalletTx, walletTxLabel } from '#editions/shared/wallet/walletTx.ts'
import { type Report, type ReportSection, tableOf } from '#kit/data/report.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { transactionsBetween, type WalletBook, walletAccountLabel } from '../book/walletBook.ts'
import { kindTotals, summarizeWalletTx } from '../book/walletTotals.ts'
import { udhaarReceivable } from '../customers/walletCustomer.ts'

/** The transactions of a period, newest first, with their totals, their days and their expenses by category. */
export function walletPeriod(book: WalletBook, range: DateRange) {
  const txs = transactionsBetween(book, range)
  const days = new Map<number, WalletTx[]>()
  const expenses = new Map<string, number>()
  let [day, ofDay] = [Number.POSITIVE_INFINITY, [] as WalletTx[]]
  for (const tx of txs) {
    if (tx.createdAt < day) {
      day = periodRange('today', tx.createdAt).start
      ofDay = []
      days.set(day, ofDay)
    }
    ofDay.push(tx)
    if (tx.type === 'expense') expenses.set(tx.cat || 'Doosra', (expenses.get(tx.cat || 'Doosra') ?? 0) + tx.amount)
  }
  return {
    range,
    txs,
    totals: summarizeWalletTx(txs),
    days: [...days].map(([day, ofDay]) => ({ day, ...summarizeWalletTx(ofDay) })),
    expenses: [...expenses],
  }
}

export type WalletPeriod = ReturnType<typeof walletPeriod>

/** About 300 pages. Years of transactions would take minutes and thousands of pages; the spreadsheet has them all. */
const mostListed = 10_000

/** The period as a report to hand out; the one about profit leaves out the accounts. */
export function walletReport(book: WalletBook, { range, txs, totals }: WalletPeriod, isProfit: boolean): Report {
  const from = range.start > 0 ? range.start : (txs.at(-1)?.createdAt ?? range.end)
  const sums: ReportSection = {
    headers: ['Hisaab', 'Raqam (Rs)'],
    amounts: [1],
    rows: [
      ['Transactions', totals.count],
      ['Kul kaam', totals.amount],
      ['Charges', totals.charges],
      ['Laagat / fee', totals.cost],
      ['Company commission', totals.commission],
      ['Kharcha', totals.expenses],
      ['SAFI MUNAFA', totals.profit],
      ['Udhaar diya', totals.udhaar],
      ['Udhaar wasool', totals.wasooli],
      ['Kul baqi udhaar (aaj tak)', udhaarReceivable(book)],
    ],
  }
  const kinds: ReportSection = {
    headers: ['Qisam', 'Ginti', 'Raqam', 'Munafa'],
    amounts: [2, 3],
    rows: kindTotals(totals).map(({ type, count, amount, profit }) => [labelWalletTxType(type), count, amount, profit]),
  }
  const accounts: ReportSection = {
    headers: ['Account', 'Balance (abhi)'],
    amounts: [1],
    rows: [...book.accounts, { uid: cashId, name: 'Cash in hand' }].map(({ uid, name }) => [name, book.balanceOf(uid)]),
  }
  const entries = tableOf(
    txs.slice(0, mostListed),
    [
      ['Waqt', ({ createdAt }) => formatDate(createdAt, 'dd/MM/yy hh:mm a')],
      ['Qisam', walletTxLabel],
      ['Account', ({ accountId, accountName }) => walletAccountLabel(book, accountId, accountName)],
      ['Raqam', ({ amount }) => Math.abs(amount), 'amount'],
      ['Charges', ({ charges }) => charges, 'amount'],
      ['Munafa', ({ profit }) => profit, 'amount'],
      // `dotted` keeps the phone number's digits in order behind an Urdu name
      ['Customer', ({ customerName, phone }) => dotted(customerName, phone).replace(' • ', ' ')],
    ],
    txs.length > mostListed
      ? `Aakhri ${amountText(mostListed)} entries (kul ${amountText(txs.length)}). Poori list Excel mein hai.`
      : undefined,
  )
  return {
    title: isProfit ? 'Munafa Report' : 'EasyPaisa Report',
    subtitle: [from, range.end].map((at) => formatDate(at, 'dd MMM yyyy')).join(' - '),
    sections: [sums, kinds, ...(isProfit ? [] : [accounts]), entries],
  }
}

export const walletCsvHeader =
  'Tareekh,Waqt,Qisam,Account,Kahan,Raqam,Charges,Laagat,Commission,Udhaar,Munafa,Customer,Mobile,CNIC,TID,Kharcha,Note'

export function walletCsvLine(book: WalletBook, tx: WalletTx): string {
  const to = tx.type === 'self' ? walletAccountLabel(book, tx.toAccountId, tx.toAccountName) : ''
  return [
    formatDate(tx.createdAt, 'dd/MM/yyyy,HH:mm'),
    ...[labelWalletTxType(tx.type), walletAccountLabel(book, tx.accountId, tx.accountName), to].map(csvText),
    ...[tx.amount, tx.charges, tx.cost].map((amount) => amount.toFixed(0)),
    tx.commission.toFixed(2),
    tx.udhaar.toFixed(0),
    tx.profit.toFixed(2),
    ...[tx.customerName, tx.phone, tx.cnic, tx.tid, tx.cat, tx.note].map(csvText),
  ].join(',')
}
