import { expect, test } from 'vitest'
import { type CountFields, type DrawerCount, readCount, storedFields } from './drawerCount.ts'

test.each<[string, Partial<CountFields>, Partial<DrawerCount>]>([
  ['nothing typed', {}, { isCounted: false, expected: 5000 }],
  ['an empty drawer', { counted: '0' }, { isCounted: true, state: 'short' }],
  ['paisas too many', { counted: '5000.99' }, { state: 'even' }],
  ['another opening', { opening: '999', counted: '5000' }, { state: 'over', difference: 1 }],
  [
    'banknotes in place of the typed total',
    { counted: '77', 1000: '2.6', 500: '0', 10: '4', coins: '15' },
    { counted: 3055, notes: { 1000: 3, 10: 4, coins: 15 }, state: 'short' },
  ],
  ['cash that is taken out was counted', { counted: '5000', deposit: '2000' }, { counted: 5000, state: 'even' }],
])('%s', (_, typed, expected) => {
  expect(readCount({ ...storedFields(1000), ...typed }, 4000)).toMatchObject(expected)
})

test('a stored closing reads as it was saved, within the tolerance of its kind', () => {
  const stored = { counted: 4980, deposit: 3000, note: 'Bank', notes: { 500: 9, coins: 480 } }
  expect(readCount(storedFields(1000, stored), 4000, (size) => size <= 20)).toMatchObject({ ...stored, state: 'even' })
})
