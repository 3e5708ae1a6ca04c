import { expect, test } from 'vitest'
import { periodRange, rangeNow } from './periodRange.ts'

const at = (day: string) => new Date(`${day}T10:00`).getTime()
const [evening, morning] = [at('2026-03-31'), at('2026-04-01')]

test('on a page left open overnight a period goes on, and dates that were picked stay', () => {
  for (const period of ['today', 'yesterday', 'week', 'month', 'year'] as const)
    expect(rangeNow(periodRange(period, evening), evening, morning)).toEqual(periodRange(period, morning))
  const end = periodRange('today', morning).end
  expect(rangeNow({ start: 0, end: periodRange('today', evening).end }, evening, morning)).toEqual({ start: 0, end })
  const picked = { start: at('2026-01-05'), end: at('2026-01-20') }
  expect(rangeNow(picked, evening, morning)).toBe(picked)
})
