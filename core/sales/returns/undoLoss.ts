import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { liveDocs } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { recordCustomerPayment } from '../../khata/customerWrites.ts'
import { type Customer, customers } from '../../khata/party.ts'
import { type CustomerPayment, customerPayments } from '../../khata/partyPayment.ts'
import { type Sale, sales } from '../sale.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** When the bill's goods were sold: an exchange puts those that stay on a new bill. */
function soldAt(tx: Tx, { uid, timestamp }: Sale): number {
  const from = liveDoc(tx, saleExtras, saleExtrasUid(uid))?.exFrom
  const earlier = from ? tx.find(sales, 'billNumber', from) : undefined
  return earlier && earlier.timestamp < timestamp ? soldAt(tx, earlier) : timestamp
}

/** What the shop has given up since, without what it gave up of an older debt, which is settled first. */
function lostSince(tx: Tx, { uid, balanceToGet }: Customer, since: number, all: readonly CustomerPayment[]): number {
  const payments = all.filter(({ at }) => at >= since).sort((a, b) => a.at - b.at)
  const bills = tx.list(sales, 'customerUid', uid).filter((sale) => !sale.isReturned && sale.timestamp >= since)
  const bought = sumOf(bills, ({ balanceDue }) => balanceDue)
  let older = Math.max(roundMoney(balanceToGet + sumOf(payments, ({ amount }) => amount) - bought), 0)
  return sumOf(payments, ({ amount, method }) => {
    const onOlder = Math.min(Math.max(amount, 0), older)
    older -= onOlder
    return method === 'loss' ? amount - onOlder : 0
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
  const since = soldAt(tx, returned)
  const lost = lostSince(tx, customer, since, payments)
  const amount = roundMoney(Math.min(most, lost))
  if (!isPositive(amount)) return
  recordCustomerPayment(tx, customer.id, -amount)
  const party = { customerUid, customerName: customer.name }
  const undone = { ...party, amount: -amount, at: tx.now, method: 'loss', note: `Bill ${billNumber} wapas` }
  upsertDoc(tx, customerPayments.write(undone, customerPayments.keyOf(uid)))
}
