/*
 * Checks who is listed under which type, who counts as over the limit, how a party that is also a
 * supplier is offered in the pickers, and which tickets belong to a client. Each test writes
 * through the agency's calls and then reads from a shop made by `pageOf`.
 */
import { expect, test } from 'vitest'
import { parties } from '../../parties/party.ts'
import { partyPickerOptions, supplierPickerOptions } from '../../parties/pickerOptions.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { journeysOf } from './ClientPage.tsx'
import { listPartyFigures } from './partyFigures.ts'

test('a client without a type is a customer, and only a balance above a real limit is over it', async () => {
  const agency = testAgency()
  agency.addParty('No type')
  const add = (name: string, credit_limit: string) =>
    agency.do.saveClient({ name, party_type: 'Agent', opening: 5000, opening_side: 'Dr', credit_limit })
  // All three owe 5000. A limit of 5,000 is reached but not passed, 4999 is passed by 1, and "abc"
  // gives no limit above 0, so nothing can be over it.
  add('At the limit', '5,000')
  add('Over', '4999')
  add('No limit', 'abc')
  const shop = await pageOf(agency)

  expect(listPartyFigures(shop, 'Customer', '').map(({ party }) => party.name)).toEqual(['No type'])
  const over = listPartyFigures(shop, 'Agent', '').filter(({ isOverLimit }) => isOverLimit)
  expect(over.map(({ party }) => party.name)).toEqual(['Over'])
})

test('a business that is party and supplier is offered once, under its party code', async () => {
  const agency = testAgency()
  const hotel = agency.addSupplier('Hotel')
  agency.do.saveClient({ name: 'Both', party_type: 'Agent', city: 'Multan' }, '', true)
  const shop = await pageOf(agency)

  expect(partyPickerOptions(shop, true)).toMatchObject([
    { name: 'Both', group: 'Agent' },
    { name: 'Hotel', group: 'Supplier', id: `sup:${hotel}` },
  ])
  expect(supplierPickerOptions(shop).map(({ detail }) => detail)).toEqual(['Multan · #AG-001 · +SUP', '#1'])
})

test('a client has the tickets on his name, but none that another client of that name has bought', async () => {
  const agency = testAgency()
  const [ali, namesake, agent] = ['0300', '0301', '0302'].map((contact, at) =>
    agency.do.saveClient({ name: at === 2 ? 'Noor Travels' : 'Ali', contact }),
  )
  // The same passenger name is sold to four buyers. Ali gets his own ticket, the agent's and the
  // one without a client, but not his namesake's; the expected order is the reverse of saving.
  for (const client_id of [ali, namesake, agent, ''])
    agency.do.saveTicket({ passenger_name: 'ALI', client_id, markup: 900 })
  const shop = await pageOf(agency)
  const buyers = journeysOf(shop, shop.docs.get(parties, ali)!).flown.map(({ client_id }) => client_id)
  expect(buyers).toEqual(['', agent, ali])
})
