/*
 * Prints one slip for each passenger of a ticket, all on one page in a share sheet. The exported
 * function lays out the page and gives each slip the ticket and a position; the slip then looks up
 * its own passenger by that position.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { QrCode } from '#documents/codes/Code.tsx'
import { money } from '#kit/formats/money.ts'
import { displayDate } from '../../../access/dates.ts'
import { agencyDisplayName } from '../../../papers/letterhead.ts'
import { AgencyLogo, PrintPage } from '../../../papers/PrintPage.tsx'
import { showTourShareSheet } from '../../../papers/showTourShareSheet.tsx'
import { type Ticket, ticketDisplayNumber } from '../ticket.ts'
import { ticketPassengers, ticketRouteText } from '../ticketFacts.ts'
import css from './ticketPapers.module.css'

export const printPassengerSlips = (shop: ShopController, ticket: Ticket): Promise<void> =>
  showTourShareSheet(shop, {
    title: `Passenger Slips — ${ticket.passenger_name}`,
    stem: `Slips_${ticket.no}`,
    minHeight: 500,
    page: (
      <PrintPage
        title="Passenger Slips"
        subtitle={ticketDisplayNumber(ticket)}
        extra={`Date ${displayDate(ticket.posting_date)}`}
      >
        {ticketPassengers(ticket).map((_, at) => (
          <PassengerSlip key={at} ticket={ticket} at={at} />
        ))}
      </PrintPage>
    ),
  })

function PassengerSlip({ ticket, at }: { ticket: Ticket; at: number }) {
  // The list is derived again here, so the position must come from ticketPassengers of the same
  // ticket. It also gives the total in "PASSENGER 1 OF 3".
  const passengers = ticketPassengers(ticket)
  const { name, passport, pass_exp, nation, sale } = passengers[at]
  // Facts that are empty or a bare dash are dropped, so a passenger without a passport number gets
  // no empty label.
  const facts = Object.entries({
    Passport: passport,
    Expiry: displayDate(pass_exp),
    Nationality: nation,
    PNR: ticket.pnr_code,
    Ticket: ticketDisplayNumber(ticket),
    Airline: ticket.airline,
    Travel: displayDate(ticket.travel_date),
  }).filter(([, value]) => value && value !== '—')
  // A ticket without segments gives an empty list, whose joined text is empty too, and the slip
  // then falls back to the route and the trip type.
  const legs = ticket.segs.map(({ flight, from, to, date, time }) => `${flight}   ${from} ✈ ${to}   ${date} ${time}`)
  // The fare depends on the whole group: once one passenger has a sale above 0, each slip prints
  // its own, even if that is 0.
  return (
    <div className={css.slip} data-keep="">
      <div className={css.main}>
        <div className={css.line}>
          <span>{`PASSENGER ${at + 1} OF ${passengers.length}`}</span>
          <b>{ticket.status.toUpperCase()}</b>
        </div>
        <strong>{name}</strong>
        <div className={css.facts}>
          {facts.map(([label, value]) => (
            <span key={label}>
              {label}: <b>{value}</b>
            </span>
          ))}
        </div>
        <b className={css.legs}>{legs.join('\n') || `${ticketRouteText(ticket, '  ✈  ')}   (${ticket.trip_type})`}</b>
      </div>
      <div className={css.side}>
        <QrCode text={[ticket.pnr_code, ticketDisplayNumber(ticket), name].join('|')} size={84} />
        {passengers.some((one) => one.sale > 0) && <b>{money(sale)}</b>}
        <AgencyLogo side={30} />
        {useShop(agencyDisplayName)}
      </div>
    </div>
  )
}
