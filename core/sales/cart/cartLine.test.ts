import { expect, test } from 'vitest'
import { products } from '../../products/product.ts'
import { type CartLine, cartMrpSavings, lineShownName, lineTotal, lineUnitRate } from './cartLine.ts'

const sugar = products.make({ id: 1, name: 'Sugar', salePrice: 100, wholesalePrice: 95 })
const carton = { productUid: '', name: 'Carton', size: 12, rate: 1000, wsRate: 0 }
const line = (values: Partial<CartLine>): CartLine => ({ product: sugar, quantity: 1, wholesale: false, ...values })

test.each<[string, Partial<CartLine>, number]>([
  ['retail', { quantity: 1.255 }, 125.5],
  ['wholesale', { wholesale: true, quantity: 2 }, 190],
  ['wholesale without a wholesale rate', { wholesale: true, product: { ...sugar, wholesalePrice: 0 } }, 100],
  ['a typed rate', { rate: 33.335, quantity: 1 }, 33.34],
  ['whole packs cost their rate', { pack: carton, quantity: 36 }, 3000],
  ['a piece beside a pack has its own rate', { pack: carton, quantity: 13 }, 1100],
  ['one carton and twelve pieces', { pack: carton, quantity: 24, loose: 12 }, 2200],
  ['a wholesale pack without a rate of its own', { pack: carton, quantity: 12, wholesale: true }, 1000],
  ['a wholesale pack', { pack: { ...carton, wsRate: 900 }, quantity: 12, wholesale: true }, 900],
  ['a typed rate on a pack', { pack: carton, quantity: 12, rate: 80 }, 960],
])('%s', (_name, values, total) => expect(lineTotal(line(values))).toBe(total))

test('a pack line shows how many packs it is', () => {
  const names = [24, 25, 5].map((quantity) => lineShownName(line({ pack: carton, quantity })))
  expect(lineShownName(line({ pack: carton, quantity: 24, loose: 12 }))).toBe('Sugar (1 Carton + 12 Pcs)')
  expect(names).toEqual(['Sugar (2 Carton)', 'Sugar (2 Carton + 1 Pcs)', 'Sugar (5 Pcs)'])
  expect(lineUnitRate(line({ pack: carton }))).toBeCloseTo(83.333)
})

test('savings against the retail price leave out dearer lines and packs, and need a retail price', () => {
  const mrp = (value: number) => () => value
  expect(cartMrpSavings([line({ quantity: 2 })], 10, mrp(120))).toBe(50)
  expect(cartMrpSavings([line({ rate: 130 })], 0, mrp(120))).toBe(0)
  expect(cartMrpSavings([line({ pack: carton, quantity: 12 })], 10, mrp(120))).toBe(10)
  expect(cartMrpSavings([line({})], 10, mrp(0))).toBe(0)
})
