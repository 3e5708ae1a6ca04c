import { roundMoney } from '#core/formats/rounding.ts'
import type { Say } from '#core/formats/say.ts'
import { exceeds, isPositive } from '#core/formats/tolerances.ts'
import { invalidAmount } from '../ledger/stored.ts'
import type { AirTicket, refundStates } from './ticket.ts'

/** One void or refund. Its amounts are added to those of the ticket's earlier refunds. */
export interface Refund
  extends Pick<
    AirTicket,
    'statusAt' | 'statusNote' | 'rfSup' | 'rfCust' | 'rfPen' | 'rfFee' | 'rfPaid' | 'rfMode' | 'rfRef'
  > {
  status: (typeof refundStates)[number]
}

export const remainingAirBill = (ticket: AirTicket): number => roundMoney(ticket.cost - ticket.rfSup)
export const remainingFare = (ticket: AirTicket): number => roundMoney(ticket.sell - ticket.rfCust)

/** What a full refund gives back before its own deductions: those of earlier refunds stay with the agency. */
export const refundableFare = (ticket: AirTicket): number =>
  Math.max(0, roundMoney(remainingFare(ticket) - ticket.rfPen - ticket.rfFee))

export function refundFigures(ticket: AirTicket, { rfSup, rfCust }: Refund) {
  const costLeft = roundMoney(remainingAirBill(ticket) - rfSup)
  const kept = roundMoney(remainingFare(ticket) - rfCust)
  return { airlinePenalty: Math.max(0, costLeft), kept, profit: roundMoney(kept - costLeft) }
}

interface Words {
  say: Say
  money: (amount: number) => string
  /** else no message names the air bill */
  seesProfit: boolean
}

export function refundProblem(
  ticket: AirTicket,
  refund: Refund,
  { say, money, seesProfit }: Words,
): string | undefined {
  const { rfSup, rfCust, rfPaid, rfPen, rfFee } = refund
  const [airBill, fare] = [remainingAirBill(ticket), remainingFare(ticket)]
  if ([rfSup, rfCust, rfPaid, rfPen, rfFee].some((amount) => amount < 0)) return invalidAmount(say)
  if (exceeds(rfSup, airBill)) {
    const limit = seesProfit ? ` (${money(airBill)})` : ''
    return say(
      `Back from supplier (${money(rfSup)}) cannot exceed the air bill${limit}`,
      `Supplier se wapas (${money(rfSup)}) air bill${limit} se zyada nahi ho sakta`,
    )
  }
  if (exceeds(rfCust, fare))
    return say(
      `Back to customer (${money(rfCust)}) cannot exceed selling (${money(fare)})`,
      `Customer ko wapas (${money(rfCust)}) selling (${money(fare)}) se zyada nahi ho sakta`,
    )
  if (exceeds(rfPaid, rfCust))
    return say('Amount paid back now is more than the refund', 'Abhi wapas di gayi raqam refund se zyada hai')
  if (refund.status !== 'part_refund') return undefined
  if (!isPositive(rfCust) && !isPositive(rfSup))
    return say(
      'Partial refund: enter the amount of the unused way',
      'Partial refund: jo way use nahi hua us ki raqam likhein',
    )
  if (!exceeds(fare, rfCust))
    return say(
      'This returns the full fare - use a Full refund instead',
      'Yeh poora fare wapas hai - Full refund chunein',
    )
  return undefined
}
