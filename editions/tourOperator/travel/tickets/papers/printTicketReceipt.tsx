/*
 * Hands out a ticket's receipt in two forms through one share sheet: a plain text message with a
 * phone number, and a printed page. The text is built once when the sheet is opened, straight from
 * the ticket's fields. The page adds the party, the passengers, the flights and the money figures,
 * which it takes from the books through the shop.
 */
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { displayDate } from '../../../access/dates.ts'
import { agencyDisplayName } from '../../../papers/letterhead.ts'
import { PrintHeading, PrintNote, PrintPage } from '../../../papers/PrintPage.tsx'
import { PrintTable } from '../../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../../papers/showTourShareSheet.tsx'
import { ticketPaid, ticketPending } from '../../payments/openDues.ts'
import { isRefunded, type Ticket, ticketDisplayNumber, ticketNetSale } from '../ticket.ts'
import { ticketParty, ticketRouteText } from '../ticketFacts.ts'
import css from './ticketPapers.module.css'

/**
 * The contact on the ticket itself comes first, then that of its party. Without either the result
 * is an empty text, never undefined.
 */
export const ticketPhone = (shop: ShopController, ticket: Ticket): string =>
  ticket.contact || (ticketParty(shop, ticket)?.contact ?? '')

/**
 * The asterisks and underscores are the bold and italic marks of chat apps, and the empty entries
 * become blank lines. The status line is there for refunded tickets alone, and the PNR stands in
 * where there is no ticket number.
 */
export const ticketReceiptText = (shop: ShopController, ticket: Ticket): string =>
  [
    `*${agencyDisplayName(shop).toUpperCase()}*`,
    '*AIR TICKET RECEIPT*',
    '',
    `*Passenger:* ${ticket.passenger_name}`,
    `*Passport:* ${ticket.passport_no}`,
    `*Route:* ${ticket.source} ➔ ${ticket.destination}`,
    `*Type:* ${ticket.trip_type}`,
    `*Date:* ${ticket.travel_date}`,
    `*Price:* ${money(ticket.sale_price)}`,
    ...(isRefunded(ticket) ? [`*Status:* ${ticket.status}`] : []),
    `*Ticket No:* ${ticket.ticket_no || ticket.pnr_code}`,
    '',
    '_Thank you for choosing us!_',
  ].join('\n')

export const printTicketReceipt = (shop: ShopController, ticket: Ticket): Promise<void> =>
  showTourShareSheet(shop, {
    title: `Ticket Receipt ${ticketDisplayNumber(ticket)}`,
    stem: `Ticket_${ticket.no}`,
    minHeight: 760,
    text: ticketReceiptText(shop, ticket),
    phone: ticketPhone(shop, ticket),
    page: <Receipt shop={shop} ticket={ticket} />,
  })

/**
 * Gives label and value pairs in the order in which they are printed. Description, party and
 * payment are spread in under a condition, so a missing one leaves no empty row; the due date is
 * shown just for a ticket sold on credit.
 */
function factsOf(shop: ShopController, ticket: Ticket): Record<string, string> {
  const party = ticketParty(shop, ticket)
  return {
    Passenger: ticket.passenger_name,
    Passport: ticket.passport_no,
    Route: `${ticketRouteText(ticket, ' ➔ ')} (${ticket.trip_type})`,
    'Travel Date': displayDate(ticket.travel_date),
    'Airline / PNR': `${ticket.airline} ${ticket.pnr_code}`,
    Status: ticket.status,
    ...(ticket.description && { Description: ticket.description }),
    ...(party && { 'Agent / Customer': `${party.name} ${party.code}` }),
    ...(ticket.pay_type === 'Credit' && { Payment: `Credit — due ${displayDate(ticket.due_date)}` }),
  }
}

/**
 * The discount part appears for a discount above 0. The receipt prints this line when the ticket's
 * fare_on is set.
 */
const fareText = ({ s_base, s_tax, s_fee, disc }: Ticket) =>
  `Base Fare ${money(s_base)}  +  Taxes ${money(s_tax)}  +  Service Fee ${money(s_fee)}${disc > 0 ? `  −  Discount ${money(disc)}` : ''}`

function Receipt({ shop, ticket }: { shop: ShopController; ticket: Ticket }) {
  const { pax, segs } = ticket
  // The net sale is what remains of the price after refunds, so the difference is what was
  // credited. A price of 40,000 with a net sale of 5,000 gives 35,000, printed below as -35,000.
  const refunded = ticket.sale_price - ticketNetSale(shop, ticket)
  // The balance comes from ticketPending and is not added up from the rows above it. The credit
  // note row is left out when its amount is within the tolerance.
  const amounts = {
    'TICKET PRICE': ticket.sale_price,
    ...(isDue(refunded) && { 'CREDIT NOTE': -refunded }),
    RECEIVED: ticketPaid(shop, ticket),
    BALANCE: ticketPending(shop, ticket),
  }
  return (
    <PrintPage
      title="Ticket Receipt"
      subtitle={ticketDisplayNumber(ticket)}
      extra={`DATE: ${displayDate(ticket.posting_date)}`}
      logo={64}
      signatures={['Customer', 'Authorised Signature']}
    >
      <div>
        {Object.entries(factsOf(shop, ticket)).map(([label, value]) => (
          <div key={label} className={`${css.line} ${css.fact}`}>
            <span>{label}</span>
            <b>{value}</b>
          </div>
        ))}
      </div>
      {pax.length > 1 && (
        <>
          <PrintHeading>Passengers</PrintHeading>
          <PrintTable
            headers={['#', 'Name', 'Passport', pax.some(({ sale }) => sale > 0) ? 'Fare' : '']}
            flex={[1, 10, 4, 4]}
            right={[3]}
            rows={pax.map(({ name, passport, sale }, at) => [
              `${at + 1}.`,
              name,
              passport,
              sale > 0 ? money(sale) : '',
            ])}
          />
        </>
      )}
      {segs.length > 0 && (
        <>
          <PrintHeading>Flights</PrintHeading>
          <PrintTable
            headers={['Flight', 'Route', 'Date', 'Time']}
            rows={segs.map(({ flight, from, to, date, time }) => [flight, `${from} ➔ ${to}`, date, time])}
          />
        </>
      )}
      {ticket.fare_on && <PrintNote>{fareText(ticket)}</PrintNote>}
      <div className={css.amounts} data-keep="">
        {Object.entries(amounts).map(([label, amount]) => (
          <div key={label}>
            {label}
            <strong>{money(amount)}</strong>
          </div>
        ))}
      </div>
      <PrintNote>Thank you for choosing us!</PrintNote>
    </PrintPage>
  )
}
