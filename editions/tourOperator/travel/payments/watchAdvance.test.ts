/*
 * Checks that correcting a paid ticket reports the party's freed money, and reports nothing when
 * none is freed.
 */
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { agencyCalls } from '../../access/agency.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { watchAdvance } from './watchAdvance.ts'

test.each([
  ['costs less', { markup: 700 }, 'Rs 200 Noor ke khate mein jama'],
  ['costs more', { markup: 1000 }, undefined],
  ['has another note', { description: 'Window' }, undefined],
])('a ticket that Noor has paid %s: %o', async (_, change, told) => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  const id = agency.do.saveTicket({ client_id, passenger_name: 'ALI', markup: 900 }, '', 900)
  const shop = await pageOf(agency)
  // Has to run before the save, to note the old advance. A ticket paid with 900 that now costs 700
  // frees 200.
  const freed = watchAdvance(shop, client_id)
  accepted(await agencyCalls(shop).saveTicket(change, id))
  expect(freed()).toBe(told)
})
