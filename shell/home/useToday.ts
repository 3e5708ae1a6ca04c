import { useEffect, useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { periodRange } from '#kit/formats/periodRange.ts'

/** Today from midnight to midnight. A page left open over night goes on to the new day. */
export function useToday(): DateRange {
  const [today, setToday] = useState(() => periodRange('today'))
  useEffect(() => {
    const next = setTimeout(() => setToday(periodRange('today')), today.end + 1 - Date.now())
    return () => clearTimeout(next)
  }, [today])
  return today
}
