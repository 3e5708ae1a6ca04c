import { memoize } from '../database/memoize.ts'
import type { FamilyView } from '../shop/lists/FamilyList.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { type PurchaseBill, purchaseBills } from './purchaseBill.ts'

interface LastPurchase {
  supplierUid: string
  quantity: number
}

const lastPurchases = memoize((bills: FamilyView<PurchaseBill>): ReadonlyMap<string, LastPurchase> => {
  const last = new Map<string, LastPurchase>()
  for (const bill of bills.rows) {
    if (bill.kind === 'return' || !bill.supplierUid) continue
    for (const line of bill.lines) last.set(line.u, { supplierUid: bill.supplierUid, quantity: line.q })
  }
  return last
})

/** By product uid: from whom it was last bought, and how much. */
export function lastPurchaseByProduct(shop: ShopController): ReadonlyMap<string, LastPurchase> {
  shop.needHistory()
  return lastPurchases(shop.docs.of(purchaseBills))
}
