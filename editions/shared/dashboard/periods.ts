import type { DateRange } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { type Period, periodChoices, periodName, periodRange } from '#kit/formats/periodRange.ts'

/** The periods of dashboards, lists and reports; `periodRange` gives their ranges. */
export const bookPeriods = periodChoices('today', 'week', 'month', 'year', 'all')

/** "Hafta", as on its chip: a dashboard says "Hafta ki sale". */
export const periodLabel = (period: Period): string =>
  period === 'all' ? periodName(period) : (bookPeriods.find(({ value }) => value === period)?.label ?? '')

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
