import { expect, test } from 'vitest'
import { expenses } from '#core/closing/expense.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { expenseChanges } from './expenseChange.ts'

test('who lowers an expense or deletes it is named with both sums', () => {
  const shop = testRestaurant()
  shop.do.changeStaffUser('user_cashier', { permissions: { expenses: true } })
  shop.do.saveRestaurantExpense('gas', { title: 'Gas', amount: 900 }, true)
  shop.do.saveRestaurantExpense('gas', { note: 'cylinder' })
  shop.do.logIn('user_cashier')
  shop.do.saveRestaurantExpense('gas', { amount: 100 })
  shop.source.time += 1_000
  shop.do.deleteRestaurantExpense(shop.tx((tx) => tx.find(expenses, 'uid', 'gas')!.id))
  expect(shop.all(expenseChanges)).toMatchObject([
    { title: 'Gas', before: 100, after: 0, by: 'cashier' },
    { title: 'Gas', before: 900, after: 100, by: 'cashier' },
  ])
})
