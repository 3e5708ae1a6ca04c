import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { nameKeySql } from '../database/recordTable.ts'
import { refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { purchaseLineOf } from '../purchases/purchaseBill.ts'
import { type PurchaseInput, savePurchaseBill } from '../purchases/purchaseWrites.ts'
import { saveProductExtras, saveProductPacks } from './packsAndExtras.ts'
import { type Product, products } from './product.ts'
import type { ProductExtras } from './productExtras.ts'
import type { ProductPack } from './productPack.ts'
import { addProduct, generateBarcode, productWithBarcode, refuseTakenBarcode, updateProduct } from './productWrites.ts'
import { garmentVariants, variantName } from './variants.ts'

/**
 * Adds a product, or changes the stored one with its id; one without a barcode gets one. `stockChange` is what the
 * user added to the stock that the form showed: the stock of a stored product is never written over.
 */
function saveProduct(tx: Tx, product: Partial<Product>, stockChange = 0): Product | undefined {
  const { id, uid, stockQuantity, createdAt: _createdAt, updatedAt: _updatedAt, ...edited } = product
  if (edited.barcode !== undefined || !id) edited.barcode = edited.barcode?.trim() || generateBarcode(tx)
  if (id) return updateProduct(tx, id, edited, stockChange)
  const stored = uid ? tx.find(products, 'uid', uid) : undefined
  return stored ?? addProduct(tx, { ...edited, uid, stockQuantity })
}

/** What a product's form holds when it is saved. */
export interface ProductEntry {
  /** with its id: only what the user has changed of it */
  product: Partial<Product>
  /** what the user added to the stock that the form showed */
  stockChange?: number
  /** the carton; null takes it away */
  pack?: Omit<ProductPack, 'productUid'> | null
  extras?: Partial<ProductExtras>
  /** the stock of a new product was bought just now */
  purchase?: Pick<PurchaseInput, 'uid' | 'supplierName' | 'ref' | 'paid' | 'method'>
}

/** A product with its carton, its extra fields and the bill it came with: all of it or nothing. */
export function saveProductEntry(tx: Tx, entry: ProductEntry): Product {
  const { product, purchase } = entry
  const known = productWithBarcode(tx, product.barcode)
  if (known && known.id !== product.id && known.uid !== product.uid) refuseTakenBarcode(known.name)
  const quantity = product.stockQuantity ?? 0
  const saved =
    saveProduct(tx, purchase ? { ...product, stockQuantity: 0 } : product, entry.stockChange) ??
    refuse('Ye product ab list mein nahi.')
  if (product.id && product.name !== undefined) takeColour(tx, saved)
  if (entry.pack !== undefined) saveProductPacks(tx, saved.uid, entry.pack ?? undefined)
  if (entry.extras) saveProductExtras(tx, saved.uid, entry.extras)
  if (!purchase) return saved
  savePurchaseBill(tx, { ...purchase, lines: [purchaseLineOf(saved, quantity, saved.purchasePrice)] })
  return tx.get(products, saved.id)!
}

/** The name of a garment is made of its article, colour and size. Here its colour can be corrected; tags and reports follow. */
function takeColour(tx: Tx, { uid, name }: Product): void {
  const variant = liveDoc(tx, garmentVariants, uid)
  if (!variant || name === variantName(variant.article, variant.color, variant.size)) return
  const [before, after] = [`${variant.article} - `, ` - ${variant.size}`]
  const color = name.slice(before.length, -after.length).trim()
  if (!color || name !== variantName(variant.article, color, variant.size))
    refuse('Yahan sirf color badal sakta hai. Naam "Articles" mein badlein.')
  // two of one colour and size could not be told apart
  const isCalled = `${nameKeySql('name')} = ${nameKeySql('?')}`
  if (tx.query(`SELECT uid FROM products WHERE uid <> ? AND ${isCalled}`, uid, name).length > 0)
    refuse(`${name} pehle se hai.`)
  upsertDoc(tx, garmentVariants.write({ color }, uid))
}
