import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { BooksStore } from '../BooksStore.ts'
import { periodReturns, totalsOf } from '../dashboard/periodTotals.ts'
import { billOpen } from '../parties/aging.ts'
import type { BooksBill } from './bill.ts'

/**
 * What the bills of a period come to, less what came back in it, as on home and in the reports. While search or a filter
 * narrows them, only what came back from these bills counts.
 */
export function foundTotals(books: BooksStore, found: readonly BooksBill[], range: DateRange, isNarrowed = false) {
  const sold = found.filter(({ cancelled }) => !cancelled)
  const listed = new Set(isNarrowed ? sold.map(({ uid }) => uid) : [])
  const returns = periodReturns(books, range).filter(({ bill }) => !isNarrowed || listed.has(bill))
  const back = totalsOf(books, [], returns)
  const { sale, profit } = totalsOf(books, sold, [])
  return {
    count: sold.length,
    sale: sale + back.sale,
    profit: profit + back.profit,
    open: sumOf(found, (bill) => billOpen(books, bill)),
    /** of goods that came back, below 0 */
    back: { count: returns.length, sale: back.sale, profit: back.profit },
  }
}
