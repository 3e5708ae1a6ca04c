import { roundMoney } from '#core/formats/rounding.ts'
import type { TradeStore } from '../BooksStore.ts'
import type { StockItem } from '../items/item.ts'

/** The purchase that a rate is for, and its supplier; both may be empty. */
interface Own {
  uid?: string
  sup: string
}

/**
 * What so many base units of an item cost when they were last bought from this purchase's supplier, else from anyone.
 * A purchase is never compared with itself.
 */
export function lastPurchaseRate(books: TradeStore, item: string, factor: number, own: Own) {
  const earlier = books.purchases.where('item', item).flatMap(({ uid, date, sup, lines }) => {
    const line = uid !== own.uid && lines.find((line) => line.item === item && line.qty > 0 && line.rate > 0)
    if (!line) return []
    return { rate: roundMoney((line.rate / line.f) * factor), date, sup, isSameSupplier: sup !== '' && sup === own.sup }
  })
  return earlier.find(({ isSameSupplier }) => isSameSupplier) ?? earlier.at(0)
}

/** What a supplier asks for so many base units, as far as it is known. Freight and labour are in an item's cost, and not in this. */
export const supplierRate = (books: TradeStore, { uid, cost }: StockItem, factor: number, own: Own): number =>
  lastPurchaseRate(books, uid, factor, own)?.rate ?? roundMoney(cost * factor)
