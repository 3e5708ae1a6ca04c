import { expect, test } from 'vitest'
import { type Sale, sales } from '../sales/sale.ts'
import { type SaleExtras, saleExtras } from '../sales/saleExtras.ts'
import { computeDayFigures, type DayFigures } from './dayFigures.ts'

const day = { start: 1000, end: 1999 }
const sale = (billNumber: string, timestamp: number, amountPaid: number, values: Partial<Sale> = {}): Sale =>
  sales.make({ billNumber, uid: billNumber, timestamp, amountPaid, grandTotal: amountPaid, ...values })
const returned = { isReturned: true, returnedAt: 1500 }

type Extras = Record<string, Partial<SaleExtras>>

const figuresOf = (list: Sale[], pays: Record<string, number> = {}, extras: Extras = {}) =>
  computeDayFigures(day, 100, {
    sales: list,
    addOnsOf: (uid) => (pays[uid] ? { pays: [{ n: 'Bank', a: pays[uid] }] } : undefined),
    extrasOf: (uid) => extras[uid] && saleExtras.read({ collection: 'offers', uid, data: extras[uid], updatedAt: 0 }),
    customerPayments: [
      { at: 1000, amount: 30 },
      { at: 2000, amount: 1 },
    ],
    expenses: [{ at: 1999, amount: 20 }],
    supplierPayments: [{ at: 1001, amount: 10 }],
  })

/** With an opening of 100 and nothing sold, the drawer holds 100. */
test.each<[string, DayFigures, Partial<DayFigures>]>([
  ['part by bank', figuresOf([sale('A', 1000, 1000)], { A: 400 }), { cashSale: 600, cardOnline: 400, expected: 700 }],
  [
    'by card',
    figuresOf([sale('A', 1000, 50, { paymentMethod: 'card' })]),
    { cashSale: 0, cardOnline: 50, expected: 100 },
  ],
  [
    'on udhaar',
    figuresOf([sale('A', 1000, 300, { balanceDue: 700, grandTotal: 1000 })]),
    { cashSale: 300, udhaarGiven: 700, sales: 1000 },
  ],
  ['with a credit note', figuresOf([sale('A', 1000, 1000)], {}, { A: { cnAmt: 600 } }), { cashSale: 400 }],
  [
    "yesterday's bill comes back today",
    figuresOf([sale('A', 5, 500, returned)]),
    { refunds: 500, bills: 0, sales: -500, expected: -400 },
  ],
  ['sold and returned today', figuresOf([sale('A', 1000, 500, returned)]), { refunds: 0, cashSale: 0, expected: 100 }],
  [
    'sold today, returned tomorrow: today stays as it was',
    figuresOf([sale('A', 1000, 500, { isReturned: true, returnedAt: 2500 })]),
    { cashSale: 500, bills: 1, sales: 500, expected: 600 },
  ],
  [
    'exchanged for dearer goods',
    figuresOf([sale('A', 5, 500, returned), sale('B', 1500, 700)], {}, { B: { exFrom: 'A', exCredit: 500 } }),
    { cashSale: 200, refunds: 0, sales: 200, bills: 1, expected: 300 },
  ],
  [
    'a card bill exchanged for cheaper goods, cash back',
    figuresOf(
      [sale('A', 5, 500, { ...returned, paymentMethod: 'Card' }), sale('B', 1500, 400)],
      {},
      {
        B: { exFrom: 'A', exCredit: 500, refund: 100 },
      },
    ),
    { cashSale: 0, cardOnline: 0, refunds: 100, sales: -100, expected: 0 },
  ],
  [
    'the same, paid back by bank',
    figuresOf(
      [sale('A', 5, 500, { ...returned, paymentMethod: 'Card' }), sale('B', 1500, 400)],
      {},
      { B: { exFrom: 'A', exCredit: 500, refund: 100, refundByBank: true } },
    ),
    { cashSale: 0, cardOnline: -100, refunds: 0, sales: -100, expected: 100 },
  ],
  [
    'everything back for a credit note, on the same day',
    figuresOf([sale('A', 1000, 500, returned)], {}, { A: { exFrom: 'A', exCredit: 500, cnIssued: 'CN-1' } }),
    { cashSale: 500, refunds: 0, expected: 600 },
  ],
  [
    'exchanged for dearer goods, which all come back for cash',
    figuresOf(
      [sale('A', 5, 500, returned), sale('B', 1500, 700, returned)],
      {},
      { B: { firstExFrom: 'A', firstExCredit: 500, exFrom: 'B', exCredit: 700, refund: 700 } },
    ),
    { cashSale: 0, refunds: 500, expected: -400 },
  ],
  [
    "today's goods exchanged for cheaper ones",
    figuresOf(
      [sale('A', 1000, 500, returned), sale('B', 1500, 400)],
      {},
      { B: { exFrom: 'A', exCredit: 500, refund: 100 } },
    ),
    { cashSale: 400, refunds: 0, expected: 500 },
  ],
])('%s', (_name, figures, expected) => {
  expect(figures).toMatchObject({ wasooli: 30, expenses: 20, supplierPaid: 10, ...expected })
})

test('what was paid outside the drawer is collected and spent all the same', () => {
  const payments = [
    { at: 1000, amount: 30 },
    { at: 1000, amount: 500, method: 'bank' },
  ]
  const figures = computeDayFigures(day, 0, {
    ...{ sales: [], addOnsOf: () => undefined, extrasOf: () => undefined },
    ...{ customerPayments: payments, expenses: payments, supplierPayments: payments },
  })
  expect(figures).toMatchObject({ collected: 530, spent: 1060, wasooli: 30, expected: -30 })
})
