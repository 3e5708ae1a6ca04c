/*
 * Checks how feature switches and staff rights decide which pages open and what the search finds,
 * and how a ticket's due date is worded. The switches and due dates are tables of cases put
 * straight to the functions. The other two tests fill a test agency, narrow the user's rights with
 * `workWith`, and then ask the page that `pageOf` gives.
 */
import { expect, test } from 'vitest'
import { atOnce } from '#kit/formats/matchesSearch.ts'
import { globalSearch } from '../shell/globalSearch.ts'
import { quickActionItems } from '../shell/quickLists.ts'
import { pageOf, testAgency } from '../testAgency.ts'
import { dueDateLabel } from '../travel/tickets/openTickets.ts'
import { isFeatureOnIn } from './features.ts'
import { type Module, mayOpenRoute } from './routes.ts'
import { agencySettings } from './settings.ts'

test.each([
  [{}, 'tickets', true],
  [{ tickets: false }, 'tickets', false],
  [{ tickets: 0 }, 'tickets', false],
  [{ tickets: '1' }, 'tickets', false],
  [{ tickets: null }, 'tickets', false],
  [{ mutamers: false }, 'mutamers', true],
  [{ settings: false }, 'settings', true],
  [{ inv_ticket: false, inv_refund: 1 }, 'inv_tk*', true],
  [{ inv_ticket: false, inv_refund: '1' }, 'inv_tk*', false],
])('with the switches %j the feature %s is on: %s', (stored, key, isOn) => {
  // The switches pass through `agencySettings.make` first, so the cases also cover how stored
  // settings are read.
  expect(isFeatureOnIn(agencySettings.make({ features: stored }).features, key)).toBe(isOn)
})

test('a route needs its feature, the view right, and for a form the right to create or edit', async () => {
  const agency = testAgency()
  agency.do.saveSettings({ features: { tk_bin: false } })
  agency.workWith('tickets:v', 'tickets:c', 'clients:v', 'clients:c', 'groups:c', 'entryv:v', 'ledger:c')
  const shop = await pageOf(agency)
  const routes = 'tickets tickets/new tickets/reissue refunds bin agents agents/new clients/new groups/new entryv/new'
  const opened = routes.split(' ').filter((route) => mayOpenRoute(shop, ...(route.split('/') as [Module, string])))
  // "tickets/reissue" and "agents/new" both want "tickets:e", "bin" is switched off, and
  // "groups/new" lacks the view right. "entryv/new" opens because its right to create is that of
  // the ledger.
  expect(opened).toEqual(['tickets', 'tickets/new', 'refunds', 'agents', 'clients/new', 'entryv/new'])
  const quick = quickActionItems(shop).map(({ label }) => label)
  expect(quick.filter((label) => !['Issue Ticket', 'Receive Payment (RV)'].includes(label))).toEqual([])
})

test('the search lists a few of each kind, and only what the user may see', async () => {
  const agency = testAgency()
  for (let no = 1; no <= 20; no++) agency.do.saveMutamer({ name: `Karim ${no}`, passport_no: `AB${no}` })
  const ticket = agency.do.saveTicket({ passenger_name: 'Abdul Karim', markup: 100 })
  agency.addParty('Karim Travels')
  const kindsFor = async (text: string) => atOnce(globalSearch(await pageOf(agency), text)).map(({ kind }) => kind)
  expect(await kindsFor(' k ')).toEqual([])
  // Twenty pilgrims match but eight are listed, and neither capitals nor outer spaces matter.
  expect(await kindsFor(' KARIM')).toEqual([...Array(8).fill('Mutamer'), 'Ticket', 'Customer'])

  // With only this right left, the pilgrims and the customer drop out of the same search.
  agency.workWith('tickets:v')
  expect(atOnce(globalSearch(await pageOf(agency), 'karim')).map(({ route }) => route)).toEqual([
    { module: 'tickets', sub: 'view', id: ticket },
  ])
})

// Today is 2026-03-01 in each case, so the last day of February is one day late, across the
// month's end.
test.each([
  ['2026-03-01', 'Aaj due'],
  ['2026-02-28', '1 din late'],
  ['2026-03-02', '02-03-2026'],
  ['', 'no due date'],
])('a ticket due on %j is labelled %s', (due, text) => {
  expect(dueDateLabel(due, '2026-03-01').text).toBe(text)
})
