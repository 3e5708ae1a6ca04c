import { expect, test } from 'vitest'
import { blankParty } from '../parties/party.ts'
import { agencyProfile } from '../settings/profile.ts'
import { routeCode } from './ticket.ts'
import {
  blankPassenger,
  blankSegment,
  editDraft,
  newDraft,
  passengersSum,
  type TicketDraft,
  ticketOfDraft,
  withBreakdown,
  withJoined,
  withKnownPlaces,
  withPassengers,
} from './ticketDraft.ts'

const profile = agencyProfile.read({ collection: 'zv_cfg', uid: 'set_main', updatedAt: 0, data: {} })
const draftOf = (typed: Partial<TicketDraft>): TicketDraft => ({ ...newDraft(profile), ...typed })
const flights = (...stops: string[]) => stops.slice(1).map((to, at) => ({ ...blankSegment(stops[at]), to }))
const passenger = (name: string, sell = '') => ({ ...blankPassenger(), name, sell })

test.each([
  ['agent', 'party_1', ''],
  ['supplier', '', 'party_1'],
] as const)(
  'a ticket that begins on the page of a %s is sold to "%s" and bought from "%s"',
  (type, soldTo, supplier) => {
    const party = { ...blankParty, type, uid: 'party_1', createdAt: 0, updatedAt: 0 }
    expect(newDraft(profile, party)).toMatchObject({ soldTo, supplier })
  },
)

test.each([
  [['Islamabad (ISB)', 'Dubai (DXB)'], 'Dubai (DXB)', 0, 'ISB-DXB'],
  [['ISB', 'DXB', 'ISB'], 'DXB', 2, 'ISB-DXB-ISB'],
  [['ISB', 'DXB', 'LHR'], 'LHR', 2, 'ISB-DXB-LHR'],
  [['ISB', 'DXB', ''], 'DXB', 0, 'ISB-DXB'],
])('the journey %j goes to %s', (stops, to, storedSegments, code) => {
  const ticket = ticketOfDraft(draftOf({ segs: flights(...stops) }))
  expect([ticket.to, ticket.segs.length, routeCode(ticket)]).toEqual([to, storedSegments, code])
})

test.each([
  ['lahore', 'Lahore (LHE)'],
  ['Dub', 'Dubai (DXB)'],
  ['dxb', 'Dubai (DXB)'],
  ['Isl', 'Islamabad (ISB)'],
  ['Ma', 'Ma'],
  ['Gilgit', 'Gilgit'],
])('the place "%s" is saved as %s', (typed, place) => {
  const [{ from, to }] = withKnownPlaces(draftOf({ segs: flights('', typed) }), profile).segs
  expect([from, to]).toEqual(['', place])
})

test.each([
  ['500', '300', 800],
  ['500', '0', 500],
  ['500', '', 83_000],
])('a group of 83,000 whose passengers have the own fares "%s" and "%s" costs %d', (ali, sara, sell) => {
  const ticket = ticketOfDraft(draftOf({ sell: '83000', paxs: [passenger('Ali', ali), passenger('Sara', sara)] }))
  expect(ticket).toMatchObject({ pax: 'Ali +1', group: '', sell, received: sell })
  expect(ticketOfDraft(editDraft(ticket, profile))).toEqual(ticket)
  expect(passengersSum(editDraft(ticket, profile), 'sell')).toBe(sara ? sell : 0)
})

test('a ticket costs what both pay when a second passenger joins, and what is left when one leaves', () => {
  const alone = draftOf({ sell: '500', paxs: [passenger('Ali')] })
  const joined = { ...alone, ...withPassengers(alone, [...alone.paxs, passenger('Sara')]) }
  expect(ticketOfDraft(joined).sell).toBe(500)
  const forBoth = ticketOfDraft({ ...joined, sell: '900' })
  expect([forBoth.sell, ...forBoth.paxList.map(({ sell }) => sell)]).toEqual([900, 0, 0])
  const both = { ...joined, ...withPassengers(joined, joined.paxs.with(1, passenger('Sara', '300'))) }
  expect(ticketOfDraft(both).sell).toBe(800)
  const withChild = { ...both, ...withPassengers(both, [...both.paxs, passenger('Child')]) }
  const cheaper = { ...withChild, ...withPassengers(withChild, withChild.paxs.with(1, passenger('Sara', '200'))) }
  expect([withChild, cheaper].map((draft) => ticketOfDraft(draft).sell)).toEqual([800, 700])
  const left = [0, 1].map((at) => ticketOfDraft({ ...both, ...withPassengers(both, [both.paxs[at]]) }).sell)
  expect(left).toEqual([500, 300])
})

test.each([
  ['priced as one', {}],
  ['priced by its parts', { fare: true, parts: { ...newDraft(profile).parts, cBase: '900', sBase: '1000' } }],
])('who joins a ticket that is %s costs what is typed for him alone, where its air bill is hidden', (_, typed) => {
  const stored = ticketOfDraft(draftOf({ cost: '900', sell: '1000', paxs: [passenger('Ali')], ...typed }))
  const open = editDraft(stored, profile)
  const both = { ...open, ...withPassengers(open, [...open.paxs, passenger('Sara')]), joined: '800' }
  expect(ticketOfDraft(withJoined(both, stored)).cost).toBe(1700)
  // he has left again
  expect(ticketOfDraft(withJoined({ ...both, paxs: open.paxs }, stored)).cost).toBe(900)
})

test('a ticket that was paid through the khata takes no money when its form is saved, whatever is corrected', () => {
  const onCredit = ticketOfDraft(draftOf({ cost: '900', sell: '1000', payType: 'credit' }))
  expect(ticketOfDraft({ ...editDraft(onCredit, profile), payType: 'full' }).received).toBe(0)
  const paidBefore: typeof onCredit = { ...onCredit, payType: 'full' }
  expect(ticketOfDraft({ ...editDraft(paidBefore, profile), sell: '1200' }).received).toBe(0)
})

test('the totals survive switching the breakdown, and an untouched edit changes nothing', () => {
  const plain = draftOf({ cost: '900', sell: '1000', paxs: [{ ...passenger('Ali'), dob: '5/3/1965' }] })
  const broken = { ...plain, ...withBreakdown(plain, true) }
  const discounted = { ...broken, parts: { ...broken.parts, sFee: '200', disc: '50' } }
  expect(withBreakdown(discounted, false)).toEqual({ fare: false, cost: '900', sell: '1150' })
  const ticket = ticketOfDraft(discounted)
  expect(ticketOfDraft(editDraft(ticket, profile))).toEqual(ticket)
})
