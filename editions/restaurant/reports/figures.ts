import type { Expense } from '#core/closing/expense.ts'
import { type DateRange, formatDate, isWithin } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { addedAfterPayment } from '../bills/unbilled.ts'
import { orderSale, orderSubtotal, orderTax, orderTotal, type RestaurantOrder } from '../orders/order.ts'

export interface TopItem {
  /** the menu item's id, or the name of a custom item */
  key: string
  name: string
  quantity: number
  /** less its share of the bills' discounts, so that all items have earned the items' profit */
  margin: number
}

export function expensesByCategory(expenses: readonly Expense[]): Map<string, number> {
  const groups = Map.groupBy(expenses, ({ category }) => category)
  return new Map([...groups].map(([category, rows]) => [category, sumOf(rows, ({ amount }) => amount)]))
}

/** The sale is that of the bills paid in the period, with tax and without delivery charges. Orders count by when they were taken. */
export function summarizeRestaurantPeriod(
  orders: readonly RestaurantOrder[],
  allExpenses: readonly Expense[],
  period: DateRange,
) {
  const paid: RestaurantOrder[] = []
  const byType = { dine: 0, take: 0, delivery: 0 }
  let cancelled = 0
  for (const order of orders) {
    if (isWithin(period, order.paidAt) && order.status === 'paid') paid.push(order)
    if (!isWithin(period, order.createdAt)) continue
    if (order.status === 'cancelled') cancelled++
    else byType[order.type]++
  }
  const expenses = allExpenses.filter(({ dateTimestamp }) => isWithin(period, dateTimestamp))
  const sale = sumOf(paid, orderSale)
  const tax = sumOf(paid, orderTax)
  const itemCost = sumOf(paid, ({ lines }) => sumOf(lines, ({ c, q }) => c * q))
  const expensesTotal = sumOf(expenses, ({ amount }) => amount)
  const orderCount = byType.dine + byType.take + byType.delivery
  // The tax is only collected for the state.
  const itemProfit = sale - tax - itemCost
  return {
    paid,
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
    topItems: topItemsOf(paid),
  }
}

export type RestaurantDaySummary = ReturnType<typeof summarizeRestaurantPeriod>

function topItemsOf(paid: readonly RestaurantOrder[]): TopItem[] {
  const items = new Map<string, TopItem>()
  for (const order of paid) {
    const left = (orderSale(order) - orderTax(order)) / (orderSubtotal(order) || 1)
    for (const { m, n, p, c, q } of order.lines) {
      const key = m || n
      const item = items.get(key) ?? { key, name: n, quantity: 0, margin: 0 }
      item.quantity += q
      item.margin += (p * left - c) * q
      items.set(key, item)
    }
  }
  return [...items.values()].sort((a, b) => b.quantity - a.quantity)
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

const periodNames = { day: ['Daily', 'd MMM yyyy'], month: ['Monthly', 'MMM yyyy'], year: ['Yearly', 'yyyy'] }

export function buildRestaurantReport(
  orders: readonly RestaurantOrder[],
  expenses: readonly Expense[],
  kind: ReportPeriod,
  at: number,
) {
  const period = { start: periodStart(kind, at), end: periodStart(kind, at, 1) - 1 }
  const summary = summarizeRestaurantPeriod(orders, expenses, period)
  const { paid } = summary
  const payments = new Map([
    ['Cash', 0],
    ['Card', 0],
    ['Online', 0],
  ])
  for (const order of paid) {
    const method = order.payMethod.replace(/^./, (first) => first.toUpperCase()) || 'Cash'
    // What reached a bill after its payment brought no money.
    payments.set(method, (payments.get(method) ?? 0) + orderTotal(order) - addedAfterPayment(order))
  }
  const periodText = formatDate(at, periodNames[kind][1])
  return {
    ...summary,
    period,
    periodText,
    title: `${periodNames[kind][0]} Report • ${periodText}`,
    chart: salesChart(paid, kind, period),
    payments,
    averageBill: paid.length > 0 ? summary.sale / paid.length : 0,
    discount: sumOf(paid, ({ discount }) => discount),
    delivery: sumOf(paid, ({ delivery }) => delivery),
    expensesByCategory: expensesByCategory(summary.expenses),
  }
}

export type RestaurantReport = ReturnType<typeof buildRestaurantReport>

/** The sale by hour, day or month. A day shows the hours in which something was sold, and at least nine. */
function salesChart(
  paid: readonly RestaurantOrder[],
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
  for (const order of paid) points[place(new Date(order.paidAt))].amount += orderSale(order)
  if (kind !== 'day') return points
  const first = points.findIndex(({ amount }) => amount > 0)
  if (first < 0) return points.slice(10)
  return points.slice(
    first,
    Math.max(
      points.findLastIndex(({ amount }) => amount > 0),
      first + 8,
    ) + 1,
  )
}
