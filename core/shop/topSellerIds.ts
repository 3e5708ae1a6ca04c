import type { ShopController } from './ShopController.ts'

const day = 24 * 60 * 60 * 1000
/** A single sale does not change the best of a month. */
const staysFresh = 10 * 60 * 1000

const known = new WeakMap<ShopController, { askedAt: number; ids: readonly number[] }>()

/** The products that sold most in the last 30 days; none until the database has answered for the first time. */
export function topSellerIds(shop: ShopController): readonly number[] {
  const now = Date.now()
  const last = known.get(shop)
  if (last && now - last.askedAt < staysFresh) return last.ids
  const ids = last?.ids ?? []
  known.set(shop, { askedAt: now, ids })
  void shop.db.topSellers(now - 30 * day).then((ids) => {
    known.set(shop, { askedAt: now, ids })
    shop.changed()
  })
  return ids
}
