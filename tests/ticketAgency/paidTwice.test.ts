import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { findDuplicatePayment } from '#editions/ticketAgency/payments/findDuplicatePayment.ts'
import { agent, testAgency } from './testAgency.ts'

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
