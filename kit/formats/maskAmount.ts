import { type MoneyForm, money } from './money.ts'

export const hiddenAmount = '••••'

/** The text of an amount, or dots while the user hides amounts. */
export function maskAmount(amount: number, shown: boolean, form?: MoneyForm): string {
  return shown ? money(amount, form) : hiddenAmount
}
