import { expect, test } from 'vitest'
import { partyPickerOptions, supplierPickerOptions } from '../../parties/pickerOptions.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { listPartyFigures } from './partyFigures.ts'

test('a client without a type is a customer, and only a balance above a real limit is over it', async () => {
  const agency = testAgency()
  agency.addParty('No type')
  const add = (name: string, credit_limit: string) =>
    agency.do.saveClient({ name, party_type: 'Agent', opening: 5000, opening_side: 'Dr', credit_limit })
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
