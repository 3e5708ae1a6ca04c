import type { Sale } from '../records/sale.ts'
import type { ShopController } from './ShopController.ts'

/** The bills made from the first to the last of two moments, newest first, without walking the whole history. */
export function salesBetween(shop: ShopController, start: number, end: number): readonly Sale[] {
  const { rows } = shop.sales
  return rows.slice(firstUpTo(rows, end), firstUpTo(rows, start - 1))
}

/** Where the bills begin that were made at this moment or before. */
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
