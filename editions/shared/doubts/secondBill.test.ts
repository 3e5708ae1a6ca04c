import { expect, test } from 'vitest'
import { dayLength } from '../ledger/ledger.ts'
import { secondBill } from './secondBill.ts'

test.each([
  ['a-77 ', { amount: 900 }, true],
  ['A-78', {}, false],
  ['', {}, false],
  ['Kacha', {}, false],
  ['', { date: 2 }, true],
  ['Kacha', { date: 2 }, true],
  ['', { date: 2, amount: 900 }, false],
  // the supplier's next bill book has a leaf with this number, too
  ['A-77', { date: 60 * dayLength, amount: 900 }, false],
  ['A-77', { date: 60 * dayLength }, true],
  // a note is added to one of two that have had the number before
  ['A-77', { before: 'A-77' }, false],
  ['A-77', { before: 'A-78' }, true],
])('beside a supplier’s bills A-77, "kacha" and one without a number, "%s" %o is a doubt: %s', (...row) => {
  const [billNo, { before, date = dayLength, amount = 500 }, isDoubt] = row as [string, Partial<Typed>, boolean]
  const bills = ['A-77', 'kacha', ''].map((billNo, at) => ({ uid: `pur_${at}`, billNo, date: 1, amount: 500 }))
  const bill = { uid: 'pur_3', billNo, date, amount }
  const stored = before === undefined ? before : { billNo: before }
  expect(!!secondBill(bills, bill, ({ amount }: { amount: number }) => amount, stored)).toBe(isDoubt)
})

interface Typed {
  before: string
  date: number
  amount: number
}
