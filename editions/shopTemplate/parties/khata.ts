import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import {
  ageBuckets,
  allocate,
  type Due,
  type Movement,
  type Running,
  runningRows,
} from '#editions/shared/ledger/ledger.ts'
import type { BooksStore } from '../BooksStore.ts'
import { type BooksBill, billNet, billNumberText, billUnpaid } from '../bills/bill.ts'
import type { BooksPurchase } from '../purchases/purchase.ts'
import { lineNames } from '../records.ts'
import type { BooksReturn } from '../returns/return.ts'
import { customerBills, customerPayments, khataReturns, supplierPayments } from './balances.ts'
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

function openingEntries({ kind }: BooksStore, party: BooksCustomer | BooksSupplier | undefined): KhataEntry[] {
  if (!party?.opening) return []
  const { opening, createdAt: date } = party
  return [entry({ uid: '', date }, kind.words.khata.opening, Math.max(opening, 0), Math.max(-opening, 0))]
}

const paymentEntries = ({ kind }: BooksStore, payments: BooksPayment[]) =>
  payments.toReversed().map((payment) => {
    const texts: RowTexts = [`Payment • ${methodLabel(payment.method)}`, kind.words.khata.paymentDetail(payment)]
    return entry(payment, texts, 0, payment.amount)
  })

const returnEntries = (books: BooksStore, id: string) =>
  khataReturns(books, id)
    .toReversed()
    .map((goods) => entry(goods, books.kind.words.khata.returned(goods), 0, books.kind.returnTotal(goods)))

/** Oldest first. The khata of one site has neither the opening balance nor returns. */
export function customerKhata(books: BooksStore, id: string, site?: string): KhataRow[] {
  const bills = customerBills(books, id, site)
    .toReversed()
    .map((bill) => {
      const title = dotted(`Bill ${billNumberText(books, bill)}`, bill.site)
      // What was paid above the total is change, so that the last row always ends on the customer's balance.
      const net = billNet(bill)
      return entry(bill, [title, books.kind.words.khata.billDetail(bill)], net, Math.min(bill.paid, net))
    })
  return runningRows([
    ...(site ? [] : openingEntries(books, books.customers.get(id))),
    ...bills,
    ...paymentEntries(books, customerPayments(books, id, site)),
    ...(site ? [] : returnEntries(books, id)),
  ])
}

/** Oldest first. */
export function supplierKhata(books: BooksStore, id: string): KhataRow[] {
  const { words, purchaseTotal } = books.kind
  const purchases = books.purchases
    .where('supplier', id)
    .toReversed()
    .map((purchase) => entry(purchase, words.khata.purchase(purchase), purchaseTotal(purchase), purchase.paid))
  return runningRows([
    ...openingEntries(books, books.suppliers.get(id)),
    ...purchases,
    ...paymentEntries(books, supplierPayments(books, id)),
    ...returnEntries(books, id),
  ])
}

/** What a customer still owes, by age: up to 30 days, 31 to 60, and older. Payments settle the oldest due first. */
export function agingBuckets(books: BooksStore, id: string, now = Date.now()): number[] {
  const customer = books.customers.get(id)
  const opening: Due[] = customer ? [{ id: '', date: customer.createdAt, amount: customer.opening }] : []
  const bills = customerBills(books, id).map((bill) => ({ id: bill.uid, date: bill.date, amount: billUnpaid(bill) }))
  const credits = [
    // an advance from the old books settles the oldest bill, as a payment does
    { id: 'opening', amount: Math.max(-(customer?.opening ?? 0), 0) },
    ...customerPayments(books, id).map(({ uid, amount }) => ({ id: uid, amount })),
    ...khataReturns(books, id).map((goods) => ({ id: goods.uid, amount: books.kind.returnTotal(goods) })),
  ]
  const { dues } = allocate([...opening, ...bills.filter(({ amount }) => isDue(amount)).reverse()], credits)
  return ageBuckets(
    dues.filter(({ left }) => isDue(left)),
    now,
  )
}

/** The first day of the oldest bucket in which something is owed: 61, 31 or 0. */
export const oldestDueBucket = (books: BooksStore, id: string): number | undefined =>
  [0, 31, 61][agingBuckets(books, id).findLastIndex(isDue)]
