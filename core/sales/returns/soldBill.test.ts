import { expect, test } from 'vitest'
import { type OfferRule, offers } from '../offers/offer.ts'
import { saleItems } from '../sale.ts'
import { netOf, type SoldBill, worthOf } from './soldBill.ts'

const rule = (data: Partial<OfferRule>) => offers.read({ collection: 'offers', uid: '', updatedAt: 0, data })
const oneOfTwo = rule({ kind: 'bxgy', buyQty: 1, freeQty: 1, category: 'Shirts' })
const twoOfThree = rule({ kind: 'bxgy', buyQty: 1, freeQty: 2, category: 'Shirts' })
const halfPrice = rule({ kind: 'percent', percent: 50, category: 'Shoes' })

type Sold = [category: string, price: number, quantity: number, kept: number]

test.each<[string, OfferRule[], paid: number, Sold[], worth: number]>([
  [
    'of two offers each is worked out again for its own goods',
    [twoOfThree, halfPrice],
    2000,
    [
      ['Shirts', 1000, 3, 2],
      ['Shoes', 1000, 2, 1],
    ],
    1500,
  ],
  [
    'with the cheapest shirts gone no dearer one is free, and they bring no more than their price',
    [oneOfTwo],
    3000,
    [
      ['Shirts', 1000, 3, 3],
      ['Shirts', 700, 2, 1],
    ],
    2300,
  ],
  [
    'a shirt that was exchanged for a cheaper one leaves the others at what was paid for them',
    [oneOfTwo],
    2200,
    [
      ['Shirts', 1500, 2, 2],
      ['Shirts', 700, 1, 0],
    ],
    1500,
  ],
  [
    'half a paisa of what comes back is on no other goods',
    [halfPrice],
    80,
    [
      ['Shoes', 100.01, 1, 0],
      ['Shoes', 60, 1, 1],
    ],
    30,
  ],
])('%s', (_, rules, paid, sold, worth) => {
  const lines = sold.map(([category, salePrice, quantity], id) => ({
    ...{ category, article: '', soldAs: '', taxPercent: 0, hasNoOffer: false, unitPrice: 0, nameFor: () => '' },
    item: saleItems.make({ id, salePrice, quantity, totalPrice: salePrice * quantity }),
  }))
  const totalAmount = lines.reduce((sum, { item }) => sum + item.totalPrice, 0)
  const sale = { totalAmount, discountAmount: totalAmount - paid, grandTotal: paid, amountPaid: paid }
  const bill: SoldBill = { sale, lines, rules, charges: [], gst: 0 }
  expect(netOf(worthOf(bill, ({ item }) => sold[item.id][3]))).toBe(worth)
})
