import { agreesToEarlierDay } from '#editions/shared/questions/agreesToEarlierDay.ts'
import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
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

/**
 * What was received with a ticket or an item, where a form has another amount than before: what the buyer had in his account
 * is no new money. Nothing when the user went back.
 */
export const askReceivedOnTop = (
  ledger: AgencyLedger,
  { soldTo, received, date }: { soldTo: string; received: number; date: number },
  known: Known,
) =>
  askOnTop(
    { customer: ledger.partyName(soldTo), advance: advanceOf(ledger.accountOf(soldTo)) },
    { amount: received, date },
    known,
  )

/** The same for what the supplier of an item was paid with it. */
export const askPaidOnTop = (
  ledger: AgencyLedger,
  { supplier, paid, date }: { supplier: string; paid: number; date: number },
  known: Known,
) =>
  askOnTop(
    { supplier: ledger.partyName(supplier), advance: advanceTo(ledger.accountOf(supplier)) },
    { amount: paid, date },
    known,
  )

async function askOnTop(
  party: { customer?: string; supplier?: string; advance: number },
  { amount, date }: { amount: number; date: number },
  { before, paidFor, toPay }: Known,
): Promise<number | undefined> {
  const cash = await askCashBesideAdvance({
    ...party,
    advance: paidFor + party.advance,
    toPay,
    cash: amount - (before ?? 0),
  })
  if (cash === undefined || before === undefined) return cash
  const late = { amount: cash, date, isPaid: party.supplier !== undefined, place: '"Payments"' }
  return (await agreesToEarlierDay(late)) ? before + cash : undefined
}
