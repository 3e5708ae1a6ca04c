import { roundMoney } from '#core/formats/rounding.ts'
import { say } from '#core/formats/say.ts'

/** "1,5" is one and a half; a comma between thousands has three figures behind it. */
const decimalComma = /^-?(\d*,\d{0,2}|0*,\d*)$/
/** "1,500", "1,50,000", and "1,50," on the way there */
const thousands = /^-?\d+(,\d{2,3})*,(\d{3}(\.\d*)?)?$/
/** "1 500" and "1 50 000": the same with blanks */
const spaced = /^-?\d{1,3}( \d{2,3})* \d{3}(\.\d*)?$/
/** With an exponent only as programs write it: a typed "1e3" may as well be a slipped 13. */
const plainNumber = /^-?(\d+\.?\d*|\.\d+)(e[-+]\d+)?$/i
/** "1/2" and "1 1/2". A third has no end in decimals, and "10/2" may mean anything. */
const fraction = /^(?:(\d{1,4}) )?([1-7])\/([248])$/

const withoutBlanks = (text: string) => (spaced.test(text) ? text.replaceAll(' ', '') : text)

function withoutCommas(text: string): string {
  const typed = withoutBlanks(text.trim())
  if (decimalComma.test(typed)) return typed.replace(',', '.')
  return thousands.test(typed) ? typed.replaceAll(',', '') : typed
}

/** No amount has as many figures as a barcode in the wrong field, which may begin with zeros. */
const isTooLarge = (number: string) => /^-?\d{11}/.test(number) || Math.abs(Number(number)) >= 1e10

/** The number a user typed; none for an empty text, and for one that can be read in more than one way. */
export function typedNumber(text: string): number | undefined {
  const [, whole = 0, part = '', parts = ''] = fraction.exec(text.trim()) ?? []
  if (part < parts) return Number(whole) + Number(part) / Number(parts)
  const number = withoutCommas(text)
  return plainNumber.test(number) && !isTooLarge(number) ? Number(number) : undefined
}

/** Why a typed number cannot be taken; nothing for a good one and for an empty field. */
export function numberProblem(text: string): string | undefined {
  if (text === '' || typedNumber(text) !== undefined) return undefined
  if (isTooLarge(withoutCommas(text))) return say('This number is too large', 'Ye number bohat bara hai')
  return text === '-'
    ? say('Type the amount without a minus', 'Raqam minus ke baghair likhein')
    : say('Type the amount in digits only', 'Raqam sirf number mein likhein')
}

/** What a field's number may be. */
export interface NumberKind {
  /** pieces or days: there is no half of one */
  whole?: boolean
  max?: number
}

/** Why a field of this kind cannot take what was typed there. */
export function fieldProblem(text: string, { whole, max = Infinity }: NumberKind): string | undefined {
  const number = typedNumber(text)
  if (number === undefined) return numberProblem(text)
  if (whole && !Number.isInteger(number)) return say('Type a whole number', 'Poora number likhein')
  return number > max ? say(`At most ${max}`, `Zyada se zyada ${max}`) : undefined
}

/** Urdu digits as plain ones, and so the wide ones of a pasted text. */
export const plainDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹０-９]/g, (digit) => String(digit.charCodeAt(0) % 16))

/** "Rs. 500", "500 Rs" and "500/-" */
const moneySigns = /^(?:rs|pkr|₨)\.?\s*(?=-?\.?\d)|(?<=\d\.?)\s*(?:rs|pkr|₨|\/[-=])$/gi

/**
 * What stands in a field for numbers after it was typed or pasted there. Commas between thousands and the signs of money
 * fall away; a comma that may stand for the point stays until more is typed. Urdu digits become plain ones, and so do the
 * comma of their keyboard and what stands for the point: its decimal sign, or the full stop on the point's key.
 * What is no number then stays as it is, for `numberProblem` to refuse: without its plus "10+1" would be 101 pieces. Only a
 * minus that is not allowed stands alone: money that went out must not be taken for money that came in.
 */
export function decimalText(text: string, allowNegative = false): string {
  const signs = text.replace(/[\u066b\u06d4]/g, '.').replace(/[\u060c\u066c]/g, ',')
  // a text copied from a chat holds marks that nobody sees
  const plain = plainDigits(signs)
    .replace(/\p{Cf}/gu, '')
    .trimStart()
    .replace('−', '-')
  const amount = withoutBlanks(plain.replace(moneySigns, ''))
  if (amount.startsWith('-') && !allowNegative) return '-'
  return thousands.test(amount) && !decimalComma.test(amount) ? amount.replaceAll(',', '') : amount
}

/** A stored number as the text that its field begins with: empty for 0 and for none. */
export const numberFieldText = (amount: number | undefined): string => (amount ? String(amount) : '')

/** The typed number, where an empty field counts as 0. */
export const numberIn = (text: string): number => typedNumber(text) ?? 0

/** The typed number as the nearest whole one within its limits, or the `usual` one. */
export const wholeIn = (text: string, usual = 0, least = 0, most = Infinity): number =>
  Math.min(Math.max(Math.round(typedNumber(text) ?? usual), least), most)

/** The typed amount to the paisa, where an empty field counts as 0. */
export const moneyIn = (text: string): number => roundMoney(numberIn(text))
