import { dayKey, dayStart, formatDate } from '#core/formats/dates.ts'

// The agency stores days as "yyyy-MM-dd" and moments as "yyyy-MM-dd HH:mm:ss". These functions take both.

const dayLength = 24 * 60 * 60 * 1000

export const todayText = (): string => dayKey(Date.now())

/** A text that is no date is shown as it is stored. */
function shownAs(pattern: string, date: string): string {
  const at = dayStart(date.slice(0, 10))
  return at ? formatDate(at, pattern) : date
}

/** "26-12-2026" */
export const displayDate = (date: string): string => shownAs('dd-MM-yyyy', date)

/** "26-12-2026 14:05"; a day without a time stays one. */
export const displayMoment = (moment: string): string => `${displayDate(moment)} ${moment.slice(11, 16)}`.trimEnd()

/** "26-12-26", for the cells of lists; "—" for none. */
export const formatListDate = (date: string): string => shownAs('dd-MM-yy', date) || '—'

/** "12/26/26", as hotel vouchers print it; empty for a text that is no date. */
export const monthFirstDate = (date: string): string => (dayStart(date.slice(0, 10)) ? shownAs('MM/dd/yy', date) : '')

/** "Dec 2026" for "2026-12". */
export const monthLabel = (month: string): string =>
  dayStart(`${month}-01`) ? shownAs('MMM yyyy', `${month}-01`) : month

/** Whole days from the date to today: negative for a day to come, undefined for a text that is no date. */
export function daysSince(date: string, today = todayText()): number | undefined {
  const at = dayStart(date.slice(0, 10))
  // rounded, because a day on which the clocks change is an hour longer or shorter
  return at ? Math.round((dayStart(today) - at) / dayLength) : undefined
}

/** The day so many days later; empty for a text that is no date. */
export function addDays(date: string, days: number): string {
  const at = dayStart(date.slice(0, 10))
  // from noon, because a day on which the clocks change is an hour longer or shorter
  return at ? dayKey(at + (days + 0.5) * dayLength) : ''
}
