import type { AgencyBooks } from '../../access/record.ts'
import { ticketPaid } from '../payments/openDues.ts'
import { isRefunded, type Ticket, ticketCost } from './ticket.ts'
import { ticketPurchase } from './ticketFacts.ts'

/** What was received for the ticket, less what the customer is charged after a refund with this credit note. */
export const refundLeft = (books: AgencyBooks, ticket: Ticket, credit: number): number =>
  Math.max(0, ticketPaid(books, ticket) - (ticket.sale_price - credit))

/** What the refund form begins with: the whole price, so that a ticket on credit is not still owed for after its refund. */
export const proposedRefund = (books: AgencyBooks, ticket: Ticket, customerRefund = ticket.sale_price) => ({
  customerRefund,
  payNow: refundLeft(books, ticket, customerRefund),
  supplierRefund: ticketPurchase(ticket),
})

/** What all refunds of the ticket so far have given back to the customer and by the supplier. */
export const givenBack = (ticket: Ticket) =>
  isRefunded(ticket)
    ? { customer: ticket.rf_cust ?? 0, supplier: ticketPurchase(ticket) - ticketCost(ticket) }
    : { customer: 0, supplier: 0 }
