import { expect, test, vi } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { findDuplicatePayment } from '#editions/ticketAgency/payments/findDuplicatePayment.ts'
import { saveTicket } from '#editions/ticketAgency/tickets/saveTicket.ts'
import { editDraft } from '#editions/ticketAgency/tickets/ticketDraft.ts'
import { notice } from '#kit/overlays/notice.ts'
import { agent, supplier, testAgency } from './testAgency.ts'

vi.mock('#kit/overlays/notice.ts')

test.each([
  ['costs less', { sell: '9000' }, 'Ticket update ho gaya • Rs 1,000 Al-Noor ke khate mein jama'],
  ['is somebody else’s', { soldTo: supplier }, 'Ticket update ho gaya • Rs 10,000 Al-Noor ke khate mein jama'],
  ['has another note', { remarks: 'Window' }, 'Ticket update ho gaya'],
])('whose money is free once a ticket that is paid in "Payments" %s reads so', async (_, change, told) => {
  const { calls, payment, ledger, shop, issue } = await testAgency()
  const edit = await issue('tix_1')
  accepted(await calls.addPayment('pay_1', payment({ amount: 10_000 })))
  const draft = { ...editDraft(edit, ledger().records.profile), ...change }
  await saveTicket(shop, { uid: edit.uid, edit, takeIn: () => {} }, draft)
  expect(notice).toHaveBeenLastCalledWith(told)
})

test('a payment is asked about when one of the same amount and direction stands on that day already', async () => {
  const { calls, payment, ledger, source } = await testAgency()
  accepted(await calls.addPayment('pay_1', payment({ amount: 700, ref: 'TRX-1' })))
  const twinOf = (values: Parameters<typeof payment>[0], uid = 'pay_2') =>
    findDuplicatePayment(ledger().accountOf(agent), uid, payment(values))?.ref
  expect(twinOf({ amount: 700 })).toBe('TRX-1')
  const others = [{ dir: 'out' as const }, { date: source.time + dayLength }, { amount: 900 }]
  expect([...others.map((values) => twinOf({ amount: 700, ...values })), twinOf({ amount: 700 }, 'pay_1')]).toEqual(
    Array(4).fill(undefined),
  )
})
