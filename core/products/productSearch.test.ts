import { expect, test } from 'vitest'
import { localLink } from '../database/localLink.ts'
import { isRefused } from '../database/refusal.ts'
import { testShop } from '../database/testShop.ts'
import type { Ports } from '../shop/ports.ts'
import { ShopController } from '../shop/ShopController.ts'
import { matchImportRows } from './bulk/productImport.ts'
import { extras } from './productExtras.ts'
import { findProducts, productsByBarcode } from './productSearch.ts'

test('a search answers with the nearest names first and follows every change', async () => {
  const { store, do: run } = testShop()
  for (const [name, barcode] of [
    ['Sabz Chai', '8961'],
    ['Machaine', ''],
    ['Chai Patti 190 g', '8962'],
    ['Chai Patti 430 g', ''],
  ]) {
    run.saveProductEntry({ product: { name, barcode } })
  }
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const found = (typed: string, limit?: number) => findProducts(shop, typed, limit).map((product) => product.name)

  expect(found('CHAI ')).toEqual(['Chai Patti 190 g', 'Chai Patti 430 g', 'Sabz Chai', 'Machaine'])
  expect(found('chai', 3)).toEqual(['Chai Patti 190 g', 'Chai Patti 430 g', 'Sabz Chai'])
  expect([found('430 pat'), found('8961'), found('doodh'), found('').length]).toEqual([
    ['Chai Patti 430 g'],
    ['Sabz Chai'],
    [],
    4,
  ])

  const [sabz] = findProducts(shop, '8961')
  await shop.db.upsertDoc(extras.write({ brand: 'Noor', urdu: 'سبز پتی', rack: 'B1' }, `px_${sabz.uid}`))
  expect([found('noor'), found('سبز پتي'), found('b1'), found('b')]).toEqual([
    [sabz.name],
    [sabz.name],
    [sabz.name],
    ['Sabz Chai'],
  ])
  await shop.db.updateProduct(sabz.id, { name: 'Green Tea' })
  await shop.db.deleteProduct(findProducts(shop, '430')[0].id)
  expect([found('chai'), found('noor')]).toEqual([['Chai Patti 190 g', 'Machaine'], ['Green Tea']])
})

test('what has exactly the typed barcode or name stands first: Enter takes it, at a purchase, an exchange and a count', async () => {
  const { store, do: run } = testShop()
  const goods = {
    Aata: '10012',
    Zeera: '1001',
    'SABUN LUX': '',
    sabun: '',
    'Coca Cola 1.5': '',
    'Coca Cola': '',
    '7 Up': '',
  }
  for (const [name, barcode] of Object.entries(goods)) run.saveProductEntry({ product: { name, barcode } })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  const typed = ['1001', 'Sabun', 'coca-cola', '7-up']
  expect(typed.map((text) => findProducts(shop, text)[0].name)).toEqual(['Zeera', 'sabun', 'Coca Cola', '7 Up'])
})

test.each([
  ['036000291452', '0036000291452', true],
  ['0036000291452', '036000291452', true],
  ['36000291452', '036000291452', true],
  // so many pieces
  ['0005', '5', false],
])('goods stored with %s are found by %s, which no others can have then: %s', async (barcode, scanned, isFound) => {
  const { store, do: run } = testShop()
  run.saveProductEntry({ product: { name: 'Ketchup', barcode } })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  expect(productsByBarcode(shop, scanned)).toHaveLength(isFound ? 1 : 0)
  const row = { name: 'Tomato Ketchup', salePrice: 90, barcode: scanned }
  expect(matchImportRows([row], shop.products.rows)[0].productId).toBe(isFound ? 1 : undefined)
  expect(isRefused(run.saveProductEntry({ product: row }))).toBe(isFound)
})
