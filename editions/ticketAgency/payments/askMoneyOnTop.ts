import { askMoneyOnTop } from '#editions/shared/questions/askMoneyOnTop.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { advanceOf, advanceTo } from '../ledger/account.ts'

interface Known {
  /** what came or went with a stored ticket or item until now */
  before?: number
  /** what was paid for it in "Payments" */
  paidFor: number
  /** without either */
  toPay: number
}

const place = '"Payments"'

/** What was received with a ticket or an item, where a form has another amount than before. Nothing when the user went back. */
export const askReceivedOnTop = (
  ledger: AgencyLedger,
  { soldTo, received: amount, date }: { soldTo: string; received: number; date: number },
  { paidFor, ...known }: Known,
) => {
  const advance = paidFor + advanceOf(ledger.accountOf(soldTo))
  return askMoneyOnTop({ customer: ledger.partyName(soldTo), advance, amount, date, place, ...known })
}

/** The same for what the supplier of an item was paid with it. */
export const askPaidOnTop = (
  ledger: AgencyLedger,
  { supplier, paid: amount, date }: { supplier: string; paid: number; date: number },
  { paidFor, ...known }: Known,
) => {
  const advance = paidFor + advanceTo(ledger.accountOf(supplier))
  return askMoneyOnTop({ supplier: ledger.partyName(supplier), advance, amount, date, place, ...known })
}
