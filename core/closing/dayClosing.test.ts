import { expect, test } from 'vitest'
import { type DayClosing, dayClosings, openingCash } from './dayClosing.ts'

test('a day begins with what was counted last, a closed one with what it was closed with', () => {
  const closing = (day: string, opening: number, counted: number, closed = true, deposit = 0): DayClosing =>
    dayClosings.read({
      collection: 'offers',
      uid: `dc_${day}`,
      updatedAt: 0,
      data: { opening, counted, closed, deposit },
    })
  const closings = [
    closing('2026-01-09', 5, 70),
    closing('2026-01-02', 1, 80, true, 30),
    closing('2026-01-10', 9, 99, false),
  ]
  const opening = ['2026-01-01', '2026-01-02', '2026-01-05', '2026-01-12'].map((day) => openingCash(closings, day))
  expect(opening).toEqual([0, 1, 50, 70])
})
