import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { onlyOnce } from '../database/outbox.ts'
import { type Refused, refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { roundMoney } from '../formats/rounding.ts'
import { storePurchaseBill, supplierOfRecord } from '../purchases/purchaseWrites.ts'
import { suppliers } from './party.ts'
import { supplierPayments } from './partyPayment.ts'
import { adjustSupplier } from './supplierWrites.ts'

interface SupplierBillInput {
  /** made by the page before the user presses, so that the same press twice stores it once */
  uid: string
  supplierId: number
  /** a bill of an amount, without goods; 0 for a payment alone */
  bill: number
  /** paid to the supplier; negative when money came back */
  payment: number
  /** of another day; now without it */
  at?: number
  method?: string
  note: string
}

/** A bill of an amount, a payment, or both at once. */
export function recordSupplierBill(tx: Tx, input: SupplierBillInput): Refused | undefined {
  const billUid = `pb_${input.uid}`
  const paymentUid = `sp_${input.uid}`
  if (tx.getDoc('offers', billUid) || tx.getDoc('offers', paymentUid)) return undefined
  const supplier = tx.get(suppliers, input.supplierId) ?? refuse('Ye supplier ab list mein nahi.')
  const total = roundMoney(input.bill)
  const amount = roundMoney(input.payment)
  if (total < 0 || (total === 0 && amount === 0)) refuse('Raqam likhein')
  if (total > 0) {
    storePurchaseBill(tx, billUid, supplier, { kind: 'amount', ref: '', lines: [], total, paid: 0, note: input.note })
  }
  if (amount !== 0) {
    const party = { supplierUid: supplier.uid, supplierName: supplier.name }
    const { method, note } = input
    upsertDoc(tx, supplierPayments.write({ ...party, amount, at: input.at || tx.now, method, note }, paymentUid))
    adjustSupplier(tx, supplier.id, -amount)
  }
  return undefined
}

/** The payment is taken back: the shop owes it again. */
export function deleteSupplierPayment(tx: Tx, uid: string): void {
  const payment = liveDoc(tx, supplierPayments, uid)
  if (!payment) return
  onlyOnce(tx, payment, `${payment.supplierName}: payment delete`, payment.amount)
  const supplier = supplierOfRecord(tx, payment)
  if (supplier) adjustSupplier(tx, supplier.id, payment.amount)
  upsertDoc(tx, supplierPayments.write({ deleted: true }, uid))
}
