import type { ComponentProps } from 'react'
import { DateField } from '#kit/fields/DateField.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { todayText } from './dates.ts'

/** Until a day is picked it is today's, also in a form that has stayed open over night: its operation takes an empty one so. */
export function EntryDayField({ value, ...field }: ComponentProps<typeof DateField<string>>) {
  useToday()
  return <DateField {...field} value={value || todayText()} />
}
