import { countedUntil } from '#core/closing/drawer.ts'
import { dayKey, formatDate, isWithin } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { LabelValue, ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { fullLine, slipPaper } from '#documents/print/slipText.ts'
import { differenceText, isClosed, walletClosings } from '#editions/shared/wallet/walletClosing.ts'
import { cashId, labelWalletTxType, shortName, walletEffectOn } from '#editions/shared/wallet/walletTx.ts'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { walletBook } from '../book/shopWallet.ts'
import { balanceAt, transactionsBetween } from '../book/walletBook.ts'
import { kindTotals, summarizeWalletTx } from '../book/walletTotals.ts'
import { walletReportReceipt, walletShopName } from '../slips/walletPapers.ts'

/** What the books say of one day. */
export function walletDayFigures(shop: ShopController, day: number) {
  const book = walletBook(shop)
  const range = periodRange('today', day)
  const closing = shop.docs.get(walletClosings, walletClosings.keyOf(dayKey(day)))
  const evening = balanceAt(book, cashId, range.end)
  const { writtenAs, countedAt = 0, closedAt = 0 } = closing ?? {}
  const difference = closing && book.transactions.get(closing.uid)
  const written = difference ? walletEffectOn(difference, cashId) : 0
  const until = closing ? countedUntil({ day: closing.day, at: countedAt || closedAt }) : range.end
  /** the cash from which the books went on after the count */
  const left = closing && writtenAs ? closing.counted : balanceAt(book, cashId, until)
  const booked = roundMoney(left - written)
  const closed =
    closing && isClosed(closing) ? { ...closing, expected: writtenAs ? booked : closing.expected } : undefined
  const entries = transactionsBetween(book, range)
  return {
    day,
    totals: summarizeWalletTx(entries),
    morning: balanceAt(book, cashId, range.start - 1),
    evening,
    /** with what the count is compared, or was: that has nothing of what a count has written */
    expected: closed?.expected ?? roundMoney(evening - written),
    /** what the books say now of that moment */
    booked,
    /** what moved after the count */
    later: roundMoney(evening - left),
    /** what has come in by now */
    since: roundMoney(balanceAt(book, cashId, periodRange('today').end) - evening),
    accounts: book
      .accountsAt(range.end)
      .map((account) => ({ ...account, balance: balanceAt(book, account.uid, range.end) })),
    /** of a reopened day too */
    note: closing?.note ?? '',
    /** what was counted, also where the day is open again */
    stored: closing && { ...closing, at: countedAt },
    closed,
    /** nobody had closed it by midnight */
    isOverdue: entries.length > 0 && !(closed && isWithin(range, closed.closedAt)),
  }
}

export type WalletDayFigures = ReturnType<typeof walletDayFigures>

const countRows = ({ closed, later }: WalletDayFigures, asText: (amount: number) => string): LabelValue[] =>
  closed
    ? [
        ['Gina hua cash', asText(closed.counted)],
        ['Farq', differenceText(closed.counted - closed.expected, asText)],
        ...(isDue(Math.abs(later)) ? [['Band hone ke baad', asText(later)] as const] : []),
      ]
    : []

export function walletClosingReceipt(shop: ShopController, figures: WalletDayFigures): ReceiptData {
  const { day, totals, morning, expected, accounts, note, closed } = figures
  return walletReportReceipt(shop, {
    title: 'DAILY CLOSING',
    page: 'closing',
    subtitle: formatDate(day, 'dd MMM yyyy'),
    metaRows: [
      ['Subah ka cash', money(morning)],
      ['Shaam ka cash (hisaab)', money(expected)],
      ...countRows(figures, money),
    ],
    tableHeader: ['Qisam', 'Ginti', 'Raqam', 'Munafa'],
    tableRows: [
      ...kindTotals(totals).map(({ type, count, amount, profit }) => [
        labelWalletTxType(type),
        String(count),
        amountText(amount),
        amountText(profit),
      ]),
      ...accounts.map(({ name, balance }) => [`Balance: ${name}`, '', amountText(balance), '']),
    ],
    summaryRows: [
      ['Charges', money(totals.charges)],
      ['Company commission', money(totals.commission)],
      ['Kharcha', money(totals.expenses)],
      ['Udhaar diya', money(totals.udhaar)],
      ['Udhaar wasool', money(totals.wasooli)],
    ],
    totalLabel: 'SAFI MUNAFA',
    total: totals.profit,
    settled: closed !== undefined,
    stamp: closed ? 'BAND' : 'KHULA',
    notes: note ? [note] : [],
  })
}

export function walletClosingSlipText(shop: ShopController, figures: WalletDayFigures): string {
  const { day, totals, morning, expected, accounts } = figures
  const width = slipPaper(shop.prefs.paperSize).columns
  const row = (label: string, amount: number) => fullLine(label, amountText(amount), width)
  const [double, rule] = ['='.repeat(width), '-'.repeat(width)]
  return [
    double,
    walletShopName(shop),
    `DAILY CLOSING ${formatDate(day, 'dd/MM/yyyy')}`,
    rule,
    ...kindTotals(totals).map(({ type, count, amount }) => row(`${labelWalletTxType(type)} (${count})`, amount)),
    rule,
    row('Charges', totals.charges),
    row('Commission', totals.commission),
    row('Kharcha', totals.expenses),
    row('SAFI MUNAFA', totals.profit),
    rule,
    row('Subah ka cash', morning),
    row('Shaam ka cash', expected),
    ...countRows(figures, amountText).map(([label, value]) => fullLine(label, value, width)),
    ...accounts.map(({ name, balance }) => row(shortName(name), balance)),
    double,
    '',
  ].join('\n')
}
