import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { liveDocs } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { buildCustomerKhata } from '../../khata/customerKhata.ts'
import { recordCustomerPayment } from '../../khata/customerWrites.ts'
import { installmentPlans } from '../../khata/installmentPlan.ts'
import { openBills } from '../../khata/openBills.ts'
import { type Customer, customers } from '../../khata/party.ts'
import { customerPayments } from '../../khata/partyPayment.ts'
import { type Sale, sales } from '../sale.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** The bill, and before it those from which an exchange has put goods on it. */
function withEarlier(tx: Tx, bill: Sale): Sale[] {
  const from = liveDoc(tx, saleExtras, saleExtrasUid(bill.uid))?.exFrom
  const earlier = from ? tx.find(sales, 'billNumber', from) : undefined
  return earlier && earlier.timestamp < bill.timestamp ? [bill, ...withEarlier(tx, earlier)] : [bill]
}

type Bills = readonly Sale[]

/** The customer's bills, those with the newest goods first: what he keeps of a bill was sold when that one was. */
function billsOf(tx: Tx, { uid }: Customer): Sale[] {
  const bills = tx.list(sales, 'customerUid', uid)
  const soldAt = new Map(bills.map((bill) => [bill, withEarlier(tx, bill).at(-1)!.timestamp]))
  return bills.sort((a, b) => soldAt.get(b)! - soldAt.get(a)!)
}

const openOf = (owed: number, bills: Bills, own: Bills): number => {
  const open = openBills(owed, bills, ({ balanceDue }) => balanceDue).bills
  return sumOf(own, ({ uid }) => open.get(uid)?.left ?? 0)
}

/** What the shop has given up of this bill and not yet taken back: a loss settles what was open then, as a payment does. */
function lostOf(tx: Tx, returned: Sale, customer: Customer, bills: Bills): number {
  const payments = liveDocs(tx, customerPayments).filter((payment) => payment.customerUid === customer.uid)
  if (!payments.some(({ method }) => method === 'loss')) return 0
  const own = withEarlier(tx, returned)
  const khata = buildCustomerKhata(customer, payments, liveDocs(tx, installmentPlans), bills)
  return sumOf(khata, ({ at, balance, customerPayment }) => {
    if (customerPayment?.method !== 'loss') return 0
    const { uid, amount } = customerPayment
    if (amount < 0) return own.some((bill) => uid === customerPayments.keyOf(bill.uid)) ? amount : 0
    const then = bills.filter((bill) => bill.timestamp <= at && !(bill.isReturned && bill.returnedAt <= at))
    return openOf(balance + amount, then, own) - openOf(balance, then, own)
  })
}

/**
 * Called when all else of a return is done; goods that the customer keeps stand on another bill. Udhaar that the shop had
 * given up since was never paid: where its goods come back it is no loss any more, and pays nothing else.
 */
export function undoLoss(tx: Tx, returned: Sale, kept?: Sale): void {
  const { uid, billNumber, customerUid, balanceDue } = returned
  const customer = customerUid ? tx.find(customers, 'uid', customerUid) : undefined
  const credit = roundMoney(balanceDue - (kept?.balanceDue ?? 0))
  if (!customer || !isPositive(credit)) return
  const bills = billsOf(tx, customer)
  const before = bills.filter((bill) => bill.uid === uid || !(bill.isReturned || bill.uid === kept?.uid))
  const settled = credit - openOf(roundMoney(customer.balanceToGet + credit), before, [returned])
  if (!isPositive(settled)) return
  const amount = roundMoney(Math.min(settled, lostOf(tx, returned, customer, bills)))
  if (!isPositive(amount)) return
  recordCustomerPayment(tx, customer.id, -amount)
  const party = { customerUid, customerName: customer.name }
  const undone = { ...party, amount: -amount, at: tx.now, method: 'loss', note: `Bill ${billNumber} wapas` }
  upsertDoc(tx, customerPayments.write(undone, customerPayments.keyOf(uid)))
}
