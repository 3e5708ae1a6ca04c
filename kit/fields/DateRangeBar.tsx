import type { ReactNode } from 'react'
import { type DateRange, dayKey, dayStart } from '../../core/formats/dates.ts'
import type { Choice } from '../buttons/Chips.tsx'
import { Chips } from '../buttons/Chips.tsx'
import { type Period, periodRange } from '../formats/periodRange.ts'
import { DateField } from './DateField.tsx'
import css from './DateRangeBar.module.css'

interface Props {
  /** a start of 0 has no lower limit */
  value: DateRange
  onChange: (range: DateRange) => void
  from?: string
  to?: string
  periods?: Choice<Period>[]
  /** further filters in the same line */
  children?: ReactNode
}

const usual: Choice<Period>[] = [
  { value: 'today', label: 'Aaj' },
  { value: 'month', label: 'Is Mahine' },
  { value: 'all', label: 'Sab' },
]

/** From and to for a list, with the periods asked for most. */
export function DateRangeBar({ value, onChange, from = 'Se din', to = 'Se tak', periods = usual, children }: Props) {
  const range = (period: Period) => (period === 'all' ? { start: 0, end: periodRange('all').end } : periodRange(period))
  const chosen = periods.find((period) => {
    const { start, end } = range(period.value)
    return start === Math.max(0, value.start) && (start === 0 || end === value.end)
  })
  return (
    <div className={css.bar}>
      <div className={css.day}>
        <DateField
          label={from}
          value={dayKey(value.start)}
          onChange={(day) => onChange({ ...value, start: dayStart(day) })}
        />
      </div>
      <div className={css.day}>
        <DateField label={to} value={dayKey(value.end)} onChange={(day) => onChange({ ...value, end: endOf(day) })} />
      </div>
      <Chips
        label={`${from} / ${to}`}
        choices={periods as Choice<Period | undefined>[]}
        value={chosen?.value}
        onChange={(period) => period && onChange(range(period))}
      />
      {children}
    </div>
  )
}

const endOf = (day: string) => periodRange('today', dayStart(day)).end
