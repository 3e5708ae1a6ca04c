/*
 * Runs typed names and numbers through rankParties against a fixed list and checks which row, if
 * any, Enter would take.
 */
import { expect, test } from 'vitest'
import { rankParties } from './ownWords.ts'

const customers = [
  { text: 'Akram', detail: '0300-7654321  •  Baqi Rs 500' },
  { text: 'Bilal', detail: '0300-1234567' },
  { text: 'Shop 50' },
  { text: 'M. Aslam' },
  { text: 'Al-Madina Traders' },
  { text: 'علی رضا' },
]

test.each([
  ['4567', 'Bilal'],
  ['0300 7654321', 'Akram'],
  ['0300', undefined],
  ['12', undefined],
  ['500', undefined],
  ['5', undefined],
  ['50', 'Shop 50'],
  ['m aslam', 'M. Aslam'],
  ['al madina traders', 'Al-Madina Traders'],
  ['madina tr', 'Al-Madina Traders'],
  // may be somebody new
  ['traders madina', undefined],
  ['aslam n', undefined],
  // of an Arabic keyboard
  ['علي', 'علی رضا'],
])('for %s Enter takes %s', (typed, name) => {
  const { rows, highlighted } = rankParties(typed, customers)
  // A highlighted of -1 makes this lookup undefined, as the cases without a name expect; '500'
  // stands only in Akram's balance, which textsOf cuts off.
  expect(rows[highlighted]?.text).toBe(name)
})
