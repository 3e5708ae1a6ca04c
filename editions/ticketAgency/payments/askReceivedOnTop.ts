import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { advanceOf } from '../ledger/account.ts'

interface Known {
  /** received with the ticket or item until now */
  before: number
  /** what the buyer has paid for it in "Payments" */
  paidFor: number
  /** without either */
  toPay: number
}

/**
 * What was received with a ticket or an item, where a form has another amount than before: what the buyer had in his account
 * is no new money. Nothing when the user went back.
 */
export async function askReceivedOnTop(
  ledger: AgencyLedger,
  { soldTo, received }: { soldTo: string; received: number },
  { before, paidFor, toPay }: Known,
): Promise<number | undefined> {
  const cash = await askCashBesideAdvance({
    customer: ledger.partyName(soldTo),
    advance: paidFor + advanceOf(ledger.accountOf(soldTo)),
    toPay,
    cash: received - before,
  })
  return cash === undefined ? undefined : before + cash
}
