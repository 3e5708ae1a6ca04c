import type { Tx } from '../../database/Tx.ts'
import { quantityText } from '../../formats/numberText.ts'
import { roundTo3Decimals } from '../../formats/rounding.ts'
import { type Product, products } from '../product.ts'
import { adjustStock } from '../productWrites.ts'

/** What somebody counted, with what the program knew at that moment. */
export interface ProductCount {
  counted: number
  /** the stock, and what earlier counts had corrected in it */
  stock: number
  corrected: number
}

/** What lay on the shelf when it was counted, beside what should have lain there; less what others have corrected since. */
export const countDifference = (
  { counted, stock, corrected }: ProductCount,
  product: Pick<Product, 'corrected'>,
): number => roundTo3Decimals(counted - stock - (product.corrected - corrected))

/**
 * Corrects the stock by what was found missing or too much. What was sold or bought since the count stays so. It takes a
 * slice of the products, skips those deleted meanwhile, and gives how many it changed.
 */
export function applyStockCount(
  tx: Tx,
  counts: readonly (readonly [productId: number, count: ProductCount])[],
): number {
  const changed = counts.filter(([productId, count]) => {
    const product = tx.get(products, productId)
    const difference = product ? countDifference(count, product) : 0
    if (!product || difference === 0) return false
    const note = `Stock ginti (pehle ${quantityText(product.stockQuantity)}, gina ${quantityText(count.counted)})`
    adjustStock(tx, productId, difference, note, 'COUNT')
    return true
  })
  return changed.length
}
