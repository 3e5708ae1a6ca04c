import type { DateRange } from '#core/formats/dates.ts'
import { say } from '#core/formats/say.ts'
import { Chip } from '../buttons/Chip.tsx'
import { Chips } from '../buttons/Chips.tsx'
import { rangeText } from '../formats/dateText.ts'
import { periodChoices } from '../formats/periodRange.ts'
import { openForm } from '../overlays/openForm.tsx'
import { DateRangeBar, type PeriodChoice, rangeOf, usualPeriods } from './DateRangeBar.tsx'

/** The part of a khata that is shown and handed out. */
export interface ChosenPeriod {
  /** none for everything */
  days?: DateRange
  /** none when the days were chosen one by one */
  period?: PeriodChoice
}

/** What a khata begins with. */
export const wholeTime: ChosenPeriod = { period: periodChoices('all')[0] }

interface Props {
  value: ChosenPeriod
  onChange: (chosen: ChosenPeriod) => void
  periods?: readonly PeriodChoice[]
}

/** The periods of a khata in one line. The last chip asks for any two days. */
export function PeriodChips({ value: { days, period }, onChange, periods = usualPeriods }: Props) {
  const choose = (name?: string) => {
    const period = periods.find(({ value }) => value === name)
    if (period) onChange({ period, days: period.value === 'all' ? undefined : rangeOf(period) })
  }
  const ask = async () => {
    const chosen = await openForm<DateRange>({
      title: say('From which day to which?', 'Kab se kab tak?'),
      width: 420,
      saveLabel: say('Show', 'Dikhayein'),
      values: days ?? { start: 0, end: rangeOf(periods[0]).end },
      fields: ({ values, set }) => <DateRangeBar value={values} onChange={set} periods={[]} />,
      save: () => undefined,
    })
    if (chosen) onChange({ days: chosen })
  }
  return (
    <Chips<string | undefined> label="Period" choices={periods} value={period?.value} onChange={choose} oneLine>
      <Chip
        icon="calendar"
        label={days && !period ? rangeText(days) : say('Choose days', 'Tareekh chunein')}
        selected={!period}
        onPress={ask}
      />
    </Chips>
  )
}
