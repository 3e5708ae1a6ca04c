import { nameKey, withBarcode } from '../../formats/texts.ts'
import { floatError } from '../../formats/tolerances.ts'
import type { Product } from '../product.ts'
import { withSaleRate } from '../productRates.ts'

/** One product of a price list. Fields missing from the file are left out, so the stored values stay. */
export interface ProductImportRow {
  /** the product of the shop that it is: see `matchImportRows` */
  productId?: number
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

/** Where a list has no barcode, some write "-", 0 or "nil". */
export const barcodeOf = ({ barcode = '' }: { barcode?: string }): string =>
  /[1-9a-z]/i.test(barcode) && !/^\s*(n\/?a|nil|none|null|no|nahi)\s*$/i.test(barcode) ? barcode.trim() : ''

/**
 * Finds each row's product by its barcode, else by its name. Of two names with one barcode the product is the one that is called
 * so, else the first. Of goods with one name each row has the next, and a row that comes again has the same.
 */
export function matchImportRows<Row extends ProductImportRow>(
  rows: readonly Row[],
  products: readonly Product[],
): (Row & Pick<ProductImportRow, 'productId'>)[] {
  const byBarcode = Map.groupBy(products, barcodeOf)
  const coded = rows.map((row) => withBarcode(barcodeOf(row), (barcode) => byBarcode.get(barcode) ?? []).at(0))
  const names = new Map<Product, string>()
  for (const [at, product] of coded.entries()) {
    const name = nameKey(rows[at].name)
    if (product && (!names.has(product) || name === nameKey(product.name))) names.set(product, name)
  }
  const scanned = coded.map((product, at) =>
    product && names.get(product) === nameKey(rows[at].name) ? product : undefined,
  )
  const others = products.filter((product) => !names.has(product)).sort((a, b) => a.id - b.id)
  const byName = Map.groupBy(others, ({ name }) => nameKey(name))
  const before = new Map<string, Product | undefined>()
  return rows.map((row, at) => {
    const same = `${nameKey(row.name)} ${row.salePrice}`
    const product = scanned[at] ?? byName.get(nameKey(row.name))?.shift() ?? before.get(same)
    before.set(same, product)
    return { ...row, productId: product?.id }
  })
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

/** Whether the fields say something new. An export has only three decimals, so rates count as the same within those. */
export const changesProduct = (fields: Partial<Product>, stored: Product): boolean =>
  Object.entries(fields).some(([key, value]) => {
    const old = stored[key as keyof Product]
    return typeof value === 'number' ? Math.abs(value - Number(old)) >= floatError : value !== old
  })
