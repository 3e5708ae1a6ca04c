import type { DateRange } from '#core/formats/dates.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import { baseQty, goodsSale, lineAmount, subtotalOf } from '../bills/bill.ts'
import { categoryOf, type StockItem } from '../items/item.ts'
import { periodBills, periodReturns, returnedGoods, type SoldGoods } from './periodTotals.ts'

/** All goods that were sold in a period, then all that came back in it. */
export function* soldGoods(books: BooksStore, range: DateRange): Generator<SoldGoods> {
  for (const bill of periodBills(books, range)) {
    const [whole, subtotal] = [goodsSale(bill), subtotalOf(bill)]
    for (const line of bill.lines) {
      const qty = baseQty(line)
      // Gifts share a discount alike.
      const part = subtotal > 0 ? lineAmount(line) / subtotal : 1 / bill.lines.length
      yield {
        item: line.item,
        name: line.name,
        qty,
        sale: whole * part,
        cost: qty * line.cost,
        shade: line.shade,
        bill,
      }
    }
  }
  for (const goods of periodReturns(books, range)) yield* returnedGoods(books, goods)
}

/** What was sold of one item. */
interface ItemSale {
  /** missing when it has been deleted */
  item?: StockItem
  name: string
  /** in base units */
  qty: number
  sale: number
  profit: number
}

/** By item, the largest sale first. */
export function itemSale(books: TradeStore, range: DateRange): ItemSale[] {
  const byItem = new Map<string, ItemSale>()
  for (const { item, name, qty, sale, cost } of soldGoods(books, range)) {
    let sold = byItem.get(item)
    if (!sold) {
      sold = { item: books.items.get(item), name, qty: 0, sale: 0, profit: 0 }
      byItem.set(item, sold)
    }
    sold.qty += qty
    sold.sale += sale
    sold.profit += sale - cost
  }
  return [...byItem.values()].sort((a, b) => b.sale - a.sale)
}

/** Adds the items' sales up by what they have in common, the largest first. */
export function saleBy<Key>(sold: readonly ItemSale[], keyOf: (item?: StockItem) => Key) {
  return [...Map.groupBy(sold, ({ item }) => keyOf(item))]
    .map(([key, group]) => ({
      key,
      sale: group.reduce((sum, { sale }) => sum + sale, 0),
      profit: group.reduce((sum, { profit }) => sum + profit, 0),
    }))
    .sort((a, b) => b.sale - a.sale)
}

export const categorySale = ({ kind }: TradeStore, sold: readonly ItemSale[]) =>
  saleBy(sold, (item) => categoryOf(kind, item?.cat ?? ''))
