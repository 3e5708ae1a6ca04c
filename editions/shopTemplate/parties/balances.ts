import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { money } from '#kit/formats/money.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import { type BooksBill, billUnpaid } from '../bills/bill.ts'
import type { BooksReturn } from '../returns/return.ts'
import type { BooksCustomer, BooksSupplier } from './party.ts'
import type { BooksPayment } from './payment.ts'

// A whole balance is a tally and right at once. What is asked for one site goes through the lists: see `books.loaded`.

const walkIn = 'Walk-in customer'

export const customerName = (books: BooksStore, id: string): string => books.customers.get(id)?.name ?? walkIn

export const supplierName = (books: BooksStore, id: string): string => books.suppliers.get(id)?.name ?? '—'

/** The suppliers as a field's choices, after one for none. */
export const supplierChoices = (books: BooksStore) => recordChoices(books.suppliers.rows, 'Koi nahi')

/** Whom a bill or a quotation is for, also when he has been deleted since. */
export function billPartyName(books: BooksStore, { cust, custName }: Pick<BooksBill, 'cust' | 'custName'>): string {
  const known = cust && books.customers.get(cust)?.name
  return known || custName || (cust ? 'Purana customer' : walkIn)
}

const ofSite = (site: string | undefined) => (record: { site: string }) => !site || record.site === site

/** Newest first, without cancelled ones. */
export const customerBills = (books: BooksStore, id: string, site?: string): BooksBill[] =>
  books.bills.where('cust', id).filter((bill) => !bill.cancelled && ofSite(site)(bill))

export const customerPayments = (books: BooksStore, id: string, site?: string): BooksPayment[] =>
  books.payments.where('party', id).filter((payment) => payment.kind === 'cust' && ofSite(site)(payment))

export const supplierPayments = (books: BooksStore, id: string): BooksPayment[] =>
  books.payments.where('party', id).filter((payment) => payment.kind === books.kind.supplierSide)

/** The returns that were set off against a party's khata. Those of a site came back from its bills. */
export const khataReturns = (books: BooksStore, id: string, site?: string): BooksReturn[] =>
  books.returns
    .where('party', id)
    .filter((goods) => books.kind.isSetOff(goods) && (!site || books.bills.get(goods.bill)?.site === site))

/** What came back from a bill and was set off against the khata. */
export const setOffFrom = (books: BooksStore, { uid }: BooksBill): number =>
  sumOf(books.returns.where('bill', uid).filter(books.kind.isSetOff), books.kind.returnTotal)

/** Above 0 the customer owes the shop. That of one site leaves out the opening, and what was paid for no site. */
export function customerBalance(books: BooksStore, id: string, site?: string): number {
  if (!site) return books.shop.tallies.get(books.accounts.receivable, id)
  const paid = sumOf(customerPayments(books, id, site), (payment) => payment.amount)
  const returned = sumOf(khataReturns(books, id, site), (goods) => books.kind.returnTotal(goods))
  return sumOf(customerBills(books, id, site), billUnpaid) - paid - returned
}

/** What a customer has paid for his whole khata: it is in the balance of no site. */
export const paidForNoSite = (books: BooksStore, id: string): number =>
  sumOf(customerPayments(books, id), ({ site, amount }) => (site ? 0 : amount))

/** "Pichla baqi Rs. 500"; "Advance Rs. 500" for who has paid too much. */
export const khataText = (label: string, balance: number): string =>
  `${balance < 0 ? 'Advance' : label} ${money(Math.abs(balance))}`.trim()

/** Above 0 the shop owes the supplier. */
export const supplierBalance = (books: BooksStore, id: string): number =>
  books.shop.tallies.get(books.accounts.payable, id)

/** What the customers owe, all or these, and how many of them do. */
export function receivableTotal(
  books: BooksStore,
  customers: readonly BooksCustomer[] = books.customers.rows,
): { total: number; count: number } {
  const dues = customers.map(({ uid }) => customerBalance(books, uid)).filter(isDue)
  return { total: sumOf(dues, (due) => due), count: dues.length }
}

/** What a supplier is owed. An advance to him takes nothing off what the others are. */
export const owedTo = (books: BooksStore, id: string): number => Math.max(supplierBalance(books, id), 0)

export const payableTotal = (books: BooksStore, suppliers: readonly BooksSupplier[] = books.suppliers.rows): number =>
  sumOf(suppliers, ({ uid }) => owedTo(books, uid))

/** The customer's own vehicles or sites, then those that only their bills and payments name. */
export function customerSites(books: TradeStore, id: string): string[] {
  if (!id) return []
  const named = [...books.bills.where('cust', id), ...customerPayments(books, id)].map((record) => record.site)
  return [...new Set([...(books.customers.get(id)?.sites ?? []), ...named])].filter(Boolean)
}
