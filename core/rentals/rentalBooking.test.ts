import { expect, test } from 'vitest'
import { dayStart } from '../formats/dates.ts'
import { overlappingBookings, type RentalBooking, rentalBookings, rentalDays, rentalState } from './rentalBooking.ts'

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

test('a thing that is still out in some of the days is found, whatever the letter case', () => {
  const booking = (startDate: number, endDate: number, isReturned = false) =>
    rentalBookings.make({ itemName: 'Sherwani', startDate, endDate, isReturned })
  const wanted = { itemName: ' sherwani', startDate: 10, endDate: 20 }
  const taken = (...bookings: RentalBooking[]) => overlappingBookings(bookings, wanted, 8).length
  expect([
    taken(booking(1, 9), booking(21, 30), booking(12, 14, true)),
    taken(booking(1, 10), booking(15, 16)),
  ]).toEqual([0, 2])
  // an overdue one has not come back yet
  expect(overlappingBookings([booking(1, 9)], wanted, 12)).toHaveLength(1)
})
