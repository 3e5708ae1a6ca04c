import { isOverpaid } from '#core/formats/tolerances.ts'
import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
import { paidTooMuch } from '#editions/shared/questions/paidTooMuch.ts'
import { numberFieldText, numberIn, numberProblem } from '#kit/formats/typedNumber.ts'
import { notice } from '#kit/overlays/notice.ts'
import type { BooksStore } from '../BooksStore.ts'
import { customerBalance } from '../parties/balances.ts'

interface PaidBill {
  cust: string
  method: string
  /** as they are typed: the cash handed over, and what is paid now of an udhaar bill */
  given: string
  paidNow: string
}

/**
 * What it changes in the cart that a customer's advance pays for his bill; nothing when the user did not go on, has
 * typed what cannot be read, or more for an udhaar bill than it comes to, and not only rounded it up: the rest would be in no
 * khata.
 */
export async function askToUseAdvance(
  books: BooksStore,
  { cust, method, given, paidNow }: PaidBill,
  total: number,
): Promise<{ method?: string; paidNow?: string } | undefined> {
  const isUdhaar = method === 'udhaar'
  // a phone hides the field while goods are searched for
  const problem = numberProblem(isUdhaar ? paidNow : method === 'cash' ? given : '')
  if (problem) return void notice(problem, true)
  const typed = isUdhaar ? numberIn(paidNow) : total
  if (isUdhaar && isOverpaid(typed, total)) return void notice(paidTooMuch(total, 'Wasooli'), true)
  if (!cust || !(isUdhaar || (method === 'cash' && !given))) return {}
  const advance = -customerBalance(books, cust)
  const customer = books.customers.get(cust)
  const cash = await askCashBesideAdvance({ customer: customer?.name, advance, toPay: total, cash: typed })
  if (cash === undefined) return undefined
  return cash === typed ? {} : { method: 'udhaar', paidNow: numberFieldText(cash) }
}
