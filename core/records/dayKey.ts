import { formatDate } from './formatDate.ts'

/** A day as `yyyy-MM-dd`, the form in which days are stored and sorted; empty for none. */
export function dayKey(at: number): string {
  return at > 0 ? formatDate(at, 'yyyy-MM-dd') : ''
}

/** The first moment of such a day, here; 0 for an empty or impossible one. */
export function dayStart(key: string): number {
  const [, year, month, day] = key.match(/^(\d{4})-(\d\d)-(\d\d)$/) ?? []
  if (!year) return 0
  const start = new Date(Number(year), Number(month) - 1, Number(day)).getTime()
  return dayKey(start) === key ? start : 0
}
