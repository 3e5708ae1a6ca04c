/*
 * Reckons an account's movements in a period and lays them out as a receipt. The reckoning starts
 * from the balance at the end of the period and walks back through the entries, newest first,
 * until it arrives at the opening balance. The receipt takes that finished statement and reckons
 * no balance of its own; it only picks the newest rows and turns them round to read oldest first.
 */
import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { amountOrNothing, amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { fallsShort } from '#core/formats/tolerances.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shortName, walletEffectOn, walletTxIcon, walletTxLabel } from '#editions/shared/wallet/walletTx.ts'
import { money } from '#kit/formats/money.ts'
import { balanceAt, transactionsOf, type WalletBook } from '../book/walletBook.ts'
import { walletReportReceipt } from '../slips/walletPapers.ts'

/** How an account, or the cash in hand, moved in a period. Its rows are newest first; `debit` is what came in. */
export function accountStatement(book: WalletBook, id: string, range: DateRange) {
  const closing = balanceAt(book, id, range.end)
  const sums = { debit: 0, credit: 0 }
  // Needs the newest entry first. Each balance is taken before the row's own amounts join the
  // sums, so it is the balance after that entry. With a closing of 1,500 and entries of +200 and
  // then, older, -100, the rows show 1,500 and 1,300, and the opening is 1,500 - 200 + 100 =
  // 1,400.
  const rows = transactionsOf(book, id, range).map((tx) => {
    // Signed as seen from `id`: above zero it fills `debit`, below zero `credit`, and the other
    // side stays 0.
    const effect = walletEffectOn(tx, id)
    const row = {
      key: tx.uid,
      date: tx.createdAt,
      title: shortName(walletTxLabel(tx)),
      detail: tx.customerName,
      icon: walletTxIcon(tx.type),
      debit: Math.max(effect, 0),
      credit: Math.max(-effect, 0),
      balance: closing - sums.debit + sums.credit,
    }
    sums.debit += row.debit
    sums.credit += row.credit
    return row
  })
  // Rounded because adding many decimals leaves a small remainder, as 0.1 + 0.2 does.
  return { ...sums, rows, closing, opening: roundMoney(closing - sums.debit + sums.credit) }
}

/** on paper, which has the newest */
const mostRows = 40

type AccountStatement = ReturnType<typeof accountStatement>

export function walletLedgerReceipt(
  shop: ShopController,
  statement: AccountStatement,
  account: string,
  period: string,
): ReceiptData {
  const { opening, rows, debit, credit, closing } = statement
  // The newest row that does not fit. Of 45 rows, 0 to 39 are printed and row 40 gives the "Pichla
  // balance" line they start from; with 40 or fewer it is undefined and the line is left out.
  const leftOut = rows[mostRows]
  // The opening and the two sums cover the whole period, also the rows that are not printed.
  // `slice` copies before `reverse`, so the statement's own rows keep their order for the table on
  // screen.
  return walletReportReceipt(shop, {
    title: 'LEDGER',
    page: 'report',
    subtitle: `${account} Statement`,
    customerName: account,
    metaRows: [
      ['Muddat', period],
      ['Shuru ka balance', money(opening)],
      ['Account', account, 'offPage'],
    ],
    tableHeader: ['Tareekh', 'Qisam', 'Aaya', 'Gaya', 'Balance'],
    tableRows: [
      ...(leftOut ? [['', 'Pichla balance', '', '', amountText(leftOut.balance)]] : []),
      ...rows
        .slice(0, mostRows)
        .reverse()
        .map((row) => [
          formatDate(row.date, 'dd MMM'),
          row.title,
          amountOrNothing(row.debit),
          amountOrNothing(row.credit),
          amountText(row.balance),
        ]),
    ],
    summaryRows: [
      ['Aaya (+)', money(debit)],
      ['Gaya (-)', money(credit)],
    ],
    totalLabel: 'AAKHRI BALANCE',
    total: closing,
    settled: !fallsShort(closing, 0),
    stamp: fallsShort(closing, 0) ? 'MINUS' : 'OK',
  })
}
