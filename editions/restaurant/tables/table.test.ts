/*
 * Checks the automatic placing of tables by adding, deleting and moving them through the real
 * operations, then comparing the places of all tables within each section.
 */
import { expect, test } from 'vitest'
import { testRestaurant } from '../testRestaurant.ts'
import { diningTables } from './table.ts'

test('no table hides another on the plan, also after one is deleted or moves to another section', () => {
  const shop = testRestaurant()
  const add = (uid: string, section = 'Indoor') =>
    shop.do.addTable(uid, { name: uid, section, seats: 4, shape: 'square' })
  for (let at = 0; at < 16; at++) add(`table_${at}`)
  add('table_roof', 'Roof')
  // The deletion leaves a gap, so the number of tables no longer tells which place is free. The
  // moves then test the placing in both directions.
  shop.do.deleteTable('table_3')
  add('table_new')
  shop.do.changeTable('table_5', { section: 'Roof' })
  shop.do.changeTable('table_roof', { section: 'Indoor' })
  const tables = shop.all(diningTables)
  // The distances are the same as in placeIn and have to change together with them.
  const hidden = tables.filter((a) =>
    tables.some((b) => a !== b && a.section === b.section && Math.abs(a.x - b.x) < 0.1 && Math.abs(a.y - b.y) < 0.14),
  )
  // Guards against passing on an empty list: the steps above leave 16 + 1 - 1 + 1 = 17 tables of
  // their own.
  expect(tables.length).toBeGreaterThan(16)
  // Comparing names instead of a count makes a failure show which tables overlap.
  expect(hidden.map(({ name }) => name)).toEqual([])
})
