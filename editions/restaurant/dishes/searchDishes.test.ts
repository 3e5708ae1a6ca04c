import { expect, test } from 'vitest'
import { testRestaurant } from '../testRestaurant.ts'
import { menuItems } from './menuItem.ts'
import { dishesNumbered, searchDishes } from './searchDishes.ts'

test('a search finds the dish of that name before one that is served with it', () => {
  const shop = testRestaurant()
  shop.do.addMenuItem('menu_boti', { name: 'Boti with Roghni Naan', price: 900 })
  expect(searchDishes(shop.all(menuItems), 'naan').map(({ name }) => name)).toEqual([
    'Garlic Naan',
    'Boti with Roghni Naan',
  ])
  for (const name of ['5 pcs Wings', '5.5 Ltr Cooler', 'Deal 50', 'Deal 5'])
    shop.do.addMenuItem(`menu_${name}`, { name, price: 900 })
  const found = searchDishes(shop.all(menuItems), '5')
  expect([found[0].name, dishesNumbered(found, '5').map(({ name }) => name)]).toEqual(['Deal 5', ['Deal 5']])
})
