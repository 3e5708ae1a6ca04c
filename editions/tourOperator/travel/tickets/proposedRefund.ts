import { type AgencyBooks, recordsWhere } from '../../access/record.ts'
import { mostPaidBack } from '../payments/openDues.ts'
import { type Ticket, ticketPayments } from './ticket.ts'
import { ticketPurchase } from './ticketFacts.ts'

/**
 * What the refund form begins with: the whole price, so that a ticket on credit is not still owed for after its refund, and
 * all that can be paid back of it, the way it came.
 */
export function proposedRefund(books: AgencyBooks, ticket: Ticket, customerRefund = ticket.sale_price) {
  const payments = recordsWhere(books, ticketPayments, 'ticket_id', ticket.uid)
  return {
    customerRefund,
    payNow: mostPaidBack(books, ticket, customerRefund),
    supplierRefund: ticketPurchase(ticket),
    mode: payments.find(({ amount_received }) => amount_received > 0)?.mode ?? 'Cash',
  }
}
