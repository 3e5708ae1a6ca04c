import { type AgencyBooks, recordsWhere } from '../../access/record.ts'
import { paymentAccount } from '../../posting/accounts.ts'
import { mostPaidBack } from '../payments/openDues.ts'
import { isRefunded, type Ticket, ticketCost, ticketPayments } from './ticket.ts'
import { ticketPurchase } from './ticketFacts.ts'

/** The way in which money for the ticket goes back: as it came. */
function wayBack(books: AgencyBooks, { uid }: Ticket) {
  const payment = recordsWhere(books, ticketPayments, 'ticket_id', uid).find(
    ({ amount_received }) => amount_received > 0,
  )
  return { mode: payment?.mode ?? 'Cash', account: payment && paymentAccount(payment) }
}

/**
 * What the refund form begins with: the whole price, so that a ticket on credit is not still owed for after its refund, and
 * all that can be paid back of it, the way it came.
 */
export const proposedRefund = (books: AgencyBooks, ticket: Ticket, customerRefund = ticket.sale_price) => ({
  customerRefund,
  payNow: mostPaidBack(books, ticket, customerRefund),
  supplierRefund: ticketPurchase(ticket),
  ...wayBack(books, ticket),
})

/** What all refunds of the ticket so far have given back to the customer and by the supplier. */
export const givenBack = (ticket: Ticket) =>
  isRefunded(ticket)
    ? { customer: ticket.rf_cust ?? 0, supplier: ticketPurchase(ticket) - ticketCost(ticket) }
    : { customer: 0, supplier: 0 }
