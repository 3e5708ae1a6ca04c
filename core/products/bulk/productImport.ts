import type { Product } from '../product.ts'
import { withSaleRate } from '../productRates.ts'

/** One product of a price list. What its file does not say is left out, so that the shop keeps its own. */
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

/** A row with the product of the shop that it means. */
export interface MatchedImportRow {
  row: ProductImportRow
  productId?: number
}

/** Finds each row's product by its barcode, else by its name. */
export function matchImportRows(rows: readonly ProductImportRow[], products: readonly Product[]): MatchedImportRow[] {
  const byBarcode = new Map<string, number>()
  const byName = new Map<string, number>()
  for (const { id, barcode, name } of products.toReversed()) {
    if (barcode.trim()) byBarcode.set(barcode.trim(), id)
    byName.set(name.trim().toLowerCase(), id)
  }
  return rows.map((row) => ({
    row,
    productId: byBarcode.get(row.barcode?.trim() ?? '') ?? byName.get(row.name.trim().toLowerCase()),
  }))
}

/** What a row says of a product that the shop has. */
export function importedFields(row: ProductImportRow, stored: Product): Partial<Product> {
  const { category, unit, expiryDate, purchasePrice = 0, wholesalePrice = 0, lowStockAlert = 0 } = row
  return {
    ...withSaleRate(stored, row.salePrice),
    ...(wholesalePrice > 0 && { wholesalePrice }),
    ...(purchasePrice > 0 && { purchasePrice }),
    ...(lowStockAlert > 0 && { lowStockAlert }),
    ...(category && { category }),
    ...(unit && { unit }),
    ...(expiryDate && { expiryDate }),
  }
}
