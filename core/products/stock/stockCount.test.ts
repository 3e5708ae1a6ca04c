import { expect, test } from 'vitest'
import { testShop } from '../../database/testShop.ts'
import { testBill } from '../../sales/checkout/testBill.ts'
import { products } from '../product.ts'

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
