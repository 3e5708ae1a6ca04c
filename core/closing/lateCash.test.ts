import { expect, test } from 'vitest'
import { liveDoc } from '../database/documents/documents.ts'
import { liveDocs } from '../database/documents/familyDocs.ts'
import { testShop } from '../database/testShop.ts'
import { dayKey } from '../formats/dates.ts'
import { sumOf } from '../formats/sumOf.ts'
import { dayClosings, dayClosingUid } from './dayClosing.ts'
import { expenses } from './expense.ts'
import { undoneCash } from './lateCash.ts'

const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute).getTime()

/** The drawer was counted on the 10th at 20:00, and now it is the 11th at 9:00. */
function closedShop(diff: number, counted = at(10, 20)) {
  const shop = testShop()
  shop.source.time = at(11, 9)
  const uid = dayClosingUid(dayKey(at(10, 0)))
  const close = (diff: number, at: number) =>
    shop.do.upsertDoc(dayClosings.write({ k: 'dclose', counted: 1_000, diff, closed: true, at }, uid))
  close(diff, counted)
  const spend = (amount: number, dateTimestamp = at(10, 21)) =>
    shop.do.saveExpense({ title: 'Chai', amount, dateTimestamp })
  /** what the count still cannot explain, and the cash that has moved since */
  const left = () => {
    const moved = shop.tx((tx) => liveDocs(tx, undoneCash))
    return [shop.tx((tx) => liveDoc(tx, dayClosings, uid))!.diff, 0 - sumOf(moved, ({ amount }) => amount)]
  }
  return { ...shop, close, spend, left }
}

test.each([
  ['what the count had lacked left before it', -300, at(10, 21), at(10, 20), [0, 0]],
  ['so did most of what it had lacked', -350, at(10, 21), at(10, 20), [-50, 0]],
  ['what an even count had not seen leaves now', 0, at(10, 9), at(10, 9), [0, -300]],
  ['a much larger difference has another reason', -5_000, at(10, 9), at(10, 9), [-5_000, -300]],
  ['what the first count found is nobody’s concern', -300, at(9, 21), at(9, 21), [-300, 0]],
  ['nothing has left later than now', 0, at(11, 21), at(11, 9), [0, 0]],
])('an expense of 300 is written down late: %s', (_, diff, typed, moment, left) => {
  const shop = closedShop(diff)
  expect(shop.spend(300, typed).dateTimestamp).toBe(moment)
  expect(shop.left()).toEqual(left)
})

test('what was missing at a count has one reason, be it of several parts', () => {
  const shop = closedShop(-300)
  const steps = [100, 200, 200].map((amount) => [shop.spend(amount), shop.left()] as const)
  expect(steps.map(([, left]) => left)).toEqual([
    [-300, -100],
    [0, 0],
    [0, -200],
  ])
  for (const [{ id }] of steps) shop.do.deleteExpense(id)
  expect(shop.left()).toEqual([-300, 0])
})

test('who counts again has seen all that was written down before', () => {
  const shop = closedShop(-300, at(10, 20))
  const { id } = shop.spend(300)
  shop.close(0, at(10, 22))
  shop.do.deleteExpense(id)
  expect(shop.left()).toEqual([0, 300])
})

test('an expense of yesterday evening that is moved to today was not spent tonight', () => {
  const shop = closedShop(0, at(11, 8))
  const spent = shop.spend(300, at(10, 21, 30))
  expect(spent.dateTimestamp).toBe(at(10, 21, 30))
  shop.do.saveExpense({ ...spent, dateTimestamp: at(11, 21, 30) })
  expect(shop.tx((tx) => tx.get(expenses, spent.id))?.dateTimestamp).toBe(at(11, 9))
})
