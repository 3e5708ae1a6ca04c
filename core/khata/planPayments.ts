import { isLive } from '../database/documents/docFamily.ts'
import { type DocRow, keyRange, readDocRow } from '../database/documents/docQueries.ts'
import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { liveDocs } from '../database/documents/familyDocs.ts'
import type { Tx } from '../database/Tx.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { sales } from '../sales/sale.ts'
import { type InstallmentPlan, installmentPlans } from './installmentPlan.ts'
import { belongsTo, type Customer } from './party.ts'
import { type CustomerPayment, customerPayments } from './partyPayment.ts'

type Shares = CustomerPayment['plans']

const shareOf = (planUid: string, { plans }: CustomerPayment) =>
  sumOf(plans, ({ uid, amount }) => (uid === planUid ? amount : 0))

/** What is still to be paid of a plan, by its own installments and by what was paid on it in the khata. */
export function openOnPlan(tx: Tx, { uid, total, down, payments }: InstallmentPlan): number {
  const [rows, ...range] = keyRange(customerPayments.collection, customerPayments.prefix)
  const inKhata = tx
    .query<DocRow>(`SELECT * ${rows} AND instr(data, ?) > 0`, ...range, uid)
    .map(readDocRow)
    .filter(isLive)
    .map(customerPayments.read)
  const paid = sumOf(payments, ({ amount }) => amount) + sumOf(inKhata, (payment) => shareOf(uid, payment))
  return Math.max(0, roundMoney(total - down - paid))
}

/** Money that a customer pays in his khata goes to his running installment plans first, to the oldest before the others. */
export function sharesOfPlans(tx: Tx, customer: Customer, amount: number): Shares {
  const shares: Shares = []
  let left = amount
  for (const plan of liveDocs(tx, installmentPlans).sort((a, b) => a.startAt - b.startAt)) {
    if (left <= 0) break
    const sale = plan.saleUid ? tx.find(sales, 'uid', plan.saleUid) : undefined
    const isTheirs = belongsTo(customer)({ ...plan, customerUid: sale?.customerUid ?? '' })
    const share = isTheirs && !sale?.isReturned ? Math.min(left, openOnPlan(tx, plan)) : 0
    if (share > 0) shares.push({ uid: plan.uid, amount: share })
    left = roundMoney(left - share)
  }
  return shares
}

/**
 * Before a customer who owes nothing is deleted: what is open on his plans was paid in advance or given up. Only his khata
 * knew that, so it goes to the down payment.
 */
export function settlePlans(tx: Tx, customer: Customer): void {
  for (const { uid, amount } of sharesOfPlans(tx, customer, Number.MAX_SAFE_INTEGER)) {
    const { down } = liveDoc(tx, installmentPlans, uid)!
    upsertDoc(tx, installmentPlans.write({ down: roundMoney(down + amount) }, uid))
  }
}
