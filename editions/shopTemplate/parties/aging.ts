import { sumOf } from '#core/formats/sumOf.ts'
import { openBills } from '#core/khata/openBills.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import { type BooksBill, billUnpaid } from '../bills/bill.ts'
import type { BooksPurchase } from '../purchases/purchase.ts'
import { customerBalance, setOffFrom, supplierBalance } from './balances.ts'
import { agingBuckets } from './khata.ts'
import type { BooksCustomer, TradeCustomer } from './party.ts'

/** A customer's dues by age. */
export const agingNow = (books: BooksStore, { uid }: BooksCustomer): number[] => agingBuckets(books, uid)

/** What is still owed of a bill: later payments, and what the customer had paid in advance, have settled the rest. */
export function billOpen(books: BooksStore, bill: BooksBill): number {
  const { uid, cust } = bill
  // Until all bills are read, only the customer's balance is sure.
  const bills = books.loaded ? books.bills.where('cust', cust) : [bill]
  // What came back from a bill lowers that one.
  const unpaidOf = (one: BooksBill) => Math.max(billUnpaid(one) - setOffFrom(books, one), 0)
  return cust ? (openBills(customerBalance(books, cust), bills, unpaidOf).bills.get(uid)?.left ?? 0) : billUnpaid(bill)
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
