import { useEffect, useState } from 'react'
import { dayKey, formatDate } from '#core/formats/dates.ts'

export const minute = 60_000

export const timeText = (at: number): string => formatDate(at, 'h:mm a')
export const dayText = (at: number): string => formatDate(at, 'd MMM yyyy')

/** The time of day, with the date when it is not today's. */
export const momentText = (at: number): string =>
  dayKey(at) === dayKey(Date.now()) ? timeText(at) : `${dayText(at)} ${timeText(at)}`

/** "12:05" for twelve minutes and five seconds. */
export function clockText(milliseconds: number): string {
  const seconds = Math.max(Math.floor(milliseconds / 1000), 0)
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}

export function timeSince(at: number, now = Date.now()): string {
  const minutes = Math.floor((now - at) / minute)
  if (minutes < 1) return 'abhi'
  return minutes < 60 ? `${minutes} min pehle` : `${Math.floor(minutes / 60)} ghante pehle`
}

/** The present time. The component draws again at this interval, for what changes by the clock alone. */
export function useNow(interval: number): number {
  const [, setTicks] = useState(0)
  useEffect(() => {
    const timer = setInterval(() => setTicks((ticks) => ticks + 1), interval)
    return () => clearInterval(timer)
  }, [interval])
  return Date.now()
}
