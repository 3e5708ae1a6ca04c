/*
 * Works out the figures of one day and turns them into two papers, a receipt and a plain text
 * slip. walletDayFigures reads the book and the stored closing, and both papers take its result,
 * so they agree with each other and with whatever else is shown from the same figures. The rows
 * about the counted cash come from countRows in both cases and appear only for a day that is
 * closed.
 */
import { dayKey, formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import type { LabelValue, ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { fullLine, pairLines, slipPaper } from '#documents/print/slipText.ts'
import { differenceText, isClosed, walletClosings } from '#editions/shared/wallet/walletClosing.ts'
import { cashId, labelWalletTxType } from '#editions/shared/wallet/walletTx.ts'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { walletBook } from '../book/shopWallet.ts'
import { balanceAt, transactionsBetween } from '../book/walletBook.ts'
import { kindTotals, summarizeWalletTx } from '../book/walletTotals.ts'
import { walletReportReceipt, walletShopName } from '../slips/walletPapers.ts'

/** What the books say of one day. */
export function walletDayFigures(shop: ShopController, day: number) {
  const book = walletBook(shop)
  // The range is the day that holds the given time, whatever the date is now.
  const range = periodRange('today', day)
  // Found by the key of the day. A day that was never closed has no closing, which leaves the note
  // empty and closed undefined.
  const closing = shop.docs.get(walletClosings, walletClosings.keyOf(dayKey(day)))
  // Morning is the cash just before the day begins and evening the cash at its end, so an entry of
  // the day counts in the evening and not in the morning. A closing that was reopened still gives
  // its note, but closed is undefined.
  return {
    day,
    totals: summarizeWalletTx(transactionsBetween(book, range)),
    morning: balanceAt(book, cashId, range.start - 1),
    evening: balanceAt(book, cashId, range.end),
    accounts: book
      .accountsAt(range.end)
      .map((account) => ({ ...account, balance: balanceAt(book, account.uid, range.end) })),
    /** of a reopened day too */
    note: closing?.note ?? '',
    closed: isClosed(closing) ? closing : undefined,
  }
}

type WalletDayFigures = ReturnType<typeof walletDayFigures>

/**
 * Uses the expected cash stored at the closing, not the evening of the books: 900 counted against
 * 1,000 gives a difference of -100, written as SHORT, even if the books have changed since. The
 * caller chooses how amounts are written, with the currency on the receipt and bare on the slip.
 */
const countRows = ({ closed }: WalletDayFigures, asText: (amount: number) => string): LabelValue[] =>
  closed
    ? [
        ['Gina hua cash', asText(closed.counted)],
        ['Farq', differenceText(closed.counted - closed.expected, asText)],
      ]
    : []

/**
 * Lists the kinds of transactions and then the account balances in one table. A balance has no
 * count and no profit, so those two cells stay empty to keep four columns in each row.
 */
export function walletClosingReceipt(shop: ShopController, figures: WalletDayFigures): ReceiptData {
  const { day, totals, morning, evening, accounts, note, closed } = figures
  return walletReportReceipt(shop, {
    title: 'DAILY CLOSING',
    page: 'report',
    subtitle: formatDate(day, 'dd MMM yyyy'),
    metaRows: [
      // the coloured picture has no subtitle
      ['Din', formatDate(day, 'dd MMM yyyy'), 'offPage'],
      ['Subah ka cash', money(morning)],
      ['Shaam ka cash (hisaab)', money(evening)],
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

/**
 * Builds the slip line by line for a fixed number of columns, which follows the paper size in the
 * shop's preferences. A name and its balance may take more than one line, hence flatMap for the
 * accounts. The empty last item ends the text with a line break.
 */
export function walletClosingSlipText(shop: ShopController, figures: WalletDayFigures): string {
  const { day, totals, morning, evening, accounts } = figures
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
    row('Shaam ka cash', evening),
    ...countRows(figures, amountText).map(([label, value]) => fullLine(label, value, width)),
    ...accounts.flatMap(({ name, balance }) => pairLines(name, amountText(balance), width)),
    double,
    '',
  ].join('\n')
}
