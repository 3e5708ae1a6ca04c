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

/** Less was given for a sale that is not on credit: often a digit is missing. */
export const underpaid = (given: number, total: number, field?: string): Doubt | false =>
  isDue(total - given) && {
    title: say('Full payment not received', 'Poori payment nahi aayi'),
    text: say(
      `${money(given)} of ${money(total)} received. Is the rest of ${money(total - given)} credit (due)?`,
      `${money(total)} mein se ${money(given)} mile hain. Kya baqi ${money(total - given)} udhaar hai?`,
    ),
    yes: say('Yes, Credit', 'Haan, udhaar'),
    field,
  }
