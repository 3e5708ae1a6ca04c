import { expect, test } from 'vitest'
import { openBills } from './openBills.ts'

test.each([
  ['who owes nothing has paid every bill', 0, {}, 0],
  ['who has an advance, too', -500, {}, 0],
  ['money settles the oldest bill first', 700, { new: 300, old: 400 }, 0],
  ['what is owed beyond the bills is older than they are', 1_000, { new: 300, old: 500 }, 200],
])('%s', (_, balance, open, older) => {
  const bills = [
    { uid: 'new', unpaid: 300 },
    { uid: 'paid', unpaid: 0 },
    { uid: 'old', unpaid: 500 },
  ]
  const found = openBills(balance, bills, ({ unpaid }) => unpaid)
  expect(Object.fromEntries([...found.bills].map(([uid, { left }]) => [uid, left]))).toEqual(open)
  expect(found.older).toBe(older)
})
