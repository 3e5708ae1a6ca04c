import fc from 'fast-check'
import { expect, test } from 'vitest'
import { ageBuckets, allocate, dayLength, runningRows, windowRows } from './ledger.ts'

const dues = [
  { id: 'opening', date: 0, amount: 300 },
  { id: 'first', date: 10, amount: 1000 },
  { id: 'second', date: 20, amount: 500 },
]

test('a payment for one bill pays that bill, and its rest goes to the oldest due', () => {
  const { dues: after, applied } = allocate(dues, [
    { id: 'plain', amount: 250 },
    { id: 'named', amount: 700, due: 'second' },
  ])
  expect(after.map(({ left }) => left)).toEqual([0, 850, 0])
  expect(applied.get('named')?.map(({ due, amount }) => [due.id, amount])).toEqual([
    ['second', 500],
    ['opening', 50],
    ['first', 150],
  ])
})

test('no money is lost or made, and nothing is an advance while something is owed', () => {
  const amounts = fc.array(fc.nat(500))
  fc.assert(
    fc.property(amounts, amounts, (owed, paid) => {
      const { dues: after, advance } = allocate(
        owed.map((amount, at) => ({ id: `d${at}`, date: at, amount })),
        paid.map((amount, at) => ({ id: `c${at}`, amount, due: at % 2 ? `d${amount % 7}` : undefined })),
      )
      const sum = (numbers: number[]) => numbers.reduce((a, b) => a + b, 0)
      const left = sum(after.map((due) => due.left))
      expect(left - advance).toBe(sum(owed) - sum(paid))
      expect(Math.min(left, advance)).toBe(0)
    }),
  )
})

test('a due is aged by whole days', () => {
  const now = 100 * dayLength
  const aged = (days: number, left: number) => ({ date: now - days * dayLength, left })
  expect(ageBuckets([aged(30.9, 1), aged(31, 10), aged(60.9, 100), aged(61, 1000)], now)).toEqual([1, 110, 1000])
})

test('a period of a khata carries the balance from before it, also when it has no rows', () => {
  const rows = runningRows([
    { date: 30, debit: 0, credit: 400 },
    { date: 10, debit: 1000, credit: 100 },
    { date: 50, debit: 70, credit: 0 },
  ])
  expect(windowRows(rows, { start: 20, end: 30 })).toMatchObject({ opening: 900, debit: 0, credit: 400, closing: 500 })
  expect(windowRows(rows, { start: 35, end: 40 })).toMatchObject({ opening: 500, rows: [], closing: 500 })
})
