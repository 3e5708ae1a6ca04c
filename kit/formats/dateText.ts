import { formatDate } from '../../core/records/formatDate.ts'
import { currentTheme } from '../theme/currentTheme.ts'

const none = '—'

/** The day of a moment in the form of the shop's kind; "—" for none. */
export function dateText(at: number): string {
  return at > 0 ? formatDate(at, currentTheme().dates.day) : none
}

export function dateTimeText(at: number): string {
  return at > 0 ? formatDate(at, currentTheme().dates.dayTime) : none
}

/** Day and month only, for rows and chips. */
export function shortDate(at: number): string {
  return at > 0 ? formatDate(at, currentTheme().dates.short) : none
}
