import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '../texts/say.ts'

/** No amount has as many figures as a barcode that was scanned into the wrong field. */
const TOO_MUCH = 1e10

/** The number a user typed; none for an empty or unfinished text such as "-" or ".". */
export function typedNumber(text: string): number | undefined {
  const number = plainNumber(text)
  return /\d/.test(text) && Math.abs(number) < TOO_MUCH ? number : undefined
}

/** "1,5" is one and a half; a comma between thousands has three figures behind it. */
const isDecimalComma = (text: string) => /^-?(\d*,\d{0,2}|0*,\d*)$/.test(text)

const plainNumber = (text: string) => Number(isDecimalComma(text) ? text.replace(',', '.') : text.replaceAll(',', ''))

export const isTooLarge = (text: string): boolean => Math.abs(plainNumber(text)) >= TOO_MUCH

/** Whether `typedNumber` reads a text as none that is not meant as an empty field. */
export const isNoNumber = (text: string): boolean => isTooLarge(text) || text === '-'

/** Why a typed number cannot be taken; nothing for a good one and for an empty field. */
export function numberProblem(text: string): string | undefined {
  if (isTooLarge(text)) return say('This number is too large', 'Ye number bohat bara hai')
  if (text === '-') return say('Type the amount without a minus', 'Raqam minus ke baghair likhein')
  return text !== '' && typedNumber(text) === undefined
    ? say('Type the amount in digits only', 'Raqam sirf number mein likhein')
    : undefined
}

/** Urdu digits as plain ones. */
export const plainDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) % 16))

/**
 * What may stand in a field for numbers: digits, one point and, where allowed, a minus before them. Where it is not, it
 * stands alone: money that went out must not be taken for money that came in.
 * Commas between thousands fall away, so a pasted "1,500.50" is read right; one that may stand for the point stays until
 * more is typed. Urdu digits become plain ones, and so do the comma of their keyboard and what stands for the point: its
 * decimal sign, or the full stop on the point's key.
 */
export function decimalText(text: string, allowNegative = false): string {
  const plain = plainDigits(text.replace(/[\u066b\u06d4]/g, '.').replaceAll('\u060c', ','))
  const minus = /^\s*[-−]/.test(plain) ? '-' : ''
  if (minus && !allowNegative) return minus
  // the point of "Rs." is none of the number's
  const figures = plain.replace(/\p{L}\.|[^\d.,]/gu, '')
  if (isDecimalComma(figures)) return minus + figures
  const [whole, ...rest] = figures.replaceAll(',', '').split('.')
  return minus + whole + (rest.length > 0 ? `.${rest.join('')}` : '')
}

/** A stored number as the text that its field begins with: empty for 0 and for none. */
export const numberFieldText = (amount: number | undefined): string => (amount ? String(amount) : '')

/** The typed number, where an empty field counts as 0. */
export const numberIn = (text: string): number => typedNumber(text) ?? 0

/** The typed amount to the paisa, where an empty field counts as 0. */
export const moneyIn = (text: string): number => roundMoney(numberIn(text))
