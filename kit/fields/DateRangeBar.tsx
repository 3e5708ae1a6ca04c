import type { ReactNode } from 'react'
import { type DateRange, dayKey, dayStart } from '#core/formats/dates.ts'
import { Chips, type Choice } from '../buttons/Chips.tsx'
import { type Period, periodChoices, periodRange } from '../formats/periodRange.ts'
import { say } from '../texts/say.ts'
import { useLook } from '../theme/KitProvider.tsx'
import { DateField } from './DateField.tsx'
import css from './DateRangeBar.module.css'

/** A row of a table of periods: a standard period with its label, or any other that gives its own range. */
export type PeriodChoice = Choice<Period> | (Choice<string> & { range: () => DateRange })

export const usualPeriods: readonly PeriodChoice[] = [
  ...periodChoices('today'),
  {
    value: 'month',
    get label() {
      return say('This Month', 'Is Mahine')
    },
  },
  ...periodChoices('all'),
]

export function rangeOf(period: PeriodChoice): DateRange {
  if ('range' in period) return period.range()
  const range = periodRange(period.value)
  return period.value === 'all' ? { ...range, start: 0 } : range
}

interface Props {
  /** a start of 0 has no lower limit, an infinite end no upper one */
  value: DateRange
  /** also gets the period when its chip was pressed */
  onChange: (range: DateRange, period?: PeriodChoice) => void
  from?: string
  to?: string
  periods?: readonly PeriodChoice[]
  /** the period to mark; by default the first whose range is `value` */
  selected?: string
  /** leaves out the two date fields */
  chipsOnly?: boolean
  /** further filters in the same line */
  children?: ReactNode
}

/** The first and last day of a list, and chips for the most common periods. */
export function DateRangeBar(props: Props) {
  const [first, last] = useLook().dates.range ?? ['Kab se', 'Kab tak']
  const {
    value,
    onChange,
    from = say('From date', first),
    to = say('To date', last),
    periods = usualPeriods,
    chipsOnly,
    children,
  } = props
  const isCurrent = (period: PeriodChoice) => {
    const { start, end } = rangeOf(period)
    return start === Math.max(0, value.start) && (start === 0 || end === value.end)
  }
  const choose = (name?: string) => {
    const period = periods.find((period) => period.value === name)
    if (period) onChange(rangeOf(period), period)
  }
  return (
    <div className={css.bar}>
      {!chipsOnly && (
        <>
          <div className={css.day}>
            <DateField
              label={from}
              value={dayKey(value.start)}
              onChange={(day) => onChange({ start: dayStart(day), end: Math.max(value.end, endOf(day)) })}
            />
          </div>
          <div className={css.day}>
            <DateField
              label={to}
              value={Number.isFinite(value.end) ? dayKey(value.end) : ''}
              onChange={(day) => onChange({ start: Math.min(value.start, dayStart(day)), end: endOf(day) })}
            />
          </div>
        </>
      )}
      {periods.length > 0 && (
        <Chips<string | undefined>
          label={`${from} / ${to}`}
          choices={periods}
          value={props.selected ?? periods.find(isCurrent)?.value}
          onChange={choose}
          oneLine
        />
      )}
      {children}
    </div>
  )
}

const endOf = (day: string) => periodRange('today', dayStart(day)).end
