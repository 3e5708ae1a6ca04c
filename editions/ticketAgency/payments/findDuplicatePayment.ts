import { onePaisa } from '#core/formats/tolerances.ts'
import type { PartyAccount } from '../ledger/account.ts'
import { midnight } from '../ledger/entries.ts'
import type { PaymentValues } from './payment.ts'

/** Another payment of the same party, direction, amount and day. */
export const findDuplicatePayment = (account: PartyAccount, uid: string, typed: PaymentValues) =>
  account.payments.find(
    (other) =>
      other.uid !== uid &&
      other.dir === typed.dir &&
      Math.abs(other.amount - typed.amount) < onePaisa &&
      midnight(other.date) === midnight(typed.date),
  )
