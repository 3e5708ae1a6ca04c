/*
 * Checks how a cart line reads at the counter, and the quantity and step that minus and plus work
 * with. The rows cover loose goods, wholesale, a typed rate, whole packs and packs with loose
 * units.
 */
import { expect, test } from 'vitest'
import { products } from '#core/products/product.ts'
import type { CartLine } from '#core/sales/cart/cartLine.ts'
import { lineView } from './lineView.ts'

const sugar = products.make({ name: 'Cheeni', unit: 'kg', salePrice: 145, wholesalePrice: 140 })
const milk = products.make({ name: 'Doodh', salePrice: 290 })
const pack = { productUid: '', name: 'Carton', size: 12, rate: 3400, wsRate: 3300 }

test.each<[Omit<CartLine, 'wholesale'> & { wholesale?: boolean }, string, number, number]>([
  [{ product: sugar, quantity: 2.5 }, '145.00 × 2.5 kg', 2.5, 0.5],
  [{ product: sugar, quantity: 0.25, wholesale: true }, '140.00 × 0.25 kg  (W/S)', 0.25, 0.25],
  [{ product: milk, quantity: 3, rate: 280 }, '280.00 × 3 Pcs  (apni rate)', 3, 1],
  [{ product: milk, quantity: 24, pack }, '3,400.00 × 2 Carton', 2, 1],
  [{ product: milk, quantity: 25, pack }, '3,400.00 × 2 Carton + 290.00 × 1 Pcs', 25, 1],
  [{ product: milk, quantity: 24, pack, rate: 275 }, '3,300.00 × 2 Carton  (apni rate)', 2, 1],
])('a line of %o reads %s', (line, detail, quantity, step) => {
  // Lines are retail unless a row says otherwise. A typed rate is per unit, so 275 reads as 275 ×
  // 12 = 3,300.00 for a carton.
  expect(lineView({ wholesale: false, ...line })).toMatchObject({ detail, quantity, step })
})
