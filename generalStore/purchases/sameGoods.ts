import type { Supplier } from '#core/khata/party.ts'
import { type PurchaseLine, purchaseBills, purchaseTotal } from '#core/purchases/purchaseBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { secondBill } from '#editions/shared/doubts/secondBill.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { sameAmount } from './sameAmount.ts'
import { samePhones } from './samePhones.ts'

interface TypedBill {
  uid: string
  supplier: Supplier | undefined
  /** the supplier's own number; some forms have it in the note */
  billNo: string
  lines: readonly PurchaseLine[]
}

/**
 * Goods come in a second time with one bill of their supplier. A long bill may be typed in parts, which have no goods in
 * common.
 */
export function sameGoods(shop: ShopController, typed: TypedBill): (Doubt | undefined)[] {
  const { uid, supplier, billNo, lines } = typed
  if (!supplier) return []
  const goods = new Set(lines.map(({ u }) => u))
  const total = purchaseTotal(lines)
  const earlier = shop.docs
    .of(purchaseBills)
    .rows.filter((bill) => bill.kind === 'bill' && bill.supplierUid === supplier.uid)
    .filter((bill) => bill.lines.some(({ u }) => goods.has(u)))
    .map(({ uid, ref, note, at, total }) => ({ uid, billNo: ref || note, date: at, total }))
  const bill = { uid: purchaseBills.keyOf(uid), billNo: billNo.trim(), date: 0, total }
  return [
    samePhones(shop, { goods: [...goods], supplierUid: supplier.uid }, 'imei'),
    sameAmount(shop, supplier, total, true),
    secondBill(earlier, bill, ({ total }: { total: number }) => total),
  ]
}
