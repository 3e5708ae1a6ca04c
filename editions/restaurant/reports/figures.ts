import type { Expense } from '#core/closing/expense.ts'
import { type DateRange, formatDate, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { paymentMethods } from '../bills/quickCash.ts'
import { asClosed, isPaidBack, orderSale, orderTax, orderTotal, type RestaurantOrder } from '../orders/order.ts'

export interface TopItem {
  /** the menu item's id, or the name of a custom item */
  key: string
  name: string
  quantity: number
  /** of the price over the cost, before the bills' discounts */
  margin: number
}

export function expensesByCategory(expenses: readonly Expense[]): Map<string, number> {
  const groups = Map.groupBy(expenses, ({ category }) => category)
  return new Map([...groups].map(([category, rows]) => [category, sumOf(rows, ({ amount }) => amount)]))
}

/** A bill as it counts at one moment. */
interface Entry {
  order: RestaurantOrder
  at: number
  sign: 1 | -1
}

/** A bill counts when it is paid, and with a minus when that is paid back. */
function entriesOf(order: RestaurantOrder): Entry[] {
  const paid: Entry = { order, at: order.paidAt, sign: 1 }
  if (isPaidBack(order)) return [paid, { order, at: order.cancelledAt, sign: -1 }]
  return order.status === 'paid' ? [paid] : []
}

const sumOfEntries = (entries: readonly Entry[], amount: (order: RestaurantOrder) => number): number =>
  sumOf(entries, ({ order, sign }) => sign * amount(order))

/**
 * The sale is that of the bills paid in the period, with tax and without delivery charges. Orders count by when they were
 * taken.
 */
export function summarizeRestaurantPeriod(
  orders: readonly RestaurantOrder[],
  allExpenses: readonly Expense[],
  period: DateRange,
) {
  const entries: Entry[] = []
  const byType = { dine: 0, take: 0, delivery: 0 }
  let cancelled = 0
  for (const order of orders) {
    const own = order.paidAt > 0 ? entriesOf(order).filter(({ at }) => isWithin(period, at)) : []
    entries.push(...own.map((entry) => ({ ...entry, order: asClosed(order) })))
    if (!isWithin(period, order.createdAt)) continue
    if (order.status === 'cancelled') cancelled++
    else byType[order.type]++
  }
  const expenses = allExpenses.filter(({ dateTimestamp }) => isWithin(period, dateTimestamp))
  const sale = sumOfEntries(entries, orderSale)
  const tax = sumOfEntries(entries, orderTax)
  const itemCost = sumOfEntries(entries, ({ lines }) => sumOf(lines, ({ c, q }) => c * q))
  const expensesTotal = sumOf(expenses, ({ amount }) => amount)
  const orderCount = byType.dine + byType.take + byType.delivery
  // The tax is only collected for the state.
  const itemProfit = sale - tax - itemCost
  return {
    entries,
    /** without those that were paid back in the period, too */
    billCount: sumOfEntries(entries, ({ paidAt }) => Number(isWithin(period, paidAt))),
    sale,
    tax,
    itemCost,
    itemProfit,
    orderCount,
    byType,
    cancelled,
    expenses,
    expensesTotal,
    netProfit: itemProfit - expensesTotal,
    topItems: topItemsOf(entries),
  }
}

export type RestaurantDaySummary = ReturnType<typeof summarizeRestaurantPeriod>

function topItemsOf(entries: readonly Entry[]): TopItem[] {
  const items = new Map<string, TopItem>()
  for (const { order, sign } of entries) {
    for (const { m, n, p, c, q } of order.lines) {
      const key = m || n
      const item = items.get(key) ?? { key, name: n, quantity: 0, margin: 0 }
      item.quantity += sign * q
      item.margin += sign * (p - c) * q
      items.set(key, item)
    }
  }
  return [...items.values()].filter(({ quantity }) => quantity !== 0).sort((a, b) => b.quantity - a.quantity)
}

export type ReportPeriod = 'day' | 'month' | 'year'

/** The first moment of the day, month or year around a time, or of one that lies `steps` further. */
export function periodStart(kind: ReportPeriod, at: number, steps = 0): number {
  const date = new Date(at)
  const [year, month, day] = [date.getFullYear(), date.getMonth(), date.getDate()]
  const starts = {
    day: new Date(year, month, day + steps),
    month: new Date(year, month + steps),
    year: new Date(year + steps, 0),
  }
  return starts[kind].getTime()
}

const reportPeriod = (kind: ReportPeriod, at: number): DateRange => ({
  start: periodStart(kind, at),
  end: periodStart(kind, at, 1) - 1,
})

const periodNames = { day: ['Daily', 'd MMM yyyy'], month: ['Monthly', 'MMM yyyy'], year: ['Yearly', 'yyyy'] }

export function buildRestaurantReport(
  orders: readonly RestaurantOrder[],
  expenses: readonly Expense[],
  kind: ReportPeriod,
  at: number,
) {
  const period = reportPeriod(kind, at)
  const summary = summarizeRestaurantPeriod(orders, expenses, period)
  const { entries, billCount } = summary
  const payments = new Map(paymentMethods.map(({ value }) => [value, 0]))
  for (const { order, sign } of entries) {
    const method = order.payMethod.replace(/^./, (first) => first.toUpperCase()) || 'Cash'
    payments.set(method, (payments.get(method) ?? 0) + sign * orderTotal(order))
  }
  const periodText = formatDate(at, periodNames[kind][1])
  return {
    ...summary,
    period,
    periodText,
    title: `${periodNames[kind][0]} Report • ${periodText}`,
    chart: salesChart(entries, kind, period),
    payments,
    averageBill: billCount > 0 ? summary.sale / billCount : 0,
    discount: sumOfEntries(entries, ({ discount }) => discount),
    delivery: sumOfEntries(entries, ({ delivery }) => delivery),
    expensesByCategory: expensesByCategory(summary.expenses),
  }
}

export type RestaurantReport = ReturnType<typeof buildRestaurantReport>

/** The sale by hour, day or month. A day shows the hours in which something was sold, and at least nine. */
function salesChart(
  entries: readonly Entry[],
  kind: ReportPeriod,
  period: DateRange,
): { label: string; amount: number }[] {
  const { count, place, label } = {
    day: {
      count: 24,
      place: (date: Date) => date.getHours(),
      label: (hour: number) => `${hour % 12 || 12}${hour < 12 ? 'a' : 'p'}`,
    },
    month: {
      count: new Date(period.end).getDate(),
      place: (date: Date) => date.getDate() - 1,
      label: (day: number) => String(day + 1),
    },
    year: {
      count: 12,
      place: (date: Date) => date.getMonth(),
      label: (month: number) => formatDate(new Date(2000, month).getTime(), 'MMM'),
    },
  }[kind]
  const points = Array.from({ length: count }, (_, at) => ({ label: label(at), amount: 0 }))
  for (const { order, at, sign } of entries) points[place(new Date(at))].amount += sign * orderSale(order)
  if (kind !== 'day') return points
  const first = points.findIndex(({ amount }) => amount !== 0)
  if (first < 0) return points.slice(10)
  return points.slice(
    first,
    Math.max(
      points.findLastIndex(({ amount }) => amount !== 0),
      first + 8,
    ) + 1,
  )
}
