import { memoize } from '../database/memoize.ts'
import { type DateRange, isWithin } from '../formats/dates.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import type { FamilyView } from '../shop/lists/FamilyList.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { type BillAddOns, billAddOns } from './billAddOns.ts'
import type { Sale } from './sale.ts'

/** The bills of a period, both ends included, newest first, without walking the whole history. */
export function salesBetween(shop: ShopController, start: number, end: number): readonly Sale[] {
  const { rows } = shop.sales
  return rows.slice(firstUpTo(rows, end), firstUpTo(rows, start - 1))
}

/**
 * How a bill counts in a period: 1 when it was made in it, and -1 when it came back in it. A bill that did both, or neither,
 * counts as 0. So a return never changes what was sold on an earlier day.
 */
export function countIn(period: DateRange, { timestamp, isReturned, returnedAt }: Sale): -1 | 0 | 1 {
  const made = isWithin(period, timestamp)
  const cameBack = isReturned && isWithin(period, returnedAt || timestamp)
  return made === cameBack ? 0 : made ? 1 : -1
}

/** The days on which a bill counts. */
export const daysOfBill = ({ timestamp, isReturned, returnedAt }: Sale): number | readonly number[] =>
  isReturned ? [timestamp, returnedAt || timestamp] : timestamp

/** What these bills come to in a period: the same wherever it stands. */
export const totalIn = (period: DateRange, sales: readonly Sale[], amountOf: (sale: Sale) => number): number =>
  roundMoney(
    sumOf(sales, (sale) => {
      const count = countIn(period, sale)
      return count && count * amountOf(sale)
    }),
  )

/** The older bills that came back in a period, and then those made in it, newest first: all that has a part in it. */
export function salesOfPeriod(shop: ShopController, period: DateRange): readonly Sale[] {
  const returned = shop.sales
    .where('isReturned', true)
    .filter((sale) => sale.timestamp < period.start && isWithin(period, sale.returnedAt))
  return [...returned, ...salesBetween(shop, period.start, period.end)]
}

/** The index of the first bill made at or before this moment. */
function firstUpTo(rows: readonly Sale[], at: number): number {
  let low = 0
  let high = rows.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (rows[middle].timestamp > at) low = middle + 1
    else high = middle
  }
  return low
}

/** Each name once, whatever its letter case. */
const namesOn = memoize((bills: FamilyView<BillAddOns>): readonly string[] => {
  const names = new Map<string, string>()
  for (const salesman of bills.values('salesman').sort()) if (salesman) names.set(salesman.toLowerCase(), salesman)
  return [...names.values()].sort()
})

/** The salesmen that the shop's bills name. */
export const salesmanNames = (shop: ShopController): readonly string[] => namesOn(shop.docs.of(billAddOns))
