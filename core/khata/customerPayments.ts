import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { onlyOnce } from '../database/outbox.ts'
import { type Refused, refuse } from '../database/refusal.ts'
import type { Tx } from '../database/Tx.ts'
import { roundMoney } from '../formats/rounding.ts'
import { customerOf, recordCustomerPayment } from './customerWrites.ts'
import { customers } from './party.ts'
import { type CustomerPayment, customerPayments } from './partyPayment.ts'
import { sharesOfPlans } from './planPayments.ts'

interface CustomerPaymentInput {
  /** made by the page before the user presses, so that the same press twice stores one payment */
  uid: string
  customerId: number
  /** negative when money is paid back */
  amount: number
  /** of another day; now without it */
  at?: number
  method?: string
  note: string
}

/** Udhaar wasooli: the payment is written down and taken off what the customer owes. */
export function receiveCustomerPayment(tx: Tx, input: CustomerPaymentInput): CustomerPayment | Refused {
  const uid = `rp_${input.uid}`
  const stored = tx.getDoc('offers', uid)
  if (stored) return customerPayments.read(stored)
  const amount = roundMoney(input.amount)
  if (amount === 0) refuse('Raqam likhein')
  if (!tx.get(customers, input.customerId)) refuse('Ye customer ab list mein nahi.')
  const customer = recordCustomerPayment(tx, input.customerId, amount)!
  const party = { customerUid: customer.uid, customerName: customer.name }
  const plans = sharesOfPlans(tx, customer, amount)
  const { method, note } = input
  const at = input.at || tx.now
  const payment = { ...party, amount, at, method, note: note.trim(), ...(plans.length > 0 && { plans }) }
  upsertDoc(tx, customerPayments.write(payment, uid))
  return liveDoc(tx, customerPayments, uid)!
}

/** The payment is taken back: the customer owes it again. */
export function deleteCustomerPayment(tx: Tx, uid: string): void {
  const payment = liveDoc(tx, customerPayments, uid)
  if (!payment) return
  onlyOnce(tx, payment, `${payment.customerName}: wasooli delete`, payment.amount)
  const customer = customerOf(tx, payment.customerUid, payment.customerName)
  if (customer) recordCustomerPayment(tx, customer.id, -payment.amount)
  upsertDoc(tx, customerPayments.write({ deleted: true }, uid))
}
