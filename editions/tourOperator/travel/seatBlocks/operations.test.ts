import { expect, test } from 'vitest'
import { profitAndLoss } from '../../accounts/reports/profitAndLoss.ts'
import { periodProfit } from '../../posting/profit.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { invoices } from '../lineDocuments/documentFamilies.ts'
import { documentCost, profitOf } from '../lineDocuments/lineDocument.ts'
import { pricedLine } from '../lineDocuments/testLines.ts'

test('a seat is sold once, posts no cost, and none is sold beyond the block', () => {
  const agency = testAgency()
  const block = agency.do.saveDocument({ prefix: 'blk_', values: { seats: 1, sector: 'ISB-JED' } })
  const sale = { pax: 'ALI', passport: '', customer_id: '', price: 300, received: 100 }
  const as = { newId: invoices.newId() }
  expect(agency.do.sellSeat(block, sale, as)).toBe(agency.do.sellSeat(block, sale, as))
  expect(agency.do.sellSeat(block, sale, { newId: invoices.newId() })).toEqual({
    refused: 'Is block ki sab seats bik chuki hain.',
  })
  const lines = [1, 2].map(() => pricedLine('ticket', 300, 0))
  expect(agency.do.saveDocument({ prefix: 'inv_', values: { lines } }, as.newId)).toEqual({
    refused: 'Is block mein itni seats nahi hain.',
  })
  expect(agency.do.saveDocument({ prefix: 'blk_', values: { seats: 0 } }, block)).toHaveProperty('refused')
  expect(agency.balances()).toEqual({ 1001: 100, 1100: 200, 4001: -300 })
})

test('a seat that is sold earns its price less its cost, and its block has cost only what is left', async () => {
  const agency = testAgency()
  const lines = [pricedLine('ticket', 0, 300)]
  const values = { seats: 3, cost: 100, sector: 'ISB-JED', date: '2025-01-10', lines }
  const block = agency.do.saveDocument({ prefix: 'blk_', values })
  agency.do.sellSeat(
    block,
    { pax: 'ALI', passport: '', customer_id: '', price: 250, received: 250 },
    { newId: invoices.newId() },
  )
  const shop = await pageOf(agency)
  const [sale] = shop.docs.of(invoices).rows
  expect([documentCost(sale), profitOf(sale)]).toEqual([100, 150])
  const thisMonth = sale.date.slice(0, 7)
  expect(['2025-01', thisMonth, ''].map((period) => periodProfit(shop, period))).toEqual([-200, 150, -50])
  expect(profitAndLoss(shop, { from: '2025-01-01', to: '2025-01-31' }).net).toBe(-200)
  agency.do.saveDocument({ prefix: 'blk_', values: { cost: 120, lines: [pricedLine('ticket', 0, 360)] } }, block)
  const corrected = await pageOf(agency)
  expect(['2025-01', thisMonth, ''].map((period) => periodProfit(corrected, period))).toEqual([-240, 130, -110])
  agency.do.saveDocument({ prefix: 'blk_', values: { date: '2025-02-10' } }, block)
  const moved = await pageOf(agency)
  expect(['2025-01', '2025-02', thisMonth].map((period) => periodProfit(moved, period))).toEqual([0, -240, 130])
  agency.source.time += 60_000
  agency.do.saveDocument({ prefix: 'blk_', values: { sector: 'ISB-MED' } }, block)
  // who has its sale open is not told that it is newer
  expect((await pageOf(agency)).docs.of(invoices).rows).toEqual(moved.docs.of(invoices).rows)
  agency.do.deleteDocument(block)
  const deleted = await pageOf(agency)
  expect(['2025-01', thisMonth].map((period) => periodProfit(deleted, period))).toEqual([0, 250])
})
