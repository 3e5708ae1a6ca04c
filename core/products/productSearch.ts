import { memoize } from '../database/memoize.ts'
import { searchKey, withBarcode } from '../formats/texts.ts'
import type { FamilyView } from '../shop/lists/FamilyList.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { traitsOf } from '../shop/shopOptions.ts'
import type { Product } from './product.ts'
import { extras, type ProductExtras } from './productExtras.ts'

type StoredExtras = ProductExtras & { uid: string }

interface SearchIndex {
  /** none in a shop whose products have no extras */
  extras?: FamilyView<StoredExtras>
  /** the products from which the search texts were built, in list order */
  products: (Product | undefined)[]
  texts: string[]
}

const indexes = new WeakMap<ShopController, SearchIndex>()

const productsByRack = memoize((all: FamilyView<StoredExtras>) =>
  Map.groupBy(
    all.rows.filter(({ rack }) => rack !== ''),
    ({ rack }) => searchKey(rack),
  ),
)

export const productsByBarcode = ({ products }: ShopController, scanned: string): readonly Product[] =>
  withBarcode(scanned, (barcode) => products.where('barcode', barcode))

/**
 * The products that a typed text finds, at most `limit`: first those that have it as their barcode or whole name, then those
 * whose name begins with it, then those with a word that does, then the others, each part in the order of the list. Every typed
 * word must stand in one of `productTexts`; a rack is found by its whole name. An empty text finds all.
 */
export function findProducts(shop: ShopController, typed: string, limit = 60): Product[] {
  const { rows } = shop.products
  const query = searchKey(typed)
  if (query === '') return rows.slice(0, limit)
  const { texts, extras } = freshIndex(shop, rows)
  const [word, ...others] = query.split(' ')
  const parts: [Product[], Product[], Product[]] = [[], [], []]
  for (let at = 0; at < texts.length && parts[0].length < limit; at++) {
    const text = texts[at]
    if (!text.includes(word) || !others.every((other) => text.includes(other))) continue
    const part = parts[text.startsWith(query, 1) ? 0 : text.includes(` ${word}`) ? 1 : 2]
    if (part.length < limit) part.push(rows[at])
  }
  const onRack = (extras && productsByRack(extras).get(query)) ?? []
  const isNamed = ({ name }: Product) => searchKey(name) === query
  const found = new Set([...productsByBarcode(shop, typed), ...parts[0].filter(isNamed), ...parts.flat()])
  for (const { uid } of onRack) {
    const product = shop.products.byUid(uid.slice('px_'.length))
    if (product) found.add(product)
  }
  return [...found].slice(0, limit)
}

/** Rebuilds only the search texts of changed products, so that the search answers at once after a sale too. */
function freshIndex(shop: ShopController, rows: readonly Product[]): SearchIndex {
  const all = traitsOf(shop).hasFullCounter ? shop.docs.of(extras) : undefined
  let index = indexes.get(shop)
  if (!index || index.extras !== all) {
    index = { extras: all, products: [], texts: [] }
    indexes.set(shop, index)
  }
  const { products, texts } = index
  for (let at = 0; at < rows.length; at++) {
    if (products[at] === rows[at]) continue
    products[at] = rows[at]
    texts[at] = searchText(rows[at], all?.get(extras.keyOf(rows[at].uid)))
  }
  products.length = rows.length
  texts.length = rows.length
  return index
}

const textsOf = ({ name, barcode }: Product, own?: ProductExtras) =>
  own ? [name, barcode, own.urdu, [own.brand, own.design, own.season]] : [name, barcode]

/** With a blank before each word. */
const searchText = (...product: Parameters<typeof textsOf>) =>
  ` ${searchKey(
    textsOf(...product)
      .flat()
      .join(' '),
  )}`

/** By what a product is found: its name first, and in a list of its own what it shares with others. */
export const productTexts = (shop: ShopController, product: Product): (string | string[])[] =>
  textsOf(product, traitsOf(shop).hasFullCounter ? shop.docs.get(extras, extras.keyOf(product.uid)) : undefined)
