import type { Tx } from '../database/Tx.ts'

/** The products that sold most since a time, most first; returned bills do not count. */
export function topSellers(tx: Tx, since: number): number[] {
  const rows = tx.query<{ productId: number }>(
    `SELECT item.productId FROM sales AS sale
     JOIN sale_items AS item ON item.saleId = sale.id
     JOIN products AS product ON product.id = item.productId
     WHERE sale.timestamp >= ? AND sale.isReturned = 0
     GROUP BY item.productId ORDER BY SUM(item.quantity) DESC, item.productId LIMIT 12`,
    since,
  )
  return rows.map((row) => row.productId)
}
