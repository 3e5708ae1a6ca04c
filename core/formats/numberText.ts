import { roundTo3Decimals } from './rounding.ts'
import { isPositive } from './tolerances.ts'

const formats = new Map<number, Intl.NumberFormat>()

/** A number with commas between the thousands, rounded half away from zero: 1234.5 with no decimals is "1,235". */
export function amountText(value: number, decimals = 0): string {
  let format = formats.get(decimals)
  if (!format) {
    // 'negative' keeps a rounded -0.4 from reading "-0"
    format = new Intl.NumberFormat('en-US', {
      minimumFractionDigits: decimals,
      maximumFractionDigits: decimals,
      signDisplay: 'negative',
    })
    formats.set(decimals, format)
  }
  return format.format(Number.isFinite(value) ? value : 0)
}

/** A rate with the paisa that it has, "2,900" or "2,899.5": rounded, it would not give the amount beside it. */
export const rateText = (rate: number): string => amountText(rate, 2).replace(/\.?0+$/, '')

/** The decimals that an amount is shown with: those that it has. */
export const paisaIn = (amount: number): number => (Number.isInteger(roundTo3Decimals(amount)) ? 0 : 2)

/** An amount on a paper that has to add up: "1,250", or "1,250.75" where there are paisa. */
export const exactText = (amount: number): string => amountText(amount, paisaIn(amount))

/** A quantity without a needless decimal part, with its unit when one is given: "2", "1.5 kg". */
export function quantityText(quantity: number, unit = ''): string {
  const number = String(roundTo3Decimals(quantity) || 0)
  return unit ? `${number} ${unit}` : number
}

/** The same without a unit for a field or a cell, which stays empty unless the quantity is above 0. */
export const quantityOrNothing = (quantity: number): string => (quantity > 0 ? quantityText(quantity) : '')

/** A debit or a credit in a ledger, whose other side stays empty. */
export const amountOrNothing = (amount: number): string => (isPositive(amount) ? amountText(amount) : '')

export const percentText = (percent: number): string => `${amountText(percent, 1)}%`

/** A number of a series as papers show it: "INV-0042", or "INV-0042.1" from a further device of the shop. */
export function seriesText(prefix: string, number: number, digits = 4): string {
  const [whole, mark] = String(number).split('.')
  return prefix + whole.padStart(digits, '0') + (mark ? `.${mark}` : '')
}
