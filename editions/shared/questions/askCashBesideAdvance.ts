import { exceeds, isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { say } from '#kit/texts/say.ts'

interface CashBill {
  customer: string | undefined
  /** what he has left from an advance */
  advance: number
  toPay: number
  cash: number
}

/**
 * The cash that comes in for a bill. Where it is more than the customer's advance leaves open, the user says whether it is
 * new money or that advance, which came in long ago. Nothing when he goes back.
 */
export async function askCashBesideAdvance(bill: CashBill): Promise<number | undefined> {
  const { customer, advance, toPay, cash } = bill
  const open = Math.max(toPay - advance, 0)
  if (!isDue(Math.min(advance, cash - open))) return cash
  const chosen = await chooseOption({
    title: say(`${money(advance)} paid in advance`, `Advance ${money(advance)} jama hai`),
    subtitle: customer,
    options: [
      {
        key: 'advance',
        label: say(`Take ${money(toPay - open)} from the advance`, `${money(toPay - open)} advance se kaatein`),
        detail: isDue(open)
          ? say(`Receive ${money(open)} now`, `${money(open)} abhi lein`)
          : say('Nothing to receive now', 'Abhi kuch nahi lena'),
        icon: 'ledger',
      },
      {
        key: 'cash',
        label: say(`${money(cash)} received now`, `${money(cash)} abhi liye`),
        detail: exceeds(toPay, cash) ? undefined : say('The advance stays', 'Advance jama rahe ga'),
        icon: 'money_in',
      },
    ],
  })
  return chosen && (chosen === 'advance' ? open : cash)
}
