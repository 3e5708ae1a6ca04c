import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { countLoss } from '#core/products/stock/countLoss.ts'
import type { BooksBill } from '#editions/shopTemplate/bills/bill.ts'
import { datedIn, type SoldGoods } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { soldGoods } from '#editions/shopTemplate/dashboard/soldGoods.ts'
import type { PharmacyStore } from '../kind.ts'
import { isClaim, isPendingClaim, returnTotal } from '../returns/return.ts'
import { batchKey } from '../stock/batches.ts'
import { batchesOf } from '../stock/stock.ts'
import { type StockMove, soldBefore } from '../stock/stockMove.ts'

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

const isCorrection = ({ reason }: StockMove) => reason !== 'opening' && reason !== soldBefore

/**
 * What was thrown away, damaged, lost, given away or missing at a count, at cost. A claim has lowered what its distributor is
 * owed, so it is no loss here.
 */
export function lossIn(books: PharmacyStore, range: DateRange): number {
  const { stockMoves } = books
  const ofMedicine = ({ med }: StockMove) => stockMoves.where('med', med)
  const ofBatch = (move: StockMove) =>
    ofMedicine(move).filter((one) => isCorrection(one) && batchKey(one.batch) === batchKey(move.batch))
  // A batch that no purchase brought came in with its first correction.
  function cameWithCount(move: StockMove): boolean {
    const { since } = batchesOf(books, move.med, true).find(({ key }) => key === batchKey(move.batch)) ?? {}
    return ofBatch(move).at(-1)?.date === since
  }
  return countLoss(datedIn(stockMoves.rows, range).filter(isCorrection), {
    ofItem: (move) => (cameWithCount(move) ? ofBatch(move) : ofMedicine(move).filter(isCorrection)),
    wasTyped: (move) => !cameWithCount(move) && ofMedicine(move).some(({ reason }) => reason === 'opening'),
    costOf: (move) => costOf(books, move),
  })
}
