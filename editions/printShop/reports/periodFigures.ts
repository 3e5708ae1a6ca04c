import { type DateRange, formatDate, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { bookPeriods, sevenDays } from '#editions/shared/dashboard/periods.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { ReportPeriod } from '#editions/shared/reports/PeriodBar.tsx'
import type { Bar } from '#kit/charts/BarChart.tsx'
import type { PeriodChoice } from '#kit/fields/DateRangeBar.tsx'
import { periodRange } from '#kit/formats/periodRange.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { orderCost, orderSqFt, orders, orderTax, orderTotal, type PrintOrder, sumOfWork } from '../orders/order.ts'
import { totalAmount } from './recordColumns.ts'

/** Dashboard and reports have no period over all time. */
export const datedPeriods = bookPeriods.filter(({ value }) => value !== 'all')

/** The period chips of the lists. They have no end, so that a record dated ahead is listed too. */
const listPeriods: PeriodChoice[] = bookPeriods.map(({ value, label }) => ({
  value,
  label,
  range: () => ({ start: value === 'all' ? 0 : periodRange(value).start, end: Number.POSITIVE_INFINITY }),
}))

/** `start` is the period of the figure that led to the list. */
export const listPeriod = (start = 'month') => ({
  dateOf: ({ date }: { date: number }) => date,
  choices: listPeriods,
  start,
  chipsOnly: true,
})

/** The period of a report: one of the chips, or the user's own dates. */
export type ChosenRange = Pick<ReportPeriod, 'start' | 'end' | 'name' | 'preset'>

export function reportPeriodLabel({ start, name, preset }: ChosenRange): string {
  if (preset === 'month') return formatDate(start, 'MMMM yyyy')
  if (preset === 'year') return `Saal ${formatDate(start, 'yyyy')}`
  return name
}

export function periodFigures(khata: PrintKhata, range: DateRange) {
  const dated = khata.recordsIn(range)
  const sum = (amount: (order: PrintOrder) => number) => sumOfWork(dated.work, amount)
  const [work, cost, tax] = [orderTotal, orderCost, orderTax].map(sum)
  const spent = totalAmount(dated.expenses)
  return {
    bills: sum(() => 1),
    work,
    cost,
    spent,
    tax,
    profit: work - tax - cost - spent,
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

/** The work by month for a year or more than two months, by day for a month or fewer days, else of the last seven days. */
export function workBars(khata: PrintKhata, { start, end, preset }: ChosenRange): Bar[] {
  const [first, last] = [new Date(start), new Date(end)]
  const [year, month, day] = [first.getFullYear(), first.getMonth(), first.getDate()]
  const days = Math.round((end - start) / dayLength)
  const months = preset === 'year' ? 12 : (last.getFullYear() - year) * 12 + last.getMonth() - month + 1
  const isByMonth = preset === 'year' || days > 62
  const spans = Array.from({ length: isByMonth ? months : days }, (_, at) => {
    const [from, next] = [at, at + 1].map((at) =>
      isByMonth ? new Date(year, month + at) : new Date(year, month, day + at),
    )
    const label = isByMonth ? 'JFMAMJJASOND'[from.getMonth()] : String(from.getDate())
    return { label, start: from.getTime(), end: next.getTime() - 1 }
  })
  const isOfWeek = preset === 'today' || preset === 'week'
  const shown = isOfWeek ? sevenDays(end) : spans
  const billed = khata.recordsIn({ start: isOfWeek ? shown[0].start : start, end }).work
  const sums = shown.map((range) =>
    sumOfWork(
      billed.filter(({ date }) => isWithin(range, date)),
      orderTotal,
    ),
  )
  const largest = Math.max(1, ...sums)
  return shown.map(({ label }, at) => ({
    label,
    values: [sums[at]],
    marked: at === shown.length - 1 || sums[at] === largest,
  }))
}
