/** A stretch of time in milliseconds; both ends belong to it. */
export interface DateRange {
  start: number
  end: number
}

/** Up to the last moment that a `Date` can name. */
export const allTime: DateRange = { start: 0, end: 8.64e15 }

export const isWithin = ({ start, end }: DateRange, at: number): boolean => at >= start && at <= end

/** A day as `yyyy-MM-dd`, the form in which days are stored and sorted; empty for 0, which means none. */
export function dayKey(at: number): string {
  return at && Number.isFinite(at) ? formatDate(at, 'yyyy-MM-dd') : ''
}

/** The first moment of such a day, here: below 0 before 1970, and 0 for an empty or impossible one. */
export function dayStart(key: string): number {
  const [, year, month, day] = key.match(/^(\d{4})-(\d\d)-(\d\d)$/) ?? []
  if (!year) return 0
  // 1 January 1970 in UTC would be the moment 0.
  const start = new Date(Number(year), Number(month) - 1, Number(day)).getTime() || 1
  return dayKey(start) === key ? start : 0
}

/** The given hour of a day so many days after the moment; counted by the calendar, since clocks may change. */
export function daysLaterAt(at: number, days: number, hour: number): number {
  const day = new Date(at)
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() + days, hour).getTime()
}

export const monthNames = 'January February March April May June July August September October November December'.split(
  ' ',
)
const token = /yyyy|yy|MMMM|MMM|MM|M|dd|d|HH|H|hh|h|mm|ss|a/g

/** A moment (milliseconds) in local time by a pattern such as `dd/MM/yyyy, hh:mm a`. */
export function formatDate(at: number, pattern: string): string {
  const date = new Date(at)
  const two = (value: number) => String(value).padStart(2, '0')
  const hour12 = date.getHours() % 12 || 12
  const parts: Record<string, () => string | number> = {
    yyyy: () => String(date.getFullYear()).padStart(4, '0'),
    yy: () => two(date.getFullYear() % 100),
    MMMM: () => monthNames[date.getMonth()]!,
    MMM: () => monthNames[date.getMonth()]!.slice(0, 3),
    MM: () => two(date.getMonth() + 1),
    M: () => date.getMonth() + 1,
    dd: () => two(date.getDate()),
    d: () => date.getDate(),
    HH: () => two(date.getHours()),
    H: () => date.getHours(),
    hh: () => two(hour12),
    h: () => hour12,
    mm: () => two(date.getMinutes()),
    ss: () => two(date.getSeconds()),
    a: () => (date.getHours() < 12 ? 'AM' : 'PM'),
  }
  return pattern.replace(token, (name) => String(parts[name]!()))
}
