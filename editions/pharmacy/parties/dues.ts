import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { memoize } from '#core/shop/memoize.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ageBuckets, allocate, type Due, dayLength, daysSince } from '#editions/shared/ledger/ledger.ts'
import { supplierPayments } from '#editions/shopTemplate/parties/balances.ts'
import type { PharmacyStore } from '../kind.ts'
import { purchaseUnpaid } from '../purchases/purchase.ts'
import { isClaim, isPendingClaim, type PharmacyReturn, returnTotal } from '../returns/return.ts'
import type { Distributor } from './party.ts'

// What the shop owes a distributor, bill by bill. It is made from the lists: see `books.loaded`.

export const distributorName = (books: PharmacyStore, id: string): string => books.suppliers.get(id)?.name ?? ''

/** Payments, claims and an advance from before settle the oldest due first. The opening balance has the empty id. */
function openPurchaseBills(books: PharmacyStore, { uid, opening, createdAt }: Distributor) {
  const unpaid = books.purchases
    .where('supplier', uid)
    .map((one) => ({ id: one.uid, date: one.date, amount: purchaseUnpaid(one) }))
  const paid = sumOf(supplierPayments(books, uid), ({ amount }) => amount) + sumOf(claimsOn(books, uid), returnTotal)
  const { dues } = allocate(
    [{ id: '', date: createdAt, amount: opening }, ...unpaid.reverse()],
    [{ id: '', amount: paid + Math.max(-opening, 0) }],
  )
  return dues.filter(({ left }) => isDue(left))
}

export const claimsOn = (books: PharmacyStore, id: string): PharmacyReturn[] =>
  books.returns.where('party', id).filter(isClaim)

export const pendingClaims = (books: PharmacyStore, id: string): number =>
  sumOf(claimsOn(books, id).filter(isPendingClaim), returnTotal)

export function duesTo(books: PharmacyStore, distributor: Distributor, now = Date.now()) {
  const open = openPurchaseBills(books, distributor)
  const isOverdue = ({ id, date }: Due) => !id || daysSince(date, now) > distributor.terms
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
