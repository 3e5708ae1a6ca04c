import type { AgencyBooks } from '../../access/record.ts'
import { ticketPaid, ticketRefundDue, ticketReturned } from '../payments/openDues.ts'
import { type Ticket, ticketBalance, ticketNetSale } from './ticket.ts'

/** What the customer has paid, less the charge and what has gone back, is what is still due. */
export function creditNoteAmounts(books: AgencyBooks, ticket: Ticket) {
  const paidBack = ticketReturned(books, ticket)
  const due = ticketRefundDue(books, ticket)
  // what his khata has paid of the ticket comes back, too
  const fromKhata = Math.max(0, due + Math.min(0, ticketBalance(books, ticket)))
  const paid = ticketPaid(books, ticket) + paidBack + fromKhata
  return { charge: ticketNetSale(books, ticket), paid, paidBack, due }
}
