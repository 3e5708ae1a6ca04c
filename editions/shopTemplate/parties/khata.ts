import { memoize } from '#core/database/memoize.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { openBills } from '#core/khata/openBills.ts'
import { ageBuckets, type Movement, type Running, runningRows } from '#editions/shared/ledger/ledger.ts'
import type { BooksStore } from '../BooksStore.ts'
import { type BooksBill, billNet, billNumberText, billUnpaid } from '../bills/bill.ts'
import type { BooksPurchase } from '../purchases/purchase.ts'
import { lineNames } from '../records.ts'
import type { BooksReturn } from '../returns/return.ts'
import { customerBalance, customerBills, customerPayments, khataReturns, supplierPayments } from './balances.ts'
import type { BooksCustomer, BooksSupplier } from './party.ts'
import { type BooksPayment, methodLabel } from './payment.ts'

// All of this is made from the lists, so it is complete only once `books.loaded`.

interface KhataEntry extends Movement {
  title: string
  detail: string
  /** the document behind the row; empty for the opening balance */
  id: string
}

export type KhataRow = Running<KhataEntry>

type RowTexts = readonly [title: string, detail: string]

/** How a kind words the rows of a khata. */
export interface KhataWords {
  opening: RowTexts
  billDetail(bill: BooksBill): string
  paymentDetail(payment: BooksPayment): string
  purchase(purchase: BooksPurchase): RowTexts
  returned(goods: BooksReturn): RowTexts
}

export const tradeKhataWords: KhataWords = {
  opening: ['Pichla hisaab', 'Opening'],
  billDetail: lineNames,
  paymentDetail: ({ site, note }) => dotted(site, note),
  purchase: (purchase) => [`Purchase ${purchase.billNo}`.trim(), lineNames(purchase)],
  returned: (goods) => ['Maal wapas', lineNames(goods)],
}

function entry({ uid, date }: { uid: string; date: number }, [title, detail]: RowTexts, debit: number, credit: number) {
  return { id: uid, date, title, detail, debit, credit }
}

/** The khata with its opening balance, which stands first even when the party was entered during his first bill. */
function fromOpening(
  { kind }: BooksStore,
  party: BooksCustomer | BooksSupplier | undefined,
  entries: KhataEntry[],
): KhataEntry[] {
  if (!party?.opening) return entries
  const { opening, createdAt } = party
  const date = entries.reduce((first, entry) => Math.min(first, entry.date), createdAt)
  const texts = kind.words.khata.opening
  return [entry({ uid: '', date }, texts, Math.max(opening, 0), Math.max(-opening, 0)), ...entries]
}

const paymentEntries = ({ kind }: BooksStore, payments: BooksPayment[]) =>
  payments.toReversed().map((payment) => {
    const { amount, method } = payment
    const what = amount < 0 ? 'Advance wapas' : 'Payment'
    const texts: RowTexts = [`${what} • ${methodLabel(method)}`, kind.words.khata.paymentDetail(payment)]
    return entry(payment, texts, Math.max(-amount, 0), Math.max(amount, 0))
  })

const returnEntries = (books: BooksStore, id: string, site?: string) =>
  khataReturns(books, id, site)
    .toReversed()
    .map((goods) => entry(goods, books.kind.words.khata.returned(goods), 0, books.kind.returnTotal(goods)))

/** Oldest first. The khata of one site has no opening balance. */
export function customerKhata(books: BooksStore, id: string, site?: string): KhataRow[] {
  const bills = customerBills(books, id, site)
    .toReversed()
    .map((bill) => {
      const title = dotted(`Bill ${billNumberText(books, bill)}`, bill.site)
      // What was paid above the total is change, so that the last row always ends on the customer's balance.
      const net = billNet(bill)
      return entry(bill, [title, books.kind.words.khata.billDetail(bill)], net, Math.min(bill.paid, net))
    })
  const payments = paymentEntries(books, customerPayments(books, id, site))
  const entries = [...bills, ...payments, ...returnEntries(books, id, site)]
  return runningRows(site ? entries : fromOpening(books, books.customers.get(id), entries))
}

/** Oldest first. */
export function supplierKhata(books: BooksStore, id: string): KhataRow[] {
  const { words, purchaseTotal } = books.kind
  const purchases = books.purchases
    .where('supplier', id)
    .toReversed()
    .map((purchase) => entry(purchase, words.khata.purchase(purchase), purchaseTotal(purchase), purchase.paid))
  const payments = paymentEntries(books, supplierPayments(books, id))
  const entries = [...purchases, ...payments, ...returnEntries(books, id)]
  return runningRows(fromOpening(books, books.suppliers.get(id), entries))
}

/** A list of its own, for `openBills` keeps one answer for each: what a single bill asks for is another one. */
const billsByAge = memoize((bills: readonly BooksBill[]) => [...bills])

/**
 * What is left of a customer's bills, and of what he owed before them. By age, goods that came back and money for one vehicle or
 * site count as any money: they have settled the oldest debt.
 */
function openDues(books: BooksStore, id: string): { date: number; left: number }[] {
  const own = billsByAge(books.bills.where('cust', id))
  const { bills, older } = openBills(customerBalance(books, id), own, billUnpaid)
  const before = { date: books.customers.get(id)?.createdAt ?? 0, left: older }
  return [before, ...[...bills.values()].map(({ bill, left }) => ({ date: bill.date, left }))]
}

/** What a customer still owes, by age: up to 30 days, 31 to 60, and older. */
export const agingBuckets = (books: BooksStore, id: string, now = Date.now()): number[] =>
  ageBuckets(openDues(books, id), now)

/** The first day of the oldest bucket in which something is owed: 61, 31 or 0. */
export const oldestDueBucket = (books: BooksStore, id: string): number | undefined =>
  [0, 31, 61][agingBuckets(books, id).findLastIndex(isDue)]
