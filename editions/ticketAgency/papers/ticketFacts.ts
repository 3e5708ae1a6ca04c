/*
 * Gathers what the ledger knows of a ticket with the words that describe it, so that each paper
 * reads the same figures and labels. Everything is worked out at the call and nothing is kept, so
 * a later payment needs a new call. Two helpers word the flights and the passport.
 */
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { type AirTicket, dueDate, placeCode, refundWord, segmentsOf, type TicketPassenger } from '../tickets/ticket.ts'
import { ticketStatusBadge } from '../tickets/ticketStatus.tsx'

/** What all papers of a ticket say of it. */
export function ticketFacts(shop: ShopController, ticket: AirTicket) {
  const ledger = ledgerOf(shop)
  const party = ledger.records.parties.get(ticket.soldTo)
  // Above 0 it also brings the due date and the DUE word; otherwise the date is empty and the word
  // is PAID.
  const pending = ledger.ticketOutstanding(ticket)
  const creditNoteNo = ledger.creditNoteNo(ticket)
  const isGroup = ticket.paxList.length > 1
  // Without a party on record the bill goes to the passenger. The phone falls back to the ticket's
  // contact even when the party exists but has an empty phone.
  return {
    party,
    partyName: ledger.partyName(ticket.soldTo),
    billedTo: { customerName: party?.name ?? ticket.pax, customerPhone: party?.phone || ticket.contact },
    invoiceNo: ledger.invoiceNo(ticket),
    creditNoteNo,
    refundWord: refundWord(ticket),
    refundLabel: `${refundWord(ticket)} ${creditNoteNo}`,
    received: ledger.ticketPaid(ticket),
    pending,
    paidBack: ledger.ticketPaidBack(ticket),
    refundDue: ledger.ticketRefundDue(ticket),
    /** empty when nothing is pending */
    due: pending > 0 ? dateText(dueDate(ticket)) : '',
    payWord: pending > 0 ? say('DUE', 'BAQI') : 'PAID',
    /** empty for an issued ticket */
    status: ticket.status === 'issued' ? '' : ticketStatusBadge[ticket.status].label,
    isGroup,
    paxLabel: isGroup ? 'Group' : 'Passenger',
    paxSuffix: isGroup ? ` (${ticket.paxList.length} pax)` : '',
  }
}

export type TicketFacts = ReturnType<typeof ticketFacts>

/**
 * One line for each flight, without the parts that are missing. The trim removes the space left
 * after a date without a time.
 */
export const ticketSegmentLines = (ticket: AirTicket): string[] =>
  segmentsOf(ticket).map(({ from, to, airline, flight, date, time, cls, bag }) =>
    present(
      `${placeCode(from)} > ${placeCode(to)}`,
      airline || ticket.airline,
      flight,
      date > 0 && `${dateText(date)} ${time}`.trim(),
      cls,
      bag,
    ).join('  •  '),
  )

/**
 * The expiry is added only to a passport that has one; otherwise the number stands alone.
 */
export const passportText = ({ passport, passExp }: Pick<TicketPassenger, 'passport' | 'passExp'>): string =>
  passport && passExp > 0 ? `${passport} (expiry ${dateText(passExp)})` : passport
