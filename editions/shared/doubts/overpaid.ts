import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'
import { say } from '#kit/texts/say.ts'

/** Twice what is owed is paid, or more: most often a digit was typed too many. */
export const overpaid = (amount: number, owed: number, field?: string): Doubt | false =>
  isDue(owed) &&
  amount >= 2 * owed && {
    title: say('More than is owed', 'Raqam baqi se bohat zyada hai'),
    text: say(
      `${money(owed)} are owed, and you typed ${money(amount)}. Keep the rest as an advance?`,
      `Baqi ${money(owed)} hai, aap ne ${money(amount)} likhe hain. Kya zyada raqam advance hai?`,
    ),
    yes: say('Yes, advance', 'Haan, advance'),
    field,
  }
