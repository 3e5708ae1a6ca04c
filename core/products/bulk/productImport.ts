import { nameKey, withBarcode, withoutZeros } from '../../formats/texts.ts'
import { floatError } from '../../formats/tolerances.ts'
import type { Product } from '../product.ts'
import { withSaleRate } from '../productRates.ts'

/** One product of a price list. Fields missing from the file are left out, so the stored values stay. */
export interface ProductImportRow {
  name: string
  salePrice: number
  category?: string
  barcode?: string
  unit?: string
  expiryDate?: string
  purchasePrice?: number
  wholesalePrice?: number
  stock?: number
  lowStockAlert?: number
}

/** An imported row with the existing product that it matches. */
export interface MatchedImportRow<Row = ProductImportRow> {
  row: Row
  productId?: number
}

/** Where a list has no barcode, some write "-", 0 or "nil". */
export const barcodeOf = ({ barcode = '' }: { barcode?: string }): string =>
  /[1-9a-z]/i.test(barcode) && !/^\s*(n\/?a|nil|none|null|no|nahi)\s*$/i.test(barcode) ? barcode.trim() : ''

interface Priced {
  salePrice: number
}

const cheapestFirst = (a: Priced, b: Priced) => a.salePrice - b.salePrice

/** Pairs off two sorted lists, all of the shorter one and in their order, so that the prices differ least in sum. */
function nearestInOrder<A extends Priced, B extends Priced>(some: readonly A[], others: readonly B[]): [A, B][] {
  if (some.length > others.length) return nearestInOrder(others, some).map(([other, one]) => [one, other])
  interface Way {
    cost: number
    pairs?: { pair: [A, B]; before: Way }
  }
  // the best way that has passed over at most so many of the others
  let ways: Way[] = Array.from({ length: others.length - some.length + 1 }, () => ({ cost: 0 }))
  for (const [at, one] of some.entries()) {
    let best: Way = { cost: Number.POSITIVE_INFINITY }
    ways = ways.map((before, passed) => {
      const other = others[at + passed]
      const cost = before.cost + Math.abs(one.salePrice - other.salePrice)
      if (cost < best.cost) best = { cost, pairs: { pair: [one, other], before } }
      return best
    })
  }
  const pairs: [A, B][] = []
  for (let way = ways.at(-1); way?.pairs; way = way.pairs.before) pairs.push(way.pairs.pair)
  return pairs
}

/**
 * Finds each row's product by its barcode, else by its name. What stands at several rows is no barcode, unless they repeat
 * one name that the shop does not know. Of packets with one name those belong together whose prices are nearest, and the small one
 * stays the cheaper one.
 */
export function matchImportRows<Row extends ProductImportRow>(
  rows: readonly Row[],
  products: readonly Product[],
): MatchedImportRow<Row>[] {
  const byBarcode = Map.groupBy(products, barcodeOf)
  const found = new Map<Row, Product>()
  const known = new Set(products.map(({ name }) => nameKey(name)))
  for (const alike of Map.groupBy(rows, (row) => withoutZeros(barcodeOf(row))).values()) {
    const [product] = withBarcode(barcodeOf(alike[0]), (barcode) => byBarcode.get(barcode) ?? [])
    const [name, ...others] = new Set(alike.map((row) => nameKey(row.name)))
    const isMeant = alike.length === 1 || (others.length === 0 && !known.has(name))
    if (product && isMeant) for (const row of alike) found.set(row, product)
  }
  const taken = new Set(found.values())
  const free = products.filter((product) => !taken.has(product)).toSorted(cheapestFirst)
  const byName = Map.groupBy(free, ({ name }) => nameKey(name))
  const others = rows.filter((row) => !found.has(row)).toSorted(cheapestFirst)
  for (const [name, ofName] of Map.groupBy(others, (row) => nameKey(row.name))) {
    const pairs = nearestInOrder(ofName, byName.get(name) ?? [])
    for (const [row, product] of pairs) found.set(row, product)
    // a list may name one packet twice
    const byPrice = new Map(pairs.map(([{ salePrice }, product]) => [salePrice, product]))
    for (const row of ofName) {
      const same = byPrice.get(row.salePrice)
      if (same && !found.has(row)) found.set(row, same)
    }
  }
  return rows.map((row) => ({ row, productId: found.get(row)?.id }))
}

/** The fields that an imported row changes in an existing product. */
export function importedFields(row: ProductImportRow, stored: Product): Partial<Product> {
  const { category, unit, expiryDate, purchasePrice = 0, wholesalePrice = 0, lowStockAlert = 0 } = row
  const { salePrice } = row
  return {
    ...withSaleRate(stored, salePrice),
    ...(wholesalePrice > 0 && { wholesalePrice }),
    ...(purchasePrice > 0 && { purchasePrice }),
    ...(lowStockAlert > 0 && { lowStockAlert }),
    ...(category && { category }),
    ...(unit && { unit }),
    ...(expiryDate && { expiryDate }),
  }
}

/** What a price list replaces in products that the shop has, besides their rates. */
export interface ImportReplaces {
  stock?: boolean
  /** where a product has only a number of the shop's own, which may stand on printed stickers */
  barcode?: boolean
}

/** The list's barcode for a product that has a number like those of `generateBarcode`. */
export const replacingBarcode = ({ barcode = '' }: ProductImportRow, stored: Product): string | undefined =>
  /^2\d{12}$/.test(stored.barcode) && /[1-9]/.test(barcode) ? barcode.trim() : undefined

/** Whether the fields say something new. An export has only three decimals, so rates count as the same within those. */
export const changesProduct = (fields: Partial<Product>, stored: Product): boolean =>
  Object.entries(fields).some(([key, value]) => {
    const old = stored[key as keyof Product]
    return typeof value === 'number' ? Math.abs(value - Number(old)) >= floatError : value !== old
  })
