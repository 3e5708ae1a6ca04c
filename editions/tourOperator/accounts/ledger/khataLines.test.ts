/*
 * Checks the statements that `khataLines` builds for a client and for a supplier, by putting its
 * lines through `accountStatement` for separate periods.
 */
import { expect, test } from 'vitest'
import { parties } from '../../parties/party.ts'
import { accountStatement } from '../../posting/accountLines.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { khataLines } from './khataLines.ts'

test("a client's statement has the tickets that he has not paid yet", async () => {
  const agency = testAgency()
  const client_id = agency.do.saveClient({ name: 'Noor', opening: 5000 })
  const sale = { passenger_name: 'Ali', client_id }
  agency.do.saveTicket({ ...sale, markup: 100_000, posting_date: '2025-01-10' }, '', 20_000)
  agency.do.saveTicket({ ...sale, markup: 40_000, posting_date: '2025-02-10' })
  const lines = khataLines(await pageOf(agency), client_id)!
  // The opening 5,000 and the 100,000 ticket; the 20,000 received counts after January.
  expect(accountStatement(lines, '', '2025-01-31')).toMatchObject({ opening: 0, closing: 105_000 })
  expect(accountStatement(lines, '2025-02-01', '')).toMatchObject({ opening: 105_000, debit: 40_000, closing: 125_000 })
})

test("a supplier's statement of a month has the tickets of that month, whenever they were entered and corrected", async () => {
  const agency = testAgency()
  const client = agency.do.saveClient({ name: 'Parwaz', opening: 70 }, '', true)
  // This client was saved with a linked supplier, whose id is the one used from here on.
  const supplier_id = (await pageOf(agency)).docs.get(parties, client)!.sup_link
  const sale = { passenger_name: 'Ali', supplier_id, posting_date: '2025-12-20' }
  const ticket = agency.do.saveTicket({ ...sale, net_fare: 38_000, markup: 2000 })
  // The correction gives no posting date, and the ticket must stay in December.
  agency.do.saveTicket({ net_fare: 39_000 }, ticket)
  agency.do.paySupplier(supplier_id, { amount: 9000, date: '2026-01-02' })
  const lines = khataLines(await pageOf(agency), supplier_id)!
  // Just the corrected cost of 39,000 shows, without the first 38,000 or a debit that takes it
  // back. A supplier's credit is money owed to him, hence the minus.
  expect(accountStatement(lines, '2025-12-01', '2025-12-31')).toMatchObject({
    credit: 39_000,
    debit: 0,
    closing: -39_000,
  })
  // -39,000 plus the 9,000 paid in January. The opening 70 belongs to the client's side and stays
  // out.
  expect(accountStatement(lines, '', '').closing).toBe(-30_000)
})
