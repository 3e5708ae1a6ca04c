import { expect, test } from 'vitest'
import { periodProfit } from '../../posting/profit.ts'
import { testAgency } from '../../testAgency.ts'
import { invoices } from '../lineDocuments/documentFamilies.ts'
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

test('a seat that is sold earns its price, and its block costs all its seats on its own day', () => {
  const agency = testAgency()
  const values = { seats: 3, cost: 100, sector: 'ISB-JED', date: '2025-01-10', lines: [pricedLine('ticket', 0, 300)] }
  const block = agency.do.saveDocument({ prefix: 'blk_', values })
  const sale = { pax: 'ALI', passport: '', customer_id: '', price: 250, received: 250 }
  agency.do.sellSeat(block, sale, { newId: invoices.newId() })
  expect(agency.tx((tx) => ['2025-01', '2026-01'].map((period) => periodProfit(tx, period)))).toEqual([-300, 250])
})
