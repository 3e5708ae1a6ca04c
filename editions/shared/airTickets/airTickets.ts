import { dayKey, dayStart } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { moneyIn, numberFieldText, plainDigits } from '#kit/formats/typedNumber.ts'
import { dayLength } from '../ledger/ledger.ts'

// What every seller of air tickets works out the same way. Records, postings and texts are each kind's own.

/** Base fare, taxes and other charges of the cost; base fare, taxes and service fee of the sale; the discount. */
export const farePartKeys = ['cBase', 'cTax', 'cOther', 'sBase', 'sTax', 'sFee', 'disc'] as const

export type FareParts<T = number> = Record<(typeof farePartKeys)[number], T>

export const mapFareParts = <T>(partOf: (key: keyof FareParts) => T) =>
  Object.fromEntries(farePartKeys.map((key) => [key, partOf(key)])) as FareParts<T>

/** The parts as they were typed; an empty one is 0. */
export const typedFareParts = (typed: FareParts<string>): FareParts => mapFareParts((key) => moneyIn(typed[key]))

export const fareTotals = (parts: FareParts): { cost: number; sale: number } => ({
  cost: roundMoney(parts.cBase + parts.cTax + parts.cOther),
  sale: roundMoney(parts.sBase + parts.sTax + parts.sFee - parts.disc),
})

/**
 * The price of a ticket for several as it stands in its field, once the passengers' own amounts have changed. As long as these
 * make it, it follows them, and who has none travels free. One that was typed for all of them stays.
 */
export function priceOfPassengers(typed: string, before: readonly string[], after: readonly string[]): string {
  const [sum, next] = [before, after].map((amounts) => roundMoney(sumOf(amounts, moneyIn)))
  const isTheirs = sum === moneyIn(typed) || (sum > 0 && before.every((amount) => amount !== ''))
  if (!isTheirs || (next === 0 && after.length < before.length)) return typed
  // a typed 0 says that the ticket is free
  return next === moneyIn(typed) ? typed : numberFieldText(next)
}

/** Who owes whom, given a ticket's price, its credit note, and the buyer's money that the agency holds for it. */
export function ticketMoney({ sale, credit, held }: Record<'sale' | 'credit' | 'held', number>) {
  const open = roundMoney(sale - credit - held)
  return { owes: Math.max(0, open), refundDue: Math.max(0, -open) }
}

/** Whether a passport ends within so many days after the start of a day, or has ended. An expiry of 0 is unknown. */
export const passportExpiresSoon = (expiry: number, day: number, days: number): boolean =>
  expiry !== 0 && expiry <= dayStart(dayKey(day)) + days * dayLength

/** False for an added flight that has only what was proposed: it starts where the one before it lands. */
export const isTypedFlight = <F extends { from: string }>({ from: _, ...typed }: F, at: number): boolean =>
  at === 0 || Object.values(typed).some(Boolean)

/** The places of a journey in their order: where it starts, then where each flight lands. */
export const routeStops = (segments: readonly { from: string; to: string }[]): string[] =>
  [segments[0]?.from, ...segments.map(({ to }) => to)].filter(Boolean)

const months = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']

/**
 * A day as it is copied from a passport, the day first: "5/3/1990", "05031990", "05 MAR 1990", or as programs write it:
 * "1990-03-05". Gives its first moment, 0 for an empty text, and nothing for one that is no day.
 */
export function typedDay(text: string): number | undefined {
  const typed = plainDigits(text)
    .trim()
    .toLowerCase()
    .replace(/^(\d{4})-(\d\d)-(\d\d)$/, '$3-$2-$1')
  if (typed === '') return 0
  const [, day, month, year] =
    /^(\d\d)(\d\d)(\d{4})$/.exec(typed) ??
    /^(\d\d?)[ ./-](\d\d?)[ ./-](\d{4})$/.exec(typed) ??
    /^(\d\d?)[ ./-]?([a-z]{3})[a-z]*[ ./-]?(\d{4})$/.exec(typed) ??
    []
  const monthIndex = /\d/.test(month) ? Number(month) - 1 : months.indexOf(month)
  const date = new Date(Number(year), monthIndex, Number(day))
  const isReal = date.getMonth() === monthIndex && date.getDate() === Number(day) && date.getFullYear() >= 1900
  // 1 January 1970 in UTC is the moment 0, which means "none".
  return isReal ? date.getTime() || 1 : undefined
}
