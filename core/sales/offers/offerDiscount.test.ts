import { expect, test } from 'vitest'
import { type Offer, offers } from './offer.ts'
import { computeOfferDiscount, type OfferLine } from './offerDiscount.ts'

const offer = (data: Partial<Offer>): Offer => offers.read({ collection: 'offers', uid: 'a', updatedAt: 0, data })
const line = (rate: number, quantity: number, values: Partial<OfferLine> = {}): OfferLine => ({
  category: 'Shirts',
  article: '',
  rate,
  quantity,
  ...values,
})
const tenOff = offer({ title: 'Eid', percent: 10 })
const twoPlusOne = offer({ title: '2+1', kind: 'bxgy', buyQty: 2, freeQty: 1 })
const now = 1000

test.each<[string, Offer[], OfferLine[], number, string[]]>([
  ['percent; on a tie the first offer', [tenOff, offer({ percent: 10 })], [line(250, 3)], 75, ['Eid']],
  ['a fixed price', [offer({ kind: 'fixed', fixedPrice: 999 })], [line(1200, 2), line(900, 1)], 402, ['Sale']],
  ['buy 2 get 1: one of five', [twoPlusOne], [line(100, 5)], 100, ['2+1']],
  ['2.9 pieces are two', [twoPlusOne], [line(100, 2.9)], 0, []],
  ['the cheapest is free', [twoPlusOne], [line(900, 1), line(300, 1), line(500, 1)], 300, ['2+1']],
  [
    'free pieces that beat the percent take all its lines',
    [tenOff, twoPlusOne],
    [line(500, 2), line(400, 1)],
    400,
    ['2+1'],
  ],
  ['free pieces that do not change nothing', [tenOff, twoPlusOne], [line(900, 2), line(180, 1)], 198, ['Eid']],
  ['another category', [offer({ percent: 10, category: 'shoes' })], [line(100, 1)], 0, []],
  [
    'an article',
    [offer({ percent: 50, articles: ['Kurta'] })],
    [line(100, 1, { article: 'kurta ' }), line(100, 1)],
    50,
    ['Sale'],
  ],
  ['ended', [offer({ percent: 10, endMs: 999 })], [line(100, 1)], 0, []],
  ['switched off', [offer({ percent: 10, active: false })], [line(100, 1)], 0, []],
  ['rounded to the paisa', [offer({ percent: 50 })], [line(4.25, 1)], 2.13, ['Sale']],
])('%s', (_name, list, lines, discount, titles) => {
  expect(computeOfferDiscount(list, lines, now)).toMatchObject({ discount, titles })
})
