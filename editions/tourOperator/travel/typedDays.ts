import { dayKey } from '#core/formats/dates.ts'
import { typedDay } from '#editions/shared/airTickets/airTickets.ts'

// A day as a form of typed days holds it, "05/03/2031", and as it is stored, "2031-03-05".

export const dayForTyping = (stored = ''): string => stored.split('-').reverse().join('/')

/** Empty for a text that is no day. */
export const storedDay = (typed: string): string => dayKey(typedDay(typed) ?? 0)

/** What a form says of typed texts that are no days. */
export function dayProblem(typed: readonly string[]): string | undefined {
  const wrong = typed.find((day) => typedDay(day) === undefined)
  return wrong && `"${wrong}" tareekh nahi — dd/mm/yyyy likhein.`
}
