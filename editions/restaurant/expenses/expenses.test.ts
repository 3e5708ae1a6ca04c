/*
 * Restores a backup of three expenses into a shop where two of them count as deleted.
 */
import { expect, test } from 'vitest'
import { expenses } from '#core/closing/expense.ts'
import { applyPulled } from '#core/sync/pull/syncPull.ts'
import { testRestaurant } from '../testRestaurant.ts'

// 'gas' is saved and deleted in this shop, while 'tea' is known here just through a pulled
// deletion. Neither may return, so 'rent' is the one expense added.
test('a restored backup brings back no expense that was deleted since, here or elsewhere', () => {
  const shop = testRestaurant()
  const saved = ['gas', 'tea', 'rent'].map((uid) => ({ uid, title: uid, amount: 900, dateTimestamp: shop.source.time }))
  shop.do.saveRestaurantExpense('gas', { title: 'gas', amount: 900 }, true)
  shop.do.deleteRestaurantExpense(shop.tx((tx) => tx.find(expenses, 'uid', 'gas')!.id))
  const gone = { id: 'tea', rev: 1, data: { uid: 'tea', deleted: true } }
  shop.tx((tx) => applyPulled(tx, 'main', 'expenses', [gone], 1))
  expect(shop.do.restoreExpenses(saved)).toBe(1)
  expect(shop.tx((tx) => tx.query('SELECT title FROM expenses'))).toEqual([{ title: 'rent' }])
})
