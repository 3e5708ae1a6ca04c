import { type DateRange, formatDate, isWithin } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { Sale } from '#core/sales/sale.ts'
import { salesBetween } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Bar } from '#kit/charts/BarChart.tsx'
import { groupOf, visitAll, visitSoldLines } from './salesHistory.ts'
import type { Work } from './useFigures.ts'

const noTotals = {
  bills: 0,
  gross: 0,
  discounts: 0,
  net: 0,
  cost: 0,
  profit: 0,
  udhaar: 0,
  returnedBills: 0,
  returned: 0,
}

export type SalesTotals = typeof noTotals

/** The sums of these bills. Returned ones count only in `returned` and `returnedBills`. */
export function* salesTotals(sales: readonly Sale[]): Work<SalesTotals> {
  const totals = { ...noTotals }
  yield* visitAll(sales, (sale) => {
    if (sale.isReturned) {
      totals.returnedBills++
      totals.returned += sale.grandTotal
      return
    }
    totals.bills++
    totals.gross += sale.totalAmount
    totals.discounts += sale.discountAmount
    totals.net += sale.grandTotal
    totals.cost += sale.totalCost
    totals.profit += sale.totalProfit
    totals.udhaar += sale.balanceDue
  })
  return totals
}

export interface ProfitAndLoss extends SalesTotals {
  /** delivery charges and GST: in the bills' totals, but no part of the profit */
  additions: number
  loadCommission: number
  expenses: number
  /** the largest first */
  byCategory: { category: string; amount: number }[]
  /** below 0 for a loss */
  netProfit: number
}

export function* profitAndLoss(shop: ShopController, period: DateRange, loadCommission = 0): Work<ProfitAndLoss> {
  const totals = yield* salesTotals(salesBetween(shop, period.start, period.end))
  const categories = new Map<string, { category: string; amount: number }>()
  yield* visitAll(shop.expenses.rows, ({ category, amount, dateTimestamp }) => {
    if (isWithin(period, dateTimestamp)) groupOf(categories, category, () => ({ category, amount: 0 })).amount += amount
  })
  const byCategory = [...categories.values()].sort((a, b) => b.amount - a.amount)
  const expenses = sumOf(byCategory, ({ amount }) => amount)
  return {
    ...totals,
    additions: roundMoney(totals.net - totals.gross + totals.discounts),
    loadCommission,
    expenses,
    byCategory,
    netProfit: roundMoney(totals.profit + loadCommission - expenses),
  }
}

export type Measure = 'quantity' | 'revenue' | 'profit'
export type SoldProduct = { name: string } & Record<Measure, number>

export function* soldProducts(shop: ShopController, period: DateRange): Work<SoldProduct[]> {
  const products = new Map<string, SoldProduct>()
  yield* visitSoldLines(shop, period, (line) => {
    const key = line.productUid || `id${line.productId}:${line.productName}`
    const sold = groupOf(products, key, () => ({ name: line.productName, quantity: 0, revenue: 0, profit: 0 }))
    sold.quantity += line.quantity
    sold.revenue += line.totalPrice
    sold.profit += (line.salePrice - line.purchasePrice) * line.quantity
  })
  return [...products.values()]
}

export const rankBy = (measure: Measure, sold: readonly SoldProduct[]): SoldProduct[] =>
  sold.toSorted((a, b) => b[measure] - a[measure])

const mostDays = 31

/** A day's sales by three hours, a longer period's by day: at most its last 31. `sales` are the period's, newest first. */
export function salesBars(sales: readonly Sale[], { start, end }: DateRange): Bar[] {
  const oldest = sales.findLast((sale) => !sale.isReturned)
  if (!oldest) return []
  const last = new Date(end)
  const at = (daysBack: number, hour = 0) =>
    new Date(last.getFullYear(), last.getMonth(), last.getDate() - daysBack, hour).getTime()
  // by the calendar, because a day has 25 hours when clocks change
  const isOneDay = start >= at(0)
  const starts = isOneDay
    ? Array.from({ length: 8 }, (_, index) => at(0, index * 3))
    : Array.from({ length: mostDays }, (_, index) => at(mostDays - 1 - index)).filter(
        (_, index) => at(mostDays - 2 - index) > oldest.timestamp,
      )
  const sums = starts.map(() => 0)
  for (const { timestamp, isReturned, grandTotal } of sales) {
    if (timestamp < starts[0]) break
    if (!isReturned) sums[starts.findLastIndex((from) => from <= timestamp)] += grandTotal
  }
  const label = (from: number) =>
    isOneDay ? `${formatDate(from, 'HH')}h` : formatDate(from, starts.length > 10 ? 'd' : 'dd/MM')
  return sums.some((sum) => sum > 0) ? starts.map((from, index) => ({ label: label(from), values: [sums[index]] })) : []
}
