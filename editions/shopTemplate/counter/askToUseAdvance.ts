import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
import { numberFieldText } from '#kit/formats/typedNumber.ts'
import type { BooksStore } from '../BooksStore.ts'
import { customerBalance } from '../parties/balances.ts'

interface CashBill {
  cust: string
  method: string
  /** the cash handed over, as it is typed */
  given: string
}

/** What it changes in the cart that a customer's advance pays for his bill; nothing when the user did not go on. */
export async function askToUseAdvance(
  books: BooksStore,
  { cust, method, given }: CashBill,
  total: number,
): Promise<{ method?: string; paidNow?: string } | undefined> {
  if (!cust || method !== 'cash' || given) return {}
  const advance = -customerBalance(books, cust)
  const customer = books.customers.get(cust)?.name
  const cash = await askCashBesideAdvance({ customer, advance, toPay: total, cash: total })
  if (cash === undefined) return undefined
  return cash === total ? {} : { method: 'udhaar', paidNow: numberFieldText(cash) }
}
