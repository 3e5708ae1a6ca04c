import { formatDate } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import {
  type FareParts,
  farePartKeys,
  fareTotals,
  isTypedFlight,
  mapFareParts,
  priceOfPassengers,
  typedDay,
  typedFareParts,
} from '#editions/shared/airTickets/airTickets.ts'
import { knownPlace } from '#editions/shared/airTickets/places.ts'
import { moneyIn, numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { roundedSum } from '../ledger/entries.ts'
import type { AgencyParty } from '../parties/party.ts'
import type { AgencyProfile } from '../settings/profile.ts'
import {
  type FlightSegment,
  hasFareBreakdown,
  passengerCount,
  passengersOf,
  segmentsOf,
  type TicketPassenger,
  type TicketValues,
} from './ticket.ts'

type TypedPassenger = Record<keyof TicketPassenger, string>

/** The ticket form as it is typed. */
export interface TicketDraft
  extends Record<
      'pnr' | 'contact' | 'group' | 'cost' | 'sell' | 'rcv' | 'terms' | 'ref' | 'remarks' | 'joined',
      string
    >,
    Pick<TicketValues, 'date' | 'due' | 'airline' | 'soldTo' | 'supplier' | 'mode' | 'payType'> {
  /** the fare is broken into its parts */
  fare: boolean
  parts: FareParts<string>
  paxs: readonly TypedPassenger[]
  segs: readonly FlightSegment[]
}

export const blankPassenger = (): TypedPassenger => ({
  name: '',
  cnic: '',
  passport: '',
  passExp: '',
  dob: '',
  nation: '',
  phone: '',
  cost: '',
  sell: '',
})

export const blankSegment = (from = ''): FlightSegment => ({
  from,
  to: '',
  airline: '',
  flight: '',
  date: 0,
  time: '',
  cls: '',
  bag: '',
})

const noMoney = () =>
  ({
    joined: '',
    cost: '',
    sell: '',
    rcv: '',
    ref: '',
    fare: false,
    parts: mapFareParts(() => ''),
    date: 0,
    due: 0,
    mode: 'Cash',
    payType: 'full',
  }) as const

/** A buyer with his credit days, which count once the ticket is sold on credit. */
export const withBuyer = (buyer: AgencyParty | undefined, { defTerms }: AgencyProfile) => ({
  soldTo: buyer?.uid ?? '',
  terms: String(buyer?.terms || defTerms),
})

/** What a new ticket takes from the party on whose page it began: a supplier's is bought from him, not sold to him. */
export const withParty = (party: AgencyParty | undefined, profile: AgencyProfile): Partial<TicketDraft> =>
  party?.type === 'supplier' ? { supplier: party.uid } : withBuyer(party, profile)

export const newDraft = (profile: AgencyProfile, party?: AgencyParty): TicketDraft => ({
  ...noMoney(),
  ...withBuyer(undefined, profile),
  supplier: '',
  ...withParty(party, profile),
  pnr: '',
  contact: '',
  group: '',
  remarks: '',
  airline: profile.airlines[0] ?? '',
  paxs: [blankPassenger()],
  segs: [blankSegment(profile.cities[0])],
})

const dayField = (at: number) => (at === 0 ? '' : formatDate(at, 'dd/MM/yyyy'))

export function editDraft(ticket: TicketValues, { defTerms }: AgencyProfile): TicketDraft {
  const { pnr, contact, group, ref, remarks, date, due, airline, soldTo, supplier, mode, payType } = ticket
  const isGroup = ticket.paxList.length > 0
  /** Where the passengers' amounts made the total, a free one was typed as 0. */
  const ownAmount = (key: 'cost' | 'sell', amount: number) =>
    isGroup && ticket[key] > 0 && roundedSum(ticket.paxList, (passenger) => passenger[key]) === ticket[key]
      ? String(amount)
      : numberFieldText(amount)
  const fare = hasFareBreakdown(ticket)
  const totals = fareTotals(ticket)
  const parts = mapFareParts((key) => numberFieldText(ticket[key]))
  if (fare && !isPositive(Math.abs(totals.cost))) parts.cBase = numberFieldText(ticket.cost)
  if (fare && !isPositive(Math.abs(totals.sale))) parts.sBase = numberFieldText(ticket.sell)
  return {
    ...{ pnr, contact, group, ref, remarks, date, due, airline, soldTo, supplier, mode, payType, fare, parts },
    joined: '',
    cost: numberFieldText(ticket.cost),
    sell: numberFieldText(ticket.sell),
    // also a 0: an empty field means that all of it was paid
    rcv: String(ticket.received),
    terms: String(ticket.terms || defTerms),
    segs: segmentsOf(ticket),
    paxs: passengersOf(ticket).map((passenger) => ({
      ...passenger,
      passExp: dayField(passenger.passExp),
      dob: dayField(passenger.dob),
      phone: isGroup ? passenger.phone : '',
      cost: isGroup ? ownAmount('cost', passenger.cost) : '',
      sell: isGroup ? ownAmount('sell', passenger.sell) : '',
    })),
  }
}

/** The same journey without its amounts: the new ticket costs only what the change costs. */
export function reissueDraft(ticket: TicketValues, profile: AgencyProfile): TicketDraft {
  const draft = editDraft(ticket, profile)
  const paxs = draft.paxs.map((passenger) => ({ ...passenger, cost: '', sell: '' }))
  return { ...draft, ...noMoney(), paxs, remarks: `Reissue / date change of ${ticket.pnr}` }
}

/** The sum of the passengers' own amounts, once each of them has one; 0 for a single passenger, who has none. */
export const passengersSum = ({ paxs }: TicketDraft, key: 'cost' | 'sell'): number =>
  paxs.length > 1 && paxs.every((passenger) => passenger[key] !== '')
    ? roundedSum(paxs, (passenger) => moneyIn(passenger[key]))
    : 0

/**
 * What a change of the passengers changes. The price of a ticket for one is that passenger's own: he keeps it when another
 * joins him, and who is left alone pays no more than his.
 */
export function withPassengers(draft: TicketDraft, paxs: TicketDraft['paxs']): Partial<TicketDraft> {
  const wasAlone = draft.paxs.length === 1
  if (draft.fare || (wasAlone && paxs.length === 1)) return { paxs }
  const { cost, sell } = draft
  const joined = (all: TicketDraft['paxs']) => (wasAlone ? all.with(0, { ...all[0], cost, sell }) : all)
  const [before, after] = [joined(draft.paxs), joined(paxs)]
  const price = (key: 'cost' | 'sell') =>
    priceOfPassengers(
      draft[key],
      before.map((one) => one[key]),
      after.map((one) => one[key]),
    )
  return { paxs: after, cost: price('cost'), sell: price('sell') }
}

/** How many more are to travel than the stored ticket has. */
export const joining = ({ paxs }: TicketDraft, stored?: TicketValues): number =>
  stored ? Math.max(0, paxs.length - passengerCount(stored)) : 0

/**
 * Whoever may not see the stored air bill types that of who joins, as `joined`: here it is added to what he does not see.
 */
export function withJoined(draft: TicketDraft, stored?: TicketValues): TicketDraft {
  const [count, own] = [joining(draft, stored), moneyIn(draft.joined)]
  if (count === 0 || own === 0) return draft
  const more = (typed: string) => numberFieldText(roundMoney(moneyIn(typed) + own))
  const paxs = count === 1 ? draft.paxs.with(-1, { ...draft.paxs.at(-1)!, cost: String(own) }) : draft.paxs
  return {
    ...draft,
    paxs,
    cost: more(draft.cost),
    parts: { ...draft.parts, cBase: more(draft.parts.cBase) },
    joined: '',
  }
}

/** The air bill and the selling price: from the fare's parts, else from the passengers' own amounts, else as typed. */
function draftTotals(draft: TicketDraft): { cost: number; sell: number } {
  if (draft.fare) {
    const { cost, sale } = fareTotals(typedFareParts(draft.parts))
    return { cost, sell: sale }
  }
  const total = (key: 'cost' | 'sell') => passengersSum(draft, key) || moneyIn(draft[key])
  return { cost: total('cost'), sell: total('sell') }
}

/** Switches the breakdown on or off and carries the totals over. */
export function withBreakdown(draft: TicketDraft, fare: boolean): Partial<TicketDraft> {
  const totals = draftTotals(draft)
  const [cost, sell] = [numberFieldText(totals.cost), numberFieldText(totals.sell)]
  if (!fare) return { fare, cost, sell }
  const isEmpty = farePartKeys.every((key) => draft.parts[key] === '')
  return { fare, parts: isEmpty ? { ...draft.parts, cBase: cost, sBase: sell } : draft.parts }
}

export const withKnownPlaces = (draft: TicketDraft, { cities }: AgencyProfile): TicketDraft => ({
  ...draft,
  segs: draft.segs.map((segment) => ({
    ...segment,
    from: knownPlace(segment.from, cities),
    to: knownPlace(segment.to, cities),
  })),
})

export const hasUnreadableDay = ({ paxs }: TicketDraft): boolean =>
  paxs.some(({ passExp, dob }) => typedDay(passExp) === undefined || typedDay(dob) === undefined)

const passengerOf = (typed: TypedPassenger): TicketPassenger => ({
  name: typed.name.trim(),
  cnic: typed.cnic.trim(),
  passport: typed.passport.trim(),
  passExp: typedDay(typed.passExp) ?? 0,
  dob: typedDay(typed.dob) ?? 0,
  nation: typed.nation.trim(),
  phone: typed.phone.trim(),
  cost: moneyIn(typed.cost),
  sell: moneyIn(typed.sell),
})

function travellersOf(draft: TicketDraft) {
  const all = draft.paxs.map(passengerOf)
  const [{ name, cnic, passport, passExp, dob, nation }] = all
  const isGroup = all.length > 1
  const group = isGroup ? draft.group.trim() : ''
  const pax = isGroup ? group || `${name} +${all.length - 1}` : name
  return { pax, group, paxList: isGroup ? all : [], cnic, passport, passExp, dob, nation }
}

function journeyOf({ segs, airline }: TicketDraft) {
  const all = segs.filter(isTypedFlight).map((segment, at) => ({
    ...segment,
    from: segment.from.trim(),
    to: segment.to.trim(),
    airline: at === 0 ? airline : segment.airline,
  }))
  const [first, last] = [all[0], all[all.length - 1]]
  const isPlain = all.length === 1 && !(first.flight || first.time || first.cls || first.bag)
  const to = last.to === first.from ? first.to : last.to
  return { airline, from: first.from, to, travelDate: first.date, segs: isPlain ? [] : all }
}

/** The ticket that a form stands for. A full payment whose amount is left empty is the selling price. */
export function ticketOfDraft(draft: TicketDraft): TicketValues {
  const { soldTo, supplier, mode, payType } = draft
  const date = draft.date || Date.now()
  const totals = draftTotals(draft)
  const isCredit = payType === 'credit'
  const travellers = travellersOf(draft)
  // The passengers' own amounts stay while they make the total: their slips have to come to it.
  const [hasCosts, hasFares] = (['cost', 'sell'] as const).map(
    (key) => roundedSum(travellers.paxList, (one) => one[key]) === totals[key],
  )
  const paxList = travellers.paxList.map((passenger) => ({
    ...passenger,
    cost: hasCosts ? passenger.cost : 0,
    sell: hasFares ? passenger.sell : 0,
  }))
  return {
    ...travellers,
    paxList,
    ...journeyOf(draft),
    ...(draft.fare ? typedFareParts(draft.parts) : mapFareParts(() => 0)),
    ...{ date, soldTo, supplier, mode, payType, ...totals },
    pnr: draft.pnr.trim().toUpperCase(),
    contact: draft.contact.trim(),
    received: !isCredit && draft.rcv === '' ? totals.sell : moneyIn(draft.rcv),
    terms: isCredit ? numberIn(draft.terms) : 0,
    due: isCredit ? draft.due : 0,
    ref: draft.ref.trim(),
    remarks: draft.remarks.trim(),
  }
}
