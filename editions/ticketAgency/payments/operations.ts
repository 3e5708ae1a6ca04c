import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Say } from '#core/formats/say.ts'
import { act, loggedAmount } from '../activity/activity.ts'
import { nextDocNumber, shownNumber } from '../ledger/documentNumbers.ts'
import { toldAmount } from '../ledger/entries.ts'
import { check, requireParties, stillStored, storedPartyName } from '../ledger/stored.ts'
import { type AgencyPayment, type PaymentValues, payments, seriesOf } from './payment.ts'

export function paymentProblem({ party, amount }: PaymentValues, say: Say): string | undefined {
  if (!party) return say('Select party', 'Party select karein')
  return amount > 0 ? undefined : say('Enter amount', 'Raqam likhein')
}

function addPayment(tx: Tx, uid: string, values: PaymentValues): AgencyPayment {
  const { say, log, create } = act(tx, 'payments')
  const saved = liveDoc(tx, payments, uid)
  if (saved) return saved
  check(paymentProblem(values, say))
  requireParties(tx, say, values.party)
  const payment = create(payments, { ...values, edits: 0, no: nextDocNumber(tx, seriesOf(values)) }, uid)
  const what = `${storedPartyName(tx, values.party)} • ${loggedAmount(values.amount)} (${values.mode})`
  log('payment', 'payment', `Payment ${values.dir === 'in' ? 'received' : 'paid'}: ${what}`)
  return payment
}

/** A payment whose direction is switched takes the next number of its new series. */
function editPayment(tx: Tx, uid: string, changes: Partial<PaymentValues>): void {
  const { say, log } = act(tx, 'edit')
  const before = stillStored(tx, payments, uid, say)
  const after = { ...before, ...changes }
  check(paymentProblem(after, say))
  requireParties(tx, say, changes.party)
  const series = seriesOf(after)
  const no = after.dir === before.dir ? shownNumber(tx, series, uid, before.no) : nextDocNumber(tx, series)
  changeDoc(tx, payments, uid, { ...changes, edits: before.edits + 1, no })
  const amounts = `${loggedAmount(before.amount)} > ${toldAmount(after.amount)}`
  log('edit', 'payment', `Payment edit: ${storedPartyName(tx, after.party)} • ${amounts}`)
}

export const paymentOperations = { writes: { addPayment, editPayment } }
