import { expect, test } from 'vitest'
import { agencyProfile } from '../settings/profile.ts'
import { routeCode } from './ticket.ts'
import {
  blankPassenger,
  blankSegment,
  editDraft,
  newDraft,
  type TicketDraft,
  ticketOfDraft,
  withBreakdown,
} from './ticketDraft.ts'

const profile = agencyProfile.read({ collection: 'zv_cfg', uid: 'set_main', updatedAt: 0, data: {} })
const draftOf = (typed: Partial<TicketDraft>): TicketDraft => ({ ...newDraft(profile), ...typed })
const flights = (...stops: string[]) => stops.slice(1).map((to, at) => ({ ...blankSegment(stops[at]), to }))
const passenger = (name: string, sell = '') => ({ ...blankPassenger(), name, sell })

test.each([
  [['Islamabad (ISB)', 'Dubai (DXB)'], 'Dubai (DXB)', 0, 'ISB-DXB'],
  [['ISB', 'DXB', 'ISB'], 'DXB', 2, 'ISB-DXB-ISB'],
  [['ISB', 'DXB', 'LHR'], 'LHR', 2, 'ISB-DXB-LHR'],
])('the journey %j goes to %s', (stops, to, storedSegments, code) => {
  const ticket = ticketOfDraft(draftOf({ segs: flights(...stops) }))
  expect([ticket.to, ticket.segs.length, routeCode(ticket)]).toEqual([to, storedSegments, code])
})

test("a group is named after its first passenger, and costs the sum of the passengers' own fares", () => {
  const ticket = ticketOfDraft(draftOf({ sell: '1', paxs: [passenger('Ali', '500'), passenger('Sara', '300')] }))
  expect(ticket).toMatchObject({ pax: 'Ali +1', group: '', sell: 800, received: 800 })
})

test('the totals survive switching the breakdown, and an untouched edit changes nothing', () => {
  const plain = draftOf({ cost: '900', sell: '1000', paxs: [{ ...passenger('Ali'), dob: '5/3/1965' }] })
  const broken = { ...plain, ...withBreakdown(plain, true) }
  const discounted = { ...broken, parts: { ...broken.parts, sFee: '200', disc: '50' } }
  expect(withBreakdown(discounted, false)).toEqual({ fare: false, cost: '900', sell: '1150' })
  const ticket = ticketOfDraft(discounted)
  expect(ticketOfDraft(editDraft(ticket, profile))).toEqual(ticket)
})
