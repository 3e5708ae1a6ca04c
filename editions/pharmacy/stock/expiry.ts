import { dayLength } from '#editions/shared/ledger/ledger.ts'

// An expiry is the number yyyymm, or 0 when it is unknown. A medicine is good until the end of that month.

const monthNames = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']

/**
 * Reads 03/26, 3/2026, 2026-03, 0326, 032026, 32026 as a spreadsheet keeps it, and Mar-2026; anything else gives 0, also a whole
 * date, 05/03/2026 or 05-Mar-2026, whose day would be the month.
 */
export function parseExpiry(typed: string): number {
  const named = typed.trim().replace(/^([a-z]{3})[a-z]*[^a-z\d]*(?=\d+$)/i, (all, name: string) => {
    const month = monthNames.indexOf(name.toLowerCase()) + 1
    return month > 0 ? `${month}/` : all
  })
  const text = named.replace(/^(\D*\d\d?)(\d\d|\d{4})(?=\D*$)/, '$1/$2')
  const runs = text.match(/\d+/g) ?? []
  if ((runs.length > 2 && runs[0]!.length < 4) || /\d.*[a-z].*\d/i.test(text)) return 0
  const [typedMonth, typedYear] = runs[0]?.length === 4 ? runs.slice(0, 2).reverse() : runs
  const [month, year] = [typedMonth, typedYear?.length === 2 ? `20${typedYear}` : typedYear].map(Number)
  return month >= 1 && month <= 12 && year >= 2000 && year <= 2100 ? year * 100 + month : 0
}

/** Why a typed expiry cannot be taken. An empty one can. */
export const expiryProblem = (text: string): string | undefined =>
  text.trim() && !parseExpiry(text) ? 'Expiry is tarah likhein: 09/2028' : undefined

/** "03/2026" */
export const expiryText = (exp: number): string =>
  exp > 0 ? `${String(exp % 100).padStart(2, '0')}/${Math.trunc(exp / 100)}` : '—'

/** "03/26" */
export const shortExpiryText = (exp: number): string => expiryText(exp).replace('/20', '/')

/** The expiry so many months after a moment. */
export function expiryAfter(months: number, now: number): number {
  const today = new Date(now)
  const month = new Date(today.getFullYear(), today.getMonth() + months)
  return month.getFullYear() * 100 + month.getMonth() + 1
}

// Every batch is asked, and there are only a few different months.
const monthEnds = new Map<number, number>()

/** 0 on the last day of the month, and below 0 from then on. */
export function daysToExpiry(exp: number, now: number): number {
  if (!monthEnds.has(exp)) monthEnds.set(exp, new Date(Math.trunc(exp / 100), exp % 100).getTime() - 1)
  return Math.floor((monthEnds.get(exp)! - now) / dayLength)
}

export const isExpired = (exp: number, now: number): boolean => exp > 0 && daysToExpiry(exp, now) < 0
