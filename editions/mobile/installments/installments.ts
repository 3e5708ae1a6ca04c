import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { type Refused, refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { customerOf, recordCustomerPayment } from '#core/khata/customerWrites.ts'
import {
  type InstallmentPlan,
  installmentPlans,
  paymentWrite,
  withoutPaymentWrite,
} from '#core/khata/installmentPlan.ts'
import type { Customer } from '#core/khata/party.ts'
import { customerPayments } from '#core/khata/partyPayment.ts'
import { openOnPlan } from '#core/khata/planPayments.ts'
import { type Sale, saleItems, sales } from '#core/sales/sale.ts'
import { unitsOfSale } from '#core/serials/imeiUnits.ts'
import { recordOfBill } from '../sale/recordOfBill.ts'

/**
 * A monthly payment: written on the plan and taken off the customer's account. `pressedAt` is the time of the press,
 * so that the same press twice stores one payment.
 */
export function receiveInstallment(
  tx: Tx,
  planUid: string,
  pressedAt: number,
  amount: number,
  note = '',
  method = 'cash',
): Refused | undefined {
  const plan = liveDoc(tx, installmentPlans, planUid) ?? refuse('Ye qist plan ab maujood nahi.')
  const bankUid = customerPayments.keyOf(`${planUid}_${pressedAt}`)
  if (plan.payments.some((payment) => payment.at === pressedAt) || tx.getDoc('offers', bankUid)) return undefined
  const sale = plan.saleUid ? tx.find(sales, 'uid', plan.saleUid) : undefined
  if (sale?.isReturned) refuse('Is plan ka bill wapas ho chuka hai.')
  if (!(amount > 0)) refuse('Raqam likhein.')
  const customer = payerOf(tx, plan)
  const owed = Math.max(customer?.balanceToGet ?? Number.POSITIVE_INFINITY, 0)
  const remaining = Math.min(openOnPlan(tx, plan), owed)
  if (isDue(amount - remaining)) refuse(`Raqam baqi (${amountText(remaining)}) se zyada hai.`)
  const payment = { at: pressedAt, amount: roundMoney(amount), note: note.trim() }
  if (customer) recordCustomerPayment(tx, customer.id, payment.amount)
  if (customer && method !== 'cash') {
    // a plan's own payments are cash; the khata knows the others
    const party = { customerUid: customer.uid, customerName: customer.name }
    const plans = [{ uid: planUid, amount: payment.amount }]
    upsertDoc(tx, customerPayments.write({ ...party, ...payment, method, plans }, bankUid))
  } else upsertDoc(tx, paymentWrite(plan, payment))
  return undefined
}

const payerOf = (tx: Tx, { saleUid, customerName }: InstallmentPlan): Customer | undefined =>
  customerOf(tx, saleUid ? tx.find(sales, 'uid', saleUid)?.customerUid : '', customerName)

/** The installment was entered by mistake: the customer owes it again. */
export function deleteInstallment(tx: Tx, planUid: string, at: number): void {
  const plan = liveDoc(tx, installmentPlans, planUid)
  const payment = plan?.payments.find((payment) => payment.at === at)
  if (!plan || !payment) return
  onlyOnce(tx, { uid: planUid }, `${plan.customerName}: qist delete`, payment.amount, `/${at}`)
  upsertDoc(tx, withoutPaymentWrite(plan, at))
  const customer = payerOf(tx, plan)
  if (customer) recordCustomerPayment(tx, customer.id, -payment.amount)
}

/** A plan goes on with the bill that an exchange puts in the place of its own. Without one it ends with its bill. */
export function movePlanToNewBill(tx: Tx, returned: Sale, replacement?: Sale): void {
  const plan = replacement && recordOfBill(tx, installmentPlans, returned)
  if (!plan) return
  const names = tx.list(saleItems, 'saleId', replacement.id).map((line) => line.productName.split(' (IMEI ')[0])
  const terms = {
    saleUid: replacement.uid,
    imeiUid: unitsOfSale(tx, replacement.uid)[0]?.uid ?? '',
    item: names.join(', '),
    total: replacement.grandTotal,
    down: replacement.amountPaid,
  }
  upsertDoc(tx, installmentPlans.write(terms, plan))
}
