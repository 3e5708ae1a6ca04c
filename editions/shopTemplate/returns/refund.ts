import { roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue, isSameRate } from '#core/formats/tolerances.ts'
import type { BooksStore } from '../BooksStore.ts'
import { type BooksBill, billUnpaid, goodsSale, subtotalOf } from '../bills/bill.ts'
import { customerBalance } from '../parties/balances.ts'
import { type ReturnLine, returnTotal, type TradeReturn } from './return.ts'
import { type Goods, returnable } from './returnable.ts'

export const refundWays = (toSupplier = false) => [
  { value: 'cash', label: `Cash wapas ${toSupplier ? 'lein' : 'dein'}` },
  { value: 'khata', label: 'Khate mein kam karein' },
]

/** What went on the khata goes off it again, unless the customer has paid all that he owed. */
export function usualRefund(books: BooksStore, bill: BooksBill): string {
  return isDue(billUnpaid(bill)) && isDue(Math.abs(customerBalance(books, bill.cust))) ? 'khata' : 'cash'
}

/** What came back from a bill before, and what was paid back for it. */
interface Earlier {
  goods: readonly Goods[]
  paid: number
}

/**
 * What a customer gets back for goods of a bill, line by line: their price less its share of the discount, plus its
 * share of the GST. What comes back last takes the rest, so that all of the goods give back what they have brought.
 */
export function refundsFor(
  bill: BooksBill,
  back: readonly (Goods & { price: number })[],
  { goods, paid }: Earlier,
  round = roundRupees,
): number[] {
  const brought = Math.max(goodsSale(bill) + (bill.tax ?? 0), 0)
  const part = brought / (subtotalOf(bill) || 1)
  let rest = Math.max(brought - paid, 0)
  const refunds = back.map(({ qty, price }) => {
    const refund = Math.min(round(qty * price * part), rest)
    rest -= refund
    return refund
  })
  const isAll = returnable(bill.lines, [...goods, ...back]).every((left) => left <= 0)
  const last = isAll ? back.findLastIndex(({ qty }) => qty > 0) : -1
  return refunds.map((refund, at) => (at === last ? round(refund + rest) : refund))
}

/** These lines at the rates that are paid back for them, and with their cost on the bill. */
export function refundedLines<L extends ReturnLine>(
  bill: BooksBill,
  lines: readonly L[],
  earlier: readonly TradeReturn[],
): L[] {
  const back = lines.map((line) => {
    const [sold] = soldOn(bill, line)
    if (!sold) return { ...line, price: 0 }
    return { ...line, price: sold.f === line.f ? sold.price : (sold.price * line.f) / sold.f, cost: sold.cost }
  })
  const before = { goods: earlier.flatMap((goods) => goods.lines), paid: sumOf(earlier, returnTotal) }
  const refunds = refundsFor(bill, back, before)
  return back.map((line, at) => ({ ...line, rate: line.qty > 0 ? refunds[at] / line.qty : line.price }))
}

/** The lines of the bill from which goods came back, and not from others of their item that had another price. */
export function soldOn(bill: BooksBill, { item, unit, f, rate, price = rate }: ReturnLine): BooksBill['lines'] {
  const ofItem = bill.lines.filter((line) => line.item === item)
  const own = ofItem.filter((line) => line.unit === unit && line.price === price)
  // a piece of a dozen costs its part of the dozen
  const whole = ofItem.filter((line) => isSameRate(line.price / line.f, price / f))
  return [own, whole].find((lines) => lines.length > 0) ?? ofItem
}
