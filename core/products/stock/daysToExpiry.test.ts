import { expect, test } from 'vitest'
import { daysToExpiry } from './daysToExpiry.ts'

const lateToday = new Date(2026, 2, 28, 23, 59).getTime()

test.each([
  ['2026-03-28', 0],
  ['2026-03-27', -1],
  // over the night in which clocks change in many countries
  ['2026-03-30', 2],
  ['2027-03-28', 365],
  ['', undefined],
  ['28/03/2026', undefined],
])('%s', (expiryDate, days) => expect(daysToExpiry({ expiryDate }, lateToday)).toBe(days))
