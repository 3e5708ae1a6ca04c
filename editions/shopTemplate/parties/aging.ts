import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { memoize } from '#core/shop/memoize.ts'
import { ageBuckets } from '#editions/shared/ledger/ledger.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import { type BooksBill, billUnpaid } from '../bills/bill.ts'
import { customerBalance } from './balances.ts'
import { openDues } from './khata.ts'
import type { BooksCustomer, TradeCustomer } from './party.ts'

const lastDues = memoize((_: BooksCustomer) => ({ sources: [] as unknown[], dues: [] as ReturnType<typeof openDues> }))

/**
 * What a customer still owes, due by due. Lists and alerts ask this of every customer after every bill, so it is worked
 * out again only when one of his documents has changed.
 */
function duesNow(books: BooksStore, customer: BooksCustomer): ReturnType<typeof openDues> {
  const { uid } = customer
  // Most customers have paid everything.
  if (!isDue(customerBalance(books, uid))) return []
  const lists = [books.bills.where('cust', uid), books.payments.where('party', uid), books.returns.where('party', uid)]
  const sources = lists.map((list) => list.length > 0 && list)
  const last = lastDues(customer)
  if (last.sources.length === 0 || sources.some((source, at) => source !== last.sources[at]))
    Object.assign(last, { sources, dues: openDues(books, uid) })
  return last.dues
}

/** A customer's dues by age. */
export const agingNow = (books: BooksStore, customer: BooksCustomer): number[] =>
  ageBuckets(duesNow(books, customer), Date.now())

/** What is still owed of a bill: later payments, and what the customer had paid in advance, have settled the rest. */
export function billOpen(books: BooksStore, bill: BooksBill): number {
  const unpaid = billUnpaid(bill)
  const customer = isDue(unpaid) && books.loaded ? books.customers.get(bill.cust) : undefined
  return customer ? (duesNow(books, customer).find(({ id }) => id === bill.uid)?.left ?? 0) : unpaid
}

/** What all customers have owed for more than 60 days. */
export const oldUdhaar = (books: BooksStore): number =>
  sumOf(books.customers.rows, (customer) => agingNow(books, customer)[2])

export const isOverLimit = (books: TradeStore, { uid, limit }: TradeCustomer): boolean =>
  limit > 0 && customerBalance(books, uid) > limit

/** Those who owe most first. */
export function byBalance<Party extends { uid: string }>(parties: readonly Party[], balanceOf: (id: string) => number) {
  return parties
    .map((party) => ({ party, balance: balanceOf(party.uid) }))
    .sort((a, b) => b.balance - a.balance)
    .map(({ party }) => party)
}
