import { type ReactNode, useMemo, useState } from 'react'
import { type DateRange, formatDate } from '#core/formats/dates.ts'
import { DateRangeBar, type PeriodChoice, rangeOf } from '#kit/fields/DateRangeBar.tsx'
import { mainShellPeriods, periodName } from '#kit/formats/periodRange.ts'
import { useToday } from '#shell/home/useToday.ts'

export const reportPeriods: readonly PeriodChoice[] = mainShellPeriods

export interface ReportPeriod extends DateRange {
  /** "This Month", or the two dates */
  name: string
  /** `value` of its chip; none for dates that the user picked */
  preset?: string
  choose: (range: DateRange, preset?: PeriodChoice) => void
  /** what its bar offers */
  choices: readonly PeriodChoice[]
}

/**
 * The period of a report, which begins with a preset's `value` or with dates. It stays the same object until the user
 * changes it, or a preset moves on at midnight.
 */
export function usePeriod(start: string | DateRange, choices = reportPeriods): ReportPeriod {
  const [picked, setPicked] = useState<string | DateRange>(start)
  const today = useToday()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a preset's range depends on the day
  return useMemo(() => {
    const choose: ReportPeriod['choose'] = (range, preset) => setPicked(preset?.value ?? range)
    if (typeof picked === 'object')
      return { start: picked.start, end: picked.end, name: rangeName(picked), choose, choices }
    const preset = choices.find(({ value }) => value === picked) ?? choices[0]
    return { ...rangeOf(preset), name: periodName(preset.value, preset.label), preset: preset.value, choose, choices }
  }, [picked, choices, today])
}

function rangeName({ start, end }: DateRange): string {
  const isThisYear = [start, end].every((at) => new Date(at).getFullYear() === new Date().getFullYear())
  const day = (at: number) => formatDate(at, isThisYear ? 'dd MMM' : 'dd MMM yyyy')
  return start > 0 ? `${day(start)} - ${day(end)}` : `${day(end)} tak`
}

interface Props {
  period: ReportPeriod
  /** further choices in the same line */
  children?: ReactNode
}

export function PeriodBar({ period, children }: Props) {
  return (
    <DateRangeBar value={period} onChange={period.choose} periods={period.choices} selected={period.preset}>
      {children}
    </DateRangeBar>
  )
}
