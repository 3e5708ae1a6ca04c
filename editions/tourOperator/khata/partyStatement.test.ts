/*
 * Checks khata rows, balances and totals against figures worked out by hand. A test fills its own
 * agency through agency.do, loads the books with pageOf, then has partyRefFor find the party and
 * buildPartyStatement add up the rows. A balance above 0 is owed to the agency, one below 0 by it.
 */
import { expect, test } from 'vitest'
import { requireRecord } from '../access/record.ts'
import { parties } from '../parties/party.ts'
import { suppliers } from '../parties/supplier.ts'
import { stampRecord } from '../posting/batch.ts'
import { pageOf, testAgency } from '../testAgency.ts'
import { againstLines, collectCashVouchers } from '../travel/payments/cashVouchers.ts'
import { partyBalanceText } from '../travel/payments/partyBalance.ts'
import { buildPartyStatement, partyRefFor } from './partyStatement.ts'

test('the khata of an agent who is also a supplier, worked out by hand', async () => {
  const agency = testAgency()
  // Moves the clock on a minute before the step, since rows are sorted by date and time.
  const later = <T>(step: () => T) => {
    agency.source.time += 60_000
    return step()
  }
  const id = agency.do.saveClient({ name: 'Noor', party_type: 'Agent', opening: 5000 }, '', true)
  const supplier = agency.tx((tx) => requireRecord(tx, parties, id)).sup_link
  const ticket = { passenger_name: 'Ali', net_fare: 18_000, markup: 2000, client_id: id }
  const first = later(() => agency.do.saveTicket({ ...ticket, posting_date: '2026-01-05' }))
  // Only this ticket names a supplier, so it gives two rows: a sale of 20,000 and a purchase of
  // 18,000 from the same party.
  later(() => agency.do.saveTicket({ ...ticket, supplier_id: supplier }))
  later(() => agency.do.receivePartyPayment(id, { amount: 30_000 }))
  later(() => agency.do.refundTicket(first, { status: 'Refunded', customerRefund: 17_000, payNow: 7000 }))
  later(() => agency.do.paySupplier(supplier, { amount: 8000 }))
  later(() => agency.do.postManualEntry({ debit: `1100|${id}`, credit: '4007', amount: 500, desc: 'Courier' }))

  const shop = await pageOf(agency)
  const ref = partyRefFor(shop, '', supplier)!
  const statement = buildPartyStatement(shop, ref)
  // 5000 + 20,000 + 20,000 − 18,000 − 30,000 − 17,000 + 7000 + 8000 + 500 = −4500. Money paid out
  // to the party raises the balance, money received lowers it.
  expect(statement.rows.map(({ kind, reference, balance }) => [kind, reference, balance])).toEqual([
    ['open', 'Opening', 5000],
    ['sale', 'TKT-0001', 25_000],
    ['sale', 'TKT-0002', 45_000],
    ['buy', 'TKT-0002', 27_000],
    ['recv', 'RV-0001', -3000],
    ['credit', 'CN-0001', -20_000],
    ['refund', 'PV-0001', -13_000],
    ['spay', 'PV-0002', -5000],
    ['entry', 'Entry', -4500],
  ])
  // Row 4 is the receipt. Its 30,000 covers the oldest first, which leaves 5000 for the second
  // ticket.
  expect(statement.rows[4].autoPays).toEqual([
    { label: 'Opening', amount: 5000 },
    { label: 'TKT-0001', amount: 20_000 },
    { label: 'TKT-0002', amount: 5000 },
  ])
  // 10,000 for the first ticket are still to be returned
  expect(statement).toMatchObject({ pending: 5500, pendingBills: 1, saleTotal: 23_000, profit: 5000, ticketCount: 2 })
  expect([ref.typeLabel, partyBalanceText(statement.balance)]).toEqual(['Agent + Supplier', 'Rs 4,500 Dena'])
})

test('who has paid all but what he is to get back for a refunded ticket is not late', async () => {
  const agency = testAgency()
  const client_id = agency.do.saveClient({ name: 'Noor' })
  const ticket = { passenger_name: 'Ali', markup: 900, client_id, posting_date: '2025-01-05' }
  // The third argument is the money received with the ticket, so this one is fully paid before 800
  // of it is credited.
  const first = agency.do.saveTicket(ticket, '', 900)
  agency.do.refundTicket(first, { status: 'Refunded', customerRefund: 800, payNow: 0 })
  agency.do.saveTicket(ticket, '', 100)
  const shop = await pageOf(agency)
  const statement = buildPartyStatement(shop, partyRefFor(shop, client_id)!)
  // The second ticket has 900 − 100 = 800 open, and the 800 owed back on the first brings the
  // balance to 0. Overdue is capped at the balance, so the old bill is pending but not late.
  expect(statement).toMatchObject({ balance: 0, pending: 800, overdue: 0 })
})

test('money that was paid back on a ticket keeps its voucher when the ticket is deleted', async () => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  const id = agency.do.saveTicket({ passenger_name: 'Ali', markup: 900, client_id })
  agency.do.receivePartyPayment(client_id, { amount: 900 })
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 900, payNow: 500 })
  agency.do.deleteTicket(id)
  const shop = await pageOf(agency)
  const { rows } = buildPartyStatement(shop, partyRefFor(shop, client_id)!)
  // The sale and its credit note go with the ticket, while the cash that changed hands keeps its
  // rows.
  expect(rows).toMatchObject([
    { kind: 'recv', reference: 'RV-0001', dena: 900 },
    { kind: 'refund', reference: 'PV-0001', lena: 500 },
  ])
  const vouchers = collectCashVouchers(shop).map((voucher) => [voucher.no, voucher.amount, againstLines(shop, voucher)])
  // Without a comparator the arrays are compared as text, which puts PV before RV.
  expect(vouchers.sort()).toEqual([
    ['PV-0001', 500, ['Refund:']],
    ['RV-0001', 900, ['Advance  Rs 900']],
  ])
})

test('a supplier whose client is joined with another one since a restore still has his own khata', async () => {
  const agency = testAgency()
  const client = agency.do.saveClient({ name: 'Noor' }, '', true)
  const supplier = agency.do.saveSupplier({ name: 'Parwaz', opening_payable: 500 })
  // Makes a one-sided link: Parwaz names Noor as client, while Noor still names the supplier made
  // in the first step.
  agency.inBatch((batch) => stampRecord(batch, suppliers, { cli_link: client }, supplier))
  const shop = await pageOf(agency)
  // The supplier asked for must win over the client's own sup_link, or these 500 would be missing.
  expect(buildPartyStatement(shop, partyRefFor(shop, '', supplier)!).balance).toBe(-500)
})

test('a supplier’s khata keeps a refunded ticket, and has each refund on its own day', async () => {
  const agency = testAgency()
  const supplier_id = agency.do.saveSupplier({ name: 'Parwaz' })
  const ticket = { passenger_name: 'Ali', net_fare: 800, markup: 200, supplier_id, posting_date: '2026-01-05' }
  const id = agency.do.saveTicket(ticket)
  // supplierRefund is the whole refund so far, not an addition, so 800 after 500 adds 300 on the
  // second day.
  for (const supplierRefund of [500, 800]) {
    agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 0, supplierRefund, payNow: 0 })
    agency.source.time += 24 * 60 * 60 * 1000
  }
  const shop = await pageOf(agency)
  const { rows } = buildPartyStatement(shop, partyRefFor(shop, '', supplier_id)!)
  expect(rows.map(({ date, reference, balance }) => [date, reference, balance])).toEqual([
    ['2026-01-05', 'TKT-0001', -800],
    ['2026-01-15', 'TKT-0001', -300],
    ['2026-01-16', 'TKT-0001', 0],
  ])
})
