import { memoize } from '#core/database/memoize.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { openBills } from '#core/khata/openBills.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import { type BooksBill, billUnpaid } from '../bills/bill.ts'
import type { BooksPurchase } from '../purchases/purchase.ts'
import { customerBalance, setOffFrom, supplierBalance } from './balances.ts'
import { agingBuckets } from './khata.ts'
import type { BooksCustomer, TradeCustomer } from './party.ts'
import type { BooksPayment } from './payment.ts'

/** A customer's dues by age. */
export const agingNow = (books: BooksStore, { uid }: BooksCustomer): number[] => agingBuckets(books, uid)

/** Another list once a payment has changed, too: `openBills` keeps one answer for each. */
const billsPaidBy = memoize((_: readonly BooksPayment[]) => memoize((bills: readonly BooksBill[]) => [...bills]))

/** What a bill has put into the khata, without the goods of it that came back. */
function unpaidGoods(books: BooksStore, bill: BooksBill): number {
  const unpaid = billUnpaid(bill)
  return unpaid && Math.max(unpaid - setOffFrom(books, bill), 0)
}

/**
 * What is still owed of a bill: later payments, and what the customer had paid in advance, have settled the rest. Money for one
 * vehicle or site settles its own bills first.
 */
export function billOpen(books: BooksStore, bill: BooksBill): number {
  const { uid, cust } = bill
  const unpaid = unpaidGoods(books, bill)
  if (!cust || unpaid === 0) return unpaid
  const balance = customerBalance(books, cust)
  // Until all bills are read, only the customer's balance is sure.
  if (!books.loaded) return Math.min(unpaid, Math.max(balance, 0))
  const bills = billsPaidBy(books.payments.where('party', cust))(books.bills.where('cust', cust))
  return openBills(balance, bills, unpaidBySite(books)).bills.get(uid)?.left ?? 0
}

/** Asked for each bill, the newest first: what a vehicle or a site owes are its own newest bills. */
function unpaidBySite(books: BooksStore): (bill: BooksBill) => number {
  const owed = new Map<string, number>()
  return (bill) => {
    const { cust, site } = bill
    const unpaid = unpaidGoods(books, bill)
    if (!site) return unpaid
    const ofSite = owed.get(site) ?? Math.max(customerBalance(books, cust, site), 0)
    const left = Math.min(unpaid, ofSite)
    owed.set(site, ofSite - left)
    return left
  }
}

/** What a supplier is still owed of his bill, alike. */
export function purchaseOpen(books: BooksStore, purchase: BooksPurchase): number {
  const { families, purchaseTotal } = books.kind
  const unpaidOf = (one: BooksPurchase) => Math.max(purchaseTotal(one) - one.paid, 0)
  const [supplier] = families.purchases.indexes.supplier(purchase as never)
  const bills = books.loaded ? books.purchases.where('supplier', supplier) : [purchase]
  return supplier
    ? (openBills(supplierBalance(books, supplier), bills, unpaidOf).bills.get(purchase.uid)?.left ?? 0)
    : unpaidOf(purchase)
}

/** What was paid of a supplier's bill, at once or since. What he got on top stands in his khata. */
export const purchasePaid = (books: BooksStore, purchase: BooksPurchase): number =>
  books.kind.purchaseTotal(purchase) - purchaseOpen(books, purchase)

/** What the customers, all or these, have owed for more than 60 days. */
export const oldUdhaar = (books: BooksStore, customers: readonly BooksCustomer[] = books.customers.rows): number =>
  sumOf(customers, (customer) => agingNow(books, customer)[2])

export const isOverLimit = (books: TradeStore, { uid, limit }: TradeCustomer): boolean =>
  limit > 0 && customerBalance(books, uid) > limit

/** Those who owe most first. */
export function byBalance<Party extends { uid: string }>(parties: readonly Party[], balanceOf: (id: string) => number) {
  return parties
    .map((party) => ({ party, balance: balanceOf(party.uid) }))
    .sort((a, b) => b.balance - a.balance)
    .map(({ party }) => party)
}
