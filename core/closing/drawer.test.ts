import { expect, test } from 'vitest'
import { dayStart } from '../formats/dates.ts'
import { type Closing, countedAt, type Movement, openingOn } from './drawer.ts'

const at = (day: number, hour: number) => new Date(2026, 0, day, hour).getTime()
const closing = (day: string, counted: number, counting: number, deposit?: number): Closing => {
  return { day: `2026-01-${day}`, at: counting, opening: 5, counted, deposit }
}
const closings = [closing('09', 70, at(9, 20)), closing('02', 80, at(3, 9), 30)]
const moves: Movement[] = [
  { at: at(3, 8), amount: 4, row: 'sold before the 2nd was closed' },
  { at: at(4, 9), amount: 3, row: 'on a day that nobody closed' },
  { at: at(9, 9), amount: 60, row: 'sold' },
  { at: at(9, 21), amount: -20, row: 'paid out after the closing' },
  { at: at(9, 22), amount: 500, row: 'by card', isBank: true },
  { at: at(10, 9), amount: 7, row: 'sold' },
]

test.each([
  ['01', 0, 'nobody has counted yet'],
  ['02', 5, 'a closed day keeps its opening'],
  ['03', 50, 'what was taken out is gone'],
  ['05', 57, 'what has moved since is there'],
  ['10', 50, 'also what moved in the same evening'],
  ['11', 57, 'and on a day that nobody closed'],
])('the morning of the %sth begins with %i: %s', (day, opening) => {
  const movementsIn = ({ start, end }: { start: number; end: number }) =>
    moves.filter((move) => move.at >= start && move.at <= end)
  expect(openingOn(dayStart(`2026-01-${day}`), closings, movementsIn)).toBe(opening)
})

test.each([
  ['a note of the next day is no count', 70, at(10, 9), at(9, 20)],
  ['another sum is one', 80, at(10, 9), at(10, 9)],
  ['any sum is one in the same evening', 70, at(9, 22), at(9, 22)],
])('%s', (_name, counted, now, moment) => {
  expect(countedAt(at(9, 0), counted, closings[0], now)).toBe(moment)
})
