import type { FamilyView } from '../shop/lists/FamilyList.ts'
import { memoize } from '../shop/memoize.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { type BillAddOns, billAddOns } from './billAddOns.ts'
import type { Sale } from './sale.ts'

/** The bills of a period, both ends included, newest first, without walking the whole history. */
export function salesBetween(shop: ShopController, start: number, end: number): readonly Sale[] {
  const { rows } = shop.sales
  return rows.slice(firstUpTo(rows, end), firstUpTo(rows, start - 1))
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
