import type { DateRange } from '#core/formats/dates.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import { type BooksBill, baseQty, billNet, billProfit, lineAmount } from '../bills/bill.ts'
import { categoryOf, type StockItem } from '../items/item.ts'

export interface PeriodTotals {
  bills: number
  sale: number
  profit: number
  udhaar: number
  /** what was paid on cash bills, and on those that are neither cash nor udhaar */
  cash: number
  other: number
}

export function totalsOf(bills: readonly BooksBill[]): PeriodTotals {
  const totals = { bills: bills.length, sale: 0, profit: 0, udhaar: 0, cash: 0, other: 0 }
  for (const bill of bills) {
    const net = billNet(bill)
    totals.sale += net
    totals.profit += billProfit(bill)
    totals.udhaar += Math.max(net - bill.paid, 0)
    if (bill.method === 'cash') totals.cash += bill.paid
    else if (bill.method !== 'udhaar') totals.other += bill.paid
  }
  return totals
}

/** The bills of a period that are not cancelled, newest first. */
export const periodBills = (books: BooksStore, range: DateRange): BooksBill[] =>
  datedIn(books.bills.rows, range).filter(({ cancelled }) => !cancelled)

export const periodTotals = (books: BooksStore, range: DateRange): PeriodTotals => totalsOf(periodBills(books, range))

/** The records of a period, out of a list that has the newest first. Both ends belong to the period. */
export function datedIn<R extends { date: number }>(records: readonly R[], { start, end }: DateRange): R[] {
  const found: R[] = []
  for (const record of records) {
    if (record.date < start) break
    if (record.date <= end) found.push(record)
  }
  return found
}

/** What was sold of something. A bill's discount is not spread over its lines. */
interface Sold {
  name: string
  /** in base units */
  qty: number
  sale: number
  profit: number
}

/** By item, the largest sale first. `item` is missing when it has been deleted. */
export function itemSale(books: TradeStore, range: DateRange): (Sold & { item?: StockItem })[] {
  const { items } = books
  const byItem = new Map<string, Sold & { item?: StockItem }>()
  for (const bill of periodBills(books, range)) {
    for (const line of bill.lines) {
      let sold = byItem.get(line.item)
      if (!sold) {
        sold = { item: items.get(line.item), name: line.name, qty: 0, sale: 0, profit: 0 }
        byItem.set(line.item, sold)
      }
      const sale = lineAmount(line)
      sold.qty += baseQty(line)
      sold.sale += sale
      sold.profit += sale - baseQty(line) * line.cost
    }
  }
  return [...byItem.values()].sort((a, b) => b.sale - a.sale)
}

/** Adds the items' sales up by what they have in common, the largest first. */
export function saleBy<Key>(sold: ReturnType<typeof itemSale>, keyOf: (item?: StockItem) => Key) {
  return [...Map.groupBy(sold, ({ item }) => keyOf(item))]
    .map(([key, group]) => ({
      key,
      sale: group.reduce((sum, { sale }) => sum + sale, 0),
      profit: group.reduce((sum, { profit }) => sum + profit, 0),
    }))
    .sort((a, b) => b.sale - a.sale)
}

export const categorySale = ({ kind }: TradeStore, sold: ReturnType<typeof itemSale>) =>
  saleBy(sold, (item) => categoryOf(kind, item?.cat ?? ''))
