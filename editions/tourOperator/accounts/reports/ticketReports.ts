/*
 * Builds the report tables on tickets, dues, refunds and passports from the shop's records.
 * `ticketsIn` cuts a ticket's dated figures down to the range and feeds the sale, profit and
 * grouped reports as well as the profit and loss, so they share one notion of what belongs to a
 * period. Money received and pending is no part of those figures and is worked out per ticket
 * under the same range. Dues and passports are measured from `today` instead and ignore the range.
 */
import { dayKey } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type ReportSection, type TableColumn, tableOf } from '#kit/data/report.ts'
import { daysSince, displayDate } from '../../access/dates.ts'
import { ticketPaid, ticketPending, ticketRefundDue, ticketReturned } from '../../travel/payments/openDues.ts'
import { pilgrims } from '../../travel/pilgrims/pilgrim.ts'
import { pendingTickets } from '../../travel/tickets/openTickets.ts'
import {
  creditNoteNumber,
  isRefunded,
  refundDay,
  type Ticket,
  ticketDisplayNumber,
  ticketFigures,
  ticketRefunds,
  tickets,
} from '../../travel/tickets/ticket.ts'
import { ticketParty, ticketRouteText } from '../../travel/tickets/ticketFacts.ts'
import { type DayRange, isInRange } from './dayRange.ts'

/** What a report is made for. */
export interface ReportQuestion {
  shop: ShopController
  range: DayRange
  /** of the passport report; 0 for all */
  months: number
  today: string
  /**
   * Only the grouped report reads this here; `profitReport` shows cost and profit regardless, so
   * its caller has to decide who may open it.
   */
  showsProfit: boolean
}

/** A ticket with what it brought and earned in a period. */
interface TicketInPeriod {
  ticket: Ticket
  /** of its sale, or of its refund when only that is in the period */
  date: string
  /**
   * Negative when only a refund falls in the period.
   */
  sale: number
  profit: number
}

/**
 * A sale of 1000 in December with a credit of 900 in January gives 1000 for December, -900 for
 * January and 100 for a range over both.
 */
export const ticketsIn = (shop: ShopController, range: DayRange): TicketInPeriod[] =>
  shop.docs.of(tickets).rows.flatMap((ticket) => {
    const counted = ticketFigures(shop, ticket).filter(({ date }) => isInRange(range, date))
    // A ticket with nothing in the range is left out, which also makes sure that `counted[0]`
    // exists below.
    if (counted.length === 0) return []
    const sale = sumOf(counted, (part) => part.sale)
    // Takes the day of the first counted figure, so `ticketFigures` has to list the sale ahead of
    // its refunds; `groupedTicketReport` compares this day with the posting date.
    return { ticket, date: counted[0].date, sale, profit: sale - sumOf(counted, ({ cost }) => cost) }
  })

/** What was paid for a ticket, beside its sale, less what went back on it, beside its refund. */
function receivedIn(shop: ShopController, range: DayRange, ticket: Ticket): number {
  // `ticketPaid` is already less what went back, so that is added again for the day of sale. With
  // 1000 paid and 900 returned it gives 100: the sale's period shows 100 + 900 = 1000, the
  // refund's -900, and a range over both 100.
  const paidBack = ticketReturned(shop, ticket)
  const paid = isInRange(range, ticket.posting_date) ? ticketPaid(shop, ticket) + paidBack : 0
  return isInRange(range, refundDay(ticket)) ? paid - paidBack : paid
}

/**
 * What is open belongs to the day of sale alone, so a ticket refunded in a later period is not
 * counted as owing in both.
 */
const pendingIn = (shop: ShopController, range: DayRange, ticket: Ticket): number =>
  isInRange(range, ticket.posting_date) ? ticketPending(shop, ticket) : 0

const partyName = (shop: ShopController, ticket: Ticket) => ticketParty(shop, ticket)?.name ?? 'Walk-in'

/**
 * Asks for just the ticket and the date, so that refund rows, which carry no profit, can use these
 * columns too.
 */
const whichTicket: TableColumn<Pick<TicketInPeriod, 'ticket' | 'date'>>[] = [
  ['Date', ({ date }) => displayDate(date)],
  ['Ticket', ({ ticket }) => ticketDisplayNumber(ticket)],
  ['Passenger', ({ ticket }) => ticket.passenger_name],
]

export function saleReport({ shop, range }: ReportQuestion): ReportSection {
  return tableOf(ticketsIn(shop, range), [
    ...whichTicket,
    ['Route', ({ ticket }) => ticketRouteText(ticket)],
    ['Party', ({ ticket }) => partyName(shop, ticket)],
    ['Sale', ({ sale }) => sale, 'sum'],
    ['Received', ({ ticket }) => receivedIn(shop, range, ticket), 'sum'],
    ['Pending', ({ ticket }) => pendingIn(shop, range, ticket), 'sum'],
  ])
}

export const profitReport = ({ shop, range }: ReportQuestion): ReportSection =>
  tableOf(ticketsIn(shop, range), [
    ...whichTicket,
    ['Airline', ({ ticket }) => ticket.airline],
    ['Cost', ({ sale, profit }) => sale - profit, 'sum'],
    ['Sale', ({ sale }) => sale, 'sum'],
    ['Profit', ({ profit }) => profit, 'sum'],
  ])

/** The tickets of the period by airline, route or group, the largest sale first. */
export const groupedTicketReport =
  (header: string, keyOf: (ticket: Ticket) => string) =>
  ({ shop, range, showsProfit }: ReportQuestion): ReportSection => {
    // Turns `receivedIn` or `pendingIn` into a column that adds it up over the tickets of a group.
    const sum = (figure: typeof receivedIn) => (group: { own: TicketInPeriod[] }) =>
      sumOf(group.own, ({ ticket }) => figure(shop, range, ticket))
    // Tickets that are here only for a refund are not counted as sold, so they add no ticket and
    // no pax although their negative sale lowers the sum.
    const sold = ({ own }: { own: TicketInPeriod[] }) =>
      own.flatMap(({ ticket, date }) => (date === ticket.posting_date ? ticket : []))
    // Keys are trimmed, so stray spaces do not split a group, and blank ones share the dash.
    const groups = [...Map.groupBy(ticketsIn(shop, range), ({ ticket }) => keyOf(ticket).trim() || '—')]
      .map(([name, own]) => ({ name, own, sale: sumOf(own, ({ sale }) => sale) }))
      .sort((a, b) => b.sale - a.sale)
    return tableOf(groups, [
      [header, ({ name }) => name],
      ['Tickets', (group) => sold(group).length, 'count'],
      ['Pax', (group) => sumOf(sold(group), (ticket) => Math.max(1, ticket.pax_count)), 'count'],
      ['Sale', ({ sale }) => sale, 'sum'],
      ['Received', sum(receivedIn), 'sum'],
      ['Pending', sum(pendingIn), 'sum'],
      showsProfit && ['Profit', ({ own }) => sumOf(own, ({ profit }) => profit), 'sum'],
    ])
  }

/**
 * Positive is overdue: 1 gives '1 late', and -3 gives 'in 3d'.
 */
function dueStatus(daysLate: number): string {
  if (daysLate === 0) return 'TODAY'
  return daysLate > 0 ? `${daysLate} late` : `in ${-daysLate}d`
}

/** Who is to pay, the longest overdue first. */
export function dueReport({ shop, today }: ReportQuestion): ReportSection {
  // Without a due date the ticket was to be paid on the day it was posted.
  const dueDate = (ticket: Ticket) => ticket.due_date || ticket.posting_date
  // The days are worked out once per ticket, as both the sort and the status column need them.
  // Where `daysSince` has no answer the ticket counts as due today.
  const late = new Map(pendingTickets(shop).map((ticket) => [ticket, daysSince(dueDate(ticket), today) ?? 0]))
  const daysLate = (ticket: Ticket) => late.get(ticket) ?? 0
  return tableOf(
    [...late.keys()].sort((a, b) => daysLate(b) - daysLate(a)),
    [
      ['Due Date', (ticket) => displayDate(dueDate(ticket))],
      ['Status', (ticket) => dueStatus(daysLate(ticket))],
      ['Ticket', ticketDisplayNumber],
      ['Passenger', (ticket) => ticket.passenger_name],
      ['Party', (ticket) => partyName(shop, ticket)],
      ['Contact', (ticket) => ticket.contact || (ticketParty(shop, ticket)?.contact ?? '')],
      ['Type', (ticket) => ticket.pay_type || 'Full'],
      ['Pending', (ticket) => ticketPending(shop, ticket), 'sum'],
    ],
  )
}

/**
 * Each refund on its own day. The penalty is what the customer does not get back: a further refund of a ticket gives back some of
 * it, so that no earlier day changes and the columns add up over any period.
 */
export function refundReport({ shop, range }: ReportQuestion): ReportSection {
  // The sale stands on a ticket's first refund and the amount still to pay back on its last, so
  // each is summed once. This has to happen before the range is applied: otherwise a second refund
  // seen alone would count as the first and bring the sale again.
  const refunds = shop.docs
    .of(tickets)
    .rows.filter(isRefunded)
    .flatMap((ticket) =>
      ticketRefunds(shop, ticket).map(({ date, credit }, at, all) => ({
        ...{ ticket, date, credit },
        sale: at === 0 ? ticket.sale_price : 0,
        due: at === all.length - 1 ? ticketRefundDue(shop, ticket) : 0,
      })),
    )
  // For a sale of 1000 with credits of 200 and then 100, the penalties are 800 and -100, together
  // the 700 that the customer lost. `toSpliced` returns a copy, so the shared columns stay as they
  // are for the other reports.
  return tableOf(
    refunds.filter(({ date }) => isInRange(range, date)),
    [
      ...whichTicket.toSpliced(1, 0, [
        'Credit Note',
        ({ ticket }) => (ticket.cn_no > 0 ? creditNoteNumber(ticket) : ''),
      ]),
      ['Status', ({ ticket }) => ticket.status],
      ['Sale', ({ sale }) => sale, 'sum'],
      ['Penalty', ({ sale, credit }) => sale - credit, 'sum'],
      ['Refund', ({ credit }) => credit, 'sum'],
      ['To Pay Back', ({ due }) => due, 'sum'],
    ],
  )
}

interface PassportHolder {
  name: string
  passport: string
  expiry: string
  contact: string
  /**
   * The record the passport was found in, not a day.
   */
  from: string
}

/** The pilgrims, then the passengers of the newest tickets first. */
function passportHolders(shop: ShopController): PassportHolder[] {
  // Pilgrims have to come first: `passportReport` keeps the first usable entry of a passport, so
  // theirs wins over a ticket's.
  const ofPilgrims = shop.docs.of(pilgrims).rows.map(({ name, passport_no, passport_expiry, phone }) => ({
    name,
    passport: passport_no,
    expiry: passport_expiry,
    contact: phone,
    from: 'Mutamer',
  }))
  // The main passenger is put into the shape of the `pax` entries so that all go the same way.
  // Those without an expiry drop out, and the whole party gets the ticket's contact.
  const ofTickets = shop.docs.of(tickets).rows.flatMap((ticket) =>
    [{ name: ticket.passenger_name, passport: ticket.passport_no, pass_exp: ticket.pass_exp }, ...ticket.pax]
      .filter(({ pass_exp }) => pass_exp)
      .map(({ name, passport, pass_exp }) => ({
        name,
        passport,
        expiry: pass_exp,
        contact: ticket.contact,
        from: ticketDisplayNumber(ticket),
      })),
  )
  return [...ofPilgrims, ...ofTickets]
}

/** A day that the month does not have becomes its last. */
function monthsAfter(day: string, months: number): string {
  const [year, month, date] = day.split('-').map(Number)
  // `month` counts from 1 but `Date` from 0, so day 0 here is the last day of the target month.
  // For 2026-11-30 and 3 months that is 28 February 2027, and the smaller of 30 and 28 is taken.
  const last = new Date(year, month + months, 0)
  return dayKey(last.setDate(Math.min(date, last.getDate())))
}

/** Each passport once, the first to expire on top. */
export function passportReport({ shop, months, today }: ReportQuestion): ReportSection {
  const listed = new Map<string, PassportHolder & { daysLeft: number }>()
  for (const holder of passportHolders(shop)) {
    // Upper case makes 'ab1' and 'AB1' one passport; a holder without a number is known by name.
    const key = (holder.passport || holder.name).toUpperCase()
    // An entry whose expiry gives no number of days does not take the key, so a later one for the
    // same passport can still be listed.
    const days = key && !listed.has(key) ? daysSince(holder.expiry, today) : undefined
    if (days !== undefined) listed.set(key, { ...holder, daysLeft: -days })
  }
  // There is no lower bound, so expired passports stay on the list whatever the number of months.
  const limit = { from: '', to: months > 0 ? monthsAfter(today, months) : '' }
  const holders = [...listed.values()].filter(({ expiry }) => isInRange(limit, expiry))
  return tableOf(
    holders.sort((a, b) => a.daysLeft - b.daysLeft),
    [
      ['Name', ({ name }) => name],
      ['Passport', ({ passport }) => passport.toUpperCase()],
      ['Expiry', ({ expiry }) => displayDate(expiry)],
      ['Days Left', ({ daysLeft }) => (daysLeft < 0 ? 'EXPIRED' : `${daysLeft} days`)],
      ['Contact', ({ contact }) => contact],
      ['Record', ({ from }) => from],
    ],
  )
}
