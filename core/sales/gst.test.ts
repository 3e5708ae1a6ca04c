import { expect, test } from 'vitest'
import { products } from '../products/product.ts'
import { cartTaxAmount } from './gst.ts'

test('tax counts on what the discount leaves of each line', () => {
  const lines = [1, 2].map((id) => ({ product: products.make({ id, salePrice: 100 }), quantity: 5, wholesale: false }))
  const percent = (product: { id: number }) => (product.id === 1 ? 18 : 0)
  expect([0, 500, 2000].map((discount) => cartTaxAmount(lines, discount, percent))).toEqual([90, 45, 0])
})
