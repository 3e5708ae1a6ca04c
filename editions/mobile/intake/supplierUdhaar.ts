import { refuse } from '#core/database/refusal.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { isOverpaid } from '#core/formats/tolerances.ts'
import { partyCalled } from '#core/khata/partyCalled.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { supplierPaidTooMuch } from '#editions/shared/questions/paidTooMuch.ts'
import { askNewlyPaid } from '#generalStore/purchases/askNewlyPaid.ts'
import { sameAmount } from '#generalStore/purchases/sameAmount.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { doubted } from '#kit/overlays/doubted.tsx'

/** What is typed about a purchase from a supplier. */
export interface SupplierPayment {
  supplier: string
  /** false or none for phones that the shop had before */
  isPurchase: boolean | undefined
  /** `all`, `udhaar` or `part` */
  payment: string
  /** counts for `part` */
  paidNow: string
}

export const paidNowLabel = 'Abhi kitne diye'

/** What phones of this price add to their supplier's khata. */
export function supplierUdhaarOf({ isPurchase, payment, paidNow }: SupplierPayment, price: number): number {
  if (!isPurchase || payment === 'all') return 0
  return Math.max(0, price - (payment === 'part' ? numberIn(paidNow) : 0))
}

/** Stops a save that would put money in no khata. */
export function checkSupplierPayment(typed: SupplierPayment, price: number): void {
  const isPart = typed.isPurchase && typed.payment === 'part'
  if (isPart && price > 0 && isOverpaid(numberIn(typed.paidNow), price))
    refuse(supplierPaidTooMuch(price), paidNowLabel)
  if (supplierUdhaarOf(typed, price) > 0 && !typed.supplier.trim()) refuse('Udhaar ke liye supplier ka naam likhein.')
}

/** The same, once the user has said what of it was paid or written down before. Nothing when he went back. */
export async function askSupplierUdhaar(
  shop: ShopController,
  typed: SupplierPayment,
  price: number,
): Promise<number | undefined> {
  const udhaar = supplierUdhaarOf(typed, price)
  const supplier = typed.isPurchase && partyCalled(shop.suppliers.rows, typed.supplier)
  if (!supplier) return udhaar
  if (await doubted(sameAmount(shop, supplier, price, true))) return undefined
  const paid = await askNewlyPaid(supplier, price, price - udhaar)
  return paid === undefined ? undefined : roundMoney(price - paid)
}
