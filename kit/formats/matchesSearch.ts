import { digitsOf, plainLetters, searchKey, withoutZeros } from '#core/formats/texts.ts'
import { numberOnPaper } from '#core/receipts/receiptQrPayload.ts'
import { plainDigits } from './typedNumber.ts'

/**
 * Where a search looks. Its own name, number, barcode or phone names a record, and so does whose it is; what stands in a list of
 * its own, such as a company or the goods on a bill, only finds it.
 */
export type SearchedTexts = readonly (string | undefined | readonly (string | undefined)[])[]

/**
 * Makes the test of a search: every typed word stands in one of a record's texts, in any order and letter case.
 * Made once for a list, it is called for each row:
 *
 *     const matches = matchesSearch(query)
 *     products.filter((product) => matches(product.name, product.barcode))
 */
export function matchesSearch(typed: string): (...texts: SearchedTexts) => boolean {
  // an amount is found with its commas, as lists show it or in lakhs
  const query = numberOnPaper(typed.trim()).replace(/^\d{1,3}(,\d{2,3})*,\d{3}$/, (amount) =>
    amount.replaceAll(',', ''),
  )
  const words = searchKey(query).split(' ').filter(Boolean)
  // a phone number is found however its spaces and dashes were written
  const plain = plainDigits(query)
  const number = /^[\d\s+()\p{Cf}-]{4,}$/u.test(plain) ? phoneDigits(plain) : ''
  const isCode = isNumberTyped(query)
  return (...texts) => {
    if (words.length === 0) return true
    const lower = texts.flat().map((text) => plainLetters(text ?? ''))
    if (words.every((word) => lower.some((text) => text.includes(word)))) return true
    if (lower.some(isCode)) return true
    return number.length > 3 && lower.some((text) => phoneDigits(text).includes(number))
  }
}

/**
 * Makes the test whether a text is the whole number that was typed, or that a scanner has read: of INV-0042.1 the paper's barcode
 * has INV-00421, and first zeros may have got lost.
 */
export function isNumberTyped(typed: string): (text?: string) => boolean {
  const query = numberOnPaper(typed.trim()).toLowerCase()
  if (!/^(?=.*\d)[a-z\d.-]+$/.test(query)) return () => false
  const code = withoutZeros(query.replaceAll('-', ''))
  return (text = '') => {
    // a shop may have 200,000 bills: most texts are too short or too long to be looked at closely
    if (text.length < code.length || text.length > code.length + 4) return false
    const number = withoutZeros(text.toLowerCase().replace(/[^a-z\d.]/g, ''))
    return number === code || number.replaceAll('.', '') === code
  }
}

/** Makes the test whether a text is all that was typed: a whole name or number, and of INV-0012 and "Table 12" also the 12. */
function isNamed(typed: string): (text: SearchedTexts[number]) => boolean {
  const [name, isNumber] = [searchKey(numberOnPaper(plainDigits(typed))), isNumberTyped(typed)]
  if (name === '') return () => false
  const digits = name.match(/^#?0*(\d+)$/)?.[1]
  const isOnPaper = new RegExp(`^(#|.*\\p{L}.*[\\s-])?0*${digits}$`, 'u')
  const isName = (text: string) =>
    // nearly all of 200,000 bills end otherwise, and need no closer look
    text.length >= name.length &&
    plainLetters(text.trimEnd().slice(-2)).includes(name.slice(-1)) &&
    searchKey(text) === name
  return (text = '') =>
    typeof text === 'string' &&
    (isName(text) || isNumber(text) || (digits !== undefined && text.endsWith(digits) && isOnPaper.test(text)))
}

/** The words of a text, without its dots and dashes: "M. Aslam" and "m aslam" are one man. */
export const inWords = (text: string): string =>
  plainLetters(text)
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
    .trim()

/** Makes the test how near a record is to what was typed: 0 where it begins so, 1 where a word of it does, else 2. */
export function distanceFrom(typed: string): (texts: SearchedTexts) => number {
  const query = inWords(typed)
  return (texts) => {
    let nearest = 2
    for (const text of texts) {
      const at = typeof text === 'string' ? ` ${inWords(text)}`.indexOf(` ${query}`) : -1
      if (at === 0) return 0
      if (at > 0) nearest = 1
    }
    return nearest
  }
}

/** Whether a text, or a word of it, begins with all that was typed, in its order. */
export const beginsSo = (typed: string, texts: SearchedTexts): boolean => distanceFrom(typed)(texts) < 2

/**
 * Finds the records that have what is typed, in steps between which the page can hear the next key. At most `limit`: first those
 * that are named exactly so, however many newer ones contain it, then those that begin so, then those with a word that does.
 */
export function* searchRecords<Found>(
  records: readonly Found[],
  typed: string,
  texts: (one: Found) => SearchedTexts,
  limit = Number.POSITIVE_INFINITY,
  alsoMatches?: (one: Found, typed: string) => boolean,
): Generator<void, Found[]> {
  if (!typed.trim()) return records.slice(0, limit)
  const [matches, isMeant, distance] = [matchesSearch(typed), isNamed(typed), distanceFrom(typed)]
  const [meant, ...others]: Found[][] = [[], [], [], []]
  for (let at = 0; at < records.length; at++) {
    const [one, searched] = [records[at], texts(records[at])]
    if (searched.some(isMeant)) meant.push(one)
    else if (others[0].length < limit && (matches(...searched) || alsoMatches?.(one, typed))) {
      const alike = others[distance(searched)]
      if (alike.length < limit) alike.push(one)
    }
    if (at % 1000 === 999) yield
  }
  return [meant, ...others].flat().slice(0, limit)
}

/** The same at once. */
export const findRecords = <Found>(...asked: Parameters<typeof searchRecords<Found>>): Found[] =>
  atOnce(searchRecords(...asked))

export function atOnce<Result>(steps: Generator<void, Result>): Result {
  for (;;) {
    const { done, value } = steps.next()
    if (done) return value
  }
}

/** Those records whose whole name or number was typed. It stands first in their texts: 1 is bill 1 before the bill at table 1. */
function recordsNamed<Found>(records: readonly Found[], typed: string, texts: (one: Found) => SearchedTexts): Found[] {
  const isMeant = isNamed(typed)
  const byPlace = Map.groupBy(records, (one) => texts(one).findIndex(isMeant))
  byPlace.delete(-1)
  return byPlace.get(Math.min(...byPlace.keys())) ?? []
}

/** Whether another is called as the first one is, by the text that has what was typed. */
function hasNamesake<Found>(
  first: Found,
  found: readonly Found[],
  typed: string,
  texts: (one: Found) => SearchedTexts,
): boolean {
  const names = texts(first).filter((text) => typeof text === 'string' && /\p{L}/u.test(text)) as string[]
  const name = names.find((text) => matchesSearch(typed)(text)) ?? names.at(0)
  return name !== undefined && recordsNamed(found, name, texts).length > 1
}

interface Meant<Found> {
  /** also looked through for what was typed whole, where the found ones are narrowed to a day or a state */
  all?: readonly Found[]
  /** the user sees a mark on the row that Enter takes */
  showsMark?: boolean
  /** what is typed may be a new name: Hassan Ali is not Ali Hassan, and Ali not Khalid */
  opensKhata?: boolean
}

/**
 * The record that Enter takes: the one that equals what was typed, else the only one found. Of several none, but where the user
 * sees a mark it is on the first that a word has found. Of two that are called the same only the user knows which he means,
 * and nobody types on when he sees him: a part of the name means nobody whom the whole name does not.
 */
export function recordMeant<Found>(
  found: readonly Found[],
  typed: string,
  texts: (one: Found) => SearchedTexts,
  { all = [], showsMark = false, opensKhata = false }: Meant<Found> = {},
): Found | undefined {
  if (!typed.trim()) return undefined
  for (const records of [found, all]) {
    const named = recordsNamed(records, typed, texts)
    if (named.length > 0) return named.length === 1 ? named[0] : undefined
  }
  const [first, ...others] = found
  if (first === undefined || isPartOfNumber(typed, texts(first))) return undefined
  // with a digit it is no new name, but somebody's number
  if (opensKhata && !/\p{N}/u.test(typed) && !beginsSo(typed, texts(first).flat())) return undefined
  // a row that only offers to add a new one has no texts
  if (others.every((other) => texts(other).length === 0)) return first
  return showsMark && /\p{L}/u.test(typed) && !hasNamesake(first, found, typed, texts) ? first : undefined
}

/** The row on which a list sets its mark, -1 for none: Enter takes it until the arrows lead to another. */
export const rowMarked = <Found>(
  found: readonly Found[],
  typed: string,
  texts: (one: Found) => SearchedTexts,
  opensKhata = false,
): number => found.indexOf(recordMeant(found, typed, texts, { showsMark: true, opensKhata }) as Found)

/** The numbers in a text, without the zeros before them. */
const numbersIn = (text: string) => text.match(/\d+(\.\d+)?/g)?.map(withoutZeros) ?? []

/**
 * Whether texts have a typed number only as a part of another: 1 is not 12, and 1001 not 10012. Nobody types a phone number or an
 * IMEI whole: of these four digits are enough.
 */
const isPartOfNumber = (typed: string, texts: SearchedTexts): boolean =>
  numbersIn(numberOnPaper(plainDigits(typed))).some((number) => {
    const isLong = (text: string) => /^(0\d{9,10}|\d{15})$/.test(phoneDigits(text))
    const having = texts.flat().filter((text) => text?.includes(number)) as string[]
    const whole = (text: string) => (isLong(text) ? digitsOf(typed).length > 3 : numbersIn(text).includes(number))
    return having.length > 0 && !having.some(whole)
  })

/** The digits of a text, with a mobile number from abroad as it is written here: +92 300 as 0300. */
const phoneDigits = (text: string) => digitsOf(text).replace(/^(?:00)?92(?=3)/, '0')
