import { expect, test } from 'vitest'
import { partyReceipts } from '../../parties/party.ts'
import { stampRecord } from '../../posting/batch.ts'
import { pageOf, type TestAgency, testAgency } from '../../testAgency.ts'
import { ticketPayments, tickets } from '../tickets/ticket.ts'
import { ticketParty } from '../tickets/ticketFacts.ts'
import { againstLines, collectCashVouchers, partyVoucher, voucherOf } from './cashVouchers.ts'

const sellTicket = (agency: TestAgency, client_id: string, passenger_name: string, net_fare: number) =>
  agency.do.saveTicket({ client_id, passenger_name, net_fare }, '', 0)

test('a receipt that pays several bills is one voucher, from whichever of its records it is opened', async () => {
  const agency = testAgency()
  const party = agency.do.saveClient({ name: 'Madina Tours', opening: 1000, opening_side: 'Dr' })
  sellTicket(agency, party, 'Ali', 3000)
  sellTicket(agency, party, 'Sana', 4000)
  agency.do.receivePartyPayment(party, { amount: 10_000, mode: 'Cheque' })
  const shop = await pageOf(agency)

  const vouchers = collectCashVouchers(shop)
  expect(vouchers).toMatchObject([
    { no: 'RV-0001', party: 'Madina Tours', mode: 'Cheque', amount: 10_000, isReceipt: true },
  ])
  for (const record of vouchers[0].records)
    expect(
      againstLines(shop, voucherOf(shop, record))
        .map((line) => line.replace(/TKT-\d+ {2}/, ''))
        .sort(),
    ).toEqual(['Advance  Rs 2,000', 'Ali  Rs 3,000', 'Opening balance  Rs 1,000', 'Sana  Rs 4,000'])
})

test('a supplier who is paid by a journal has a voucher only where money was paid', async () => {
  const agency = testAgency()
  const supplier = `2001|${agency.addSupplier('Parwaz')}`
  for (const [credit, amount] of [
    [`1100|${agency.addParty('Noor')}`, 500],
    ['1002', 70],
  ] as const) {
    const rows = [
      { acc: supplier, dr: amount, cr: 0, desc: '' },
      { acc: credit, dr: 0, cr: amount, desc: '' },
    ]
    agency.do.saveJournal({ type: 'JV', rows })
  }
  expect(collectCashVouchers(await pageOf(agency)).map(({ amount }) => amount)).toEqual([70])
})

test('the voucher and the ticket of a client who was deleted since keep his name', async () => {
  const agency = testAgency()
  const party = agency.do.saveClient({ name: 'Madina Tours' })
  sellTicket(agency, party, 'Ali', 3000)
  agency.do.receivePartyPayment(party, { amount: 3000 })
  agency.do.deleteClient(party)
  const shop = await pageOf(agency)
  expect(collectCashVouchers(shop)).toMatchObject([{ party: 'Madina Tours', amount: 3000 }])
  expect(shop.docs.of(tickets).rows.map((ticket) => ticketParty(shop, ticket)?.name)).toEqual(['Madina Tours'])
})

test('two payers who got the same number on two devices keep a voucher each', async () => {
  const agency = testAgency()
  const [first, second] = ['Ali', 'Bilal'].map(agency.addParty)
  const walkIns = ['Hina', 'Zara'].map((name) => sellTicket(agency, '', name, 900))
  agency.inBatch((batch) => {
    stampRecord(batch, partyReceipts, { client_id: first, rv: 7, amount_received: 100 })
    stampRecord(batch, partyReceipts, { client_id: second, rv: 7, amount_received: 200 })
    for (const ticket_id of walkIns) stampRecord(batch, ticketPayments, { ticket_id, rv: 7, amount_received: 900 })
  })
  const shop = await pageOf(agency)

  const vouchers = collectCashVouchers(shop)
  expect(vouchers.map(({ party, amount }) => `${party} ${amount}`).sort()).toEqual([
    'Ali 100',
    'Bilal 200',
    'Hina 900',
    'Zara 900',
  ])
  expect(partyVoucher(shop, second, 7)?.amount).toBe(200)
  for (const voucher of vouchers) expect(voucherOf(shop, voucher.records[0])).toEqual(voucher)
})

test.each([
  [{ amount_received: -500, pv: 12 }, { no: 'PV-0012', amount: 500, note: 'Refund', isReceipt: false }, 'Refund:'],
  [{ amount_received: 500 }, { no: '—', amount: 500, isReceipt: true }, 'Ticket'],
  [{ amount_received: 500, rv: 12_345 }, { no: 'RV-12345', party: '—' }, 'Ticket  Rs 500'],
])('the payment %o of a ticket that is gone', async (payment, voucher, against) => {
  const agency = testAgency()
  agency.inBatch((batch) => stampRecord(batch, ticketPayments, { ticket_id: 'tkt_gone', ...payment }))
  const shop = await pageOf(agency)
  const [found] = collectCashVouchers(shop)
  expect(found).toMatchObject(voucher)
  expect(againstLines(shop, found)).toEqual([against])
})
