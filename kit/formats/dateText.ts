import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { currentTheme } from '../theme/currentTheme.ts'

const none = '—'

/** The day of a moment in the form of the shop's kind; "—" for none. */
export function dateText(at: number): string {
  return at ? formatDate(at, currentTheme().dates.day) : none
}

/** The first and last day of a range that is no named period. */
export const rangeText = ({ start, end }: DateRange): string =>
  `${start > 0 ? dateText(start) : '…'} – ${Number.isFinite(end) ? dateText(end) : '…'}`

export function dateTimeText(at: number): string {
  return at > 0 ? formatDate(at, currentTheme().dates.dayTime) : none
}

/** Day and month, for rows and chips; with the year where it is not this one. */
export function shortDate(at: number): string {
  if (at <= 0) return none
  const isThisYear = new Date(at).getFullYear() === new Date().getFullYear()
  return formatDate(at, currentTheme().dates.short + (isThisYear ? '' : ' yyyy'))
}
