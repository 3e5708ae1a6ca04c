import { expect, it } from 'vitest'
import { products } from '../products/product.ts'
import { imeiUnits } from '../serials/imeiRecord.ts'
import { billLineOf, linesCost, linesTotal } from './billLine.ts'
import { unitParts } from './cart/cartLine.ts'

const product = products.make({ name: 'Nova 5', salePrice: 30_000, wholesalePrice: 29_000, purchasePrice: 25_000 })
const unit = (imei: string, purchasePrice: number, salePrice: number) =>
  imeiUnits.read({ collection: 'imei', uid: imei, updatedAt: 0, data: { imei, purchasePrice, salePrice } })
const [dear, cheap] = [unit('1', 32_000, 35_500), unit('2', 26_000, 31_000)]
const pack = { productUid: '', name: 'Carton', size: 2, rate: 56_000, wsRate: 54_000 }

it.each([
  ["the product's", { quantity: 1 }, [dear], { total: 30_000, cost: 32_000 }],
  ['the one that the cashier has typed', { quantity: 1, rate: 34_000 }, [dear], { total: 34_000, cost: 32_000 }],
  ['the wholesale rate', { quantity: 1, wholesale: true }, [dear], { total: 29_000, cost: 32_000 }],
  ['that of its carton', { quantity: 2, pack }, [dear, cheap], { total: 56_000, cost: 58_000 }],
  [
    'that of a wholesale carton',
    { quantity: 2, pack, wholesale: true },
    [dear, cheap],
    { total: 54_000, cost: 58_000 },
  ],
  ['that of its carton and its own beside it', { quantity: 3, pack }, [dear, cheap], { total: 86_000, cost: 83_000 }],
  ['that of one without a number beside it', { quantity: 2 }, [dear], { total: 60_000, cost: 57_000 }],
])('a chosen phone sells at the rate of its line: %s', (_how, line, units, expected) => {
  const lines = unitParts({ product, wholesale: false, ...line }, units).map(billLineOf)
  expect({ total: linesTotal(lines), cost: linesCost(lines) }).toEqual(expected)
})

it('takes no cost off the rent of what comes back', () => {
  const dress = products.make({ name: 'Sherwani', salePrice: 3_000, purchasePrice: 15_000, isRental: true })
  const lines = [billLineOf({ product: dress, quantity: 2, wholesale: false })]
  expect({ total: linesTotal(lines), cost: linesCost(lines) }).toEqual({ total: 6_000, cost: 0 })
})
