import type { DateRange } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import type { Choice } from '../buttons/Chips.tsx'

/** The periods of lists and reports. */
export type Period = 'today' | 'yesterday' | 'week' | 'month' | 'year' | 'all'

const chips: Record<Period, Parameters<typeof say>> = {
  today: ['Today', 'Aaj'],
  yesterday: ['Yesterday', 'Kal'],
  week: ['Week', 'Hafta'],
  month: ['Month', 'Mahina'],
  year: ['Year', 'Saal'],
  all: ['All', 'Sab'],
}

const names: Record<string, Parameters<typeof say>> = {
  ...chips,
  week: ['Last 7 days', 'Pichle 7 din'],
  month: ['This month', 'Is mahine'],
  year: ['This year', 'Is saal'],
  all: ['All time', 'Ab tak'],
}

/** The same words for the same periods on every page. */
export const periodChoices = (...periods: Period[]): Choice<Period>[] =>
  periods.map((value) => ({
    value,
    // read when it is drawn, in the page's language
    get label() {
      return say(...chips[value])
    },
  }))

/** The same periods in the words of the main shell. */
export const mainShellPeriods: readonly Choice<Period>[] = [
  { value: 'today', label: 'Today' },
  { value: 'yesterday', label: 'Yesterday' },
  { value: 'week', label: 'Last 7 Days' },
  { value: 'month', label: 'This Month' },
  { value: 'all', label: 'All Time' },
]

/** As it stands in a heading, on a paper, or before "ki sale". A page's own words for a period stay. */
export function periodName(value: string, label?: string): string {
  const isUsual = Object.hasOwn(names, value) && (!label || label === say(...chips[value as Period]))
  return isUsual ? say(...names[value]) : (label ?? value)
}

const firstDay = new Date(2000, 0, 1).getTime()

const isSame = (a: DateRange, b: DateRange) => a.start === b.start && a.end === b.end

/** A range that was picked on `day`, as it is now: what was "this month" then goes on, and picked dates stay. */
export function rangeNow(picked: DateRange, day: number, now = Date.now()): DateRange {
  const today = periodRange('today', now)
  if (periodRange('today', day).start === today.start) return picked
  if (picked.start === 0 && picked.end === periodRange('today', day).end) return { start: 0, end: today.end }
  const period = (['today', 'yesterday', 'week', 'month', 'year', 'all'] as const).find((period) =>
    isSame(periodRange(period, day), picked),
  )
  return period ? periodRange(period, now) : picked
}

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
