import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { liveDocs } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { recordCustomerPayment } from '../../khata/customerWrites.ts'
import { installmentPlans } from '../../khata/installmentPlan.ts'
import { customers } from '../../khata/party.ts'
import { customerPayments } from '../../khata/partyPayment.ts'
import { type Sale, sales } from '../sale.ts'
import { exchangesOf, saleExtras, saleExtrasUid } from '../saleExtras.ts'
import { byGoods, lostOf, openOf } from './lostOf.ts'

/**
 * Called when all else of a return is done; goods that the customer keeps stand on another bill. What comes back settles
 * first what is still open of the bill, then what the shop had given up of it, which is no loss any more. Only the rest was
 * paid.
 */
export function undoLoss(tx: Tx, returned: Sale, kept?: Sale): void {
  const { uid, billNumber, customerUid, balanceDue } = returned
  const customer = customerUid ? tx.find(customers, 'uid', customerUid) : undefined
  const credit = roundMoney(balanceDue - (kept?.balanceDue ?? 0))
  if (!customer || !isPositive(credit)) return
  const records = {
    customer,
    bills: tx.list(sales, 'customerUid', customerUid),
    exFromOf: (bill: Sale) => exchangesOf(liveDoc(tx, saleExtras, saleExtrasUid(bill.uid)))[0]?.exFrom,
    // all of the shop's: read only when they are needed
    get payments() {
      return liveDocs(tx, customerPayments)
    },
    get plans() {
      return liveDocs(tx, installmentPlans)
    },
  }
  const before = byGoods(records).filter((bill) => bill.uid === uid || !(bill.isReturned || bill.uid === kept?.uid))
  const settled = credit - openOf(roundMoney(customer.balanceToGet + credit), before, [returned])
  if (!isPositive(settled)) return
  const amount = roundMoney(Math.min(settled, lostOf(returned, records)))
  if (!isPositive(amount)) return
  recordCustomerPayment(tx, customer.id, -amount)
  const party = { customerUid, customerName: customer.name }
  const undone = { ...party, amount: -amount, at: tx.now, method: 'loss', note: `Bill ${billNumber} wapas` }
  upsertDoc(tx, customerPayments.write(undone, customerPayments.keyOf(uid)))
}
