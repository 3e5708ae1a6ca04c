import { expect, test } from 'vitest'
import { requireRecord } from '../../access/record.ts'
import { testAgency } from '../../testAgency.ts'
import { creditNoteAmounts } from './creditNoteAmounts.ts'
import { tickets } from './ticket.ts'

// A ticket for 50,000 comes back with a charge of 5,000.
test.each([
  ['paid in cash', 0, 50_000, 0, { paid: 50_000, due: 45_000 }],
  ['paid from an advance', 50_000, 0, 0, { paid: 50_000, due: 45_000 }],
  ['partly paid from an advance', 20_000, 0, 0, { paid: 20_000, due: 15_000 }],
  ['not paid', 0, 0, 0, { paid: 0, due: 0 }],
  ['paid in cash, by one who owes another ticket', 0, 50_000, 30_000, { paid: 50_000, due: 45_000 }],
])('the credit note of a ticket that was %s adds up', (_, advance, cash, other, amounts) => {
  const agency = testAgency()
  const client_id = agency.addParty('Noor')
  const sell = (markup: number, paid: number) =>
    agency.do.saveTicket({ passenger_name: 'Ali', markup, client_id }, '', paid)
  if (advance > 0) agency.do.receivePartyPayment(client_id, { amount: advance })
  const id = sell(50_000, cash)
  if (other > 0) sell(other, 0)
  agency.do.refundTicket(id, { status: 'Refunded', customerRefund: 45_000, payNow: 0 })
  const now = () => agency.tx((tx) => creditNoteAmounts(tx, requireRecord(tx, tickets, id)))
  expect(now()).toEqual({ charge: 5000, paidBack: 0, ...amounts })
  if (amounts.due === 0) return
  agency.do.payCreditNote(id, { amount: 10_000 })
  expect(now()).toEqual({ charge: 5000, ...amounts, paidBack: 10_000, due: amounts.due - 10_000 })
})
