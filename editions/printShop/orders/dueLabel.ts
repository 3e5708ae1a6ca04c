import { formatDate } from '#core/formats/dates.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { dateText, dateTimeText, shortDate } from '#kit/formats/dateText.ts'
import { hasTime, type PrintOrder } from './order.ts'

/** When a job is promised, in a few words: "Kal 6:30 PM", "3 din late". */
export function dueLabel(due: number, now = Date.now()): string {
  if (due <= 0) return '—'
  const midnight = (at: number) => new Date(at).setHours(0, 0, 0, 0)
  // rounded, because a day may be an hour longer or shorter where clocks change
  const days = Math.round((midnight(due) - midnight(now)) / dayLength)
  if (days < 0) return days === -1 ? 'Kal tha' : `${-days} din late`
  const time = hasTime(due) ? ` ${formatDate(due, 'h:mm a').replace(':00', '')}` : ''
  return (['Aaj', 'Kal'][days] ?? shortDate(due)) + time
}

/** The day and hour of delivery as papers and tables write it; empty for none. */
export function dueMomentText(due: number): string {
  if (due <= 0) return ''
  return hasTime(due) ? dateTimeText(due) : dateText(due)
}

/** What is promised first comes first; jobs without a promise come last. */
export const byDelivery = (jobs: readonly PrintOrder[]): PrintOrder[] =>
  jobs.toSorted((a, b) => (a.due || Number.MAX_VALUE) - (b.due || Number.MAX_VALUE) || a.no - b.no)
