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

/**
 * Finds each row's product by its barcode, else by its name. A small and a large packet may have one name: a product that
 * another row means by another barcode is passed over.
 */
export function matchImportRows<Row extends ProductImportRow>(
  rows: readonly Row[],
  products: readonly Product[],
): MatchedImportRow<Row>[] {
  const byName = Map.groupBy(products, ({ name }) => nameKey(name))
  const byBarcode = new Map(products.toReversed().map(({ id, barcode }) => [barcode.trim(), id]))
  byBarcode.delete('')
  const barcodeOf = ({ barcode = '' }: Row) => barcode.trim()
  /** by which barcode the file means a product */
  const meant = new Map<number, string>()
  for (const row of rows) {
    const id = byBarcode.get(barcodeOf(row))
    if (id) meant.set(id, barcodeOf(row))
  }
  return rows.map((row) => {
    const barcode = barcodeOf(row)
    const known = byBarcode.get(barcode)
    if (known) return { row, productId: known }
    const product = byName.get(nameKey(row.name))?.find(({ id }) => !barcode || (meant.get(id) ?? barcode) === barcode)
    if (product && barcode) meant.set(product.id, barcode)
    return { row, productId: product?.id }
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
