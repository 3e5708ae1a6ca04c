/*
 * Checks that a client's statement counts a ticket in full from its posting date, paid or not.
 */
import { expect, test } from 'vitest'
import { accountStatement } from '../../posting/accountLines.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { clientLines } from './clientLines.ts'

test("a client's statement has the tickets that he has not paid yet", async () => {
  const agency = testAgency()
  const client_id = agency.do.saveClient({ name: 'Noor', opening: 5000 })
  const sale = { passenger_name: 'Ali', client_id }
  agency.do.saveTicket({ ...sale, markup: 100_000, posting_date: '2025-01-10' }, '', 20_000)
  agency.do.saveTicket({ ...sale, markup: 40_000, posting_date: '2025-02-10' })
  const lines = clientLines(await pageOf(agency), client_id)!
  // 5,000 opening plus the January ticket of 100,000.
  expect(accountStatement(lines, '', '2025-01-31')).toMatchObject({ opening: 0, closing: 105_000 })
  // 105,000 plus 40,000 less the 20,000 received, which is not yet in the January figures above.
  expect(accountStatement(lines, '2025-02-01', '')).toMatchObject({ opening: 105_000, debit: 40_000, closing: 125_000 })
})
