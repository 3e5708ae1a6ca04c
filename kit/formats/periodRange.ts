import type { DateRange } from '#core/formats/dates.ts'

/** The periods of lists and reports. */
export type Period = 'today' | 'yesterday' | 'week' | 'month' | 'year' | 'all'

const firstDay = new Date(2000, 0, 1).getTime()

/** A period as a range of local time, to the end of today. "week" is today and the six days before it. */
export function periodRange(period: Period, now = Date.now()): DateRange {
  const today = new Date(now)
  const [year, month, day] = [today.getFullYear(), today.getMonth(), today.getDate()]
  // by the calendar, not by 24 hours: a day may be shorter where clocks change
  const midnight = (daysBack: number) => new Date(year, month, day - daysBack).getTime()
  const starts: Record<Period, number> = {
    today: midnight(0),
    yesterday: midnight(1),
    week: midnight(6),
    month: new Date(year, month, 1).getTime(),
    year: new Date(year, 0, 1).getTime(),
    all: firstDay,
  }
  return { start: starts[period], end: midnight(period === 'yesterday' ? 0 : -1) - 1 }
}
