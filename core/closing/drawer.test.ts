import { expect, test } from 'vitest'
import { dayStart } from '../formats/dates.ts'
import { type Closing, closingDifference, drawerOn, type Movement } from './drawer.ts'

const at = (day: number, hour: number) => new Date(2026, 0, day, hour).getTime()
const closing = (day: string, counted: number, counting: number, deposit = 0): Closing => {
  return { day: `2026-01-${day}`, at: counting, opening: 5, counted, deposit }
}
const closings = [closing('09', 70, at(9, 20)), closing('02', 80, at(3, 9), 30)]
const moves: Movement[] = [
  { at: at(3, 8), amount: 4, row: 'sold before the evening of the 2nd was counted' },
  { at: at(4, 9), amount: 3, row: 'on a day that nobody closed' },
  { at: at(9, 9), amount: 60, row: 'sold' },
  { at: at(9, 21), amount: -20, row: 'paid out after the closing' },
  { at: at(9, 22), amount: 500, row: 'by card', isBank: true },
  { at: at(10, 9), amount: 7, row: 'sold' },
]
const drawer = (day: string, month = '01') =>
  drawerOn(dayStart(`2026-${month}-${day}`), closings, ({ start, end }) =>
    moves.filter((move) => move.at >= start && move.at <= end),
  )

test('a morning begins with what the last closing left, and what the drawer took since', () => {
  expect(['01', '02', '05', '10', '11'].map((day) => drawer(day).opening)).toEqual([0, 5, 57, 50, 57])
  expect(drawer('11').unclosed).toEqual(['2026-01-10'])
  expect(drawer('20', '02')).toMatchObject({ opening: 0, isFirst: true })
})

test('what moves after a closing does not make it wrong', () => {
  expect(drawer('09')).toMatchObject({ netCash: 40, later: -20, left: 50, lastMove: at(9, 21) })
  expect(closingDifference(closings[0], drawer('09'))).toBe(5)
})

test('who closes the last day late finds in the drawer what has moved since', () => {
  expect(['02', '09', '10'].map((day) => drawer(day).since)).toEqual([0, 7, 0])
})
