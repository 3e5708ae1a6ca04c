import type { Product } from '../../products/product.ts'
import { billLineOf } from '../billLine.ts'
import { noOffer } from '../offers/offerDiscount.ts'
import type { CounterBill } from './counterBill.ts'

/** For tests: the counter's bill of these products and quantities, paid in cash by a walk-in unless `values` differ. */
export const testBill = (
  uid: string,
  goods: readonly (readonly [Product, number])[],
  values: Partial<CounterBill> = {},
): CounterBill => ({
  uid,
  lines: goods.map(([product, quantity]) => billLineOf({ product, quantity, wholesale: false })),
  customer: '',
  paymentMethod: 'Cash',
  cashReceived: 0,
  discount: 0,
  charges: [],
  pays: [],
  gst: 0,
  mrpSave: 0,
  remarks: '',
  salesman: '',
  estimate: '',
  offer: noOffer,
  warrantyMonths: 0,
  discountWithinProfit: false,
  ...values,
})
