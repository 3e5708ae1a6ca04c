import { expect, test } from 'vitest'
import { requireRecord } from '../../../access/record.ts'
import { testAgency } from '../../../testAgency.ts'
import { type Ticket, tickets } from '../ticket.ts'
import {
  draftTotals,
  entryOf,
  type FormSetup,
  formFeatures,
  partyValues,
  passportWarnings,
  startDraft,
  type TicketDraft,
  withPassengers,
} from './ticketDraft.ts'

const switches = (isOn: boolean) => Object.fromEntries(formFeatures.map((key) => [key, isOn])) as FormSetup['has']
const usual: FormSetup = { has: switches(true), hidesCost: false }
const entered = (setup: FormSetup, typed: Partial<TicketDraft>) => entryOf({ ...startDraft(setup), ...typed }, setup)
const stored = (typed: Partial<TicketDraft>, sale_price: number) => ({ ...entered(usual, typed), sale_price }) as Ticket

const fare = { cBase: '8000', cTax: '1500', cOther: '500', sBase: '9000', sTax: '1500', sFee: '1000', disc: '500' }
const sara = { name: 'sara', passport: '', pass_exp: '', dob: '2/3/1965', nation: '', cost: '', sale: '' }
const untouched = { flight: '', from: 'JED', to: '', date: '', time: '' }
const segs = [{ flight: 'SV 727', from: 'ISB', to: 'JED', date: '', time: '' }, untouched]
const family = stored({ passenger_name: 'Ali', isFareOn: true, fare, others: [sara], segs }, 11000)

test('the fare parts make the prices, and the first segment the route', () => {
  expect(family).toMatchObject({
    net_fare: 8500,
    taxes: 1500,
    markup: 1000,
    source: 'ISB',
    pax_names: 'ALI | SARA',
    segs: [{ to: 'JED' }],
  })
  expect(family.pax[1].dob).toBe('1965-03-02')
})

test('a ticket is of the day on which it is saved, however long its form was open', () => {
  const agency = testAgency()
  const id = agency.do.saveTicket(entered(usual, { passenger_name: 'Ali', sale: '900' }))
  const { posting_date, created_at } = agency.tx((tx) => requireRecord(tx, tickets, id))
  expect(posting_date).toBe(created_at.slice(0, 10))
})

test('an edit with the features off keeps what they hide, and drops the fare parts only with a new price', () => {
  const setup = { ...usual, has: switches(false), edited: family }
  expect(family).toMatchObject(entered(setup, {}))
  expect(entered(setup, { sale: '12000' })).toMatchObject({ fare_on: false, s_base: 0, markup: 2000, pax: family.pax })
})

test.each<Partial<TicketDraft>>([
  { isFareOn: true, fare: { ...startDraft(usual).fare, sBase: '900' } },
  { mainPrice: { cost: '', sale: '400' }, others: [{ ...sara, sale: '500' }] },
])('a hidden cost survives another way of pricing, and the next edit: %#', (typed) => {
  const plain = stored({ passenger_name: 'Ali', purchase: '700', sale: '800' }, 800)
  const changed = { ...plain, ...entered({ ...usual, edited: plain, hidesCost: true }, typed), sale_price: 900 }
  expect(changed).toMatchObject({ net_fare: 700, markup: 200 })
  expect(entered({ ...usual, edited: changed }, {})).toMatchObject({ net_fare: 700, markup: 200 })
})

test.each([
  ['29/06/2027', 1],
  ['30/06/2027', 0],
])('a passport that ends on %s gives %i warnings', (pass_exp, count) => {
  expect(passportWarnings({ ...startDraft(usual), travel_date: '2027-01-01', pass_exp })).toHaveLength(count)
})

test('another buyer takes the phone and the credit of the first off the ticket, but not what was typed', () => {
  const [agent, walkIn] = [
    { uid: 'a', contact: '0300', terms: 15 },
    { uid: 'b', contact: '', terms: 0 },
  ]
  const draft = { ...startDraft(usual), ...partyValues(startDraft(usual), agent) }
  expect(draft).toMatchObject({ client_id: 'a', contact: '0300', pay_type: 'Credit', terms: '15' })
  expect(partyValues(draft, walkIn, agent)).toEqual({ client_id: 'b', contact: '', pay_type: 'Full', terms: '' })
  expect(partyValues({ ...draft, contact: '0321', terms: '7' }, walkIn, agent)).toEqual({ client_id: 'b' })
})

test('the passengers’ own prices go when the fare parts make another price', () => {
  const typed = { mainPrice: { cost: '', sale: '400' }, others: [{ ...sara, sale: '500' }] }
  const sales = (isFareOn: boolean) => entered(usual, { ...typed, fare, isFareOn }).pax?.map(({ sale }) => sale)
  expect(sales(false)).toEqual([400, 500])
  expect(sales(true)).toEqual([0, 0])
})

const alone = { passenger_name: 'Ali', purchase: '600', sale: '700' }
const together = { ...alone, purchase: '1100', sale: '1250', others: [sara] }
const priced = { ...together, mainPrice: { cost: '600', sale: '700' }, others: [{ ...sara, cost: '500', sale: '550' }] }

test.each<[string, Partial<TicketDraft>, Partial<typeof sara>[], cost: number, sale: number]>([
  ['joined by a second costs both', alone, [{}, { cost: '500', sale: '550' }], 1100, 1250],
  ['joined by one who travels free costs the same', alone, [{}], 600, 700],
  ['left by the second costs what is left', priced, [], 600, 700],
  ['left by one of two with one price costs what is typed', together, [], 1100, 1250],
  ['given the fare of one alone costs what both did', together, [{ sale: '550' }], 1100, 1250],
])('a ticket that is %s', (_, typed, changes, cost, sale) => {
  const edited = stored(typed, Number(typed.sale))
  const setup = { ...usual, edited }
  let draft = startDraft(setup)
  if (changes.length === 0) draft = { ...draft, ...withPassengers(draft, setup, { others: [] }) }
  for (const change of changes)
    draft = { ...draft, ...withPassengers(draft, setup, { others: [{ ...sara, ...change }] }) }
  expect(draftTotals(draft, setup)).toMatchObject({ cost, sale })
  const saved = { ...edited, ...entryOf(draft, setup), sale_price: sale }
  expect(entered({ ...usual, edited: saved }, {})).toMatchObject({
    net_fare: cost,
    markup: sale - cost,
    pax: saved.pax,
  })
})

test('a ticket costs what those with a price of their own pay, and the child without one travels free', () => {
  const priced = { ...sara, cost: '38000', sale: '45000' }
  let draft = startDraft(usual)
  for (const changes of [
    { others: [sara, sara] },
    { mainPrice: { cost: '40000', sale: '50000' } },
    { others: [priced, sara] },
  ])
    draft = { ...draft, ...withPassengers(draft, usual, changes) }
  expect(draftTotals(draft, usual)).toMatchObject({ cost: 78_000, sale: 95_000 })
  expect(entryOf(draft, usual).pax?.map(({ sale }) => sale)).toEqual([50_000, 45_000, 0])
})

test.each([
  ['lahore', 'LHE'],
  ['khi', 'KHI'],
  // Shanghai, not Sharjah
  ['sha', 'SHA'],
  ['Gilgit', 'GILGIT'],
])('the place "%s" is stored as %s', (source, code) => {
  expect(entered(usual, { source, segs: [] }).source).toBe(code)
})
