import { roundMoney } from '#core/formats/rounding.ts'
import { agreesToEarlierDay } from './agreesToEarlierDay.ts'
import { askCashBesideAdvance } from './askCashBesideAdvance.ts'

interface PaidEntry {
  customer?: string
  /** who is paid, in place of a customer */
  supplier?: string
  /** what he has left in his account, or was paid there for this very entry */
  advance: number
  /** all that came or went with the entry, as typed */
  amount: number
  /** the same as it is stored; none for a new entry */
  before?: number
  /** without `before` */
  toPay: number
  date: number
  /** where money of another day is written down */
  place: string
}

/**
 * What came or went with an entry whose form has another amount than before: an advance is no new money, and what comes later
 * is none of the entry's day. What is stored stays. Nothing when the user went back.
 */
export async function askMoneyOnTop(entry: PaidEntry): Promise<number | undefined> {
  const { customer, supplier, advance, amount, before, toPay, date, place } = entry
  const added = roundMoney(amount - (before ?? 0))
  const cash = await askCashBesideAdvance({ customer, supplier, advance, toPay, cash: added })
  if (cash === undefined || before === undefined) return cash
  const late = { amount: cash, date, isPaid: supplier !== undefined, place }
  return (await agreesToEarlierDay(late)) ? roundMoney(before + cash) : undefined
}
