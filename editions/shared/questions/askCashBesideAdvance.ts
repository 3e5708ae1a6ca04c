import { exceeds, isDue, smallestNote } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { say } from '#kit/texts/say.ts'

export interface CashBill {
  customer?: string
  /** who is paid for a purchase, in place of a customer */
  supplier?: string
  /** what he has left from an advance */
  advance: number
  toPay: number
  cash: number
}

/**
 * The cash that comes in for a bill, or goes out for a purchase. Where it is more than the party's advance leaves open, the
 * user says whether it is new money or that advance, which was paid long ago. Nothing when he goes back.
 */
export async function askCashBesideAdvance(bill: CashBill): Promise<number | undefined> {
  const { customer, supplier, advance, toPay, cash } = bill
  const open = Math.max(toPay - advance, 0)
  const paidTwice = Math.min(advance, cash - open)
  if (!isDue(paidTwice) || (supplier !== undefined && paidTwice < smallestNote)) return cash
  const chosen = await chooseOption({
    title: say(`${money(advance)} paid in advance`, `Advance ${money(advance)} jama hai`),
    subtitle: supplier ?? customer,
    // an Enter too many on the form must not answer
    asksForChoice: true,
    options: [
      {
        key: 'advance',
        label: say(`Take ${money(toPay - open)} from the advance`, `${money(toPay - open)} advance se kaatein`),
        detail: supplier ? restToPay(open) : restToReceive(open),
        icon: 'ledger',
      },
      {
        key: 'cash',
        label: supplier
          ? say(`${money(cash)} paid now`, `${money(cash)} abhi diye`)
          : say(`${money(cash)} received now`, `${money(cash)} abhi liye`),
        detail: exceeds(toPay, cash) ? undefined : say('The advance stays', 'Advance jama rahe ga'),
        icon: supplier ? 'money_out' : 'money_in',
      },
    ],
  })
  return chosen && (chosen === 'advance' ? open : cash)
}

const restToReceive = (open: number) =>
  isDue(open)
    ? say(`Receive ${money(open)} now`, `${money(open)} abhi lein`)
    : say('Nothing to receive now', 'Abhi kuch nahi lena')

const restToPay = (open: number) =>
  isDue(open)
    ? say(`Pay ${money(open)} now`, `${money(open)} abhi dein`)
    : say('Nothing to pay now', 'Abhi kuch nahi dena')
