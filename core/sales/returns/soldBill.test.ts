import { expect, test } from 'vitest'
import { type Offer, offers } from '../offers/offer.ts'
import { computeOfferDiscount } from '../offers/offerDiscount.ts'
import { saleItems, sales } from '../sale.ts'
import { saleExtras } from '../saleExtras.ts'
import { type ExchangeRecords, paidForUnit, readSoldBill } from './soldBill.ts'

const offer = (data: Partial<Offer>) => offers.read({ collection: 'offers', uid: '', updatedAt: 0, data })
const oneOfTwo = offer({ kind: 'bxgy', buyQty: 1, freeQty: 1, category: 'Shirts' })
const twoOfThree = offer({ kind: 'bxgy', buyQty: 1, freeQty: 2, category: 'Shirts' })
const halfPrice = offer({ kind: 'percent', percent: 50, category: 'Shoes' })

type Sold = [category: string, price: number, quantity: number]

test.each<[string, Offer[], more: number, Sold[], paid: number[]]>([
  [
    'a discount on the bill is spread over its goods',
    [],
    350,
    [
      ['Shirts', 1000, 3],
      ['Shoes', 500, 1],
    ],
    [900, 450],
  ],
  [
    'of two offers each is for its own goods, and of the free shirts each one costs as much as the paid one',
    [twoOfThree, halfPrice],
    0,
    [
      ['Shirts', 900, 3],
      ['Shoes', 1000, 2],
    ],
    [300, 500],
  ],
  [
    'the cheaper shirt is no more free than the dearer one',
    [oneOfTwo],
    0,
    [
      ['Shirts', 1500, 1],
      ['Shirts', 500, 1],
      ['Caps', 300, 1],
    ],
    [1125, 375, 300],
  ],
  [
    'what is taken off beside an offer is spread over what the goods cost in it',
    [halfPrice],
    150,
    [
      ['Shoes', 1000, 1],
      ['Caps', 1000, 1],
    ],
    [450, 900],
  ],
])('%s', (_, running, more, sold, paid) => {
  const items = sold.map(([, salePrice, quantity], id) =>
    saleItems.make({ id, productUid: `p${id}`, salePrice, quantity, totalPrice: salePrice * quantity }),
  )
  const lines = sold.map(([category, rate, quantity]) => ({ category, article: '', rate, quantity }))
  const { discount, amounts } = computeOfferDiscount(running, lines, 0)
  const discountOn = Object.fromEntries(items.map(({ productUid }, at) => [productUid, amounts[at]]))
  const extras = saleExtras.read({ collection: 'offers', uid: 'sx_', updatedAt: 0, data: { discountOn } })
  const records = {
    doc: (family: unknown) => (family === saleExtras ? extras : undefined),
    product: () => undefined,
  } as Partial<ExchangeRecords> as ExchangeRecords
  const totalAmount = items.reduce((sum, { totalPrice }) => sum + totalPrice, 0)
  const discountAmount = discount + more
  const sale = sales.make({ totalAmount, discountAmount, grandTotal: totalAmount - discountAmount })
  expect(readSoldBill(records, sale, items, []).lines.map(paidForUnit)).toEqual(paid)
})
