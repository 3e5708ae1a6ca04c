import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { joinInOrder } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { linesBlock, type ReceiptData } from '#core/receipts/receipt.ts'
import { paymentReceipt, statementReceipt } from '#editions/shared/ledger/partyPapers.ts'
import { money } from '#kit/formats/money.ts'
import { type BooksStore, letterhead, type TradeStore } from '../BooksStore.ts'
import {
  customerBalance,
  customerName,
  customerSites,
  paidForNoSite,
  supplierBalance,
  supplierName,
} from './balances.ts'
import { customerKhata, supplierKhata } from './khata.ts'
import type { BooksCustomer, BooksSupplier } from './party.ts'
import { type BooksPayment, methodLabel } from './payment.ts'

const qrKind = ({ kind }: BooksStore, paper: 'PAY' | 'KHATA') => kind.prefix.toUpperCase() + paper

/** What was paid for no vehicle or site has to be named beside what one of them owes. */
export const forNoSite = ({ kind }: BooksStore): string => `Payment (${kind.words.site} ke baghair)`

/** The statement of the whole khata, or of one vehicle or site, or of some days. */
export function customerStatement(
  books: BooksStore,
  { uid, name, phone }: BooksCustomer,
  { site = '', days }: { site?: string; days?: DateRange } = {},
): ReceiptData {
  const word = books.kind.words.site
  const paid = paidForNoSite(books, uid)
  const statement = statementReceipt(letterhead(books), {
    qrKind: qrKind(books, 'KHATA'),
    name,
    phone,
    rows: customerKhata(books, uid, site),
    balance: customerBalance(books, uid, site),
    whole: customerBalance(books, uid),
    days,
    metaRows: [[word, site]],
  })
  if (!site) return statement
  const paidBesides = isDue(Math.abs(paid)) ? [linesBlock(forNoSite(books), money(paid))] : []
  return { ...statement, subtitle: `${word}: ${site}`, blocks: [...paidBesides, ...statement.blocks] }
}

export const supplierStatement = (
  books: BooksStore,
  { uid, name, phone }: BooksSupplier,
  days?: DateRange,
): ReceiptData =>
  statementReceipt(letterhead(books), {
    qrKind: qrKind(books, 'KHATA'),
    name,
    phone,
    isSupplier: true,
    rows: supplierKhata(books, uid),
    balance: supplierBalance(books, uid),
    days,
  })

/** The receipt of a payment that has just been stored. Its balances are those of the whole khata. */
export function booksPaymentReceipt(books: BooksStore, payment: BooksPayment): ReceiptData {
  const isSupplier = payment.kind === books.kind.supplierSide
  return paymentReceipt(letterhead(books), {
    ...payment,
    qrKind: qrKind(books, 'PAY'),
    isSupplier,
    name: (isSupplier ? supplierName : customerName)(books, payment.party),
    balance: (isSupplier ? supplierBalance : customerBalance)(books, payment.party),
    method: methodLabel(payment.method),
    about: [[books.kind.words.site, payment.site]],
    reference: ['Ref / Cheque', payment.ref],
  })
}

/** The message that reminds a customer of his balance, or names his advance. With several sites it says what makes it up. */
export function khataReminderText(books: TradeStore, { uid, name, opening }: BooksCustomer): string {
  const { shopName, phone } = letterhead(books)
  const balance = customerBalance(books, uid)
  const sites = customerSites(books, uid)
  const open = sites.map((site): [string, number] => [site, customerBalance(books, uid, site)])
  const paid = paidForNoSite(books, uid)
  const [openingLabel] = books.kind.words.khata.opening
  const rest = balance - sumOf(open, ([, amount]) => amount) - opening + paid
  const others = [
    [openingLabel, opening],
    [`Bill (${books.kind.words.site} ke baghair)`, rest],
    [forNoSite(books), -paid],
  ] as const
  const parts = sites.length > 1 ? [...open, ...others] : []
  const siteLines = parts.flatMap(([name, amount]) => (isDue(Math.abs(amount)) ? [`• ${name}: ${money(amount)}`] : []))
  return [
    `Assalam o Alaikum ${name},`,
    `${shopName} mein aap ka ${balance < 0 ? 'advance' : 'baqi'}: *${money(Math.abs(balance))}*`,
    ...siteLines,
    '',
    isDue(balance) ? 'Meherbani farma kar jald ada kar dein. Shukriya!' : 'Shukriya!',
    joinInOrder([shopName, phone], ' '),
    '',
  ].join('\n')
}
