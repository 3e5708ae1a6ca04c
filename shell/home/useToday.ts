import { useEffect, useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { periodRange } from '#kit/formats/periodRange.ts'

/**
 * Today from midnight to midnight. A page left open over night goes on to the new day. It looks at the clock every half a
 * minute and when it is seen again: a computer that slept, or whose clock was corrected, calls no timer at midnight.
 */
export function useToday(): DateRange {
  const [today, setToday] = useState(() => periodRange('today'))
  useEffect(() => {
    const look = () => setToday((known) => (known.start === periodRange('today').start ? known : periodRange('today')))
    // a page that was hidden since yesterday is shown again
    look()
    const timer = setInterval(look, 30_000)
    document.addEventListener('visibilitychange', look)
    window.addEventListener('focus', look)
    return () => {
      clearInterval(timer)
      document.removeEventListener('visibilitychange', look)
      window.removeEventListener('focus', look)
    }
  }, [])
  return today
}
