import { present } from './present.ts'

/** What an unexpected error says, for a message to the user. */
export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error))

const vowelSigns = '\u064b\u064c\u064d\u064e\u064f\u0650\u0651\u0652\u0670'

/** The letters of an Arabic keyboard, each with that of an Urdu one. Vowel signs, which few set, fall away. */
export const urduLetters: ReadonlyMap<string, string> = new Map([
  ...['يی', 'ىی', 'كک', 'هہ', 'ةۃ'].map(([arabic, urdu]) => [arabic, urdu] as const),
  ...[...vowelSigns].map((sign) => [sign, ''] as const),
])
const foreignLetters = new RegExp(`[${[...urduLetters.keys()].join('')}]`, 'g')

/** In small letters, and as an Urdu keyboard types them. */
export const plainLetters = (text: string): string =>
  text.toLowerCase().replace(foreignLetters, (letter) => urduLetters.get(letter)!)

/** Equal for two names that mean the same party or product: a blank too many, letter case and the keyboard do not count. */
export const nameKey = (name: string): string => plainLetters(name.trim().replace(/\s+/g, ' '))

/** Beside letters everybody sets them differently; in INV-12 and 2.5 they count. */
const marksAtLetters = /(?<=\p{L})[.'’–-]+(?!\d)|[.'’–-]+(?=\p{L})/gu

/** What a search compares: "M. Aslam" is found as "m aslam", and "Coca Cola" as "coca-cola". */
export const searchKey = (text: string): string => nameKey(text.replace(marksAtLetters, ' '))

export const sameName = (a: string, b: string): boolean => a === b || nameKey(a) === nameKey(b)

/** What was typed, without the blanks around its texts. */
export const trimmed = <Typed extends object>(typed: Typed): Typed =>
  Object.fromEntries(
    Object.entries(typed).map(([key, value]) => [key, typeof value === 'string' ? value.trim() : value]),
  ) as Typed

export const digitsOf = (text: string): string => text.replace(/\D/g, '')

/** 0012 is 12. */
export const withoutZeros = (number: string): string => number.replace(/^0+(?=\d)/, '')

/**
 * What a barcode means, and so whether it is taken: `having` gives what is stored with the very same one. Of one packet some
 * scanners read 12 digits and others 13 or 14, and a spreadsheet drops first zeros. "5" gets none: it may be so many pieces.
 */
export function withBarcode<Found>(code: string, having: (stored: string) => readonly Found[]): readonly Found[] {
  const short = withoutZeros(code.trim())
  const lengths = /^\d{4,}$/.test(short) ? [12, 13, 14] : []
  for (const form of new Set([code.trim(), short, ...lengths.map((length) => short.padStart(length, '0'))])) {
    const found = form ? having(form) : []
    if (found.length > 0) return found
  }
  return []
}

/** Between two numbers stands what no number contains, or the next one begins with its own 0 or plus. */
const betweenNumbers = /[^\d\s()+.\p{Cf}-]+|(?<=\d{7})\D+(?=[0+])/u

/** The whole numbers of a phone field, which may hold a second one or a word; without one, all that stands there. */
export function phonesIn(field: string): string[] {
  const whole = field.split(betweenNumbers).filter((part) => digitsOf(part).length >= 10)
  return whole.length > 0 ? whole : [field]
}

/** The last ten digits of each number, which are the same however it was written: 0300-1234567, +92 300 1234567, 923001234567. */
export const phoneKeys = (field: string): string[] => phonesIn(field).map((phone) => digitsOf(phone).slice(-10))

/** The key of the first number. */
export const phoneKey = (field: string): string => phoneKeys(field)[0]

/** Whether two phone fields have a number in common, or are both empty. */
export function samePhone(a: string, b: string): boolean {
  const keys = phoneKeys(b)
  return phoneKeys(a).some((key) => keys.includes(key))
}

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
