import { expect, it } from 'vitest'
import { dayKey } from '../formats/dates.ts'
import { planFigures } from './planFigures.ts'

const plan = (total: number, down: number, months: number, ...paid: number[]) => ({
  total,
  down,
  months,
  startAt: new Date(2024, 0, 31).getTime(),
  payments: paid.map((amount, at) => ({ at, amount, note: '' })),
})

it.each([
  [
    'a month and a part of the next',
    plan(60_000, 15_000, 6, 10_000),
    { monthly: 7500, paidCount: 1, remaining: 35_000, next: { received: 2500 } },
  ],
  [
    'a last month that is smaller than the others',
    plan(10_000, 0, 3, 3334, 3334, 3332),
    { monthly: 3334, paidCount: 3, next: undefined },
  ],
  ['a down payment above the total', plan(1000, 2000, 3), { remaining: 0, next: undefined }],
  ['no months', plan(1000, 0, 0), { monthly: 1000, schedule: [] }],
])('lays out %s', (_name, terms, figures) => {
  expect(planFigures(terms)).toMatchObject(figures)
})

it('lets a day that a month lacks run over, without moving the later months', () => {
  expect(planFigures(plan(900, 0, 2)).schedule.map(({ at }) => dayKey(at))).toEqual(['2024-03-02', '2024-03-31'])
})
