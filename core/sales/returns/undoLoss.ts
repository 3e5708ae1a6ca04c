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
import { type CustomerPayment, customerPayments } from '../../khata/partyPayment.ts'
import { type Sale, sales } from '../sale.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** The bill, and before it those from which an exchange has put goods on it. */
function withEarlier(tx: Tx, bill: Sale): Sale[] {
  const from = liveDoc(tx, saleExtras, saleExtrasUid(bill.uid))?.exFrom
  const earlier = from ? tx.find(sales, 'billNumber', from) : undefined
  return earlier && earlier.timestamp < bill.timestamp ? [bill, ...withEarlier(tx, earlier)] : [bill]
}

/** What the shop has given up of this bill and not yet taken back: a loss settles what was open then, as a payment does. */
function lostOf(tx: Tx, returned: Sale, customer: Customer, payments: readonly CustomerPayment[]): number {
  const own = withEarlier(tx, returned).map(({ uid }) => uid)
  const bills = tx.list(sales, 'customerUid', customer.uid).sort((a, b) => b.timestamp - a.timestamp)
  const khata = buildCustomerKhata(customer, payments, liveDocs(tx, installmentPlans), bills)
  return sumOf(khata, ({ at, balance, customerPayment }) => {
    if (customerPayment?.method !== 'loss') return 0
    const { uid, amount } = customerPayment
    if (amount < 0) return own.some((bill) => uid === customerPayments.keyOf(bill)) ? amount : 0
    const then = bills.filter((bill) => bill.timestamp <= at && !(bill.isReturned && bill.returnedAt <= at))
    const openAt = (owed: number) => {
      const open = openBills(owed, then, ({ balanceDue }) => balanceDue).bills
      return sumOf(own, (bill) => open.get(bill)?.left ?? 0)
    }
    return openAt(balance + amount) - openAt(balance)
  })
}

/**
 * Called when all else of a return is done. Udhaar that the shop had given up since was never paid: where its goods come
 * back it is no loss any more, and nothing that the shop owes the customer.
 */
export function undoLoss(tx: Tx, returned: Sale): void {
  const { uid, billNumber, customerUid, balanceDue } = returned
  const customer = customerUid ? tx.find(customers, 'uid', customerUid) : undefined
  const most = Math.min(-(customer?.balanceToGet ?? 0), balanceDue)
  if (!customer || !isPositive(most)) return
  const payments = liveDocs(tx, customerPayments).filter((payment) => payment.customerUid === customerUid)
  if (!payments.some(({ method }) => method === 'loss')) return
  const amount = roundMoney(Math.min(most, lostOf(tx, returned, customer, payments)))
  if (!isPositive(amount)) return
  recordCustomerPayment(tx, customer.id, -amount)
  const party = { customerUid, customerName: customer.name }
  const undone = { ...party, amount: -amount, at: tx.now, method: 'loss', note: `Bill ${billNumber} wapas` }
  upsertDoc(tx, customerPayments.write(undone, customerPayments.keyOf(uid)))
}
