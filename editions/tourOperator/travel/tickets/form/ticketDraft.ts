import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import {
  type FareParts,
  farePartKeys,
  fareTotals,
  isTypedFlight,
  mapFareParts,
  priceOfPassengers,
  typedFareParts,
} from '#editions/shared/airTickets/airTickets.ts'
import { airportCode } from '#editions/shared/airTickets/places.ts'
import { numberFieldText, numberIn } from '#kit/formats/typedNumber.ts'
import { displayDate } from '../../../access/dates.ts'
import type { Party } from '../../../parties/party.ts'
import { dayForTyping, dayProblem, storedDay } from '../../typedDays.ts'
import { type Ticket, type TicketEntry, ticketDisplayNumber, tickets } from '../ticket.ts'
import { isPassportShort, type Passenger, passportDays, type Segment, ticketPurchase } from '../ticketFacts.ts'

export const formFeatures = ['tk_agents', 'tk_passport', 'tk_multi', 'tk_segs', 'tk_fare', 'tk_credit'] as const

/** What is fixed when the form opens. */
export interface FormSetup {
  edited?: Ticket
  reissued?: Ticket
  /** the agency's switches */
  has: Record<(typeof formFeatures)[number], boolean>
  /** only in an edit: whoever issues a ticket has to type its cost */
  hidesCost: boolean
}

const textKeys = [
  'passenger_name',
  'passport_no',
  'nation',
  'contact',
  'group_name',
  'source',
  'destination',
  'travel_date',
  'posting_date',
  'ticket_no',
  'pnr_code',
  'airline',
  'description',
  'supplier_id',
  'client_id',
  'trip_type',
  'status',
] as const

type Texts = Record<(typeof textKeys)[number], string>

const mapTexts = (textOf: (key: keyof Texts) => string) =>
  Object.fromEntries(textKeys.map((key) => [key, textOf(key)])) as Texts

const storedFareKeys = {
  cBase: 'c_base',
  cTax: 'c_tax',
  cOther: 'c_other',
  sBase: 's_base',
  sTax: 's_tax',
  sFee: 's_fee',
  disc: 'disc',
} as const

type TypedPassenger = Record<keyof Passenger, string>

/** What stands in the form's fields. */
export interface TicketDraft extends Texts, Record<'pass_exp' | 'dob' | 'purchase' | 'sale' | 'recv', string> {
  pay_type: string
  terms: string
  isFareOn: boolean
  fare: FareParts<string>
  mainPrice: Pick<TypedPassenger, 'cost' | 'sale'>
  /** those who travel with the main passenger */
  others: TypedPassenger[]
  segs: Segment[]
}

/** An edit carries the rows of hidden sections along, so that switching a feature off loses nothing. */
export function startDraft({ edited, reissued, has }: FormSetup): TicketDraft {
  // a reissue takes over who travels and where, but no price
  const priced = edited ?? tickets.make()
  const from = edited ?? reissued ?? priced
  const price = (amount: number) => numberFieldText(roundMoney(amount))
  const rowsOf = <Row>(feature: 'tk_multi' | 'tk_segs', rows: Row[]) => (edited || has[feature] ? rows : [])
  const pax = rowsOf('tk_multi', from.pax)
  /** Where the passengers' amounts made the total, a free one was typed as 0. */
  const ownPrice = (key: 'cost' | 'sale', total: number) => {
    const isSum = total > 0 && roundMoney(sumOf(pax, (one) => one[key])) === roundMoney(total)
    return (amount: number) => (edited ? price(amount) || (isSum ? '0' : '') : '')
  }
  const [purchase, sale] = [ticketPurchase(priced), priced.sale_price]
  const [ownCost, ownSale] = [ownPrice('cost', purchase), ownPrice('sale', sale)]
  const [main = { cost: '', sale: '' }, ...others] = pax.map((one) => ({
    ...one,
    pass_exp: dayForTyping(one.pass_exp),
    dob: dayForTyping(one.dob),
    cost: ownCost(one.cost),
    sale: ownSale(one.sale),
  }))
  return {
    ...mapTexts((key) => from[key]),
    ...(reissued && { ticket_no: '', description: `Reissue of ${ticketDisplayNumber(reissued)}` }),
    pass_exp: dayForTyping(from.pass_exp),
    dob: dayForTyping(from.dob),
    // empty for the day on which it is saved: the form may have stayed open over night
    posting_date: priced.posting_date,
    trip_type: from.trip_type === 'One-way' ? 'Single' : from.trip_type || 'Return',
    status: priced.status,
    pay_type: from.pay_type,
    terms: numberFieldText(from.terms),
    purchase: price(purchase),
    sale: price(sale),
    recv: '',
    isFareOn: priced.fare_on,
    fare: mapFareParts((key) => price(priced[storedFareKeys[key]])),
    mainPrice: { cost: main.cost, sale: main.sale },
    others,
    segs: rowsOf('tk_segs', from.segs),
  }
}

type Buyer = Pick<Party, 'uid' | 'contact' | 'terms'>

/** What choosing a party changes. The phone and the credit of the one chosen before must not stay on the ticket. */
export function partyValues(draft: TicketDraft, party?: Buyer, before?: Buyer): Partial<TicketDraft> {
  return {
    client_id: party?.uid ?? '',
    ...(draft.contact === before?.contact && { contact: '' }),
    ...(before && before.terms > 0 && numberIn(draft.terms) === before.terms && { pay_type: 'Full', terms: '' }),
    ...(party?.contact && { contact: party.contact }),
    ...(party && party.terms > 0 && { pay_type: 'Credit', terms: String(party.terms) }),
  }
}

/** The sum of the passengers' own amounts, once each of them has one; 0 for who travels alone. */
function passengersSum({ mainPrice, others }: TicketDraft, { has }: FormSetup, key: 'cost' | 'sale'): number {
  const rows = has.tk_multi && others.length > 0 ? [mainPrice, ...others] : []
  return rows.every((row) => row[key] !== '') ? roundMoney(sumOf(rows, (row) => numberIn(row[key]))) : 0
}

type PassengerRows = Pick<TicketDraft, 'mainPrice' | 'others'>

/**
 * What a change of the passengers changes. The price of a ticket for one is that passenger's own: he keeps it when another
 * joins him, and when he is left alone the ticket costs no more than his.
 */
export function withPassengers(
  draft: TicketDraft,
  { has }: FormSetup,
  changes: Partial<PassengerRows>,
): Partial<TicketDraft> {
  if (has.tk_fare && draft.isFareOn) return changes
  const { purchase, sale, others } = draft
  const before = { others, mainPrice: others.length > 0 ? draft.mainPrice : { cost: purchase, sale } }
  const after = { ...before, ...changes }
  const own = ({ mainPrice, others }: PassengerRows, key: 'cost' | 'sale') =>
    [mainPrice, ...others].map((one) => one[key])
  const price = (typed: string, key: 'cost' | 'sale') => priceOfPassengers(typed, own(before, key), own(after, key))
  return { ...after, purchase: price(purchase, 'cost'), sale: price(sale, 'sale') }
}

function typedTotals(draft: TicketDraft, setup: FormSetup) {
  if (setup.has.tk_fare && draft.isFareOn) {
    const { cost, sale } = fareTotals(typedFareParts(draft.fare))
    return { cost, sale, costBy: 'fare', saleBy: 'fare' } as const
  }
  const [ownCost, ownSale] = [passengersSum(draft, setup, 'cost'), passengersSum(draft, setup, 'sale')]
  return {
    cost: ownCost || numberIn(draft.purchase),
    sale: ownSale || numberIn(draft.sale),
    costBy: ownCost > 0 ? 'passenger' : 'total',
    saleBy: ownSale > 0 ? 'passenger' : 'total',
  } as const
}

/** Cost and sale, and by which fields each is priced. A cost that the user cannot see stays as it is. */
export function draftTotals(draft: TicketDraft, setup: FormSetup) {
  const totals = typedTotals(draft, setup)
  if (!setup.edited || !setup.hidesCost) return totals
  return { ...totals, cost: ticketPurchase(setup.edited) }
}

const upper = (text: string) => text.trim().toUpperCase()

const typedPassengers = (draft: TicketDraft): TypedPassenger[] => {
  const { passenger_name: name, passport_no: passport, pass_exp, dob, nation, mainPrice, others } = draft
  return [{ name, passport, pass_exp, dob, nation, ...mainPrice }, ...others]
}

/** The prices as they are stored. Parts that no longer add up to them are dropped. */
function pricesOf(draft: TicketDraft, setup: FormSetup) {
  const { edited, has, hidesCost } = setup
  const { cost, sale, saleBy } = draftTotals(draft, setup)
  const isSameCost = !!edited && roundMoney(ticketPurchase(edited)) === roundMoney(cost)
  const isSameSale = !!edited && roundMoney(edited.sale_price) === roundMoney(sale)
  const fare_on = saleBy === 'fare' || (!has.tk_fare && draft.isFareOn && isSameCost && isSameSale)
  const parts = typedFareParts(draft.fare)
  const taxes = saleBy === 'fare' && !hidesCost ? parts.cTax : Math.max(0, Math.min(edited?.taxes ?? 0, cost))
  const net_fare = roundMoney(cost - taxes)
  if (hidesCost && !edited?.fare_on) Object.assign(parts, { cBase: net_fare, cTax: taxes })
  const fare = Object.fromEntries(farePartKeys.map((key) => [storedFareKeys[key], fare_on ? parts[key] : 0]))
  return { net_fare, taxes, markup: roundMoney(sale - cost), fare_on, ...fare }
}

const mostListedNames = 99

export function entryOf(draft: TicketDraft, setup: FormSetup): Partial<TicketEntry> {
  const [totals, passengers] = [draftTotals(draft, setup), typedPassengers(draft)]
  // The passengers' own prices stay while they make the total: their slips have to come to it.
  const [hasCosts, hasSales] = (['cost', 'sale'] as const).map(
    (key) => roundMoney(sumOf(passengers, (one) => numberIn(one[key]))) === roundMoney(totals[key]),
  )
  const pax = passengers.map((one) => ({
    name: upper(one.name),
    passport: upper(one.passport),
    pass_exp: storedDay(one.pass_exp),
    dob: storedDay(one.dob),
    nation: one.nation.trim(),
    cost: hasCosts ? numberIn(one.cost) : 0,
    sale: hasSales ? numberIn(one.sale) : 0,
  }))
  const segs = draft.segs
    .map((leg) => Object.fromEntries(Object.entries(leg).map(([key, text]) => [key, upper(text)])) as Segment)
    .filter(({ flight, from }) => flight || from)
    .filter(isTypedFlight)
  const { pay_type } = draft
  return {
    ...mapTexts((key) => draft[key].trim()),
    ...pricesOf(draft, setup),
    ...(setup.has.tk_credit && { pay_type, terms: pay_type === 'Credit' ? numberIn(draft.terms) : 0 }),
    pnr_code: upper(draft.pnr_code),
    source: airportCode(draft.source) || (segs.at(0)?.from ?? ''),
    destination: airportCode(draft.destination) || (segs.at(0)?.to ?? ''),
    pass_exp: pax[0].pass_exp,
    dob: pax[0].dob,
    pax: pax.length > 1 ? pax : [],
    pax_count: pax.length,
    pax_names: pax
      .slice(0, mostListedNames)
      .map(({ name }) => name)
      .join(' | '),
    segs,
  }
}

/** What only the form can tell. The name and the prices are checked where the ticket is stored. */
export function draftProblem(draft: TicketDraft, setup: FormSetup): string | undefined {
  const { has } = setup
  if (has.tk_multi && draft.others.some(({ name }) => !name.trim()))
    return 'Har passenger ka naam likhein (ya khaali row hata dein).'
  const days = typedPassengers(draft).flatMap(({ pass_exp, dob }) => [pass_exp, dob])
  return has.tk_passport ? dayProblem(days) : undefined
}

export const passportWarnings = (draft: TicketDraft): string[] =>
  typedPassengers(draft)
    .map(({ name, pass_exp }) => ({ name: name.trim() || 'Passenger', expiry: storedDay(pass_exp) }))
    .filter(({ expiry }) => isPassportShort(expiry, draft.travel_date))
    .map(
      ({ name, expiry }) =>
        `${name}: passport ${displayDate(expiry)} tak hai — safar ke baad ${passportDays} din se kam.`,
    )
