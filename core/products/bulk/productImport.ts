import { nameKey } from '../../formats/texts.ts'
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

/** Where a list has no barcode, some write "-" or 0. */
export const barcodeOf = ({ barcode = '' }: { barcode?: string }): string =>
  /[1-9a-z]/i.test(barcode) ? barcode.trim() : ''

const cheapestFirst = (a: { salePrice: number }, b: { salePrice: number }) => a.salePrice - b.salePrice

/** Whether a list names one product twice. Without a barcode another price means another packet. */
const isRepeated = (row: ProductImportRow, before?: ProductImportRow) =>
  before !== undefined &&
  barcodeOf(row) === barcodeOf(before) &&
  (barcodeOf(row) !== '' || row.salePrice === before.salePrice)

/**
 * Finds each row's product by its barcode, else by its name. A small and a large packet may have one name: a product that
 * another row means is passed over, and the small one stays the cheaper one. Where the list has fewer or more of them than the
 * shop, those belong together whose prices are nearest. A barcode of several rows, such as "nil", names only the product that
 * has its row's name, too.
 */
export function matchImportRows<Row extends ProductImportRow>(
  rows: readonly Row[],
  products: readonly Product[],
): MatchedImportRow<Row>[] {
  const byName = Map.groupBy(products.toSorted(cheapestFirst), ({ name }) => nameKey(name))
  const byBarcode = new Map(products.toReversed().map((product) => [barcodeOf(product), product]))
  byBarcode.delete('')
  const hasNameOf = (row: Row, { name }: Product) => nameKey(name) === nameKey(row.name)
  /** the row that means a product */
  const meant = new Map<number, Row>()
  const meantByBoth = new Set<Product>()
  for (const row of rows) {
    const product = byBarcode.get(barcodeOf(row))
    if (product) meant.set(product.id, row)
    if (product && hasNameOf(row, product)) meantByBoth.add(product)
  }
  const found = new Map<Row, number>()
  for (const row of rows) {
    const known = byBarcode.get(barcodeOf(row))
    if (known && (!meantByBoth.has(known) || hasNameOf(row, known))) found.set(row, known.id)
  }
  const others = rows.filter((row) => !found.has(row)).toSorted(cheapestFirst)
  for (const [name, ofName] of Map.groupBy(others, (row) => nameKey(row.name))) {
    const alike = byName.get(name) ?? []
    for (const [at, row] of ofName.entries()) {
      const free = alike.filter(({ id }) => !meant.has(id))
      // the dearest are for the rows that follow
      const mayBe = free.slice(0, Math.max(free.length - ofName.length + at + 1, 1))
      const distance = (product: Product, to = row) => Math.abs(product.salePrice - to.salePrice)
      const nearest = mayBe.toSorted((a, b) => distance(a) - distance(b)).at(0)
      // with more rows than products the next one may mean it, and this one is new
      const hasMore = ofName.length - at > free.length
      const isNew = hasMore && nearest && distance(nearest, ofName[at + 1]) < distance(nearest)
      const product = (!isNew && nearest) || alike.find(({ id }) => isRepeated(row, meant.get(id)))
      if (!product) continue
      meant.set(product.id, row)
      found.set(row, product.id)
    }
  }
  return rows.map((row) => ({ row, productId: found.get(row) }))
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
