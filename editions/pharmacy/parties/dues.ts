import { memoize } from '#core/database/memoize.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { openBills } from '#core/khata/openBills.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ageBuckets, dayLength, daysSince } from '#editions/shared/ledger/ledger.ts'
import { supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import type { PharmacyStore } from '../kind.ts'
import { purchaseUnpaid } from '../purchases/purchase.ts'
import { isClaim, isPendingClaim, type PharmacyReturn, returnTotal } from '../returns/return.ts'
import type { Distributor } from './party.ts'

// What the shop owes a distributor, bill by bill. It is made from the lists: see `books.loaded`.

export const distributorName = (books: PharmacyStore, id: string): string => books.suppliers.get(id)?.name ?? ''

/** The oldest first. What was owed before all bills has the empty id. */
function openPurchaseBills(books: PharmacyStore, { uid, createdAt }: Distributor) {
  const { bills, older } = openBills(
    supplierBalance(books, uid),
    books.purchases.where('supplier', uid),
    purchaseUnpaid,
  )
  const open = [...bills.values()].map(({ bill, left }) => ({ id: bill.uid, date: bill.date, left }))
  return [...open, { id: '', date: createdAt, left: older }].filter(({ left }) => isDue(left)).reverse()
}

export const claimsOn = (books: PharmacyStore, id: string): PharmacyReturn[] =>
  books.returns.where('party', id).filter(isClaim)

export const pendingClaims = (books: PharmacyStore, id: string): number =>
  sumOf(claimsOn(books, id).filter(isPendingClaim), returnTotal)

export function duesTo(books: PharmacyStore, distributor: Distributor, now = Date.now()) {
  const open = openPurchaseBills(books, distributor)
  const isOverdue = ({ id, date }: { id: string; date: number }) => !id || daysSince(date, now) > distributor.terms
  const next = open.find((due) => !isOverdue(due))
  return {
    /** up to 30 days old, up to 60, and older */
    aging: ageBuckets(open, now),
    /** an opening balance always is */
    overdue: sumOf(open.filter(isOverdue), ({ left }) => left),
    /** when the next bill falls due; 0 for none */
    nextPayment: next ? next.date + distributor.terms * dayLength : 0,
  }
}

const lastOverdue = memoize((_: ShopController) => ({ sources: [] as unknown[], amount: 0 }))

/** Of all distributors. The bell asks after every sale, which changes none of this. */
export function totalOverdue(books: PharmacyStore): number {
  const sources = [books.suppliers, books.purchases, books.payments, books.returns, new Date().toDateString()]
  const last = lastOverdue(books.shop)
  if (sources.some((source, at) => source !== last.sources[at]))
    Object.assign(last, { sources, amount: sumOf(books.suppliers.rows, (one) => duesTo(books, one).overdue) })
  return last.amount
}
