import { liveDoc, upsertDoc } from '../../../core/database/documents/documents.ts'
import type { Tx } from '../../../core/database/Tx.ts'
import { roundMoney } from '../../../core/formats/rounding.ts'
import { customerByName, recordCustomerPayment } from '../../../core/khata/customerWrites.ts'
import { installmentPlans } from '../../../core/khata/installmentPlan.ts'
import { customers } from '../../../core/khata/party.ts'
import { sales } from '../../../core/sales/sale.ts'

/**
 * A monthly payment: written on the plan and taken off the customer's account. `pressedAt` is the time of the press,
 * so that the same press twice stores one payment.
 */
export function receiveInstallment(tx: Tx, planUid: string, pressedAt: number, amount: number, note = ''): void {
  const plan = liveDoc(tx, installmentPlans, planUid)
  if (!plan || plan.payments.some((payment) => payment.at === pressedAt)) return
  const payment = { at: pressedAt, amount: roundMoney(amount), note: note.trim() }
  upsertDoc(tx, installmentPlans.write({ payments: [...plan.payments, payment] }, planUid))
  const owner = plan.saleUid ? tx.find(sales, 'uid', plan.saleUid)?.customerUid : ''
  const customer = (owner && tx.find(customers, 'uid', owner)) || customerByName(tx, plan.customerName)
  if (customer) recordCustomerPayment(tx, customer.id, payment.amount)
}
