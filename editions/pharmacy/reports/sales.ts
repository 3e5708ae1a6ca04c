import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { BooksBill } from '#editions/shopTemplate/bills/bill.ts'
import { datedIn, type SoldGoods } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { soldGoods } from '#editions/shopTemplate/dashboard/soldGoods.ts'
import type { PharmacyStore } from '../kind.ts'
import { isClaim, isPendingClaim, returnTotal } from '../returns/return.ts'
import type { StockMove } from '../stock/stockMove.ts'

export interface Sales {
  bills: number
  pieces: number
  /** after each line's share of its bill's discount */
  sale: number
  profit: number
}

/** What was sold in a period by a key, less what came back, the largest sale first. */
export function salesBy<Key>(
  books: PharmacyStore,
  range: DateRange,
  keyOf: (goods: SoldGoods) => Key,
): (Sales & { key: Key })[] {
  const sums = new Map<Key, Sales & { key: Key; lastBill?: BooksBill }>()
  for (const goods of soldGoods(books, range)) {
    const key = keyOf(goods)
    if (!sums.has(key)) sums.set(key, { key, bills: 0, pieces: 0, sale: 0, profit: 0 })
    const sum = sums.get(key)!
    if (!goods.isReturn && sum.lastBill !== goods.bill) sum.bills++
    sum.lastBill = goods.bill
    sum.pieces += goods.qty
    sum.sale += goods.sale
    sum.profit += goods.sale - goods.cost
  }
  return [...sums.values()].sort((a, b) => b.sale - a.sale)
}

/** `medicine` is missing when it has been deleted. */
export const medicineSales = (books: PharmacyStore, range: DateRange) =>
  salesBy(books, range, ({ item }) => item).map((sold) => ({ ...sold, medicine: books.medicines.get(sold.key) }))

const costOf = ({ medicines }: PharmacyStore, { med, tp }: StockMove): number => tp || (medicines.get(med)?.tp ?? 0)

/** What expiry has cost in a period: the claims, and what was thrown away with its value. */
export function expiredGoods(books: PharmacyStore, range: DateRange) {
  const claims = datedIn(books.returns.where('reason', 'expiry'), range).filter(isClaim)
  const thrownAway = datedIn(books.stockMoves.where('reason', 'expired'), range).map((move) => ({
    ...move,
    value: -move.qty * costOf(books, move),
  }))
  const [pending, lost] = [sumOf(claims.filter(isPendingClaim), returnTotal), sumOf(thrownAway, ({ value }) => value)]
  return { claims, thrownAway, pending, lost }
}

/** A claim is a loss until the distributor has made it good. */
export function expiryLoss(books: PharmacyStore, range: DateRange): number {
  const { pending, lost } = expiredGoods(books, range)
  return pending + lost
}
