import { describe, expect, test } from 'vitest'
import { type BillAmounts, type BillFigures, billFigures, billRefusal, roundOff } from './billFigures.ts'

const bill = (values: Partial<BillAmounts>): BillAmounts => ({
  subtotal: 500,
  discount: 0,
  charges: [],
  gst: 0,
  cost: 300,
  paymentMethod: 'Cash',
  cashReceived: 0,
  pays: [],
  noteRemaining: 0,
  ...values,
})
const wallet = (a: number) => [{ n: 'EasyPaisa', a }]

test.each<[string, Partial<BillAmounts>, Partial<BillFigures>]>([
  ['an empty cash field means the exact amount', {}, { cashReceived: 500, amountPaid: 500, change: 0, short: 0 }],
  ['change', { cashReceived: 1000 }, { change: 500, amountPaid: 500 }],
  ['a hair below the total is enough', { cashReceived: 499.9999 }, { short: 0, amountPaid: 500 }],
  ['a paisa below is not', { cashReceived: 499.99 }, { short: 0.01 }],
  ['a discount above the goods', { discount: 1200, charges: wallet(60) }, { discount: 500, grandTotal: 60 }],
  ['charges and tax are no profit', { charges: wallet(50), gst: 25.5 }, { grandTotal: 575.5, profit: 200 }],
  ['udhaar', { paymentMethod: 'Udhaar', cashReceived: 200 }, { amountPaid: 200, balanceDue: 300, change: 0 }],
  ['udhaar, nothing paid', { paymentMethod: 'CREDIT' }, { cashReceived: 0, balanceDue: 500, short: 0 }],
  ['udhaar, overpaid', { paymentMethod: 'Udhaar', cashReceived: 600 }, { amountPaid: 500, change: 100 }],
  ['part by wallet', { pays: wallet(200) }, { split: 200, toPay: 300, cashReceived: 300 }],
  ['online, after cash was typed', { paymentMethod: 'Online', cashReceived: 1000 }, { cashReceived: 500, change: 0 }],
  ['a card bill has no parts', { paymentMethod: 'Card', pays: wallet(200) }, { split: 0, cashReceived: 500 }],
  ['a credit note above the bill', { noteRemaining: 800 }, { note: 500, toPay: 0, cashReceived: 0, amountPaid: 500 }],
  ['everything at once', { noteRemaining: 100, pays: wallet(150), cashReceived: 300 }, { toPay: 250, change: 50 }],
])('%s', (_name, values, figures) => {
  expect(billFigures(bill(values))).toMatchObject(figures)
})

describe('a bill is refused', () => {
  const check = (values: Partial<BillAmounts>, customer = 'Ali', discountWithinProfit = false) =>
    billRefusal(billFigures(bill(values)), { customer, currency: 'PKR', discountWithinProfit })

  test.each([
    ['when too little is paid', check({ cashReceived: 400 }), 'PKR 100'],
    ['on udhaar without a name', check({ paymentMethod: 'Udhaar' }, ' walk-in CUSTOMER '), 'customer ka naam'],
    ['when the wallet part is above what is due', check({ pays: wallet(450), noteRemaining: 100 }), 'Bank / wallet'],
    ['when the discount eats more than the profit', check({ discount: 200.02 }, '', true), '(munafa PKR 200)'],
  ])('%s', (_name, refusal, text) => expect(refusal).toContain(text))

  test('and else made', () => {
    expect([check({ discount: 200 }, '', true), check({ discount: 400 }), check({ pays: wallet(500) })]).toEqual([
      undefined,
      undefined,
      undefined,
    ])
  })
})

test('rounding off takes the rupees after the last ten, on bills from 10 on', () => {
  expect([234, 9.5, 230.25, 100].map(roundOff)).toEqual([4, 0, 0.25, 0])
})
