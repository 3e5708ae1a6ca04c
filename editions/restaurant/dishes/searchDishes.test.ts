/*
 * Checks the order of search results on the test restaurant's menu.
 */
import { expect, test } from 'vitest'
import { testRestaurant } from '../testRestaurant.ts'
import { menuItems } from './menuItem.ts'
import { searchDishes } from './searchDishes.ts'

// In "Garlic Naan" the word starts at position 7, in the added dish at 17, and the earlier
// position wins.
test('a search finds the dish of that name before one that is served with it', () => {
  const shop = testRestaurant()
  shop.do.addMenuItem('menu_boti', { name: 'Boti with Roghni Naan', price: 900 })
  expect(searchDishes(shop.all(menuItems), 'naan').map(({ name }) => name)).toEqual([
    'Garlic Naan',
    'Boti with Roghni Naan',
  ])
})
