import { quantityText } from '#core/formats/numberText.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { TradeStore } from '../BooksStore.ts'
import type { StockItem } from '../items/item.ts'
import type { Place } from './stockMove.ts'

// Quantities are in base units and may be below 0.

export const godamQty = (books: TradeStore, id: string): number => books.shop.tallies.get(books.accounts.godam, id)

export const shopFloorQty = (books: TradeStore, id: string): number => books.shop.tallies.get(books.accounts.vodevu, id)

export const qtyAt = (books: TradeStore, id: string, place: Place): number =>
  (place === 'godam' ? godamQty : shopFloorQty)(books, id)

export const totalQty = (books: TradeStore, id: string): number =>
  roundTo3Decimals(godamQty(books, id) + shopFloorQty(books, id))

/** The stock in one place, or in both, as a column of a table. */
export const stockText = (books: TradeStore, qtyOf: typeof totalQty) => (item: StockItem) =>
  quantityText(qtyOf(books, item.uid), item.base)

export const isShort = (books: TradeStore, item: StockItem): boolean =>
  item.min > 0 && totalQty(books, item.uid) <= item.min

export const shortStockItems = (books: TradeStore): StockItem[] =>
  books.items.rows.filter((item) => isShort(books, item))

/** What the stock of an item is worth. Stock below 0 is worth nothing. */
export const itemValue = (books: TradeStore, item: StockItem, at: 'cost' | 'retail' = 'cost'): number =>
  Math.max(totalQty(books, item.uid), 0) * item[at]

export const stockValue = (books: TradeStore, at: 'cost' | 'retail'): number =>
  sumOf(books.items.rows, (item) => itemValue(books, item, at))

/** 0 for an item that was never sold. */
export const lastSaleDate = (books: TradeStore, id: string): number =>
  books.bills.where('item', id).find((bill) => !bill.cancelled)?.date ?? 0

/** The items in stock that have not been sold for so many days. */
export function deadStock(books: TradeStore, days: number, now = Date.now()): StockItem[] {
  const cutOff = now - days * dayLength
  return books.items.rows.filter(
    (item) => totalQty(books, item.uid) > 0 && (lastSaleDate(books, item.uid) || item.createdAt) < cutOff,
  )
}
