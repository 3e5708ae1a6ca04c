/*
 * Lays out two papers for a ticket: an A4 invoice for the customer and small A5 slips, one for
 * each passenger. Both start from ticketFacts, which supplies the invoice number, the status and
 * the sums received, pending and refunded, so these are not worked out again here. The ticket
 * itself gives the fare parts, the flights and the passengers. The helpers above the two exported
 * functions build single blocks of the invoice.
 */
import { amountText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { dotted } from '#core/formats/texts.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Block, box, type PdfLayout, row, space, stack, type TableLine } from '#documents/pdf/layout.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { companyOf } from '../../agency.ts'
import { roundedSum } from '../../ledger/entries.ts'
import { partyTypes } from '../../parties/party.ts'
import { optionalDate } from '../../texts.ts'
import {
  type AirTicket,
  type FlightSegment,
  inRefundState,
  passengersOf,
  placeCode,
  routeText,
  segmentsOf,
} from '../../tickets/ticket.ts'
import { eTicketNote, pairs, ticketTerms } from '../agencyReceipt.ts'
import { passportText, type TicketFacts, ticketFacts, ticketSegmentLines } from '../ticketFacts.ts'
import {
  agencyPdf,
  brandBlock,
  caption,
  colours,
  framed,
  grey,
  ink,
  inWords,
  labelRow,
  labelRows,
  pages,
  pdfHeader,
  pill,
  sectionTitle,
  signature,
  stripedTable,
} from './pdfParts.ts'

/** Adult, child or infant, by the age on the day of travel; nothing without a date of birth. */
function passengerType(dob: number, { travelDate, date }: AirTicket): string {
  if (dob === 0) return ''
  // The moment of a birthday, found by moving the year on. Someone born on 29 February turns two
  // on 1 March, as that year has no such day.
  const turns = (years: number) => new Date(dob).setFullYear(new Date(dob).getFullYear() + years)
  // A ticket without a travel date is judged by its own date.
  const day = travelDate || date
  // The birthday itself already counts: whoever turns 12 on the day of travel is an adult, and a
  // day earlier still a child. The higher age must be tested first, since an adult passes the test
  // for a child too.
  return turns(12) <= day ? 'Adult' : turns(2) <= day ? 'Child' : 'Infant'
}

function invoiceRoute(ticket: AirTicket): string {
  const [first, last] = [ticket.segs[0], ticket.segs.at(-1)]
  // A single flight is never a return, because its first and last segment are the same object.
  // Without segments both are undefined and the plain route text is used. Flights KHI to DXB and
  // DXB to KHI give "KHI • DXB (Return)".
  const isReturn = last && last !== first && placeCode(first.from) === placeCode(last.to)
  return isReturn ? `${placeCode(first.from)} • ${placeCode(first.to)} (Return)` : routeText(ticket)
}

function billToAndBooking(t: AirTicket, { party, billedTo, status, pending, received, due }: TicketFacts): Block {
  // A walk-in party has no account to bill, so the passenger's name is printed and the line with
  // type, code and city is left out.
  const account = party && !party.walkIn ? party : undefined
  // A status from the facts goes before the payment words. Without one, nothing pending reads
  // PAID, 5,000 received with 3,000 pending reads PARTIAL PAID, and nothing received reads UNPAID.
  const word = status || (!pending ? 'PAID' : isPositive(received) ? 'PARTIAL PAID' : 'UNPAID')
  const billTo = framed([
    caption('Bill to'),
    ink(account?.name ?? t.pax, 12, 700),
    account && ink(dotted(`${partyTypes[account.type].label} ${account.code}`.trim(), account.city), 8.5),
    ink(dotted(billedTo.customerPhone, t.payType === 'credit' && `Terms ${t.terms} days`), 8.5),
  ])
  const rows = pairs(
    ['Booking ref (PNR)', t.pnr],
    ['Airline', t.airline],
    ['Route', invoiceRoute(t)],
    ['Due date', due],
  )
  // Only PAID gets the good colours; any other word, a refund status too, is shown in the colours
  // of a due amount.
  const booking = framed([...labelRows(rows, 'right'), labelRow('Status', pill(word, word === 'PAID'))], 2)
  return row([billTo, booking], { widths: [11, 10], gap: 10, align: 'stretch' })
}

// biome-ignore format: the upper half of a plane that flies to the right
const halfPlane = [[1, 0.5], [0.92, 0.43], [0.62, 0.43], [0.38, 0.03], [0.28, 0.03], [0.4, 0.43], [0.16, 0.43], [0.08, 0.31], [0, 0.31], [0.05, 0.5]] as const
/**
 * Corners are fractions of the size. The lower half is the upper one mirrored, so [0.92, 0.43]
 * becomes [0.92, 0.57], and it is walked backwards so that the outline runs round the plane
 * without crossing itself.
 */
const plane: Block = {
  type: 'shape',
  size: 13,
  colour: '#F7941D',
  corners: [...halfPlane, ...halfPlane.toReversed().map(([x, y]) => [x, 1 - y] as const)],
}

/**
 * Gaps in a segment are filled for print: the ticket's airline when the segment names none,
 * "Economy" without a class, and a dash for a missing flight number or baggage.
 */
const flightBox = (t: AirTicket, { flight, airline, from, to, date, time, cls, bag }: FlightSegment): Block =>
  framed([
    row(
      [
        stack([ink(flight || '—', 10.5, 700), grey(airline || t.airline, 7.8)]),
        stack([ink(placeCode(from), 15, 700), grey(from, 7.5), grey(dotted(dateText(date), time), 7.5)]),
        stack([
          row([plane, ink(placeCode(to), 15, 700)], { widths: [{ fixed: 13 }, 1], gap: 5, align: 'middle' }),
          grey(to, 7.5),
        ]),
        stack([caption('Class'), ink(cls || 'Economy', 8.5, 500)]),
        stack([caption('Baggage'), ink(bag || '—', 8.5, 500)]),
      ],
      { widths: [3, 4, 4, 3, 2], gap: 6 },
    ),
  ])

function fareTable(t: AirTicket, facts: TicketFacts): Block {
  // The discount is stored as a positive amount and negated here, so that it prints as a
  // deduction.
  const parts = [
    [`Base fare${facts.paxSuffix}`, t.sBase],
    ['Taxes & surcharges', t.sTax],
    ['Service fee', t.sFee],
    ['Discount', -t.disc],
  ] as const
  // Parts of zero are not listed. A ticket with no parts at all gets one "Ticket fare" line with
  // the selling price.
  const stated = parts.filter(([, amount]) => amount !== 0)
  const line = (label: string, amount: number, look?: Omit<TableLine, 'cells'>): TableLine => ({
    cells: [label, amountText(amount)],
    ...look,
  })
  const isRefunded = inRefundState(t)
  // The total is the ticket's selling price, not a sum of the lines above it. The refund to the
  // customer is printed as a negative amount. Received and balance due are printed even when zero;
  // the other refund lines appear only when they apply.
  const lines = present(
    ...(stated.length > 0
      ? stated.map(([label, amount]) => line(label, amount))
      : [line(`Ticket fare${facts.paxSuffix}`, t.sell)]),
    line('TOTAL', t.sell, { fill: colours.tint, style: { weight: 700 } }),
    isRefunded && line(facts.refundLabel, -t.rfCust, { style: { colour: colours.refund } }),
    isPositive(facts.paidBack) && line('Refund paid back', facts.paidBack),
    line('Received', facts.received),
    facts.refundDue > 0 && line('Refund still to pay', facts.refundDue),
    line('Balance due', facts.pending, { style: { weight: 700, colour: facts.pending ? colours.due : colours.paid } }),
  )
  return stack(
    [
      stripedTable(
        [
          ['Fare details', 3],
          ['PKR', 2, 'right'],
        ],
        lines,
        { size: 8.8 },
      ),
      inWords(t.sell),
    ],
    5,
  )
}

export function ticketInvoicePdf(shop: ShopController, t: AirTicket): PdfLayout {
  const facts = ticketFacts(shop, t)
  const { invoiceNo } = facts
  const { shopName } = companyOf(shop)
  const passengers = passengersOf(t).map(({ name, dob, passport, cnic }, at) => [
    String(at + 1),
    name.toUpperCase(),
    passengerType(dob, t),
    passport,
    cnic,
    t.pnr,
  ])
  // A dash stands in for a missing invoice number, so the five fields of the code keep their
  // places.
  const qr: Block = {
    type: 'qr',
    size: 62,
    text: [shopName, invoiceNo || '-', `PNR ${t.pnr}`, `Rs ${amountText(t.sell)}`, dateText(t.date)].join(' | '),
  }
  const verify = row([qr, stack([grey('Scan to verify booking', 7.8), ink(dotted(t.pnr, invoiceNo), 8.5, 700)])], {
    widths: [{ fixed: 62 }, 1],
    gap: 10,
    align: 'middle',
  })
  // The itinerary heading is made together with the first flight, so a ticket without segments
  // shows neither. The terms are split after each full stop that a space follows; the stop stays
  // with its sentence, and each sentence becomes a bullet, with the remarks last.
  return agencyPdf(shop, `Ticket Invoice ${invoiceNo}`, pages.a4, [
    pdfHeader(shop, 'TICKET INVOICE', `Issued ${dateText(t.date)}`, invoiceNo || `PNR ${t.pnr}`),
    billToAndBooking(t, facts),
    sectionTitle('Passengers'),
    stripedTable(
      [
        ['#', 0.5],
        ['Passenger', 3.2],
        ['Type', 1.1],
        ['Passport', 1.8],
        ['CNIC', 2],
        ['PNR', 1.3],
      ],
      passengers,
      { size: 8.3 },
    ),
    ...segmentsOf(t).map((segment, at) =>
      stack([at === 0 ? sectionTitle('Itinerary') : space(5), flightBox(t, segment)]),
    ),
    stack([
      sectionTitle('Terms & notes'),
      ...present(...ticketTerms().split(/(?<=\.)\s+/), t.remarks).map((line) => grey(`• ${line}`, 7.8)),
    ]),
    space(14),
    row([verify, fareTable(t, facts)], { widths: [11, 9], gap: 14 }),
    stack([
      space(34),
      row([signature('Customer signature'), signature(`For ${shopName}`)], { gap: 150 }),
      space(12),
      ink('Thank you for travelling with us!', 10, 700, { colour: colours.accent, spacing: 0.5, align: 'center' }),
    ]),
  ])
}

/** One small page for each passenger of a group. */
export function passengerSlipsPdf(shop: ShopController, t: AirTicket): PdfLayout {
  const { invoiceNo, status } = ticketFacts(shop, t)
  const passengers = passengersOf(t)
  // The passengers' own fares are used only if they add up to exactly the ticket's price. For a
  // ticket of 90,000, fares of 40,000, 30,000 and 20,000 are printed as they are; if they do not
  // match, each of the three slips shows 30,000.
  const haveFares = roundedSum(passengers, ({ sell }) => sell) === t.sell
  const state = inRefundState(t) ? pill(status, false) : pill('Confirmed', true)
  const slips = passengers.flatMap((passenger, at) => {
    const rows = pairs(
      ['No.', `Passenger ${at + 1} / ${passengers.length}`],
      ['Passport', passportText(passenger)],
      ['CNIC', passenger.cnic],
      ['Date of birth', optionalDate(passenger.dob)],
      ['Nationality', passenger.nation],
      ['Group', t.group],
      ['PNR', t.pnr],
      ['Invoice #', invoiceNo],
    )
    const fare = ink(money(haveFares ? passenger.sell : t.sell / passengers.length), 16, 700, {
      colour: colours.accent,
      align: 'right',
    })
    // The page break comes before every slip but the first, else the document would open with an
    // empty page.
    return present<Block>(
      at > 0 && { type: 'newPage' },
      row(
        [
          brandBlock(shop, 32, 12),
          stack([ink('Passenger Slip', 14, 800, { colour: colours.accent, align: 'right' }), state], 3),
        ],
        { widths: [12, 7], gap: 8 },
      ),
      stack(
        [
          space(14),
          caption('Passenger'),
          ink(passenger.name, 13, 700),
          ...labelRows(rows),
          space(8),
          caption('Flights'),
        ],
        3,
      ),
      ...ticketSegmentLines(t).map((line) => stack([space(4), framed([ink(line, 8.5, 500)])])),
      stack(
        [
          space(),
          box(row([ink('Fare', 10, 600), fare], { align: 'middle' }), {
            fill: colours.tint,
            radius: 6,
            padding: [8, 12],
          }),
          grey(eTicketNote(), 7.8),
        ],
        12,
      ),
    )
  })
  // Each slip begins with its own brand block, so the running head that agencyPdf sets for later
  // pages is taken off again.
  return { ...agencyPdf(shop, `Passenger slips ${t.pnr}`, pages.a5, slips), laterHead: undefined }
}
