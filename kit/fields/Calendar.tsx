import '@mantine/core/styles/UnstyledButton.layer.css'
import '@mantine/dates/styles.layer.css'
import { DatePicker } from '@mantine/dates'
import { useEffect, useRef } from 'react'
import { dayKey } from '#core/formats/dates.ts'

interface Props {
  /** days are `yyyy-MM-dd`; empty for none */
  value: string
  first: string
  last: string
  onPick: (day: string) => void
}

const buttonNames = {
  previousMonth: 'Pichla mahina',
  nextMonth: 'Agla mahina',
  previousYear: 'Pichla saal',
  nextYear: 'Agla saal',
  previousDecade: 'Pichle das saal',
  nextDecade: 'Agle das saal',
}

/** The month to pick a day from. Loaded when it is first needed. */
export function Calendar({ value, first, last, onPick }: Props) {
  const box = useRef<HTMLDivElement>(null)
  const day = value || dayKey(Date.now())
  // the popover looks for something to focus before the calendar has loaded
  useEffect(() => box.current?.querySelector<HTMLElement>('[data-autofocus]')?.focus(), [])
  return (
    <DatePicker
      ref={box}
      getDayProps={(date) => (date === day ? { 'data-autofocus': true } : {})}
      value={value || null}
      defaultDate={value || undefined}
      minDate={first}
      maxDate={last}
      firstDayOfWeek={1}
      weekendDays={[]}
      highlightToday
      ariaLabels={buttonNames}
      styles={{ weekday: { color: 'var(--muted)' } }}
      onChange={(day) => onPick(day ?? value)}
    />
  )
}
