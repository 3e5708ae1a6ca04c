import { digitsOf } from '#core/formats/texts.ts'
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

/** What a search has found, first that which has the typed or scanned number: E-7 also stands before a newer E-70. */
export function numberFirst<Found>(
  found: readonly Found[],
  typed: string,
  texts: (one: Found) => SearchedTexts,
): Found[] {
  const isTyped = isNumberTyped(typed)
  const { meant = [], others = [] } = Object.groupBy(found, (one) => (texts(one).some(isTyped) ? 'meant' : 'others'))
  return [...meant, ...others]
}

/** The digits of a text, with a mobile number from abroad as it is written here: +92 300 as 0300. */
const phoneDigits = (text: string) => digitsOf(text).replace(/^(?:00)?92(?=3)/, '0')
