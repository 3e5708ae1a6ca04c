import { expect, test } from 'vitest'
import type { ShopController } from '../shop/ShopController.ts'
import { customerNamed } from './customerNamed.ts'

const rows = [
  { name: 'Haji Saleem', phone: '0300-1234567' },
  { name: 'Nasreen', phone: '0321 7654321' },
  { name: 'Nasreen ka beta', phone: '+92 321 7654321' },
  { name: '0300111', phone: '' },
]

test.each([
  [' haji SALEEM', 'Haji Saleem'],
  ['haji', undefined],
  ['03001234567', 'Haji Saleem'],
  ['+92 300 1234567', 'Haji Saleem'],
  // two have this number, so it means neither
  ['0321-7654321', undefined],
  ['0300111', '0300111'],
  ['', undefined],
])('%s means %s', (typed, name) => {
  const shop = { customers: { rows } } as unknown as ShopController
  expect(customerNamed(shop, typed)?.name).toBe(name)
})
