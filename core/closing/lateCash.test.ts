import { expect, test } from 'vitest'
import { testShop } from '../database/testShop.ts'
import { dayKey } from '../formats/dates.ts'
import { dayClosings, dayClosingUid } from './dayClosing.ts'
import { expenses } from './expense.ts'

const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute).getTime()

/** The drawer was counted on the 10th at 20:00, and now it is the 11th at 9:00. */
function closedShop(diff: number, counted = at(10, 20)) {
  const shop = testShop()
  shop.source.time = at(11, 9)
  const closing = { k: 'dclose', counted: 1_000, diff, closed: true, at: counted } as const
  shop.do.upsertDoc(dayClosings.write(closing, dayClosingUid(dayKey(at(10, 0)))))
  return shop
}

test.each([
  ['what the count had lacked left before it', -300, at(10, 21), at(10, 20)],
  ['so did most of what it had lacked', -350, at(10, 21), at(10, 20)],
  ['what an even count had not seen left after it', 0, at(10, 9), at(10, 20) + 1],
  ['a much larger difference has another reason', -5_000, at(10, 9), at(10, 20) + 1],
  ['on another day no count has a say', -300, at(9, 21), at(9, 21)],
  ['nothing has left later than now', 0, at(11, 21), at(11, 9)],
])('an expense of 300 is written down late: %s', (_, diff, typed, moment) => {
  const shop = closedShop(diff)
  expect(shop.do.saveExpense({ title: 'Chai', amount: 300, dateTimestamp: typed }).dateTimestamp).toBe(moment)
})

test('what was missing at a count has one reason', () => {
  const shop = closedShop(-300)
  const spend = (amount: number) => shop.do.saveExpense({ title: 'Chai', amount, dateTimestamp: at(10, 21) })
  expect([spend(300), spend(200)].map((spent) => spent.dateTimestamp)).toEqual([at(10, 20), at(10, 21)])
})

test('two forgotten expenses were both missing', () => {
  const shop = closedShop(-550)
  const spend = (amount: number) => shop.do.saveExpense({ title: 'Chai', amount, dateTimestamp: at(10, 21) })
  expect([spend(300), spend(250)].map((spent) => spent.dateTimestamp)).toEqual([at(10, 20), at(10, 20)])
})

test('an expense of yesterday evening that is moved to today was not spent tonight', () => {
  const shop = closedShop(0, at(11, 8))
  const spent = shop.do.saveExpense({ title: 'Chai', amount: 300, dateTimestamp: at(10, 21, 30) })
  expect(spent.dateTimestamp).toBe(at(10, 21, 30))
  shop.do.saveExpense({ ...spent, dateTimestamp: at(11, 21, 30) })
  expect(shop.tx((tx) => tx.get(expenses, spent.id))?.dateTimestamp).toBe(at(11, 9))
})
