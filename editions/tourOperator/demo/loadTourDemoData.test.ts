/*
 * Runs the whole demo load on a test agency and checks the resulting balances and both refusals.
 */
import { expect, test } from 'vitest'
import { isRefused } from '#core/database/refusal.ts'
import { accounts } from '../posting/accounts.ts'
import { testAgency } from '../testAgency.ts'

test('the demo agency is accepted by every operation, has money in hand, and is made only once', () => {
  const agency = testAgency()
  expect(agency.do.loadTourDemoData()).toBeUndefined()
  const balances = agency.balances()
  expect(balances[accounts.cash]).toBeGreaterThan(0)
  expect(balances[accounts.bank]).toBeGreaterThan(0)

  // Equal balances show that the refused second load posted nothing.
  expect(isRefused(agency.do.loadTourDemoData())).toBe(true)
  expect(agency.balances()).toEqual(balances)
})

// Even the right to edit settings is not enough, and the ledger stays empty.
test('staff cannot load it, whatever they may create', () => {
  const agency = testAgency()
  agency.workWith('settings:e', 'groups:c', 'tickets:c')
  expect(isRefused(agency.do.loadTourDemoData())).toBe(true)
  expect(agency.lines()).toEqual([])
})
