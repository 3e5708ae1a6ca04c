import { onePaisa } from '#core/formats/tolerances.ts'
import type { PartyAccount } from '../ledger/account.ts'
import { midnight } from '../ledger/entries.ts'
import type { PaymentValues } from './payment.ts'

/**
 * Another payment of the same party, direction, amount and day. Also the money that was taken with a ticket: one desk issues it
 * as paid, and another writes the payment down.
 */
export function findDuplicatePayment({ payments, sold }: PartyAccount, uid: string, typed: PaymentValues) {
  const withTickets = sold.map((ticket) => {
    return {
      uid: ticket.uid,
      dir: 'in',
      amount: ticket.received,
      mode: ticket.mode,
      date: ticket.date,
      ref: ticket.pnr,
    }
  })
  return [...payments, ...withTickets].find(
    (other) =>
      other.uid !== uid &&
      other.dir === typed.dir &&
      Math.abs(other.amount - typed.amount) < onePaisa &&
      midnight(other.date) === midnight(typed.date),
  )
}
