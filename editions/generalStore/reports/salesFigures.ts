import { type DateRange, formatDate, isWithin } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isPositive } from '#core/formats/tolerances.ts'
import type { Sale } from '#core/sales/sale.ts'
import { exchangesOf, saleExtras } from '#core/sales/saleExtras.ts'
import { countIn, salesOfPeriod } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Bar } from '#kit/charts/BarChart.tsx'
import { groupOf, shareOfBill, visitAll, visitSoldLines } from './salesHistory.ts'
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

/** What a period sold: the sums of its bills, less those of the bills that came back in it. */
export function* salesTotals(shop: ShopController, sales: readonly Sale[], period: DateRange): Work<SalesTotals> {
  const totals = { ...noTotals }
  yield* visitAll(sales, (sale) => {
    if (sale.isReturned && isWithin(period, sale.returnedAt || sale.timestamp)) {
      const value = returnedValue(shop, sale)
      if (isPositive(value)) totals.returnedBills++
      totals.returned += value
    }
    const count = countIn(period, sale)
    if (count > 0) totals.bills++
    totals.gross += count * sale.totalAmount
    totals.discounts += count * sale.discountAmount
    totals.net += count * sale.grandTotal
    totals.cost += count * sale.totalCost
    totals.profit += count * sale.totalProfit
    totals.udhaar += count * sale.balanceDue
  })
  return totals
}

/** What really came back of a returned bill: an exchange puts the goods that stay on a new one. */
function returnedValue(shop: ShopController, { billNumber, grandTotal }: Sale): number {
  const extras = shop.docs.of(saleExtras)
  const bills = [...extras.where('exFrom', billNumber), ...extras.where('firstExFrom', billNumber)]
  const exchange = bills.flatMap((bill) => exchangesOf(bill)).find(({ exFrom }) => exFrom === billNumber)
  return grandTotal - (exchange?.exKept ?? 0)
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
  const totals = yield* salesTotals(shop, salesOfPeriod(shop, period), period)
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
  yield* visitSoldLines(shop, period, (line, sale, count) => {
    const key = line.productUid || `id${line.productId}:${line.productName}`
    const sold = groupOf(products, key, () => {
      // a line names its cartons or IMEI, too
      const name = shop.products.byUid(line.productUid)?.name ?? line.productName
      return { name, quantity: 0, revenue: 0, profit: 0 }
    })
    sold.quantity += count * line.quantity
    sold.revenue += count * line.totalPrice
    sold.profit += count * shareOfBill(shop, sale, line).profit
  })
  return [...products.values()]
}

export const rankBy = (measure: Measure, sold: readonly SoldProduct[]): SoldProduct[] =>
  sold.toSorted((a, b) => b[measure] - a[measure])

const mostDays = 31

/** A day's sales by three hours, a longer period's by day: at most its last 31. */
export function salesBars(sales: readonly Sale[], period: DateRange): Bar[] {
  const moved = sales
    .filter((sale) => countIn(period, sale) !== 0)
    .map((sale) => {
      const isSold = isWithin(period, sale.timestamp)
      return isSold
        ? { at: sale.timestamp, amount: sale.grandTotal }
        : { at: sale.returnedAt, amount: -sale.grandTotal }
    })
  if (moved.length === 0) return []
  const oldest = moved.reduce((first, { at }) => Math.min(first, at), Number.POSITIVE_INFINITY)
  const last = new Date(period.end)
  const at = (daysBack: number, hour = 0) =>
    new Date(last.getFullYear(), last.getMonth(), last.getDate() - daysBack, hour).getTime()
  // by the calendar, because a day has 25 hours when clocks change
  const isOneDay = period.start >= at(0)
  const starts = isOneDay
    ? Array.from({ length: 8 }, (_, index) => at(0, index * 3))
    : Array.from({ length: mostDays }, (_, index) => at(mostDays - 1 - index)).filter(
        (_, index) => at(mostDays - 2 - index) > oldest,
      )
  const sums = starts.map(() => 0)
  for (const { at, amount } of moved) if (at >= starts[0]) sums[starts.findLastIndex((from) => from <= at)] += amount
  const label = (from: number) =>
    isOneDay ? `${formatDate(from, 'HH')}h` : formatDate(from, starts.length > 10 ? 'd' : 'dd/MM')
  // a day on which more came back than was sold has no bar
  return sums.some((sum) => sum > 0)
    ? starts.map((from, index) => ({ label: label(from), values: [Math.max(sums[index], 0)] }))
    : []
}
