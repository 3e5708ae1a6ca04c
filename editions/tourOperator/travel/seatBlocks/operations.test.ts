import { expect, test } from 'vitest'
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
