import { liveDoc } from '../../database/documents/documents.ts'
import type { Tx } from '../../database/Tx.ts'
import { isSameRate } from '../../formats/tolerances.ts'
import { saveProductExtras, saveProductPacks } from '../packsAndExtras.ts'
import { type Product, products } from '../product.ts'
import type { ProductExtras } from '../productExtras.ts'
import { type ProductPack, packs, packUid } from '../productPack.ts'
import { changeRateByPercent, type RateRounding, withSaleRate } from '../productRates.ts'
import { addProduct, generateBarcode, productWithBarcode, updateProduct } from '../productWrites.ts'
import { barcodeOf, changesProduct, importedFields, type ProductImportRow } from './productImport.ts'

// Each of these but the change of rates takes a slice of what the user asked for: a page that sends thousands of products
// at once would hold up the counter. Products deleted meanwhile are skipped; each returns how many it changed.

type RateKind = 'sale' | 'wholesale' | 'purchase'

export interface RateChange {
  rate: RateKind
  percent: number
  rounding: RateRounding
}

/** Raises or lowers one rate of many products, and of their cartons. */
export function bulkUpdatePrices(tx: Tx, productIds: readonly number[], change: RateChange): number {
  return changeEach(tx, productIds, (product) => {
    const pack = liveDoc(tx, packs, packUid(product.uid))
    if (pack && change.rate !== 'purchase') saveProductPacks(tx, product.uid, { ...pack, ...changedPack(pack, change) })
    return changedRates(product, change)
  })
}

/** A carton without a wholesale rate of its own still costs the same as at retail. */
function changedPack({ rate, wsRate }: ProductPack, change: RateChange): Partial<ProductPack> {
  const changed = (old: number) => changeRateByPercent(old, change.percent, change.rounding)
  if (change.rate === 'wholesale') return { wsRate: changed(wsRate) }
  return { rate: changed(rate), wsRate: isSameRate(wsRate, rate) ? changed(rate) : wsRate }
}

function changedRates(product: Product, { rate, percent, rounding }: RateChange): Partial<Product> {
  const changed = (old: number) => changeRateByPercent(old, percent, rounding)
  if (rate === 'purchase') return { purchasePrice: changed(product.purchasePrice) }
  if (rate === 'wholesale') return { wholesalePrice: changed(product.wholesalePrice) }
  return withSaleRate(product, changed(product.salePrice))
}

const changeEach = (tx: Tx, productIds: readonly number[], change: (product: Product) => Partial<Product>): number =>
  productIds.filter((id) => {
    const product = tx.get(products, id)
    return product && updateProduct(tx, id, change(product))
  }).length

/** The cells that were changed in the product grid; an emptied one is 0 or an empty text. */
export interface GridEdit {
  purchase?: number
  sale?: number
  wholesale?: number
  mrp?: number
  dealer?: number
  rack?: string
  brand?: string
}

/** Stores what was changed in the product grid. */
export function bulkUpdateProducts(tx: Tx, edits: readonly (readonly [productId: number, edit: GridEdit])[]): number {
  return edits.filter(([productId, edit]) => {
    const product = Object.keys(edit).length > 0 ? tx.get(products, productId) : undefined
    if (!product) return false
    const updated = updateProduct(tx, productId, editedRates(product, edit))
    if (updated) saveProductExtras(tx, updated.uid, editedExtras(edit))
    return updated
  }).length
}

/** A sale or wholesale rate is never emptied: goods without a rate would be given away. */
function editedRates(product: Product, { purchase, sale = 0, wholesale }: GridEdit): Partial<Product> {
  const salePrice = sale > 0 ? sale : product.salePrice
  const follows = wholesale === undefined && sale > 0
  return {
    ...(purchase !== undefined && { purchasePrice: Math.max(purchase, 0) }),
    ...(follows ? withSaleRate(product, sale) : { salePrice }),
    ...(wholesale !== undefined && { wholesalePrice: wholesale > 0 ? wholesale : salePrice }),
  }
}

const editedExtras = ({ mrp, dealer, rack, brand }: GridEdit): Partial<ProductExtras> =>
  Object.fromEntries(Object.entries({ mrp, dealer, rack, brand }).filter(([, value]) => value !== undefined))

export interface ImportCounts {
  added: number
  updated: number
  skipped: number
}

/** Imports rows of a price list. The stock of products that the shop has changes only when the user asks for it. */
export function importProducts(tx: Tx, rows: readonly ProductImportRow[], replacesStock: boolean): ImportCounts {
  const counts = { added: 0, updated: 0, skipped: 0 }
  for (const row of rows) {
    const stored = row.productId ? tx.get(products, row.productId) : undefined
    if (!(row.salePrice > 0)) counts.skipped++
    else if (stored) {
      updateImported(tx, stored, row, replacesStock)
      counts.updated++
    } else {
      addImported(tx, row)
      counts.added++
    }
  }
  return counts
}

function updateImported(tx: Tx, stored: Product, row: ProductImportRow, replacesStock: boolean): void {
  const stockChange = replacesStock && row.stock !== undefined ? row.stock - stored.stockQuantity : 0
  const fields = importedFields(row, stored)
  // a row that says nothing new is not sent to the other devices
  if (stockChange === 0 && !changesProduct(fields, stored)) return
  updateProduct(tx, stored.id, fields, stockChange)
}

function addImported(tx: Tx, row: ProductImportRow): void {
  const barcode = barcodeOf(row)
  const fresh = products.make({})
  addProduct(tx, {
    ...importedFields(row, fresh),
    name: row.name.trim(),
    barcode: barcode && !productWithBarcode(tx, barcode) ? barcode : generateBarcode(tx),
    stockQuantity: row.stock ?? 0,
    lowStockAlert: row.lowStockAlert ?? fresh.lowStockAlert,
  })
}
