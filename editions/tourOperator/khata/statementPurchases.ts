import { sumOf } from '#core/formats/sumOf.ts'
import { type AgencyBooks, recordsWhere } from '../access/record.ts'
import { type SupplierPurchase, supplierPurchases } from '../parties/supplier.ts'
import {
  isRefunded,
  refundMoment,
  supplierCredits,
  type Ticket,
  ticketCost,
  tickets,
} from '../travel/tickets/ticket.ts'
import { ticketPurchase, ticketPurchaseTexts } from '../travel/tickets/ticketFacts.ts'
import { joinPurchases } from './hiddenCosts.ts'

/**
 * A supplier's purchases as his khata and his statement list them. Of a refunded ticket the books hold only what is left to
 * pay, and nothing when that is 0; here it is bought on its day, and what he gives back is below 0 on the day of the refund.
 */
export function statementPurchases(books: AgencyBooks, supplierId: string, showsCost: boolean): SupplierPurchase[] {
  const bought = recordsWhere(books, supplierPurchases, 'supplier_id', supplierId)
  if (!showsCost) return joinPurchases(bought)
  const ofTickets = Map.groupBy(bought, ({ source_id }) => source_id)
  const isInStep = (ticket: Ticket) =>
    sumOf(ofTickets.get(ticket.uid) ?? [], ({ cost_amount }) => cost_amount) === ticketCost(ticket)
  const refunded = recordsWhere(books, tickets, 'supplier_id', supplierId).filter(
    (ticket) => isRefunded(ticket) && isInStep(ticket),
  )
  const ids = new Set(refunded.map(({ uid }) => uid))
  return [...refunded.flatMap(rowsOfRefunded), ...bought.filter(({ source_id }) => !ids.has(source_id))]
}

/** Newest first, as all records are listed. */
function rowsOfRefunded(ticket: Ticket): SupplierPurchase[] {
  const { uid, status, posting_date, created_at } = ticket
  const { title, details } = ticketPurchaseTexts(ticket)
  const row = (at: number, cost_amount: number, purchase_date: string, created_at: string, details: string) => {
    const data = { source_type: 'ticket', source_id: uid, package_title: title, details }
    const { collection, prefix } = supplierPurchases
    return supplierPurchases.read({
      collection,
      uid: `${prefix}${uid}.${at}`,
      updatedAt: 0,
      data: { ...data, cost_amount, purchase_date, created_at },
    })
  }
  const credits = supplierCredits(ticket).map(({ date, credit }, at) =>
    row(at + 1, -credit, date, refundMoment(ticket, date), `${status}: supplier refund`),
  )
  return [...credits.reverse(), row(0, ticketPurchase(ticket), posting_date, created_at, details)]
}
