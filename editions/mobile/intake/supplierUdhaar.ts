import { refuse } from '#core/database/refusal.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'

/** What is typed about a purchase from a supplier. */
export interface SupplierPayment {
  supplier: string
  /** `all`, `udhaar` or `part`; `owned` for phones that the shop had before */
  payment: string
  /** counts for `part` */
  paidNow: string
}

export const paidNowLabel = 'Abhi kitne diye'

/** What phones of this price add to their supplier's khata. */
export function supplierUdhaarOf({ payment, paidNow }: SupplierPayment, price: number): number {
  if (payment === 'udhaar') return price
  return payment === 'part' ? Math.max(0, price - numberIn(paidNow)) : 0
}

/** Stops a save that would put udhaar in no khata. */
export function checkSupplierPayment(typed: SupplierPayment, price: number): void {
  if (supplierUdhaarOf(typed, price) > 0 && !typed.supplier.trim()) refuse('Udhaar ke liye supplier ka naam likhein.')
}
