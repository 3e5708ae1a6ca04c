import { expect, it } from 'vitest'
import { products } from '../products/product.ts'
import { imeiUnits } from '../serials/imeiRecord.ts'
import { billLineOf, linesCost, linesTotal } from './billLine.ts'
import { unitParts } from './cart/cartLine.ts'

const product = products.make({ name: 'Nova 5', salePrice: 30_000, wholesalePrice: 29_000, purchasePrice: 25_000 })
const unit = (imei: string, purchasePrice: number, salePrice: number) =>
  imeiUnits.read({ collection: 'imei', uid: imei, updatedAt: 0, data: { imei, purchasePrice, salePrice } })
const [dear, cheap, unpriced] = [unit('1', 32_000, 35_500), unit('2', 26_000, 31_000), unit('3', 27_000, 0)]
const pack = { productUid: '', name: 'Carton', size: 2, rate: 56_000, wsRate: 54_000 }

it.each([
  ['at its own price', { quantity: 1 }, [dear], { total: 35_500, cost: 32_000 }],
  ['at the price that the cashier has typed', { quantity: 1, rate: 34_000 }, [dear], { total: 34_000, cost: 32_000 }],
  [
    'at the wholesale rate, where that was asked for',
    { quantity: 1, wholesale: true },
    [dear],
    { total: 29_000, cost: 32_000 },
  ],
  ['each at its own price', { quantity: 2 }, [dear, cheap], { total: 66_500, cost: 58_000 }],
  ["at the product's rate, when nobody has priced it", { quantity: 1 }, [unpriced], { total: 30_000, cost: 27_000 }],
  ['at the rate of its carton', { quantity: 2, pack }, [unpriced, unpriced], { total: 56_000, cost: 54_000 }],
  ['at its wholesale rate', { quantity: 2, pack, wholesale: true }, [unpriced, dear], { total: 54_000, cost: 59_000 }],
  ['and beside it', { quantity: 3, pack }, [unpriced, unpriced, unpriced], { total: 86_000, cost: 81_000 }],
  ['and without a number', { quantity: 3, pack }, [unpriced, unpriced], { total: 86_000, cost: 79_000 }],
  ['whatever each had cost', { quantity: 3, pack }, [unpriced, unit('4', 26_000, 0)], { total: 86_000, cost: 78_000 }],
  ['beside one that has no number yet', { quantity: 2 }, [dear], { total: 65_500, cost: 57_000 }],
])('a chosen phone sells %s', (_how, line, units, expected) => {
  const lines = unitParts({ product, wholesale: false, ...line }, units).map(billLineOf)
  expect({ total: linesTotal(lines), cost: linesCost(lines) }).toEqual(expected)
})

it('takes no cost off the rent of what comes back', () => {
  const dress = products.make({ name: 'Sherwani', salePrice: 3_000, purchasePrice: 15_000, isRental: true })
  const lines = [billLineOf({ product: dress, quantity: 2, wholesale: false })]
  expect({ total: linesTotal(lines), cost: linesCost(lines) }).toEqual({ total: 6_000, cost: 0 })
})
