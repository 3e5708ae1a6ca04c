import { present } from './present.ts'

/** What an unexpected error says, for a message to the user. */
export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error))

/** Equal for two names that mean the same party or product: a blank too many and letter case do not count. */
export const nameKey = (name: string): string => name.trim().replace(/\s+/g, ' ').toLowerCase()

export const sameName = (a: string, b: string): boolean => a === b || nameKey(a) === nameKey(b)

export const digitsOf = (text: string): string => text.replace(/\D/g, '')

/** 0012 is 12, and a barcode that a spreadsheet has read as a number is still itself. */
export const withoutZeros = (number: string): string => number.replace(/^0+(?=\d)/, '')

/**
 * The last ten digits of a phone number, which are the same however it was written: 0300-1234567, +92 300 1234567,
 * 923001234567.
 */
export const phoneKey = (phone: string): string => digitsOf(phone).slice(-10)

/** Whether somebody typed a phone number in place of a name. */
export const isPhoneNumber = (typed: string): boolean => /^[\d\s+()\p{Cf}-]{7,}$/u.test(typed.trim())

/** Behind Urdu letters it keeps digits in their order: 0300-1234567 would be shown as 1234567-0300. */
export const leftToRightMark = '\u200e'

/** Finds an Urdu letter. */
export const urdu = /[\u0600-\u06ff]/

/** Texts on one line, each in its place: after one in Urdu letters the mark keeps the next number from being turned round. */
export const joinInOrder = (texts: readonly (string | undefined)[], separator: string): string =>
  present(...texts)
    .map((text) => (urdu.test(text) ? text + leftToRightMark : text))
    .join(separator)

/** The texts that are not empty, as one line. */
export function dotted(...texts: (string | false | undefined)[]): string {
  const line = texts.filter(Boolean).join(' • ')
  if (!urdu.test(line)) return line
  return line.replace(/(?<=[\u0600-\u06ff][^\p{L}•]*)(?= • )/gu, leftToRightMark)
}
