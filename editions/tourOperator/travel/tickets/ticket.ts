import type { DocOf } from '#core/database/documents/docFamily.ts'
import {
  listOf,
  looseDecimal,
  looseInteger,
  looseText,
  optional,
  paperNumber,
  shape,
  type ValuesOf,
} from '#core/database/field.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { type AgencyBooks, agencyRecords, looseFlag, receiptFields, recordsWhere, sumIn } from '../../access/record.ts'
import { expectPurchase } from '../../posting/expectedPostings.ts'
import { postKeptMoney, postProfit, ticketPaidBook } from '../../posting/profit.ts'

export const ticketStatuses = ['Issued', 'Hold', 'Void', 'Refunded', 'Cancelled', 'Reissued'] as const

/** "Cancelled" is only a label: such a ticket is still owed for. */
export const refundStatuses = ['Refunded', 'Void'] as const

const passengerFields = {
  name: looseText(),
  passport: looseText(),
  pass_exp: looseText(),
  dob: looseText(),
  nation: looseText(),
  cost: looseDecimal(),
  sale: looseDecimal(),
}

const segmentFields = { flight: looseText(), from: looseText(), to: looseText(), date: looseText(), time: looseText() }

/** What the ticket form fills in. */
const enteredFields = {
  passenger_name: looseText(),
  passport_no: looseText(),
  pass_exp: looseText(),
  dob: looseText(),
  nation: looseText(),
  contact: looseText(),
  group_name: looseText(),
  source: looseText(),
  destination: looseText(),
  trip_type: looseText(),
  travel_date: looseText(),
  posting_date: looseText(),
  ticket_no: looseText(),
  pnr_code: looseText(),
  airline: looseText(),
  description: looseText(),
  net_fare: looseDecimal(),
  taxes: looseDecimal(),
  markup: looseDecimal(),
  /** whether the price was entered as the seven parts below */
  fare_on: looseFlag(),
  c_base: looseDecimal(),
  c_tax: looseDecimal(),
  c_other: looseDecimal(),
  s_base: looseDecimal(),
  s_tax: looseDecimal(),
  s_fee: looseDecimal(),
  disc: looseDecimal(),
  /** all passengers, the main one first; empty when he travels alone */
  pax: listOf(passengerFields),
  pax_count: looseInteger(1),
  pax_names: looseText(),
  segs: listOf(segmentFields),
  supplier_id: looseText(),
  client_id: looseText(),
  pay_type: looseText('Full'),
  /** days of credit */
  terms: looseDecimal(),
  status: looseText('Issued'),
}

const ticketFields = {
  ...enteredFields,
  sale_price: looseDecimal(),
  sector: looseText(),
  due_date: looseText(),
  /** the credit note: what the customer gets back; none when the status was only set by hand */
  rf_cust: optional(looseDecimal()),
  /** what the supplier gives back */
  rf_sup: optional(looseDecimal()),
  /** the same totals before each further refund, with its day */
  rf_before: optional(listOf({ date: looseText(), cust: looseDecimal(), sup: looseDecimal() })),
  cn_no: paperNumber(),
  status_at: looseText(),
  status_by: looseText(),
  status_note: looseText(),
  reissued_from: looseText(),
  reissued_to: looseText(),
  /** to another party than it was sold to */
  given: looseFlag(),
}

export type TicketEntry = ValuesOf<typeof enteredFields>
export type TicketValues = ValuesOf<typeof ticketFields>

/** Which tickets were given to another party. */
export const givenBook = 'jd.given'

export const tickets = agencyRecords('jd_ord', 'tkt_', ticketFields, {
  lookups: ['client_id', 'cn_no'],
  post: (ticket, post) => {
    for (const { date, sale, cost } of ticketMoves(ticket)) postProfit(post, 'tickets', date, sale - cost)
    expectPurchase(post, ticket.uid, ticket.supplier_id, ticketCost(ticket))
    if (ticket.given) post(givenBook, ticket.uid, 1)
    if (agreedSale(ticket) === undefined) postKeptMoney(post, ticket.posting_date, ticket.uid)
  },
  postVersion: 2,
})

export type Ticket = DocOf<typeof tickets>

const paymentFields = {
  ticket_id: looseText(),
  client_id: looseText(),
  ...receiptFields,
  rv: paperNumber(),
  pv: paperNumber(),
}

export const ticketPayments = agencyRecords('jd_log', 'tpay_', paymentFields, {
  lookups: ['ticket_id', 'rv', 'pv'],
  post: (payment, post) => post(ticketPaidBook, payment.ticket_id, payment.amount_received),
})

export type TicketPayment = DocOf<typeof ticketPayments>

/** The copy of a deleted ticket and its payments, from which a new ticket can be made. */
export const binEntries = agencyRecords('jd_log', 'bin_', {
  kind: looseText('ticket'),
  title: looseText(),
  amount: looseDecimal(),
  data: shape(ticketFields),
  pays: listOf(paymentFields),
  dt: looseText(),
})

export type BinEntry = DocOf<typeof binEntries>

export const isRefunded = ({ status }: Pick<Ticket, 'status'>): boolean => refundStatuses.some((one) => one === status)

/** The day of the refund, which is never before that of the sale. */
export const refundDay = ({
  status_at,
  updated_at,
  posting_date,
}: Pick<Ticket, 'status_at' | 'updated_at' | 'posting_date'>): string =>
  [(status_at || updated_at).slice(0, 10), posting_date].sort()[1]

/** What the customer has to pay in the end. None for a refund without a credit note: the agency keeps what it got. */
function agreedSale(ticket: TicketValues): number | undefined {
  if (!isRefunded(ticket)) return ticket.sale_price
  return ticket.rf_cust === undefined ? undefined : ticket.sale_price - ticket.rf_cust
}

/** What the supplier is owed for the ticket. */
export function ticketCost(ticket: TicketValues): number {
  const cost = ticket.net_fare + ticket.taxes
  return isRefunded(ticket) ? Math.max(0, cost - (ticket.rf_sup ?? cost)) : cost
}

/** The totals after each refund. None without a credit note. */
export function refundTotals(ticket: Parameters<typeof refundDay>[0] & TicketValues) {
  const { rf_cust: cust, net_fare, taxes, rf_before = [] } = ticket
  if (!isRefunded(ticket) || cust === undefined) return []
  const before = rf_before.map((totals) => ({ ...totals, date: refundDay({ ...ticket, status_at: totals.date }) }))
  return [...before, { date: refundDay(ticket), cust, sup: net_fare + taxes - ticketCost(ticket) }]
}

/** What the ticket brought and cost on its day, and below 0 on the day of each refund what that gave back. */
function ticketMoves(ticket: Parameters<typeof refundDay>[0] & TicketValues, kept = 0) {
  const { posting_date: date, sale_price: sale, net_fare, taxes, rf_cust: credit } = ticket
  const cost = ticketCost(ticket)
  if (!isRefunded(ticket)) return [{ date, sale, cost }]
  if (credit === undefined) return [{ date, sale: kept, cost }]
  const refunds = refundTotals(ticket).map(({ date, cust, sup }, at, all) => {
    const before = all[at - 1]
    return { date, sale: (before?.cust ?? 0) - cust, cost: (before?.sup ?? 0) - sup }
  })
  return [{ date, sale, cost: net_fare + taxes }, ...refunds]
}

/** By day: a refund changes nothing of the day on which the ticket was sold. */
export const ticketFigures = (books: AgencyBooks, ticket: Ticket) => ticketMoves(ticket, ticketReceived(books, ticket))

/** Less what was paid back. */
export const ticketReceived = (books: AgencyBooks, ticket: Ticket): number => sumIn(books, ticketPaidBook, ticket.uid)

export const ticketPaidBack = (books: AgencyBooks, { uid }: Ticket): number =>
  sumOf(recordsWhere(books, ticketPayments, 'ticket_id', uid), ({ amount_received }) => Math.max(0, -amount_received))

export const ticketNetSale = (books: AgencyBooks, ticket: Ticket): number =>
  agreedSale(ticket) ?? ticketReceived(books, ticket)

export const ticketProfit = (books: AgencyBooks, ticket: Ticket): number =>
  ticketNetSale(books, ticket) - ticketCost(ticket)

interface Credit {
  date: string
  credit: number
}

/** What each refund has added to the total. */
const addedBy = (totals: { date: string; total: number }[]): Credit[] =>
  totals.map(({ date, total }, at) => ({ date, credit: total - (totals[at - 1]?.total ?? 0) }))

const isAny = ({ credit }: Credit) => credit !== 0

/** What the customer was credited, by the day of each refund. */
export const ticketCredits = (books: AgencyBooks, ticket: Ticket): Credit[] =>
  ticketRefunds(books, ticket).filter(isAny)

/** The same with the refunds and voids that gave nothing back. */
export function ticketRefunds(books: AgencyBooks, ticket: Ticket): Credit[] {
  const totals = refundTotals(ticket).map(({ date, cust }) => ({ date, total: cust }))
  const whole = { date: refundDay(ticket), total: ticket.sale_price - ticketNetSale(books, ticket) }
  return addedBy(totals.length > 0 ? totals : [whole])
}

/** What the supplier gave back, by the day of each refund. */
export function supplierCredits(ticket: Ticket): Credit[] {
  const totals = refundTotals(ticket).map(({ date, sup }) => ({ date, total: sup }))
  const whole = { date: refundDay(ticket), total: ticket.net_fare + ticket.taxes - ticketCost(ticket) }
  return addedBy(totals.length > 0 ? totals : [whole]).filter(isAny)
}

/**
 * Only the day of a refund is stored. The time is that of the ticket's last change, when that was on the same day; empty when
 * none is known.
 */
export function refundMoment({ updated_at, posting_date, created_at }: Ticket, date: string): string {
  if (updated_at.startsWith(date)) return updated_at
  return date === posting_date ? created_at : ''
}

/** Below 0 when the agency holds more than it may keep. */
export const ticketBalance = (books: AgencyBooks, ticket: Ticket): number =>
  ticketNetSale(books, ticket) - ticketReceived(books, ticket)

export const ticketDisplayNumber = ({ ticket_no, no }: Ticket): string => ticket_no || seriesText('TKT-', no)

export const creditNoteNumber = ({ cn_no }: Ticket): string => seriesText('CN-', cn_no)
