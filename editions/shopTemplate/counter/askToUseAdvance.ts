import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { customerBalance } from '../parties/balances.ts'

interface CashBill {
  cust: string
  method: string
  /** the cash handed over, as it is typed */
  given: string
}

/**
 * Asks whether a customer's advance pays for his bill, before cash is written down that nobody gave. Answers what this changes
 * in the cart; nothing when the user did not go on.
 */
export async function askToUseAdvance(
  books: BooksStore,
  { cust, method, given }: CashBill,
  total: number,
): Promise<{ method?: string; paidNow?: string } | undefined> {
  const advance = cust && method === 'cash' && !given ? -customerBalance(books, cust) : 0
  if (!isDue(advance) || !isDue(total)) return {}
  const used = Math.min(advance, total)
  const rest = total - used
  const chosen = await chooseOption({
    title: `Advance ${money(advance)} jama hai`,
    subtitle: books.customers.get(cust)?.name,
    options: [
      {
        key: 'advance',
        label: `${money(used)} advance se kaatein`,
        detail: rest > 0 ? `${money(rest)} cash lein` : 'Cash nahi lena',
        icon: 'ledger',
      },
      { key: 'cash', label: `${money(total)} cash liya`, detail: 'Advance jama rahe ga', icon: 'money_in' },
    ],
  })
  if (chosen === 'advance') return { method: 'udhaar', paidNow: rest > 0 ? String(rest) : '' }
  return chosen && {}
}
