import { liveDoc, upsertDoc } from '../../../core/database/documents/documents.ts'
import type { Refused } from '../../../core/database/refusal.ts'
import { refuse } from '../../../core/database/refusal.ts'
import type { Tx } from '../../../core/database/Tx.ts'
import { amountText } from '../../../core/formats/numberText.ts'
import { roundMoney } from '../../../core/formats/rounding.ts'
import { isDue } from '../../../core/formats/tolerances.ts'
import { customerByName, recordCustomerPayment } from '../../../core/khata/customerWrites.ts'
import { installmentPlans } from '../../../core/khata/installmentPlan.ts'
import { customers } from '../../../core/khata/party.ts'
import { sales } from '../../../core/sales/sale.ts'
import { planFigures } from './planFigures.ts'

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
): Refused | undefined {
  const plan = liveDoc(tx, installmentPlans, planUid) ?? refuse('Ye qist plan ab maujood nahi.')
  if (plan.payments.some((payment) => payment.at === pressedAt)) return undefined
  const sale = plan.saleUid ? tx.find(sales, 'uid', plan.saleUid) : undefined
  if (sale?.isReturned) refuse('Is plan ka bill wapas ho chuka hai.')
  if (!(amount > 0)) refuse('Raqam likhein.')
  const { remaining } = planFigures(plan)
  if (isDue(amount - remaining)) refuse(`Raqam baqi (${amountText(remaining)}) se zyada hai.`)
  const payment = { at: pressedAt, amount: roundMoney(amount), note: note.trim() }
  upsertDoc(tx, installmentPlans.write({ payments: [...plan.payments, payment] }, planUid))
  const owner = sale?.customerUid
  const customer = (owner && tx.find(customers, 'uid', owner)) || customerByName(tx, plan.customerName)
  if (customer) recordCustomerPayment(tx, customer.id, payment.amount)
  return undefined
}
