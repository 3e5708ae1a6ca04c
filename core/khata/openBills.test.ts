import { expect, test } from 'vitest'
import type { ShopController } from '../shop/ShopController.ts'
import { openBills, purchaseOpen } from './openBills.ts'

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

test.each([
  ['two bills, of which the older was paid since', 300, [500, 300], [0, 300]],
  ['goods that went back and are still owed to the shop', -200, [500, -200], [0, -200]],
  ['goods that went back and lowered what is owed', 300, [500, -200], [300, 0]],
])('of purchases: %s', (_, balanceToGive, dues, open) => {
  const bills = dues.map((total, at) => ({ uid: `pb_${at}`, supplierUid: 'noor', total, paid: 0 }))
  const shop = { suppliers: { byUid: () => ({ balanceToGive }) }, docs: { of: () => ({ where: () => bills }) } }
  expect(bills.map((bill) => purchaseOpen(shop as unknown as ShopController, bill as never) + 0)).toEqual(open)
})
