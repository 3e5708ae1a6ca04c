import { expect, test } from 'vitest'
import { localLink } from '../../database/localLink.ts'
import { testShop } from '../../database/testShop.ts'
import { testBill } from '../../sales/checkout/testBill.ts'
import type { Ports } from '../../shop/ports.ts'
import { ShopController } from '../../shop/ShopController.ts'
import { products } from '../product.ts'
import { lossOf } from './stockLoss.ts'

test('two people count the same shelf: what is missing goes off once, and what is sold meanwhile stays sold', () => {
  const shop = testShop()
  const soap = shop.do.saveProductEntry({ product: { name: 'Soap', salePrice: 10, stockQuantity: 490 } })
  const stock = () => shop.tx((tx) => tx.get(products, soap.id)!.stockQuantity)
  const count = (counted: number, known = { stock: 490, corrected: 0 }) =>
    shop.do.applyStockCount([[soap.id, { counted, ...known }]])
  shop.do.checkout(testBill('a', [[soap, 3]]))
  expect([count(480), stock()]).toEqual([1, 477])
  // the second one typed his count before the first had stored it
  expect([count(480), stock()]).toEqual([0, 477])
  // and a third, who found less, takes off only the rest
  expect([count(478), stock()]).toEqual([1, 475])
  expect([count(474, { stock: 475, corrected: -12 }), stock()]).toEqual([1, 474])
})

test('what a count found missing keeps its cost when the next one finds goods without a cost missing', async () => {
  const data = testShop()
  const soap = data.do.saveProductEntry({ product: { name: 'Soap', purchasePrice: 8, stockQuantity: 50 } })
  data.do.applyStockCount([[soap.id, { counted: 40, stock: 50, corrected: 0 }]])
  data.source.time += 1000
  data.do.updateProduct(soap.id, { purchasePrice: 0 })
  data.do.applyStockCount([[soap.id, { counted: 10, stock: 40, corrected: -10 }]])
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  expect(lossOf(shop, { start: 0, end: Number.MAX_SAFE_INTEGER })).toBe(80)
})

test('a mistyped count that is put right by hand is no loss; what comes in besides is other goods', async () => {
  const data = testShop()
  const soap = data.do.saveProductEntry({ product: { name: 'Soap', purchasePrice: 8, stockQuantity: 100 } })
  const shop = new ShopController(localLink(data.store), {} as Ports)
  const lost = async (counted: number, putRight: () => unknown) => {
    data.source.time += 1000
    const { stockQuantity: stock, corrected } = data.tx((tx) => tx.get(products, soap.id)!)
    data.do.applyStockCount([[soap.id, { counted, stock, corrected }]])
    putRight()
    await shop.readLists().all
    return lossOf(shop, { start: 0, end: Number.MAX_SAFE_INTEGER })
  }
  expect(await lost(9, () => data.do.updateProduct(soap.id, {}, 90))).toBe(8)
  expect(await lost(980, () => data.do.adjustStock(soap.id, -882, 'Ghalat likha tha'))).toBe(16)
  // what was missing is bought again
  const sellAndPutRight = () => {
    data.do.checkout(testBill('a', [[data.tx((tx) => tx.get(products, soap.id)!), 2]]))
    data.do.updateProduct(soap.id, {}, 89)
  }
  expect(await lost(9, sellAndPutRight)).toBe(16)
  data.do.updateProduct(soap.id, {}, 2)
  expect(await lost(38, () => data.do.updateProduct(soap.id, {}, 60))).toBe(16 + 60 * 8)
  expect(await lost(8, () => data.do.adjustStock(soap.id, 60, 'Quick stock add'))).toBe(16 + 150 * 8)
  // six are left, and five dozen more come: that six only begin like 66 says nothing
  expect(await lost(6, () => data.do.adjustStock(soap.id, 60, 'Quick stock add'))).toBe(16 + 212 * 8)
  expect(await lost(12, () => {})).toBe(16 + 266 * 8)
  // a new dozen is more than there had been
  expect(await lost(1, () => data.do.updateProduct(soap.id, {}, 12))).toBe(16 + 277 * 8)
})

test('a count makes good what it finds of goods that were entered with the bill they came with, and are sold out', async () => {
  const data = testShop()
  const product = { name: 'Soap', purchasePrice: 8, salePrice: 10, stockQuantity: 2 }
  const soap = data.do.saveProductEntry({ product, purchase: { uid: 'bought', paid: 16 } })
  data.source.time += 1000
  data.do.checkout(testBill('a', [[soap, 2]]))
  data.do.applyStockCount([[soap.id, { counted: 1, stock: 0, corrected: 0 }]])
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  expect(lossOf(shop, { start: 0, end: Number.MAX_SAFE_INTEGER })).toBe(-8)
})
