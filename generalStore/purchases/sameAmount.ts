import type { Supplier } from '#core/khata/party.ts'
import { purchaseBills, purchaseDue } from '#core/purchases/purchaseBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { billTaken } from '#editions/shared/doubts/secondBill.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'

/**
 * A supplier's bill comes into his khata with its goods, or as an amount alone. One of the same amount comes the other way,
 * too: he would be owed twice.
 */
export function sameAmount(
  shop: ShopController,
  supplier: Supplier,
  amount: number,
  hasGoods: boolean,
): Doubt | undefined {
  const since = Date.now() - 7 * dayLength
  const twin = shop.docs
    .of(purchaseBills)
    .rows.filter(({ kind }) => (hasGoods ? kind === 'amount' : kind === 'bill' || kind === 'imei'))
    .filter(({ supplierUid, at }) => supplierUid === supplier.uid && at > since)
    .find((bill) => purchaseDue(bill) > 0 && [bill.total, purchaseDue(bill)].includes(amount))
  if (!twin) return undefined
  const known = `${money(twin.total)} ka bill (${dateText(twin.at)}) ${supplier.name} ke khate mein hai.`
  const advice = hasGoods
    ? 'Ye wohi hai to pehle us bill ko delete karein, warna khata dugna ho jaye ga.'
    : 'Ye wohi hai to dobara na likhein, warna khata dugna ho jaye ga.'
  return billTaken(`${known}\n\n${advice}`)
}
