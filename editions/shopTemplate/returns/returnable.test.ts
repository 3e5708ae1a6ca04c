import { expect, test } from 'vitest'
import type { BooksBill } from '../bills/bill.ts'
import { refundedLines, soldOn } from './refund.ts'
import { returnable } from './returnable.ts'

const line = (item: string, qty: number, f = 1) => ({ item, qty, f })

test.each([
  ['a part came back', [line('a', 4), line('b', 2.5)], [line('a', 1), line('b', 2)], [3, 0.5]],
  ['two lines of one item share what came back', [line('a', 10), line('a', 5)], [line('a', 12)], [0, 3]],
  ['a piece leaves the dozen whole', [line('a', 1, 12), line('a', 3)], [line('a', 1)], [1, 2]],
  ['pieces beyond their own line break into the dozen', [line('a', 1, 12), line('a', 3)], [line('a', 9)], [0.5, 0]],
  ['two devices both took it back', [line('a', 1)], [line('a', 1), line('a', 1)], [0]],
])('%s', (_, sold, earlier, rests) => {
  expect(returnable(sold, earlier, (back, own) => back.f === own.f)).toEqual(rests)
})

test('a gallon of a drum is worth its part of the drum, and leaves the dearer single gallon to come back', () => {
  const paint = { item: 'paint', name: 'Paint', cost: 0 }
  const lines = [
    { ...paint, unit: 'gallon', f: 1, qty: 1, price: 2_550 },
    { ...paint, unit: 'drum', f: 4, qty: 1, price: 9_800 },
  ]
  const bill = { lines, disc: 0, delivery: 0 } as unknown as BooksBill
  const back = (rate: number) => [{ ...paint, unit: 'gallon', f: 1, qty: 1, rate }]
  expect(refundedLines(bill, back(2_450), [])).toMatchObject([{ rate: 2_450 }])
  expect(refundedLines(bill, back(2_550), [])).toMatchObject([{ rate: 2_550 }])
  const rests = (rate: number) => returnable(lines, back(rate), (line, sold) => soldOn(bill, line).includes(sold))
  expect([rests(2_450), rests(2_550)]).toEqual([
    [1, 0.75],
    [0, 1],
  ])
})
