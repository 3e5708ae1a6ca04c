/*
 * Checks how buys, sales, adjustments, returns and deletions change an item's stock, its average
 * cost and the account balances. Each case builds its own agency with five units at 80, runs
 * operations through agency.do and reads the results back in a transaction. No state passes from
 * one case to the next, so the expected figures can be worked out from the steps of that case
 * alone.
 */
import { expect, test } from 'vitest'
import { listAgencyRecords, requireRecord } from '../../access/record.ts'
import { parties } from '../../parties/party.ts'
import { supplierPurchases } from '../../parties/supplier.ts'
import { testAgency } from '../../testAgency.ts'
import type { CounterSale } from '../counter/operations.ts'
import { posSales } from '../counter/posSale.ts'
import { partyBalanceOf } from '../payments/partyBalance.ts'
import { inventoryItems, itemStock } from './item.ts'

const sim = { name: 'SIM', kind: 'stock', category: 'SIM', unit: 'pcs', low_alert: 5, sale_rate: 250 } as const

/** Five in stock at 80. */
function withStock() {
  const agency = testAgency()
  // The last argument is the opening quantity, so the stock account begins at 5 × 80 = 400.
  const itemId = agency.do.saveInventoryItem({ ...sim, buy_rate: 80 }, '', 5)
  const supplierId = agency.addSupplier('Zain')
  const purchase = { supplierId, itemId, item: { ...sim, buy_rate: 100 }, date: '', mode: 'Cash', note: '' }
  const cart = { walkInName: '', lines: [{ item_id: itemId, qty: 2, rate: 250 }], discount: 0 }
  return {
    agency,
    itemId,
    // Unless told otherwise this buys at 100, not at 80, so that a buy moves the average. The
    // overrides are spread last and can replace any of the defaults.
    buy: (quantity: number, paidNow = 0, other: Partial<Parameters<typeof agency.do.buyStock>[0]> = {}) =>
      agency.do.buyStock({ ...purchase, quantity, paidNow, ...other }),
    // The cart is two units at 250, 500 in all. Each call gets a fresh id unless the sale brings
    // its own, which is how a repeated press is imitated.
    sell: (sale: Pick<CounterSale, 'mode' | 'received'> & Partial<CounterSale>) =>
      agency.do.savePosSale({ ...cart, newId: posSales.newId(), ...sale }),
    item: () => agency.tx((tx) => requireRecord(tx, inventoryItems, itemId)),
    stock: () => agency.tx((tx) => itemStock(tx, requireRecord(tx, inventoryItems, itemId))),
  }
}

// An adjustment of 0 is refused, so 5 at 80 and 10 at 100 make 1400 / 15. One of -8 leaves -3,
// which counts as nothing held, so the new cost of 100 stands alone. The buy rate of 1 typed
// afterwards must not disturb either average.
test.each([
  [0, 1400 / 15],
  [-8, 100],
])('after an adjustment of %i a buy of 10 at 100 makes the average cost %d', (quantity, avg_cost) => {
  const { agency, itemId, buy, item } = withStock()
  agency.do.adjustStock(itemId, { quantity, reason: 'Damage / Lost' })
  buy(10)
  agency.do.saveInventoryItem({ buy_rate: 1 }, itemId)
  expect(item()).toMatchObject({ avg_cost, sku: 'SIM-001' })
})

// A service takes its typed buy rate as its cost: 10 less the corrected 7 leaves a profit of 3.
test('a corrected cost of a service counts from its next sale on', () => {
  const { agency, sell } = withStock()
  const id = agency.do.saveInventoryItem({ name: 'Photocopy', kind: 'service', buy_rate: 5, sale_rate: 10 })
  agency.do.saveInventoryItem({ buy_rate: 7 }, id)
  sell({ mode: 'Cash', received: 10, lines: [{ item_id: id, qty: 1, rate: 10 }] })
  expect(agency.tx((tx) => listAgencyRecords(tx, posSales)[0])).toMatchObject({ profit: 3 })
})

// The typed 200 is stored as the buy rate, but the five units stay at 80 and the stock account at
// 400. Otherwise the item and the account would disagree about the value of the same goods.
test('goods keep their average cost when another buy rate is typed', () => {
  const { agency, itemId, item } = withStock()
  agency.do.saveInventoryItem({ buy_rate: 200 }, itemId)
  expect([item(), agency.balances()]).toMatchObject([
    { buy_rate: 200, avg_cost: 80 },
    { 1300: 400, 3001: -400 },
  ])
})

// The first buy is refused because 500 is more than 3 × 100, and it leaves no stock behind. Then 5
// + 10 - 8 leaves 7, fewer than the 10 bought. Adding 3 makes the deletion possible and brings the
// stock to 0.
test('a buy cannot be deleted while less than its quantity is in stock', () => {
  const { agency, itemId, buy, stock } = withStock()
  expect(buy(3, 500)).toEqual({ refused: 'Diya gaya amount total cost se zyada hai.' })
  buy(10)
  const ids = agency.tx((tx) => listAgencyRecords(tx, supplierPurchases)).map(({ uid }) => uid)
  agency.do.adjustStock(itemId, { quantity: -8, reason: 'Damage / Lost' })
  expect(agency.do.deleteKhataEntry(ids)).toEqual({ refused: expect.stringContaining('bik chuka hai (stock 7)') })
  agency.do.adjustStock(itemId, { quantity: 3, reason: 'Count' })
  agency.do.deleteKhataEntry(ids)
  expect(stock()).toBe(0)
})

// The buy raises the average to (400 + 500) / 10 = 90. Taking its 500 out again leaves 400 for
// five units, which is 80 each.
test('a buy that is deleted leaves the average cost as it was before', () => {
  const { agency, buy, item } = withStock()
  buy(5)
  const ids = agency.tx((tx) => listAgencyRecords(tx, supplierPurchases)).map(({ uid }) => uid)
  agency.do.deleteKhataEntry(ids)
  expect([item(), agency.balances()]).toMatchObject([{ avg_cost: 80 }, { 1300: 400 }])
})

// The ids are read before the second buy, so only the one made as a service is deleted. It holds a
// quantity of 0 and must not take value from the 20 units bought later.
test('goods that were first bought as a service keep their cost when that buy is deleted', () => {
  const { agency, buy } = withStock()
  const card = { ...sim, name: 'Card', buy_rate: 50 }
  const itemId = buy(10, 0, { itemId: '', item: { ...card, kind: 'service' } })
  const ids = agency.tx((tx) => listAgencyRecords(tx, supplierPurchases)).map(({ uid }) => uid)
  agency.do.saveInventoryItem({ kind: 'stock' }, itemId)
  buy(20, 0, { itemId, item: card })
  agency.do.deleteKhataEntry(ids)
  expect(agency.tx((tx) => requireRecord(tx, inventoryItems, itemId))).toMatchObject({ avg_cost: 50 })
})

// A received 499.6 passes as full payment of 500, while 500.6 on credit is refused as too much. Of
// 800 received, only 500 counts as paid. A walk-in may not leave a rest unpaid.
test.each([
  ['Cash', 499.6, false, { paid_now: 499.6, mode: 'Cash', due_date: '' }],
  ['Bank', 800, false, { paid_now: 500, mode: 'Bank', acc: '1002' }],
  ['Udhaar', 0, true, { paid_now: 0, mode: 'Udhaar', pay_mode: 'Cash', due_date: '2026-01-25' }],
  ['Udhaar', 300, true, { paid_now: 300, mode: 'Cash + Udhaar' }],
  ['Udhaar', 500.6, true, { refused: 'Udhaar mein mila hua amount total se zyada nahi ho sakta.' }],
  ['Cash', 300, false, { refused: 'Walk-in ko udhaar nahi — poori raqam lein ya Agent / Customer chunein.' }],
] as const)('a sale of 500 in the mode %s with %d received', (mode, received, hasAccount, expected) => {
  const { agency, sell } = withStock()
  const answer = sell({
    mode,
    received,
    partyId: hasAccount ? agency.do.saveClient({ name: 'Noor', terms: 10 }) : undefined,
  })
  // A refused sale stores no record, so the comparison falls back to the answer itself.
  expect(agency.tx((tx) => listAgencyRecords(tx, posSales)[0]) ?? answer).toMatchObject(expected)
})

// The sale is sent twice under one id and must count once: stock 3, and a cost of 2 × 80 = 160.
// The return gives back the 300 paid with the sale, while the later cheque of 150 stays as the
// party's credit of -150.
test('a returned sale brings back its goods and gives back what was paid at the counter; the rest stays in the khata', () => {
  const { agency, sell, stock } = withStock()
  const before = agency.balances()
  const partyId = agency.addParty('Noor')
  const id = sell({ mode: 'Udhaar', received: 300, partyId })
  sell({ mode: 'Udhaar', received: 300, partyId, newId: id })
  agency.do.receivePartyPayment(partyId, { amount: 150, mode: 'Cheque' })
  expect([stock(), agency.balances()]).toMatchObject([3, { 1001: 300, 1002: 150, 4008: -450, 5002: 160 }])
  agency.do.returnPosSale(id)
  expect([stock(), agency.balances()]).toEqual([5, { ...before, 1002: 150, 4008: -150 }])
  expect(agency.tx((tx) => partyBalanceOf(tx, requireRecord(tx, parties, partyId)))).toBe(-150)
})

// With all five sold, the next five set the average to 100. The returned five come back at their
// old 80, so ten units are worth 500 + 400 = 900, or 90 each.
test('goods that come back keep their cost, though dearer ones were bought since', () => {
  const { agency, itemId, buy, sell, item } = withStock()
  const id = sell({ mode: 'Cash', received: 1250, lines: [{ item_id: itemId, qty: 5, rate: 250 }] })
  buy(5)
  agency.do.returnPosSale(id)
  expect([item(), agency.balances()]).toMatchObject([{ avg_cost: 90 }, { 1300: 900 }])
})

// Reading the stock requires the item's record, so this also shows that the return brings the
// deleted item back.
test('goods whose item was deleted when all were sold are in stock again when they come back', () => {
  const { agency, itemId, sell, stock } = withStock()
  const id = sell({ mode: 'Cash', received: 1250, lines: [{ item_id: itemId, qty: 5, rate: 250 }] })
  agency.do.deleteInventoryItem(itemId)
  agency.do.returnPosSale(id)
  expect(stock()).toBe(5)
})
