import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { memoize } from '#core/shop/memoize.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import { customerBalance } from './balances.ts'
import { agingBuckets } from './khata.ts'
import type { BooksCustomer, TradeCustomer } from './party.ts'

const hour = 3_600_000

const lastAging = memoize((_: BooksCustomer): { sources: unknown[]; buckets: number[] } => ({
  sources: [],
  buckets: [],
}))

/**
 * A customer's dues by age. The alerts ask this of every customer after every bill, so it is worked out again only when
 * one of his documents has changed, or an hour later.
 */
export function agingNow(books: BooksStore, customer: BooksCustomer): number[] {
  const { uid } = customer
  // most customers have paid everything
  if (!isDue(customerBalance(books, uid))) return [0, 0, 0]
  const lists = [books.bills.where('cust', uid), books.payments.where('party', uid), books.returns.where('party', uid)]
  const sources = [Math.floor(Date.now() / hour), ...lists.map((list) => list.length > 0 && list)]
  const last = lastAging(customer)
  if (sources.some((source, at) => source !== last.sources[at]))
    Object.assign(last, { sources, buckets: agingBuckets(books, uid) })
  return last.buckets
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
