import { type DateRange, daysLaterAt, formatDate, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { periodChoices, sevenDays } from '#editions/shared/dashboard/periods.ts'
import type { Bar } from '#kit/charts/BarChart.tsx'
import type { PeriodChoice } from '#kit/fields/DateRangeBar.tsx'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import { materialCategories } from '../expenses/expense.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { orderCost, orderSqFt, orders, orderTax, orderTotal, type PrintOrder, sumOfWork } from '../orders/order.ts'
import { totalAmount } from './recordCells.ts'

/** Dashboard and reports have no period over all time. */
export const datedPeriods = periodChoices.filter(({ value }) => value !== 'all')

export const dashboardLabels: Record<Period, string> = {
  today: 'Aaj',
  yesterday: 'Kal',
  week: 'Pichle 7 din',
  month: 'Is mahine',
  year: 'Is saal',
  all: 'Sab',
}

/** The period chips of the lists. They have no end, so that a record dated ahead is listed too. */
const listPeriods: PeriodChoice[] = periodChoices.map(({ value }) => ({
  value,
  label: dashboardLabels[value],
  range: () => ({ start: value === 'all' ? 0 : periodRange(value).start, end: Number.POSITIVE_INFINITY }),
}))

/** `start` is the period of the figure that led to the list. */
export const listPeriod = (start = 'month') => ({
  dateOf: ({ date }: { date: number }) => date,
  choices: listPeriods,
  start,
  chipsOnly: true,
})

export function reportPeriodLabel(period: Period, now = Date.now()): string {
  if (period === 'month') return formatDate(now, 'MMMM yyyy')
  return period === 'year' ? `Saal ${formatDate(now, 'yyyy')}` : dashboardLabels[period]
}

export function periodFigures(khata: PrintKhata, range: DateRange) {
  const dated = khata.recordsIn(range)
  const sum = (amount: (order: PrintOrder) => number) => sumOfWork(dated.work, amount)
  const [work, cost, tax] = [orderTotal, orderCost, orderTax].map(sum)
  const spent = totalAmount(dated.expenses)
  // Where the jobs carry their material, what is bought for them is no second cost, nor on a day without such a job.
  const lately = { start: daysLaterAt(range.start, -31, 0), end: range.end }
  const isCarried = cost > 0 || sumOfWork(khata.recordsIn(lately).work, orderCost) > 0
  const bought = isCarried ? dated.expenses.filter(({ cat }) => materialCategories.includes(cat)) : []
  const material = totalAmount(bought)
  return {
    bills: sum(() => 1),
    work,
    cost,
    spent,
    /** the part of it that the jobs' cost already has */
    material,
    tax,
    profit: work - tax - cost - spent + material,
    discount: sum(({ disc }) => disc),
    sqFt: sum(orderSqFt),
    received: totalAmount(dated.payments),
    cash: totalAmount(dated.payments.filter(({ method }) => method === 'cash')),
  }
}

/** What is still unpaid of the period's work. */
export const newCredit = (khata: PrintKhata, range: DateRange): number =>
  sumOf(khata.recordsIn(range).work, ({ order, sign }) =>
    sign > 0 ? khata.openAmount(khata.get(orders, order.uid) ?? order) : 0,
  )

/** The work by month for the year, by day for the month, else of the last seven days. */
export function workBars(khata: PrintKhata, period: Period, now = Date.now()): Bar[] {
  const today = new Date(now)
  const [year, month] = [today.getFullYear(), today.getMonth()]
  const span = (label: string, start: Date, next: Date) => ({ label, start: start.getTime(), end: next.getTime() - 1 })
  const months = Array.from({ length: 12 }, (_, at) =>
    span('JFMAMJJASOND'[at], new Date(year, at), new Date(year, at + 1)),
  )
  const days = Array.from({ length: today.getDate() }, (_, at) =>
    span(String(at + 1), new Date(year, month, at + 1), new Date(year, month, at + 2)),
  )
  const spans = period === 'year' ? months : period === 'month' ? days : sevenDays(now)
  const billed = khata.recordsIn({ start: spans[0].start, end: periodRange('today', now).end }).work
  const sums = spans.map((range) =>
    sumOfWork(
      billed.filter(({ date }) => isWithin(range, date)),
      orderTotal,
    ),
  )
  const largest = Math.max(1, ...sums)
  return spans.map(({ label }, at) => ({
    label,
    values: [sums[at]],
    marked: at === spans.length - 1 || sums[at] === largest,
  }))
}
