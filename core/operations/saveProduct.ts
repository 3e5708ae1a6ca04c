import { generateBarcode } from '../database/generateBarcode.ts'
import { addProduct, updateProduct } from '../database/products.ts'
import type { Tx } from '../database/Tx.ts'
import { type Product, products } from '../records/product.ts'

/**
 * Adds a product, or changes the stored one with its id; one without a barcode gets one. `stockChange` is what the
 * user added to the stock that the form showed: the stock of a stored product is never written over.
 */
export function saveProduct(tx: Tx, product: Partial<Product>, stockChange = 0): Product | undefined {
  const { id, uid, stockQuantity, createdAt: _createdAt, updatedAt: _updatedAt, ...edited } = product
  if (edited.barcode !== undefined || !id) edited.barcode = edited.barcode?.trim() || generateBarcode(tx)
  if (id) return updateProduct(tx, id, edited, stockChange)
  const stored = uid ? tx.find(products, 'uid', uid) : undefined
  return stored ?? addProduct(tx, { ...edited, uid, stockQuantity })
}
