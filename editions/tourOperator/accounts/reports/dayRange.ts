import { displayDate, todayText } from '../../access/dates.ts'

/** Two days as "yyyy-MM-dd"; both belong to the range, and an empty one is no bound. */
export interface DayRange {
  from: string
  to: string
}

export const isInRange = ({ from, to }: DayRange, date: string): boolean =>
  date >= from && (to === '' || date.slice(0, 10) <= to)

export const thisMonth = (today = todayText()): DayRange => ({ from: `${today.slice(0, 7)}-01`, to: today })

export const periodText = ({ from, to }: DayRange, between: string): string =>
  `${displayDate(from) || 'Shuru'} ${between} ${displayDate(to) || 'Aakhir'}`
