/*
 * Checks that balances stay true while single costs are hidden, once in a supplier's khata and
 * once in the cash book. Both tests post real entries, compare the amounts, and then search the
 * descriptions for what must not appear there.
 */
import { expect, test } from 'vitest'
import { buildLedgerViewRows } from '../accounts/cashBook/ledgerView.ts'
import { pageOf, testAgency } from '../testAgency.ts'
import { buildPartyStatement, partyRefFor } from './partyStatement.ts'

test('without the MD password a supplier’s khata has its true balance, and no ticket’s cost', async () => {
  const agency = testAgency()
  const supplier_id = agency.do.saveSupplier({ name: 'Parwaz', opening_payable: 5 })
  for (const net_fare of [700, 80]) agency.do.saveTicket({ passenger_name: 'Ali', net_fare, markup: 1, supplier_id })
  agency.do.paySupplier(supplier_id, { amount: 100 })
  const shop = await pageOf(agency)
  const { rows, balance } = buildPartyStatement(shop, partyRefFor(shop, '', supplier_id)!, false)
  // The fares 700 and 80 come as one row of −780, between the opening of −5 and the payment of
  // +100: −5 − 780 + 100 = −685.
  expect([rows.map(({ lena, dena }) => lena - dena), balance]).toEqual([[-5, -780, 100], -685])
  expect(rows.map(({ detail }) => detail).join()).not.toMatch(/700|80|Ali/)
})

test('without the MD password the cash book has one row for a currency sale, and one for its reversal', async () => {
  const agency = testAgency()
  agency.do.setMdPassword('digest')
  agency.do.saveForexDeal({ type: 'Buy', currency: 'SAR', amount: 10, rate: 70 })
  agency.do.deleteForexDeal(agency.do.saveForexDeal({ type: 'Sale', currency: 'SAR', amount: 10, rate: 75 }))
  // Five lines: one for the purchase, and two each, cost and profit, for the sale and its
  // reversal.
  expect(buildLedgerViewRows(await pageOf(agency))).toHaveLength(5)
  agency.workWith('ledger:v')
  const rows = buildLedgerViewRows(await pageOf(agency))
  // Bought for 10 × 70 = 700 and sold for 10 × 75 = 750, so the balance runs −700, then 50, then
  // −700 after the reversal.
  expect(rows.map(({ amount, balance }) => [amount, balance])).toEqual([
    [700, -700],
    [750, 50],
    [750, -700],
  ])
  expect(rows.map(({ description }) => description).join()).not.toMatch(/cost|profit/)
})
