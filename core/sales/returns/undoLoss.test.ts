import { expect, test } from 'vitest'
import { testShop } from '../../database/testShop.ts'
import { customers } from '../../khata/party.ts'
import { addSale } from '../saleWrites.ts'
import { returnBill } from './returnBill.ts'

test.each([
  [
    'what was given up of an older debt stays so, and all that he paid is his',
    1000,
    [
      ['loss', 1000],
      ['cash', 5000],
    ],
    -5000,
  ],
  [
    'what he paid first settled the older debt',
    1000,
    [
      ['cash', 3000],
      ['loss', 3000],
    ],
    -2000,
  ],
  ['a bill that was given up is nothing that the shop owes', 0, [['loss', 5000]], 0],
  [
    'he gets back the part that he paid',
    0,
    [
      ['loss', 3000],
      ['cash', 2000],
    ],
    -2000,
  ],
  [
    'what he bought and paid afterwards is no older debt',
    0,
    [
      ['loss', 5000],
      ['buys', 3000],
      ['cash', 3000],
    ],
    0,
  ],
  [
    'what was given up pays for no other goods',
    0,
    [
      ['loss', 2000],
      ['buys', 3000],
    ],
    3000,
  ],
] as const)('goods for 5,000 come back: %s', (_, owed, deeds, left) => {
  const shop = testShop()
  const { id, uid } = shop.do.addCustomer({ name: 'Ali', balanceToGet: owed })
  const buys = (billNumber: string, sum: number) => {
    shop.source.time += 1000
    const values = { billNumber, customerName: 'Ali', customerUid: uid, grandTotal: sum, balanceDue: sum }
    return shop.tx((tx) => addSale(tx, values, []))
  }
  const bill = buys('1', 5000)
  for (const [method, amount] of deeds) {
    shop.source.time += 1000
    if (method === 'buys') buys('2', amount)
    else shop.do.receiveCustomerPayment({ uid: method, customerId: id, amount, method, note: '' })
  }
  shop.source.time += 1000
  shop.tx((tx) => returnBill(tx, bill.id))
  expect(shop.tx((tx) => tx.get(customers, id)!.balanceToGet)).toBe(left)
})

test('udhaar that was given up is owed again without the goods that came back', () => {
  const shop = testShop()
  const { id, uid } = shop.do.addCustomer({ name: 'Ali' })
  const bills = [600, 400].map((sum) => {
    const values = { billNumber: `${sum}`, customerName: 'Ali', customerUid: uid, grandTotal: sum, balanceDue: sum }
    return shop.tx((tx) => addSale(tx, values, []))
  })
  shop.do.receiveCustomerPayment({ uid: 'maafi', customerId: id, amount: 1000, method: 'loss', note: '' })
  shop.source.time += 1000
  shop.tx((tx) => returnBill(tx, bills[0].id))
  shop.do.deleteCustomerPayment('rp_maafi')
  expect(shop.tx((tx) => tx.get(customers, id)?.balanceToGet)).toBe(400)
})
