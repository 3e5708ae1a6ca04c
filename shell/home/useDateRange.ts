import { useMemo, useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { rangeNow } from '#kit/formats/periodRange.ts'
import { useToday } from './useToday.ts'

/** The range that a page shows and its user picks. On a page left open overnight "this month" is still this month. */
export function useDateRange(first: () => DateRange): [range: DateRange, pick: (range: DateRange) => void] {
  const today = useToday()
  const [{ picked, day }, setPicked] = useState(() => ({ picked: first(), day: Date.now() }))
  const range = useMemo(() => rangeNow(picked, day, today.start), [picked, day, today])
  return [range, (picked) => setPicked({ picked, day: Date.now() })]
}
