import type { Supplier } from '#core/khata/party.ts'
import { type PurchaseLine, purchaseBills, purchaseTotal } from '#core/purchases/purchaseBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { agreesToSecondBill } from '#editions/shared/questions/agreesToSecondBill.ts'
import { agreesToSameAmount } from './agreesToSameAmount.ts'
import { agreesToSamePhones } from './agreesToSamePhones.ts'

interface TypedBill {
  uid: string
  supplier: Supplier | undefined
  /** the supplier's own number; some forms have it in the note */
  billNo: string
  lines: readonly PurchaseLine[]
}

/**
 * Asks before goods come in a second time with one bill of their supplier. A long bill may be typed in parts, which have no
 * goods in common.
 */
export async function agreesToSameGoods(shop: ShopController, typed: TypedBill): Promise<boolean> {
  const { uid, supplier, billNo, lines } = typed
  if (!supplier) return true
  const goods = new Set(lines.map(({ u }) => u))
  if (!(await agreesToSamePhones(shop, { goods: [...goods], supplierUid: supplier.uid }, 'imei'))) return false
  const total = purchaseTotal(lines)
  if (!(await agreesToSameAmount(shop, supplier, total, true))) return false
  const earlier = shop.docs
    .of(purchaseBills)
    .rows.filter((bill) => bill.kind === 'bill' && bill.supplierUid === supplier.uid)
    .filter((bill) => bill.lines.some(({ u }) => goods.has(u)))
    .map(({ uid, ref, note, at, total }) => ({ uid, billNo: ref || note, date: at, total }))
  const bill = { uid: purchaseBills.keyOf(uid), billNo: billNo.trim(), date: 0, total }
  return agreesToSecondBill(earlier, bill, ({ total }: { total: number }) => total)
}
