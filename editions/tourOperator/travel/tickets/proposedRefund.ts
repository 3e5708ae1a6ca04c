import type { AgencyBooks } from '../../access/record.ts'
import { mostPaidBack } from '../payments/openDues.ts'
import { isRefunded, type Ticket, ticketCost } from './ticket.ts'
import { ticketPurchase } from './ticketFacts.ts'

/**
 * What the refund form begins with: the whole price, so that a ticket on credit is not still owed for after its refund, and
 * all that can be paid back of it.
 */
export const proposedRefund = (books: AgencyBooks, ticket: Ticket, customerRefund = ticket.sale_price) => ({
  customerRefund,
  payNow: mostPaidBack(books, ticket, customerRefund),
  supplierRefund: ticketPurchase(ticket),
})

/** What all refunds of the ticket so far have given back to the customer and by the supplier. */
export const givenBack = (ticket: Ticket) =>
  isRefunded(ticket)
    ? { customer: ticket.rf_cust ?? 0, supplier: ticketPurchase(ticket) - ticketCost(ticket) }
    : { customer: 0, supplier: 0 }
