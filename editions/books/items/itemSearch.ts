import { memoize } from '../../../core/shop/memoize.ts'
import type { TradeKind } from '../BooksKind.ts'
import type { TradeStore } from '../BooksStore.ts'
import { categoryOf, displayName, type StockItem } from './item.ts'

/** A number without the blanks, dashes and dots that everybody writes differently. */
const plainNumber = (text: string) => text.toLowerCase().replace(/[\s\-_./]/g, '')

/** Shorter texts stand in too many numbers. */
const shortestNumber = 3

/** What the search compares, made once for each version of an item. */
const searchKeys = memoize((kind: TradeKind) =>
  memoize((item: StockItem) => ({
    name: displayName(item).toLowerCase(),
    text: [
      displayName(item),
      item.brand,
      item.barcode,
      item.group,
      item.rack,
      kind.searchText(item),
      categoryOf(kind, item.cat).label,
    ]
      .join(' ')
      .toLowerCase(),
    barcode: plainNumber(item.barcode),
    // between blanks, which no plain number contains
    numbers: ` ${kind.itemNumbers(item).map(plainNumber).join(' ')} `,
  })),
)

/** Makes the test of a search: 0 for an item found by its number, 1 when its name begins so, 2 by its words, else -1. */
function searchRank(kind: TradeKind, typed: string): (item: StockItem) => number {
  const text = typed.trim().toLowerCase()
  const words = text.split(/\s+/)
  const number = plainNumber(text)
  const keysOf = searchKeys(kind)
  return (item) => {
    const keys = keysOf(item)
    const byNumber = number.length >= shortestNumber && (keys.barcode === number || keys.numbers.includes(number))
    if (byNumber) return 0
    if (!words.every((word) => keys.text.includes(word))) return -1
    return keys.name.startsWith(text) ? 1 : 2
  }
}

export const matchesItemSearch = (kind: TradeKind, item: StockItem, text: string): boolean =>
  searchRank(kind, text)(item) >= 0

/** The items that a text finds, the best first. An empty text finds all, an empty category is every category. */
export function searchItems(books: TradeStore, text: string, category = '', limit = Infinity): StockItem[] {
  const rankOf = searchRank(books.kind, text)
  const ranks: StockItem[][] = [[], [], []]
  for (const item of books.items.rows) {
    if (category && categoryOf(books.kind, item.cat).key !== category) continue
    const found = ranks[rankOf(item)]
    if (found && found.length < limit) found.push(item)
  }
  return ranks.flat().slice(0, limit)
}

/** The item that a scanned code means: by its barcode, else by one of its own numbers. */
export function itemByCode(books: TradeStore, code: string): StockItem | undefined {
  const number = plainNumber(code)
  if (!number) return undefined
  const keysOf = searchKeys(books.kind)
  const { rows } = books.items
  return (
    rows.find((item) => keysOf(item).barcode === number) ??
    rows.find((item) => keysOf(item).numbers.includes(` ${number} `))
  )
}
