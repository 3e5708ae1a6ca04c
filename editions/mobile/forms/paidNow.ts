import { refuse } from '#core/database/refusal.ts'
import { isOverpaid } from '#core/formats/tolerances.ts'
import { paidTooMuch } from '#editions/shared/questions/paidTooMuch.ts'

export const paidNowLabel = 'Abhi kitne mile'
export const downPaymentLabel = 'Advance (down payment)'

/** Stops a save when more is typed as paid than there is to pay, and not only rounded: the rest would be in no khata. */
export function checkPaidNow(paid: number, toPay: number, field = paidNowLabel): void {
  if (isOverpaid(paid, toPay)) refuse(paidTooMuch(toPay, 'Udhaar wasool'), field)
}
