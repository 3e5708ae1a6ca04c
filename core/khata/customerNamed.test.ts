import { expect, test } from 'vitest'
import { testShop } from '../database/testShop.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { customerNamed } from './customerNamed.ts'
import { customerByName } from './customerWrites.ts'
import { customers } from './party.ts'

const rows = [
  { name: 'Haji Saleem', phone: '0300-1234567' },
  { name: 'Nasreen', phone: '0321 7654321' },
  { name: 'Nasreen ka beta', phone: '+92 321 7654321' },
  { name: '0300111', phone: '' },
  { name: '0333-1112223', phone: '' },
  // opened for Haji Saleem by his number, before he was added
  { name: '0300-1234567', phone: '' },
  { name: 'Rashid', phone: '0345-1111111 / 0346-2222222 ghar' },
  { name: 'مالک علی', phone: '' },
  { name: 'شاہ جی', phone: '' },
  { name: 'محمد', phone: '' },
]

test.each([
  [' haji SALEEM', 'Haji Saleem'],
  ['Haji  Saleem', 'Haji Saleem'],
  ['haji', undefined],
  ['03001234567', 'Haji Saleem'],
  ['+92 300 1234567', 'Haji Saleem'],
  // copied from WhatsApp
  ['\u202a+92 300 1234567\u202c', 'Haji Saleem'],
  // two have this number, so it means neither
  ['0321-7654321', undefined],
  ['0300111', '0300111'],
  ['03331112223', '0333-1112223'],
  ['0345 1111111', 'Rashid'],
  ['03462222222', 'Rashid'],
  // of an Arabic keyboard
  ['مالك علي', 'مالک علی'],
  ['مالك على', 'مالک علی'],
  ['شاه جی', 'شاہ جی'],
  ['مُحمّد', 'محمد'],
  ['', undefined],
])('%s means %s', (typed, name) => {
  const shop = { customers: { rows } } as unknown as ShopController
  expect(customerNamed(shop, typed)?.name).toBe(name)
})

test('of a customer whom two counters have entered, all devices mean the first', () => {
  const entered = [
    { uid: 'b', createdAt: 2 },
    { uid: 'c', createdAt: 1 },
    { uid: 'a', createdAt: 2 },
  ].map((values) => customers.make({ name: 'Haji \u00a0 Saleem شاہ کی', ...values }))
  for (const inOrder of [entered, entered.toReversed()]) {
    const { tx } = testShop()
    const found = tx((open) => {
      for (const customer of inOrder) open.insert(customers, customer)
      return customerByName(open, 'haji  saleem شَاه كي')
    })
    const shop = { customers: { rows: inOrder } } as unknown as ShopController
    expect([found?.uid, customerNamed(shop, 'haji saleem شَاه كي')?.uid]).toEqual(['c', 'c'])
  }
})
