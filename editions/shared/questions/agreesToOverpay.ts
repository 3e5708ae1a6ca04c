import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { say } from '#kit/texts/say.ts'

/** Asks about a payment of twice what is owed, or more: most often a digit was typed too many. */
export async function agreesToOverpay(amount: number, owed: number): Promise<boolean> {
  if (!isDue(owed) || amount < 2 * owed) return true
  return confirm({
    title: say('More than is owed', 'Raqam baqi se bohat zyada hai'),
    text: say(
      `${money(owed)} are owed, and you typed ${money(amount)}. Keep the rest as an advance?`,
      `Baqi ${money(owed)} hai, aap ne ${money(amount)} likhe hain. Kya zyada raqam advance hai?`,
    ),
    yes: say('Yes, advance', 'Haan, advance'),
    danger: true,
  })
}
