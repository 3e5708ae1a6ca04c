import { roundMoney } from '#core/formats/rounding.ts'
import type { TradeStore } from '#editions/shopTemplate/BooksStore.ts'

/**
 * What so many base units of an item cost when they were last bought from this purchase's supplier, else from anyone.
 * A purchase is never compared with itself.
 */
export function lastPurchaseRate(books: TradeStore, item: string, factor: number, own: { uid: string; sup: string }) {
  const earlier = books.purchases.where('item', item).flatMap(({ uid, date, sup, lines }) => {
    const line = uid !== own.uid && lines.find((line) => line.item === item && line.qty > 0 && line.rate > 0)
    if (!line) return []
    return { rate: roundMoney((line.rate / line.f) * factor), date, sup, isSameSupplier: sup !== '' && sup === own.sup }
  })
  return earlier.find(({ isSameSupplier }) => isSameSupplier) ?? earlier.at(0)
}
