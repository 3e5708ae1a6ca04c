/*
 * Runs a simulated restaurant over several months and checks its reports in two ways. Daily and
 * monthly reports must add up to the yearly one, and the yearly figures must match sums worked out
 * directly from the stored orders and expenses. The months function makes the data from a seed,
 * sums picks the figures to compare, and the test repeats this for 20 seeds and two years.
 */
import { expect, test } from 'vitest'
import { expenses } from '#core/closing/expense.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { Random } from '#tests/simulation/random.ts'
import { restaurantOrders } from '../orders/order.ts'
import { testRestaurant } from '../testRestaurant.ts'
import { buildRestaurantReport, type ReportPeriod, type RestaurantReport } from './figures.ts'

/**
 * An order takes a random tail of this list, so it has at least the last dish.
 */
const dishes = ['Zinger', 'Garlic', 'Seekh', 'Mint']
const types = ['take', 'delivery', 'dine'] as const
/** The last second of a month, a leap day and the turn of a year are among them. */
const moments = [
  [2027, 11, 31, 23, 59, 59],
  [2028, 0, 1, 0, 0, 0],
  [2028, 0, 31, 23, 59, 59],
  [2028, 1, 29, 12, 0, 0],
  [2028, 2, 1, 0, 0, 0],
].map(([year, month, day, ...time]) => new Date(year, month, day, ...time).getTime())

/** Orders of three months, some with a discount, some never paid; and what the owner spends. */
function months(seed: number) {
  const random = new Random(seed)
  const shop = testRestaurant()
  shop.do.saveRestaurantSettings({ taxPct: random.pick([0, 5, 16])!, deliveryCharge: 150 })
  // The random times start 40 days before the first fixed moment and span 9e9 ms, about 104 days,
  // so they reach from late November 2027 to early March 2028, on both sides of the new year.
  const times = [...moments, ...Array.from({ length: 25 }, () => moments[0] - 40 * 86_400_000 + random.below(9e9))]
  for (const time of times.sort((a, b) => a - b)) {
    // The clock is set before the order, its payment and any expense of this round, and the sorted
    // times keep it from running backwards.
    shop.source.time = time
    const lines = dishes.slice(random.below(dishes.length)).map((dish) => shop.line(dish, 1 + random.below(4)))
    const type = random.pick(types)!
    const { order } = shop.order(lines, { type, ...(type === 'dine' && { table: random.pick(shop.tables)!.uid }) })
    // About one order in six stays unpaid, to show that it adds nothing to the sale.
    if (random.below(6) > 0) {
      const method = random.pick(['Cash', 'Card', 'easypaisa'])!
      shop.pay(shop.stored(order.uid), { method, discount: random.below(3) * 50, received: 100_000 }, true)
    }
    if (random.below(4) === 0)
      shop.do.saveRestaurantExpense(
        `gas_${time}`,
        { title: 'Gas', amount: 100 + random.below(900), category: 'Gas' },
        true,
      )
  }
  // Both lists are read back from the shop's storage, so the reports work on what was really
  // saved.
  return {
    orders: shop.all(restaurantOrders),
    spent: shop.tx((tx) => tx.query('SELECT * FROM expenses').map(expenses.read)),
  }
}

/**
 * Only figures that can be added across periods belong here; an average bill can't. Rounding to
 * two decimals hides the tiny differences of adding fractions in another order.
 */
const sums = ({ sale, tax, itemCost, itemProfit, netProfit, expensesTotal, cancelled }: RestaurantReport) =>
  [sale, tax, itemCost, itemProfit, netProfit, expensesTotal, cancelled].map((sum) => Math.round(sum * 100) / 100)

test('over a day, a month, a year and all of it, every figure is that of the papers', () => {
  for (let seed = 1; seed <= 20; seed++) {
    const { orders, spent } = months(seed)
    const report = (kind: ReportPeriod, at: number) => buildRestaurantReport(orders, spent, kind, at)
    const added = (reports: RestaurantReport[]) =>
      reports.map(sums).reduce((all, one) => all.map((sum, at) => Math.round((sum + one[at]) * 100) / 100))
    for (const year of [2027, 2028]) {
      const whole = report('year', new Date(year, 5).getTime())
      const monthly = Array.from({ length: 12 }, (_, month) => report('month', new Date(year, month, 15).getTime()))
      // Noon stays clear of the day's edges. 2027 has 365 days, so its 366th date is 1 January
      // 2028, which the filter drops.
      const daily = Array.from({ length: 366 }, (_, day) => new Date(year, 0, 1 + day, 12))
        .filter((day) => day.getFullYear() === year)
        .map((day) => report('day', day.getTime()))
      expect([added(monthly), added(daily)], `seed ${seed}`).toEqual([sums(whole), sums(whole)])

      // Status "paid" is enough here, because months never cancels an order or pays one back.
      const paid = orders.filter(({ status, paidAt }) => status === 'paid' && new Date(paidAt).getFullYear() === year)
      const goods = sumOf(paid, ({ lines, discount }) => sumOf(lines, ({ p, q }) => p * q) - discount)
      const cost = sumOf(paid, ({ lines }) => sumOf(lines, ({ c, q }) => c * q))
      const costs = sumOf(
        spent.filter(({ dateTimestamp }) => new Date(dateTimestamp).getFullYear() === year),
        ({ amount }) => amount,
      )
      // Neither side holds tax: goods are prices less discounts, and the report takes the tax out
      // of the sale before the profit.
      expect(whole.netProfit).toBeCloseTo(goods - cost - costs)
      // The margins of the items ignore discounts, so the discount has to be added to the profit
      // before the two agree.
      expect(sumOf(whole.topItems, ({ margin }) => margin)).toBeCloseTo(whole.itemProfit + whole.discount)
      expect(sumOf(whole.chart, ({ amount }) => amount)).toBeCloseTo(whole.sale)
      // Customers pay the delivery charge with the bill, but it is no part of the sale.
      expect(sumOf([...whole.payments.values()], (amount) => amount)).toBeCloseTo(whole.sale + whole.delivery)
      expect(sumOf([...whole.expensesByCategory.values()], (amount) => amount)).toBeCloseTo(whole.expensesTotal)
    }
  }
})
