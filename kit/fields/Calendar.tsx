import '@mantine/dates/styles.layer.css'
import { DatePicker } from '@mantine/dates'

interface Props {
  /** days are `yyyy-MM-dd`; empty for none */
  value: string
  first: string
  last: string
  onPick: (day: string) => void
}

/** The month to pick a day from. Loaded when it is first needed. */
export default function Calendar({ value, first, last, onPick }: Props) {
  return (
    <DatePicker
      value={value || null}
      defaultDate={value || undefined}
      minDate={first}
      maxDate={last}
      firstDayOfWeek={1}
      weekendDays={[]}
      highlightToday
      onChange={(day) => onPick(day ?? value)}
    />
  )
}
