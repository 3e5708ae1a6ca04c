import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { enqueue, onlyOnce } from '../database/outbox.ts'
import { deleteRecord, enqueueEdit } from '../database/records.ts'
import { refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { roundTo3Decimals } from '../formats/rounding.ts'
import { withBarcode } from '../formats/texts.ts'
import { repriceUnits } from '../serials/unitRates.ts'
import { type Product, products } from './product.ts'
import { type StockMove, type StockMoveType, stockMoves } from './stock/stockMove.ts'
import { garmentVariants } from './variants.ts'

type MoveDetails = Pick<StockMove, 'referenceId' | 'note' | 'unitPrice'> & { transactionType: StockMoveType }

/** Records a stock movement. */
export function addStockMove(
  tx: Tx,
  product: Pick<Product, 'id' | 'name'>,
  quantityChanged: number,
  resultingStock: number,
  details: MoveDetails,
): void {
  tx.insert(
    stockMoves,
    stockMoves.make({
      ...details,
      productId: product.id,
      productName: product.name,
      quantityChanged,
      resultingStock,
      timestamp: tx.now,
    }),
  )
}

/** Adds to the stock as it is now (a negative quantity takes); gives the product after it, none when it is gone. */
export function moveStock(tx: Tx, productId: number, quantity: number): Product | undefined {
  const product = productId ? tx.get(products, productId) : undefined
  return (
    product &&
    tx.update(products, productId, {
      stockQuantity: roundTo3Decimals(product.stockQuantity + roundTo3Decimals(quantity)),
    })
  )
}

export function addProduct(tx: Tx, product: Partial<Product>): Product {
  const stockQuantity = roundTo3Decimals(product.stockQuantity ?? 0)
  const stored = tx.insert(
    products,
    products.make({
      createdAt: tx.now,
      ...product,
      id: 0,
      uid: product.uid || tx.newUid(),
      stockQuantity,
      updatedAt: tx.now,
    }),
  )
  if (stockQuantity > 0) {
    addStockMove(tx, stored, stockQuantity, stockQuantity, {
      transactionType: 'PURCHASE',
      referenceId: `INIT_${stored.barcode}`,
      note: 'Initial stock entry',
      unitPrice: stored.purchasePrice,
    })
  }
  enqueue(tx, 'UPSERT', 'product', stored.uid, { initialStock: stockQuantity })
  return stored
}

/**
 * Stores what was edited. `stockChange` is what the user added to the stock that the form showed when it was opened,
 * so that goods sold meanwhile stay sold.
 */
export function updateProduct(
  tx: Tx,
  id: number,
  edited: Partial<Omit<Product, 'id' | 'uid' | 'stockQuantity' | 'createdAt' | 'updatedAt'>>,
  stockChange = 0,
): Product | undefined {
  const stored = tx.get(products, id)
  if (!stored) return undefined
  const uid = stored.uid || tx.newUid()
  const change = roundTo3Decimals(stockChange)
  const stockQuantity = roundTo3Decimals(stored.stockQuantity + change)
  const updated = tx.update(products, id, { ...edited, uid, stockQuantity, updatedAt: tx.now })!
  enqueueEdit(tx, products, stored, updated)
  repriceUnits(tx, stored, updated.salePrice)
  if (change !== 0) {
    addStockMove(tx, updated, change, stockQuantity, {
      transactionType: change > 0 ? 'PURCHASE' : 'ADJUSTMENT',
      referenceId: `EDIT_${tx.now}`,
      note: 'Stock edited in product form',
      unitPrice: updated.purchasePrice,
    })
    enqueue(tx, 'STOCK_DELTA', 'product', uid, { delta: change })
  }
  return updated
}

/**
 * Adds to a product's stock, or takes from it, for a reason that is written down. With `COUNT` the stock is then what
 * somebody has counted.
 */
export function adjustStock(
  tx: Tx,
  productId: number,
  quantity: number,
  note: string,
  type?: StockMoveType | 'COUNT',
): void {
  const isCount = type === 'COUNT'
  const change = roundTo3Decimals(quantity)
  const product = change === 0 ? undefined : moveStock(tx, productId, change)
  if (!product) return
  addStockMove(tx, product, change, product.stockQuantity, {
    transactionType: isCount ? 'ADJUSTMENT' : (type ?? (change > 0 ? 'PURCHASE' : 'ADJUSTMENT')),
    referenceId: `ADJ_${tx.now}`,
    note,
    unitPrice: product.purchasePrice,
  })
  if (isCount) tx.update(products, productId, { corrected: roundTo3Decimals(product.corrected + change) })
  const counted = isCount && { counted: product.stockQuantity }
  if (product.uid) enqueue(tx, 'STOCK_DELTA', 'product', product.uid, { delta: change, ...counted })
}

/** Throws away expired goods: what the user was shown, or less where some were sold meanwhile. */
export function writeOffExpired(tx: Tx, productId: number, shown: number): void {
  const product = tx.get(products, productId)
  const quantity = Math.min(shown, product?.stockQuantity ?? 0)
  if (!product || quantity <= 0) return
  onlyOnce(tx, product, `${product.name}: expired maal hataya`, quantity * product.purchasePrice)
  adjustStock(tx, productId, -quantity, 'Expired maal hataya')
  // what expires there next is thrown away by another press
  updateProduct(tx, productId, {})
}

export function deleteProduct(tx: Tx, id: number): void {
  const { uid = '', salePrice } = tx.get(products, id) ?? {}
  if (liveDoc(tx, garmentVariants, uid)) upsertDoc(tx, garmentVariants.write({ lastPrice: salePrice }, uid))
  deleteRecord(tx, products, id)
}

export const productWithBarcode = (tx: Tx, code = ''): Product | undefined =>
  withBarcode(code, (barcode) => tx.list(products, 'barcode', barcode))[0]

/** A scan finds one thing, so no two may have the same barcode. */
export const refuseTakenBarcode = (owner: string): never => refuse(`Yeh barcode pehle se "${owner}" par laga hai`)

/**
 * A barcode that no product carries: thirteen digits that every scanner reads, beginning with 2, which is kept free for
 * a shop's own numbers.
 */
export function generateBarcode(tx: Tx): string {
  for (;;) {
    const random = BigInt(`0x${tx.newUid()}`) % 10n ** 11n
    const digits = `2${String(random).padStart(11, '0')}`
    const barcode = digits + checkDigit(digits)
    if (!productWithBarcode(tx, barcode)) return barcode
  }
}

function checkDigit(digits: string): number {
  const sum = [...digits].reduce((sum, digit, place) => sum + Number(digit) * (place % 2 ? 3 : 1), 0)
  return (10 - (sum % 10)) % 10
}
