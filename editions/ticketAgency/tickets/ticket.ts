import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import {
  list,
  looseDecimal,
  looseInteger,
  looseText,
  oneOf,
  paperNumber,
  shape,
  type ValuesOf,
} from '#core/database/field.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { farePartKeys, mapFareParts, routeStops } from '#editions/shared/airTickets/airTickets.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { books, entryFields, paymentMode, postParties, toldAmount } from '../ledger/entries.ts'
import { storedPartyName } from '../ledger/stored.ts'

const travellerFields = {
  cnic: looseText(),
  passport: looseText(),
  passExp: looseInteger(),
  dob: looseInteger(),
  nation: looseText(),
  /** the air bill: what the supplier charges */
  cost: looseDecimal(),
  sell: looseDecimal(),
}
const passengerFields = { name: looseText(), phone: looseText(), ...travellerFields }
const segmentFields = {
  from: looseText(),
  to: looseText(),
  airline: looseText(),
  flight: looseText(),
  date: looseInteger(),
  time: looseText(),
  cls: looseText(),
  bag: looseText(),
}

/** What the ticket form writes. A single passenger and a single plain flight stand in the ticket's own fields. */
const saleFields = {
  ...travellerFields,
  ...mapFareParts(() => looseDecimal()),
  pax: looseText(),
  pnr: looseText(),
  airline: looseText(),
  from: looseText(),
  to: looseText(),
  travelDate: looseInteger(),
  contact: looseText(),
  group: looseText(),
  paxList: list(shape(passengerFields)),
  segs: list(shape(segmentFields)),
  soldTo: looseText(),
  supplier: looseText(),
  /** paid together with the ticket */
  received: looseDecimal(),
  mode: paymentMode(),
  payType: oneOf('full', 'credit'),
  terms: looseInteger(),
  due: looseInteger(),
  ref: looseText(),
  remarks: looseText(),
}

const refundFields = {
  status: oneOf('issued', 'void', 'refunded', 'part_refund', 'reissued'),
  statusAt: looseInteger(),
  statusNote: looseText(),
  /** back from the supplier, and back to the buyer */
  rfSup: looseDecimal(),
  rfCust: looseDecimal(),
  /** paid back at once */
  rfPaid: looseDecimal(),
  rfMode: paymentMode(),
}

/** What a void, refund or reissue writes. The amounts are the totals of all refunds of the ticket. */
const statusFields = {
  ...refundFields,
  statusBy: looseText(),
  /** the state and the totals before each further refund */
  rfBefore: list(shape(refundFields)),
  /** the airline's penalty and the agency's fee, which the credit note shows */
  rfPen: looseDecimal(),
  rfFee: looseDecimal(),
  rfRef: looseText(),
  cnNo: paperNumber(),
  /** the ticket that a reissue replaces, and the one that replaces it */
  parent: looseText(),
  child: looseText(),
}

export const tickets = docFamily(
  'zv_tix',
  'tix_',
  { ...entryFields, ...saleFields, ...statusFields, no: paperNumber() },
  {
    onRestore: 'keep',
    tag: 'tix',
    load: 'history',
    deletion: 'mark',
    order: newestFirst('date', 'createdAt'),
    post: (ticket, post) => {
      postParties(post, ticket.soldTo, ticket.supplier)
      if (ticket.no <= 0) post(books.unnumbered, 'INV', 1)
      if (ticket.cnNo <= 0 && inRefundState(ticket)) post(books.unnumbered, 'CN', 1)
    },
    tells: ({ sell, received, pnr, soldTo }, tx) => ({
      selling: toldAmount(sell),
      received: toldAmount(received),
      PNR: pnr,
      party: storedPartyName(tx, soldTo),
    }),
    tellsCost: ({ cost }) => ({ 'air bill': toldAmount(cost) }),
  },
)

export type AirTicket = DocOf<typeof tickets>
export type TicketValues = ValuesOf<typeof saleFields> & { date: number }
export type TicketStatus = ValuesOf<typeof statusFields>['status']
type RefundValues = Pick<ValuesOf<typeof refundFields>, 'status' | 'rfCust' | 'rfSup' | 'rfPaid'>
export type TicketPassenger = ValuesOf<typeof passengerFields>
export type FlightSegment = ValuesOf<typeof segmentFields>

export const refundStates = ['void', 'refunded', 'part_refund'] as const

/**
 * A reissued ticket is not: it stays a full sale, and its reissue is a ticket of its own. But one desk may have refunded what
 * another reissued, and the money of that stays in the books.
 */
export const inRefundState = ({ status, rfCust, rfSup, rfPaid }: RefundValues): boolean =>
  status === 'reissued' ? rfCust + rfSup + rfPaid > 0 : status !== 'issued'

export const mayBeEdited = ({ status }: AirTicket): boolean => status !== 'void' && status !== 'refunded'
export const mayBeRefunded = ({ status }: AirTicket): boolean => status !== 'void' && status !== 'refunded'

/** Only the MD may delete such a ticket. */
export const hasHistory = ({ status, parent, child }: AirTicket): boolean => status !== 'issued' || !!parent || !!child

export const netCost = (t: AirTicket): number => (inRefundState(t) ? roundMoney(t.cost - t.rfSup) : t.cost)
export const netSale = (t: AirTicket): number => (inRefundState(t) ? roundMoney(t.sell - t.rfCust) : t.sell)
export const paidBack = (t: AirTicket): number => (inRefundState(t) ? t.rfPaid : 0)
export const ticketProfit = (t: AirTicket): number => roundMoney(netSale(t) - netCost(t))

/** What the buyer owes before any payment to his account; below 0 the agency owes him. */
export const buyerOwes = (t: AirTicket): number => roundMoney(netSale(t) - t.received + paidBack(t))

export const marginPct = (profit: number, sale: number): number => (sale > 0 ? (roundMoney(profit) / sale) * 100 : 0)

export const hasFareBreakdown = (t: TicketValues): boolean => farePartKeys.some((key) => t[key] !== 0)

/** The ticket once for each of its refunds, with the amounts of that refund alone. */
export function refundsOf(ticket: AirTicket): readonly AirTicket[] {
  if (!inRefundState(ticket)) return []
  if (ticket.rfBefore.length === 0) return [ticket]
  const totals = [...ticket.rfBefore, ticket]
  return totals.map(({ status, statusAt, statusNote, rfMode, ...total }, at) => {
    const part = (key: 'rfSup' | 'rfCust' | 'rfPaid') => roundMoney(total[key] - (totals[at - 1]?.[key] ?? 0))
    const amounts = { rfSup: part('rfSup'), rfCust: part('rfCust'), rfPaid: part('rfPaid') }
    return { ...ticket, status, statusAt, statusNote, rfMode, ...amounts }
  })
}

/** The ticket as it was before a refund of this moment. */
export function beforeRefund(ticket: AirTicket, at: number): AirTicket {
  if (!inRefundState(ticket) || refundMoment(ticket) < at) return ticket
  const last = ticket.rfBefore.findLast(({ statusAt }) => statusAt < at)
  return last ? { ...ticket, ...last } : { ...ticket, status: 'issued' }
}

export const refundMoment = (t: AirTicket): number => (t.statusAt > 0 ? t.statusAt : t.date)

export const refundWord = ({ status }: { status: TicketStatus }): string =>
  status === 'void' ? 'Void' : status === 'part_refund' ? 'Partial refund' : 'Refund'

export function dueDate({ due, payType, date, terms }: AirTicket): number {
  if (due > 0) return due
  return payType === 'credit' ? date + terms * dayLength : date
}

export const passengerCount = (t: TicketValues): number => t.paxList.length || 1

export function passengersOf(t: TicketValues): readonly TicketPassenger[] {
  if (t.paxList.length > 0) return t.paxList
  const { pax, contact, cnic, passport, passExp, dob, nation, cost, sell } = t
  return [{ name: pax, phone: contact, cnic, passport, passExp, dob, nation, cost, sell }]
}

export function segmentsOf({ segs, from, to, airline, travelDate }: TicketValues): readonly FlightSegment[] {
  return segs.length > 0 ? segs : [{ from, to, airline, date: travelDate, flight: '', time: '', cls: '', bag: '' }]
}

/** "Islamabad (ISB)" gives ISB; a place without a code, its first three letters. */
export const placeCode = (place: string): string =>
  (/\(([^)]+)\)/.exec(place)?.[1].trim() ?? place.trim().slice(0, 3)).toUpperCase()

const stopsOf = (t: TicketValues) => routeStops(t.segs.length > 1 ? t.segs : [t])

export const routeCode = (t: TicketValues): string => stopsOf(t).map(placeCode).join('-')
export const routeText = (t: TicketValues): string => stopsOf(t).join(' > ')

/** Many countries want a passport that is valid for six more months. */
export const passportDays = 183
