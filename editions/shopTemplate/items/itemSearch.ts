import { memoize } from '#core/database/memoize.ts'
import { searchKey, withBarcode, withoutZeros } from '#core/formats/texts.ts'
import type { SearchedTexts } from '#kit/formats/matchesSearch.ts'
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
    item,
    category: categoryOf(kind, item.cat).key,
    name: searchKey(displayName(item)),
    text: searchKey(itemTexts(kind, item).flat().join(' ')),
    barcode: plainNumber(item.barcode),
    // between blanks, which no plain number contains; the item's own stands first, those that it replaces follow
    numbers: ` ${kind.itemNumbers(item).map(plainNumber).join(' ')} `,
  })),
)

/** By what an item is found: its own number first. */
export const itemTexts = (kind: TradeKind, item: StockItem): SearchedTexts => [
  ...kind.itemNumbers(item),
  item.barcode,
  displayName(item),
  [item.brand, item.group, item.rack, kind.searchText(item), categoryOf(kind, item.cat).label],
]

type SearchKeys = ReturnType<ReturnType<typeof searchKeys>>

/** The keys of all items in the list's order, so that a typed letter looks nothing up. */
const listKeys = memoize((kind: TradeKind) => memoize(({ rows }: TradeStore['items']) => rows.map(searchKeys(kind))))

/**
 * Makes the test of a search: 0 for the item whose own number this is, 1 when it is another of its numbers, 2 when it is a part
 * of one, 3 when its name begins so, 4 when its name has every word, 5 when the words stand elsewhere, such as in its category,
 * else -1.
 */
function searchRank(typed: string): (keys: SearchKeys) => number {
  const text = searchKey(typed)
  const words = text.split(' ')
  const number = plainNumber(typed)
  const isNumber = number.length >= shortestNumber
  const code = withoutZeros(number)
  return (keys) => {
    if (isNumber && keys.barcode.endsWith(code) && withoutZeros(keys.barcode) === code) return 0
    if (isNumber && keys.numbers.includes(number)) return numberRank(keys, number)
    for (const word of words) if (!keys.text.includes(word)) return -1
    if (keys.name.startsWith(text)) return 3
    return words.every((word) => keys.name.includes(word)) ? 4 : 5
  }
}

function numberRank({ numbers }: SearchKeys, number: string): number {
  const whole = ` ${number} `
  if (numbers.startsWith(whole)) return 0
  return numbers.includes(whole) ? 1 : 2
}

export const matchesItemSearch = (kind: TradeKind, item: StockItem, text: string): boolean =>
  searchRank(text)(searchKeys(kind)(item)) >= 0

/** The items that a text finds, the best first. An empty text finds all, an empty category is every category. */
export function searchItems({ kind, items }: TradeStore, text: string, category = '', limit = Infinity): StockItem[] {
  if (!text.trim())
    return (category ? items.rows.filter(({ cat }) => categoryOf(kind, cat).key === category) : items.rows).slice(
      0,
      limit,
    )
  const rankOf = searchRank(text)
  const ranks: StockItem[][] = [[], [], [], [], [], []]
  for (const keys of listKeys(kind)(items)) {
    const rank = !category || keys.category === category ? rankOf(keys) : -1
    if (rank >= 0 && ranks[rank].length < limit) ranks[rank].push(keys.item)
  }
  return ranks.flat().slice(0, limit)
}

/**
 * The items that a scanned code means: by the barcode, else by their own number, which their labels show, else by another of
 * their numbers. Parts of several brands may have one number.
 */
export function itemsByCode(books: TradeStore, code: string): StockItem[] {
  const all = listKeys(books.kind)(books.items)
  const found = withBarcode(plainNumber(code), (number) => {
    const having = all.filter(({ barcode, numbers }) => barcode === number || numbers.includes(` ${number} `))
    const meanings = [
      ({ barcode }: SearchKeys) => barcode === number,
      ({ numbers }: SearchKeys) => numbers.startsWith(` ${number} `),
    ]
    return meanings.map((isMeant) => having.filter(isMeant)).find(({ length }) => length > 0) ?? having
  })
  return found.map(({ item }) => item)
}
