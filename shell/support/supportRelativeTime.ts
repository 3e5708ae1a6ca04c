import { formatDate } from '../../core/formats/dates.ts'

/** How long ago, as one says it; empty for no time. */
export function supportRelativeTime(at: number, now = Date.now()): string {
  if (at <= 0) return ''
  const minutes = Math.trunc((now - at) / 60_000)
  if (minutes < 1) return 'abhi'
  if (minutes < 60) return `${minutes} min pehle`
  const day = (time: number) => new Date(time).toDateString()
  return day(at) === day(now) ? `Aaj ${formatDate(at, 'h:mm a')}` : formatDate(at, 'd MMM, h:mm a')
}
