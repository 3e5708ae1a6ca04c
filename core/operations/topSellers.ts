import type { Tx } from '../database/Tx.ts'
import { products } from '../records/product.ts'

const wanted = 12

/** The products that sold most since a time, most first; returned bills do not count. */
export function topSellers(tx: Tx, since: number): number[] {
  const sold = tx.query<{ productId: number }>(
    `SELECT item.productId FROM sales AS sale JOIN sale_items AS item ON item.saleId = sale.id
     WHERE sale.timestamp >= ? AND sale.isReturned = 0 AND item.productId > 0
     GROUP BY item.productId ORDER BY SUM(item.quantity) DESC, item.productId`,
    since,
  )
  // Only the best are looked up: a month's goods are too many to ask each whether it is still there.
  const best: number[] = []
  for (const { productId } of sold) {
    if (tx.get(products, productId)) best.push(productId)
    if (best.length === wanted) break
  }
  return best
}
