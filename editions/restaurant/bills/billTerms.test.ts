import { expect, test } from 'vitest'
import { orderTotal, restaurantOrders } from '../orders/order.ts'
import { discountToPay } from './billTerms.ts'

test.each([
  // a bill of 1,400 less a discount of 100, the tax in percent, the cash, and what is off then
  [0, 1280, 120],
  [16, 1500, 107],
  [5, 1364, 101],
  [5, 1200, 257],
])('with %d%% tax, %d in cash pays the bill with a discount of %d', (taxPct, cash, discount) => {
  const lines = [{ ...restaurantOrders.make().lines[0], p: 700, q: 2 }]
  const order = { ...restaurantOrders.make(), lines, taxPct, discount: 100 }
  expect(discountToPay(order, cash)).toBe(discount)
  expect(orderTotal({ ...order, discount })).toBe(cash)
})
