import type { TradeStore } from '../BooksStore.ts'
import type { StockItem } from './item.ts'
import { itemsByCode } from './itemSearch.ts'

/** Hands over the first item that a scanned code means. False when none has it. */
export function takeScannedItem(books: TradeStore, code: string, take: (item: StockItem) => unknown): boolean {
  const [item] = itemsByCode(books, code)
  if (item) take(item)
  return item !== undefined
}
