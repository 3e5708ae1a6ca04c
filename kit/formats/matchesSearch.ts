import { digitsOf, nameKey } from '#core/formats/texts.ts'
import { numberOnPaper } from '#core/receipts/receiptQrPayload.ts'
import { plainDigits } from './typedNumber.ts'

/** Where a search looks: a record's name, number, phone ... */
export type SearchedTexts = readonly (string | undefined)[]

/**
 * Makes the test of a search: every typed word stands in one of a record's texts, in any order and letter case.
 * Made once for a list, it is called for each row:
 *
 *     const matches = matchesSearch(query)
 *     products.filter((product) => matches(product.name, product.barcode))
 */
export function matchesSearch(typed: string): (...texts: SearchedTexts) => boolean {
  const query = numberOnPaper(typed.trim())
  const words = query.toLowerCase().split(/\s+/).filter(Boolean)
  // a phone number is found however its spaces and dashes were written
  const plain = plainDigits(query)
  const number = /^[\d\s+()\p{Cf}-]{4,}$/u.test(plain) ? phoneDigits(plain) : ''
  const isCode = isNumberTyped(query)
  return (...texts) => {
    if (words.length === 0) return true
    const lower = texts.map((text) => text?.toLowerCase() ?? '')
    if (words.every((word) => lower.some((text) => text.includes(word)))) return true
    if (lower.some(isCode)) return true
    return number.length > 3 && lower.some((text) => phoneDigits(text).includes(number))
  }
}

/**
 * Makes the test whether a text is the whole number that was typed, or that a scanner has read from a paper: of INV-0042.1 its
 * barcode has INV-00421.
 */
export function isNumberTyped(typed: string): (text?: string) => boolean {
  const query = numberOnPaper(typed.trim()).toLowerCase()
  if (!/^(?=.*\d)[a-z\d.-]+$/.test(query)) return () => false
  const code = query.replaceAll('-', '')
  return (text = '') => {
    // a shop may have 200,000 bills: most texts are too short or too long to be looked at closely
    if (text.length < code.length || text.length > code.length + 4) return false
    const number = text.toLowerCase().replace(/[^a-z\d.]/g, '')
    return number === code || number.replaceAll('.', '') === code
  }
}

/** Makes the test whether a text is all that was typed: a whole name or number, and of INV-0012 also the 12. */
function isNamed(typed: string): (text?: string) => boolean {
  const [name, isNumber] = [nameKey(numberOnPaper(typed)), isNumberTyped(typed)]
  if (name === '') return () => false
  const digits = name.match(/^0*(\d+)$/)?.[1]
  const isOnPaper = digits ? new RegExp(`^(#|[a-z\\d]*[a-z][a-z\\d]*-)?0*${digits}$`, 'i') : /^(?!)/
  return (text = '') => nameKey(text) === name || isNumber(text) || isOnPaper.test(text)
}

/**
 * The records that a typed text finds, at most `limit`: first those that it names exactly, however many newer ones contain it.
 * So "Ali" stands before "Akbar Ali", and bill 1 before bill 21, wherever Enter takes the first.
 */
export function findRecords<Found>(
  records: readonly Found[],
  typed: string,
  texts: (one: Found) => SearchedTexts,
  limit = Number.POSITIVE_INFINITY,
  alsoMatches?: (one: Found, typed: string) => boolean,
): Found[] {
  if (!typed.trim()) return records.slice(0, limit)
  const [matches, isMeant] = [matchesSearch(typed), isNamed(typed)]
  const [meant, others]: Found[][] = [[], []]
  for (const one of records) {
    const searched = texts(one)
    if (searched.some(isMeant)) meant.push(one)
    else if (others.length < limit && (matches(...searched) || alsoMatches?.(one, typed))) others.push(one)
  }
  return [...meant, ...others].slice(0, limit)
}

/** Those records that a typed text names exactly. */
export function recordsNamed<Found>(
  records: readonly Found[],
  typed: string,
  texts: (one: Found) => SearchedTexts,
): Found[] {
  const isMeant = isNamed(typed)
  return records.filter((one) => texts(one).some(isMeant))
}

/** The digits of a text, with a mobile number from abroad as it is written here: +92 300 as 0300. */
const phoneDigits = (text: string) => digitsOf(text).replace(/^(?:00)?92(?=3)/, '0')
