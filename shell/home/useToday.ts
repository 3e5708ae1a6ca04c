import { useEffect, useState } from 'react'
import type { Range } from '../../core/records/Range.ts'
import { periodRange } from '../../kit/formats/periodRange.ts'

/** Today from midnight to midnight. A page left open over night goes on to the new day. */
export function useToday(): Range {
  const [today, setToday] = useState(() => periodRange('today'))
  useEffect(() => {
    const next = setTimeout(() => setToday(periodRange('today')), today.end + 1 - Date.now())
    return () => clearTimeout(next)
  }, [today])
  return today
}
