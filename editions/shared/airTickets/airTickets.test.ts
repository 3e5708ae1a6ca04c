import { expect, test } from 'vitest'
import { passportExpiresSoon, priceOfPassengers, typedDay } from './airTickets.ts'

const march5 = new Date(1965, 2, 5).getTime()

test.each([
  ['5/3/1965', march5],
  ['05031965', march5],
  ['05MAR1965', march5],
  [' 5 March 1965 ', march5],
  ['1965-03-05', march5],
  ['۵/۳/۱۹۶۵', march5],
  ['', 0],
  ['31/02/1990', undefined],
  ['03/13/1990', undefined],
  ['5/3/90', undefined],
  ['5 abc 1990', undefined],
  ['soon', undefined],
])('the typed day "%s"', (text, day) => expect(typedDay(text)).toBe(day))

test('a passport is short up to the last day of the limit, counted from the start of the travel day', () => {
  const travel = new Date(2026, 0, 10, 23).getTime()
  const after = (days: number) => new Date(2026, 0, 10).getTime() + days * 86_400_000
  const expiries = [0, after(-400), after(183), after(183) + 1]
  expect(expiries.map((expiry) => passportExpiresSoon(expiry, travel, 183))).toEqual([false, true, true, false])
})

test.each([
  ['700', ['700'], ['700', ''], '700'],
  ['700', ['700', '', ''], ['700', '500', ''], '1200'],
  ['1200', ['700', '500'], ['700'], '700'],
  // typed for both
  ['1250', ['', ''], ['700', ''], '1250'],
  ['1250', ['700', '500'], ['700', '500', ''], '1200'],
  // who is left has no price of his own
  ['700', ['700', ''], [''], '700'],
  ['0', ['', ''], ['', ''], '0'],
])('a ticket for %s whose passengers pay %j, and then %j, costs %s', (typed, before, after, price) => {
  expect(priceOfPassengers(typed, before, after)).toBe(price)
})
