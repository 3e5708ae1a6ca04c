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
  ['taken out before the count', { counted: '3000', deposit: '2000' }, { counted: 5000, state: 'even' }],
  ['with a shortage besides', { counted: '2600', deposit: '2000' }, { counted: 4600, difference: -400 }],
  ['taken out after the count', { counted: '4990', deposit: '2000' }, { counted: 4990, difference: -10 }],
  ['an opening that nobody knows', { opening: '', counted: '4700' }, { opening: 700, state: 'even' }],
  ['an unknown opening, and too little', { opening: '', counted: '3900' }, { opening: 0, difference: -100 }],
])('%s', (_, typed, expected) => {
  expect(readCount({ ...storedFields(1000), ...typed }, 4000)).toMatchObject(expected)
})

test.each([
  ['what came in since is no part of yesterday’s count', '5300', 5000, 0],
  ['which was counted in the evening', '4990', 4990, -10],
  ['nor what was taken home before it', '1300', 5000, 0, 4000, 1300],
  ['which can also be taken out of both', '5300', 5000, 0, 5200, 100],
  ['but not out of more', '5300', 5000, 0, 5400, -100],
])('%s', (_, typed, counted, difference, deposit = 0, left = Number(typed)) => {
  const fields = { ...storedFields(1000), counted: typed, deposit: String(deposit) }
  expect(readCount(fields, 4000, undefined, 300)).toMatchObject({ counted, difference, left })
})

test('a stored closing reads as it was saved, within the tolerance of its kind', () => {
  const stored = { counted: 4980, deposit: 3000, note: 'Bank', notes: { 500: 9, coins: 480 } }
  expect(readCount(storedFields(1000, stored), 4000, (size) => size <= 20)).toMatchObject({ ...stored, state: 'even' })
})
