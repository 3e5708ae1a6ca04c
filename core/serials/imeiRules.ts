import { digitsOf } from '../formats/texts.ts'
import { type BusinessType, kinds } from '../kinds.ts'
import { type ImeiRecord, unitNumberKey } from './imeiRecord.ts'

/** Computer shops know their units by serial numbers, which have letters, where phone shops have IMEIs. */
export const usesSerials = (type: BusinessType | undefined): boolean =>
  type !== undefined && kinds[type].unitNumber === 'serial'

/** The word for a unit's number. */
export const unitNumberWord = (serials: boolean): string => (serials ? 'Serial #' : 'IMEI')

/** A number as it is compared, whatever blanks and dashes it was typed with. */
export const normalizeImei = (text: string, serials: boolean): string =>
  serials ? unitNumberKey(text) : digitsOf(text)

/** A number as it is stored: the digits of an IMEI, a serial as it was typed. */
export const cleanImei = (text: string, serials: boolean): string =>
  serials ? text.trim() : normalizeImei(text, false)

/** Whether the last digit of an IMEI fits the others. A serial has no such digit. */
export function imeiCheckDigitValid(imei: string, serials: boolean): boolean {
  if (serials) return true
  const digits = normalizeImei(imei, false)
  if (digits.length !== 15) return false
  const sum = [...digits].reduce((sum, digit, place) => {
    const value = Number(digit) * (place % 2 ? 2 : 1)
    return sum + (value > 9 ? value - 9 : value)
  }, 0)
  return sum % 10 === 0
}

export interface ImeiCheck {
  imei: string
  imei2?: string
  /** bought back from a person: a number that the shop once sold may come in again */
  buyBack?: boolean
  /** the unit being edited */
  editedUid?: string
  serials: boolean
}

/** Why a unit with these numbers cannot come into stock; empty when it can. */
export function checkImeiRules(check: ImeiCheck, units: readonly ImeiRecord[]): string {
  const { serials } = check
  const first = normalizeImei(check.imei, serials)
  const second = normalizeImei(check.imei2 ?? '', serials)
  const form = serials ? serialProblem(first, second) : imeiProblem(first, second)
  if (form) return form
  if (second && second === first) return serials ? 'Dono serial # ek jaise hain.' : 'IMEI 1 aur IMEI 2 ek jaise hain.'
  for (const unit of units) {
    if (unit.uid === check.editedUid) continue
    const known = [unit.imei, unit.imei2].map((number) => normalizeImei(number, serials))
    const found = [first, second].find((number) => number && known.includes(number))
    const problem = found && takenProblem(found, unit, check)
    if (problem) return problem
  }
  return ''
}

function imeiProblem(first: string, second: string): string {
  if (first.length !== 15) return `IMEI 15 hindson ka hota hai (abhi ${first.length}). *#06# dial kar ke dekhein.`
  return second && second.length !== 15 ? `IMEI 2 bhi 15 hindson ka hona chahiye (abhi ${second.length}).` : ''
}

function serialProblem(first: string, second: string): string {
  if (first.length < 4) {
    return 'Serial # kam se kam 4 harf / hindse ka likhein (laptop ke neeche sticker par S/N).'
  }
  return second && second.length < 4 ? 'Doosra serial # bhi kam se kam 4 harf ka ho.' : ''
}

function takenProblem(number: string, unit: ImeiRecord, { serials, buyBack }: ImeiCheck): string {
  if (unit.status === 'stock') return `${unitNumberWord(serials)} ${number} pehle se stock mein hai (${unit.model}).`
  if (buyBack) return ''
  return serials
    ? `Serial # ${number} wala item (${unit.model}) pehle bik chuka hai. Wapas khareed rahe hain to "Purana Khareed" chunein.`
    : `IMEI ${number} wala phone (${unit.model}) pehle bik chuka hai. Wapas khareed rahe hain to "Purana (used) phone" chunein.`
}

/** The categories of the products that count phones and laptops. */
export const unitCategories: readonly string[] = ['Mobiles', 'Laptops / PC']
