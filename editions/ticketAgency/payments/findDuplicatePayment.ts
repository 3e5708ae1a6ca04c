import { onePaisa } from '#core/formats/tolerances.ts'
import type { PartyAccount } from '../ledger/account.ts'
import { midnight } from '../ledger/entries.ts'
import { refundMoment, refundsOf } from '../tickets/ticket.ts'
import type { PaymentValues } from './payment.ts'

/** The money that came or went with the party's tickets, their refunds and its items. */
const paidWithEntries = ({ sold, itemsSold, itemsBought }: PartyAccount) => [
  ...sold.map(({ uid, received, mode, date, pnr }) => ({ uid, dir: 'in', amount: received, mode, date, ref: pnr })),
  ...sold.flatMap(refundsOf).map((refund) => {
    const { uid, rfPaid, rfMode, pnr } = refund
    return { uid, dir: 'out', amount: rfPaid, mode: rfMode, date: refundMoment(refund), ref: pnr }
  }),
  ...itemsSold.map((buy) => ({ ...buy, dir: 'in', amount: buy.received, ref: buy.item })),
  ...itemsBought.map((buy) => ({ ...buy, dir: 'out', amount: buy.paid, ref: buy.item })),
]

/**
 * Another payment of the same party, direction, amount and day. Also the money of a ticket, a refund or an item: one desk
 * enters it as paid, and another writes the payment down.
 */
export function findDuplicatePayment(account: PartyAccount, uid: string, typed: PaymentValues) {
  return [...account.payments, ...paidWithEntries(account)].find(
    (other) =>
      other.uid !== uid &&
      other.dir === typed.dir &&
      Math.abs(other.amount - typed.amount) < onePaisa &&
      midnight(other.date) === midnight(typed.date),
  )
}
