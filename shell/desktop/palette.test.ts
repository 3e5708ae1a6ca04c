import { beforeAll, expect, test } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import { addSale } from '#core/sales/saleWrites.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { lanOff } from '#core/sync/testLan.ts'
import { atOnce } from '#kit/formats/matchesSearch.ts'
import { paletteMenu } from './paletteMenu.ts'
import { searchPaletteResults } from './searchPaletteResults.ts'

const command = (label: string, key?: string, id = label) => ({ id, icon: '', label, key, open: () => {} })
const menu = paletteMenu({
  side: [command('Dashboard', 'Alt+1'), command('Customers', 'Alt+2')],
  tiles: [command('Sales'), command('customers'), ...Array.from({ length: 11 }, (_, n) => command(`Tile ${n}`))],
  more: [command('Backup')],
  drawer: [command('Backup'), command('Din Band', '', 'dayClosing')],
})
const nothing = () => {}
const openers = { sale: nothing, product: nothing, customer: nothing, supplier: nothing }
let shop: ShopController

beforeAll(async () => {
  const { store, tx } = testShop()
  shop = new ShopController(localLink(store), { lan: lanOff } as Ports)
  for (let bill = 1; bill <= 60; bill++)
    tx((tx) => addSale(tx, { billNumber: `A1B-${bill}`, timestamp: bill, grandTotal: 500 }, []))
  for (let goods = 1; goods <= 20; goods++)
    await shop.db.saveProductEntry({ product: { name: `Chai ${goods}`, barcode: `896${goods}` } })
  await shop.db.addCustomer({ name: 'Haji Saleem', phone: '0300-7', balanceToGet: 5350 })
  await shop.db.addCustomer({ name: 'Nasreen', phone: '0321-9' })
  await shop.readLists().all
})

const search = (text: string) => atOnce(searchPaletteResults(shop, menu, openers, text))
const found = (text: string) => search(text).map((entry) => entry.title)

test('each tool is offered once, with the key that opens it', () => {
  const keys = Object.fromEntries(menu.map(({ title, subtitle }) => [title, subtitle]))
  expect(keys).toMatchObject({
    Customers: 'Menu • Alt+2',
    Sales: 'Dashboard • F1',
    'Tile 10': 'Dashboard',
    Backup: 'Dashboard',
    'Din Band': 'Menu',
  })
  expect(keys).not.toHaveProperty('customers')
  expect(found(' ')).toHaveLength(9)
  expect(found('closing')).toEqual(['Din Band'])
})

test('bills come newest first and leave room for people and goods', () => {
  const titles = found('a1b')
  expect(titles).toHaveLength(41)
  expect(titles[0]).toBe('Bill A1B-60')
  expect(found('chai')).toHaveLength(12)
  expect(found('8967')).toEqual(['Chai 7'])
  const people = search('03').flatMap(({ group, title, subtitle }) =>
    group.startsWith('Customer') ? [[title, subtitle]] : [],
  )
  expect(people).toEqual([
    ['Haji Saleem', 'customer • lena Rs 5,350'],
    ['Nasreen', 'customer'],
  ])
})
