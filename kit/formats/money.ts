import { amountText, paisaIn } from '#core/formats/numberText.ts'
import { currentTheme } from '../theme/currentTheme.ts'

interface MoneyForm {
  /** appears before the figure, with its space; the shop's own when left out */
  prefix?: string
  decimals?: number
}

/** An amount as text: "Rs 1,150". On the screen use the component `Money`, which draws the currency smaller. */
export function money(amount: number, { prefix = currentTheme().currency, decimals = 0 }: MoneyForm = {}): string {
  return prefix + amountText(amount, decimals)
}

/** A price or a rate as text, with its paisa where it has any. */
export const priceText = (price: number): string => money(price, { decimals: paisaIn(price) })

export const hiddenAmount = '••••'

/** The text of an amount, or dots while the user hides amounts. */
export function maskAmount(amount: number, shown: boolean, form?: MoneyForm): string {
  return shown ? money(amount, form) : hiddenAmount
}
