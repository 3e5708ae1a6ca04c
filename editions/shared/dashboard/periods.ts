import type { DateRange } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'

/** The periods of dashboards, lists and reports; `periodRange` gives their ranges. */
export const periodChoices: Choice<Period>[] = [
  { value: 'today', label: 'Aaj' },
  { value: 'week', label: 'Hafta' },
  { value: 'month', label: 'Mahina' },
  { value: 'year', label: 'Saal' },
  { value: 'all', label: 'Sab' },
]

const inTexts: Record<Period, string> = {
  today: 'Aaj',
  yesterday: 'Kal',
  week: 'Hafte',
  month: 'Mahine',
  year: 'Saal',
  all: 'Ab tak',
}

/** The period as it stands before "ki sale" or "ka hisaab". */
export const periodLabel = (period: Period): string => inTexts[period]

const weekdays = ['Itwar', 'Pir', 'Mangal', 'Budh', 'Jumerat', 'Jumma', 'Hafta']

/** The last seven days, oldest first. */
export function sevenDays(now = Date.now()): (DateRange & { label: string })[] {
  const today = new Date(now)
  return [6, 5, 4, 3, 2, 1, 0].map((back) => {
    const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() - back)
    return { ...periodRange('today', day.getTime()), label: back === 0 ? 'Aaj' : weekdays[day.getDay()] }
  })
}

/** "+12%" or "-5%"; no change is told from nothing. */
export function changeText(amount: number, before: number): string {
  const percent = amountText(before > 0 ? ((amount - before) / before) * 100 : 0)
  return `${percent.startsWith('-') ? '' : '+'}${percent}%`
}

export const marginText = (profit: number, sale: number, withoutSale = '0'): string =>
  `margin ${sale > 0 ? amountText((profit / sale) * 100, 1) : withoutSale}%`
