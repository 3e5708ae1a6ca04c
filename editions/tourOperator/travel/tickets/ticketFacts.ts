import { dayStart } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { passportExpiresSoon } from '#editions/shared/airTickets/airTickets.ts'
import { todayText } from '../../access/dates.ts'
import type { AgencyBooks } from '../../access/record.ts'
import { partyOfBill } from '../../parties/party.ts'
import { ticketPending } from '../payments/openDues.ts'
import { isRefunded, type Ticket } from './ticket.ts'

// What screens and papers read off a ticket.

export type Passenger = Ticket['pax'][number]
export type Segment = Ticket['segs'][number]

/** One who travels alone is not stored as a list, and his price is the ticket's. */
export function ticketPassengers(ticket: Ticket): Passenger[] {
  const { pax, passenger_name: name, passport_no: passport, pass_exp, dob, nation, sale_price: sale } = ticket
  return pax.length > 0 ? pax : [{ name, passport, pass_exp, dob, nation, cost: ticketPurchase(ticket), sale }]
}

/** As it was bought, whatever the supplier has refunded since. */
export const ticketPurchase = ({ net_fare, taxes }: Ticket): number => net_fare + taxes

/** How the books name it among its supplier's purchases. */
export const ticketPurchaseTexts = ({ no, pnr_code, passenger_name, net_fare, taxes }: Ticket) => ({
  title: `Ticket ${pnr_code || `#${no}`} — ${passenger_name}`,
  details: `Net ${amountText(net_fare)} + Tax ${amountText(taxes)} (auto from ticket #${no})`,
})

export const ticketParty = (books: AgencyBooks, { client_id }: Ticket) => partyOfBill(books, client_id)

export const ticketDate = ({ posting_date, travel_date }: Ticket): string => posting_date || travel_date

/** "ISB-JED" */
export const ticketRouteText = ({ source, destination }: Ticket, between = '-'): string =>
  [source, destination].filter(Boolean).join(between)

/** "ALI RAZA +2" */
export const passengersText = ({ passenger_name, pax_count }: Ticket): string =>
  pax_count > 1 ? `${passenger_name} +${pax_count - 1}` : passenger_name

export const isReissued = ({ status }: Ticket): boolean => status === 'Reissued'

export const isUnpaid = (books: AgencyBooks, ticket: Ticket): boolean =>
  !isRefunded(ticket) && isDue(ticketPending(books, ticket))

export const isCreditDue = (books: AgencyBooks, ticket: Ticket): boolean =>
  ticket.pay_type === 'Credit' && isUnpaid(books, ticket)

export const passportDays = 180

/** Whether the passport ends less than `passportDays` after the flight, or after today when that has no date. */
export const isPassportShort = (expiry: string, travelDate: string): boolean =>
  passportExpiresSoon(dayStart(expiry), dayStart(travelDate) || dayStart(todayText()), passportDays - 1)
