import { expect, test } from 'vitest'
import { requireRecord } from '../../access/record.ts'
import { buildPartyStatement, partyRefFor } from '../../khata/partyStatement.ts'
import { receivables } from '../../khata/receivable.ts'
import { parties } from '../../parties/party.ts'
import { pageOf, type TestAgency, testAgency } from '../../testAgency.ts'
import { findDocument } from '../lineDocuments/documentFamilies.ts'
import { pricedLine } from '../lineDocuments/testLines.ts'
import { creditNoteAmounts } from '../tickets/creditNoteAmounts.ts'
import { tickets } from '../tickets/ticket.ts'
import { documentPaid, documentPending, openDues, ticketPending } from './openDues.ts'

/** Noor owes 15,000 for an invoice, and after it 10,000 for a ticket. */
function withBills() {
  const agency = testAgency()
  const id = agency.addParty('Noor')
  const values = { customer_id: id, date: '2025-01-10', lines: [pricedLine('visa', 15_000, 0)] }
  const invoice = agency.do.saveDocument({ prefix: 'inv_', values })
  const sale = { markup: 10_000, posting_date: '2099-01-10' }
  const ticket = agency.do.saveTicket({ passenger_name: 'Ali', client_id: id, ...sale })
  return { agency, id, invoice, ticket }
}

type Payer = (agency: TestAgency, id: string, amount: number) => unknown

const roads: Record<string, Payer> = {
  'the client’s page': ({ do: calls }, id, amount) => calls.receiveClientPayment(id, { amount }),
  'an entry voucher': ({ do: calls }, id, amount) =>
    calls.saveJournal({
      type: 'CR',
      rows: [
        { acc: '1001', dr: amount, cr: 0, desc: '' },
        { acc: `1100|${id}`, dr: 0, cr: amount, desc: '' },
      ],
    }),
  'a ledger entry': ({ do: calls }, id, amount) =>
    calls.postManualEntry({ debit: '1002', credit: `1100|${id}`, amount, desc: 'Online' }),
}

test.each(Object.entries(roads))('money by %s settles the oldest bills wherever they are shown', async (_, pay) => {
  const { agency, id, invoice, ticket } = withBills()
  pay(agency, id, 18_000)
  agency.tx((tx) => {
    const document = findDocument(tx, invoice)!
    expect([documentPaid(tx, document), documentPending(tx, document)]).toEqual([15_000, 0])
    expect(ticketPending(tx, requireRecord(tx, tickets, ticket))).toBe(7000)
  })
  const shop = await pageOf(agency)
  const statement = buildPartyStatement(shop, partyRefFor(shop, id)!)
  expect(statement).toMatchObject({ balance: 7000, pending: 7000, pendingBills: 1, overdue: 0 })
  expect(receivables(shop)).toMatchObject([{ kind: 'ticket', name: 'Noor', outstanding: 7000 }])
})

test('an advance settles a later bill, and what is paid then goes to the next one', () => {
  const agency = testAgency()
  const id = agency.addParty('Noor')
  agency.do.receivePartyPayment(id, { amount: 12_000 })
  const tickets = [1, 2].map(() => agency.do.saveTicket({ passenger_name: 'Ali', markup: 10_000, client_id: id }))
  const open = () =>
    agency.tx((tx) => openDues(tx, requireRecord(tx, parties, id)).map(({ id, amount }) => [id, amount]))
  expect(open()).toEqual([[tickets[1], 8000]])
  expect(agency.do.receiveTicketPayment(tickets[0], { amount: 1 })).toHaveProperty('refused')
  agency.do.receivePartyPayment(id, { amount: 5000 })
  expect(open()).toEqual([[tickets[1], 3000]])
})

test('a refund that was paid by a ledger entry is owed no more, and is no debt of the customer', () => {
  const { agency, id, ticket } = withBills()
  agency.do.receiveTicketPayment(ticket, { amount: 10_000 })
  agency.do.refundTicket(ticket, { status: 'Refunded', customerRefund: 8000, payNow: 0 })
  const open = () =>
    agency.tx((tx) => [
      creditNoteAmounts(tx, requireRecord(tx, tickets, ticket)),
      openDues(tx, requireRecord(tx, parties, id)).map(({ amount }) => amount),
    ])
  const note = { charge: 2000, paid: 10_000 }
  expect(open()).toEqual([{ ...note, paidBack: 0, due: 8000 }, [15_000]])
  agency.do.postManualEntry({ debit: `1100|${id}`, credit: '1001', amount: 8000, desc: 'Refund' })
  expect(open()).toEqual([{ ...note, paidBack: 8000, due: 0 }, [15_000]])
})

test('a debt that no bill stands for is open too', () => {
  const { agency, id } = withBills()
  agency.do.postManualEntry({ debit: `1100|${id}`, credit: '4007', amount: 500, desc: 'Courier' })
  const open = agency.tx((tx) => openDues(tx, requireRecord(tx, parties, id)))
  expect(open.map(({ kind, amount }) => [kind, amount])).toEqual([
    ['document', 15_000],
    ['ticket', 10_000],
    ['entry', 500],
  ])
})
