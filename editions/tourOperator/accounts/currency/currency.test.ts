/*
 * Runs currency deals through the agency's operations and checks the ledger lines, balances, vault
 * position and monthly profit they leave. A save returns the deal's id, or an object with
 * `refused`; giving an id back to `deal` edits that deal. An accepted edit returns a new id, which
 * later edits must use, while after a refusal the old id still holds.
 */
import { expect, test } from 'vitest'
import { periodProfit } from '../../posting/profit.ts'
import { testAgency } from '../../testAgency.ts'
import { forexPositions } from './currencyDeal.ts'

/**
 * `position` is a function so that each call reads the vault anew; its first entry is SAR, the
 * only currency stored here.
 */
function withVault() {
  const agency = testAgency()
  const deal = (type: 'Buy' | 'Sale', amount: number, rate: number, id = '') =>
    agency.do.saveForexDeal({ type, currency: 'SAR', amount, rate }, id)
  const bought = deal('Buy', 1_000, 75.5)
  return { agency, deal, bought, position: () => agency.tx(forexPositions)[0] }
}

// 400 SAR cost 400 × 75.5 = 30,200. Sold at 76 they bring 30,400, so the profit of 200 gets its
// own line. At 75 the 30,000 received are posted first and the loss of 200 separately. At cost
// there is no second line.
test.each([
  [
    76,
    [
      ['1001', '1200', 30_200],
      ['1001', '4003', 200],
    ],
    200,
  ],
  [
    75,
    [
      ['1001', '1200', 30_000],
      ['4003', '1200', 200],
    ],
    -200,
  ],
  [75.5, [['1001', '1200', 30_200]], 0],
])('a sale at %d takes its cost out of the vault, and its deletion puts all back', (rate, lines, profit) => {
  const { agency, deal } = withVault()
  const before = agency.balances()
  const sale = deal('Sale', 400, rate)
  expect(
    agency
      .lines()
      .slice(1)
      .map((line) => line.slice(0, 3)),
  ).toEqual(lines)
  expect(agency.tx((tx) => periodProfit(tx, '2026-01'))).toBe(profit)
  agency.do.deleteForexDeal(sale)
  // Deleting again must do nothing; a second reversal would upset the balances.
  agency.do.deleteForexDeal(sale)
  expect(agency.balances()).toEqual(before)
})

test('a purchase that is sold cannot shrink or go, nor become another currency', () => {
  const { agency, deal, bought, position } = withVault()
  deal('Sale', 600, 76)
  // 600 of the 1,000 are sold, so a purchase of 500 would leave the vault at -100.
  const refused = { refused: 'Yeh khareed bik chuki hai — vault mein 100 SAR kam par jayenge.' }
  expect(deal('Buy', 500, 75.5, bought)).toEqual(refused)
  expect(agency.do.saveForexDeal({ type: 'Buy', currency: 'USD', amount: 900, rate: 280 }, bought)).toHaveProperty(
    'refused',
  )
  expect(agency.do.deleteForexDeal(bought)).toHaveProperty('refused')
  deal('Buy', 600, 75.5, bought)
  expect(position().stock).toBe(0)
})

test('the average rate counts every purchase ever made', () => {
  const { deal, position } = withVault()
  deal('Buy', 1_000, 76.5)
  deal('Sale', 1_500, 77)
  expect(position()).toEqual({ currency: 'SAR', stock: 500, averageRate: 76, profit: 1_500 })
  deal('Buy', 500, 77)
  // (75,500 + 76,500 + 38,500) / 2,500 = 76.2, although 1,500 units are already sold.
  expect(position().averageRate).toBe(76.2)
})

test('a sale that is corrected later keeps the cost of its day, and takes over that of a corrected purchase', () => {
  const agency = testAgency()
  const deal = (type: 'Buy' | 'Sale', date: string, rate: number, id = '') =>
    agency.do.saveForexDeal({ type, currency: 'SAR', amount: 100, rate, date }, id)
  const profit = () => agency.tx((tx) => periodProfit(tx, '2025-11'))
  const bought = deal('Buy', '2025-11-03', 70)
  const sold = deal('Sale', '2025-11-20', 75)
  deal('Buy', '2025-12-05', 80)
  expect(profit()).toBe(500)
  // Only purchases up to 20 November count. With the one at 80 the average would be 75 and the
  // profit 0.
  const corrected = deal('Sale', '2025-11-20', 75, sold)
  expect(profit()).toBe(500)
  deal('Buy', '2025-11-03', 72, bought)
  deal('Sale', '2025-11-20', 75, corrected)
  expect(profit()).toBe(300)
})

test('no more is sold than the vault holds; an edit is tested without the old deal, and a refused one changes nothing', () => {
  const { agency, deal, position } = withVault()
  expect(deal('Sale', 1_000.002, 76)).toEqual({ refused: 'Vault me sirf 1,000 SAR mojood hai!' })
  // The excess of 0.0005 is within the tolerance, unlike 0.002 above.
  const sale = deal('Sale', 1_000, 77, deal('Sale', 1_000.0005, 76))
  expect(position()).toMatchObject({ stock: 0, profit: 1_500 })
  const before = [agency.lines(), position()]
  expect(deal('Sale', 1_200, 77, sale)).toEqual({ refused: 'Vault me sirf 1,000 SAR mojood hai!' })
  expect([agency.lines(), position()]).toEqual(before)
})
