import type { Tx } from '../database/Tx.ts'
import { products } from '../products/product.ts'
import type { ShopController } from '../shop/ShopController.ts'

const wanted = 12

/** The products that sold most since a time, most first; returned bills do not count. */
export function topSellers(tx: Tx, since: number): number[] {
  const sold = tx.query<{ productId: number }>(
    `SELECT item.productId FROM sales AS sale JOIN sale_items AS item ON item.saleId = sale.id
     WHERE sale.timestamp >= ? AND sale.isReturned = 0 AND item.productId > 0
     GROUP BY item.productId ORDER BY SUM(item.quantity) DESC, item.productId`,
    since,
  )
  // Only the top rows are looked up: checking every product sold in a month would be too slow.
  const best: number[] = []
  for (const { productId } of sold) {
    if (tx.get(products, productId)) best.push(productId)
    if (best.length === wanted) break
  }
  return best
}

const day = 24 * 60 * 60 * 1000
/** Cached, since a single sale hardly changes a month's top sellers. */
const staysFresh = 10 * 60 * 1000

const known = new WeakMap<ShopController, { askedAt: number; sales: ShopController['sales']; ids: readonly number[] }>()

/** The products that sold most in the last 30 days; none until the database has answered for the first time. */
export function topSellerIds(shop: ShopController): readonly number[] {
  const now = Date.now()
  const last = known.get(shop)
  const { sales } = shop
  // while the list has free places, any sale may add to it
  const mayGrow = last && last.ids.length < wanted && last.sales !== sales
  if (last && !mayGrow && now - last.askedAt < staysFresh) return last.ids
  const ids = last?.ids ?? []
  known.set(shop, { askedAt: now, sales, ids })
  void shop.db.topSellers(now - 30 * day).then((ids) => {
    known.set(shop, { askedAt: now, sales, ids })
    shop.changed()
  })
  return ids
}
