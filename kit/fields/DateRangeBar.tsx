import { type ReactNode, useState } from 'react'
import { type DateRange, dayKey, dayStart } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { Button } from '../buttons/Button.tsx'
import { Chips, type Choice } from '../buttons/Chips.tsx'
import { type Period, periodChoices, periodRange } from '../formats/periodRange.ts'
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

export interface RangeWords {
  from?: string
  to?: string
  /** the two dates count once the button of this name is pressed */
  button?: string
}

interface Props extends RangeWords {
  /** a start of 0 has no lower limit, an infinite end no upper one */
  value: DateRange
  /** also gets the period when its chip was pressed */
  onChange: (range: DateRange, period?: PeriodChoice) => void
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
    button,
    periods = usualPeriods,
    chipsOnly,
    children,
  } = props
  const [typed, setTyped] = useState<DateRange>()
  const days = typed ?? value
  const setDays = button ? setTyped : onChange
  const isCurrent = (period: PeriodChoice) => {
    const { start, end } = rangeOf(period)
    return start === Math.max(0, value.start) && (start === 0 || end === value.end)
  }
  const choose = (name?: string) => {
    const period = periods.find((period) => period.value === name)
    setTyped(undefined)
    if (period) onChange(rangeOf(period), period)
  }
  return (
    <div className={css.bar}>
      {!chipsOnly && (
        <>
          <div className={css.day}>
            <DateField
              label={from}
              value={dayKey(days.start)}
              onChange={(day) => setDays({ start: dayStart(day), end: Math.max(days.end, endOf(day)) })}
            />
          </div>
          <div className={css.day}>
            <DateField
              label={to}
              value={Number.isFinite(days.end) ? dayKey(days.end) : ''}
              onChange={(day) => setDays({ start: Math.min(days.start, dayStart(day)), end: endOf(day) })}
            />
          </div>
        </>
      )}
      {button && <Button label={button} onPress={() => onChange(days)} />}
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
