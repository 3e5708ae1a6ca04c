import { expect, test } from 'vitest'
import { dayStart } from '../formats/dates.ts'
import { rentalBookings, rentalDays, rentalState } from './rentalBooking.ts'

test.each([
  ['2026-03-01', '2026-03-03', 2],
  ['2026-03-01', '2026-03-01', 1],
  ['2026-03-01', '2026-04-01', 31],
])('from %s to %s are %i days', (from, to, days) => expect(rentalDays(dayStart(from), dayStart(to))).toBe(days))

test('a booking is overdue from the moment after its end, until it is returned', () => {
  const booking = rentalBookings.make({ endDate: 1000 })
  expect([1000, 1001].map((now) => rentalState(booking, now))).toEqual(['ACTIVE', 'OVERDUE'])
  expect(rentalState({ ...booking, isReturned: true }, 1001)).toBe('RETURNED')
})
