import { expect, test } from 'vitest'
import { nextNumber } from './bill.ts'

test('the next number follows the highest, wherever a new bill lands in the list', () => {
  const rows: { no: number }[] = []
  const after = (change: () => unknown) => {
    change()
    return nextNumber({ rows })
  }
  expect(after(() => {})).toBe(1)
  expect(after(() => rows.unshift({ no: 1 }))).toBe(2)
  expect(after(() => rows.unshift({ no: 2 }))).toBe(3)
  // saved while the clock was set back
  expect(after(() => rows.push({ no: 3 }))).toBe(4)
  // two bills of another device
  expect(after(() => rows.unshift({ no: 4 }, { no: 9 }))).toBe(10)
  expect(after(() => rows.splice(1, 1))).toBe(5)
})
