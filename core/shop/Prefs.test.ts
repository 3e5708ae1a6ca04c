/*
 * Loads stored settings and reads three of them back: a missing key, an empty text and a sample
 * text must all come out empty, so no sample passes for the shop's own details.
 */
import { expect, test } from 'vitest'
import { Prefs } from './Prefs.ts'

test.each([
  ['left empty', {}],
  ['emptied', { business_name: '', business_address: '', business_phone: '' }],
  [
    'filled with what stands for nothing',
    {
      business_name: 'Your Business Name',
      business_address: 'Main Commercial Market, City',
      business_phone: '0300 0000000',
    },
  ],
])('what a shop says of itself stays empty when it was %s', (_, stored) => {
  const prefs = new Prefs(
    async () => {},
    () => {},
  )
  prefs.load(stored)
  expect([prefs.businessName, prefs.businessAddress, prefs.businessPhone]).toEqual(['', '', ''])
})
