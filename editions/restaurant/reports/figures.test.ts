/*
 * Checks with one small bill when and how it counts in the report: on the day of payment, with a
 * minus on the day it is paid back, and without lines added after closing. The last test checks
 * which labels the chart starts and ends with.
 */
import { expect, test } from 'vitest'
import { restaurantOrders } from '../orders/order.ts'
import { buildRestaurantReport } from './figures.ts'

/**
 * Months count from 0, so 1 is February, which has 29 days in 2028. The time is local, as in
 * periodStart.
 */
const at = (day: number, hour: number) => new Date(2028, 1, day, hour).getTime()

const order = (data: Record<string, unknown>) =>
  restaurantOrders.read({ collection: 'qd_ord', uid: 'order_1', updatedAt: 0, data })

/**
 * Goods are 2 x 500 = 1000, less 100 discount 900, plus 16% tax 1044, plus 150 delivery 1194. The
 * item profit is 1044 - 144 - 600 = 300. It is taken on the 9th but paid on the 10th, to keep the
 * two dates apart.
 */
const paid = order({
  status: 'paid',
  payMethod: 'easypaisa',
  createdAt: at(9, 23),
  paidAt: at(10, 14),
  taxPct: 16,
  discount: 100,
  delivery: 150,
  lines: [{ n: 'Karahi', p: 500, c: 300, q: 2 }],
})

test('a bill that is paid back the next day leaves its own day alone, and counts there with a minus', () => {
  const paidBack = { ...paid, status: 'cancelled', cancelledAt: at(11, 12) }
  // The index shifts the day: the reports are for the 10th, for the 11th and for the month around
  // the 12th.
  const [first, second, both] = (['day', 'day', 'month'] as const).map((kind, day) =>
    buildRestaurantReport([paidBack], [], kind, at(10 + day, 0)),
  )
  expect(first).toMatchObject({ sale: 1044, itemProfit: 300, billCount: 1 })
  expect(second).toMatchObject({ sale: -1044, itemProfit: -300, discount: -100, billCount: 0 })
  expect(second.payments.get('Easypaisa')).toBe(-1194)
  // In the month both entries meet: 2 sold and 2 taken back make 0, and items with quantity 0 are
  // dropped.
  expect(both).toMatchObject({ sale: 0, topItems: [], billCount: 0 })
  expect(both.chart.slice(9, 11).map(({ amount }) => amount)).toEqual([1044, -1044])
})

test('a bill is the sale of the day on which it was paid, without its delivery charge', () => {
  const report = buildRestaurantReport(
    [paid, order({ status: 'cancelled', createdAt: at(10, 1) })],
    [],
    'day',
    at(10, 0),
  )
  expect(report).toMatchObject({ sale: 1044, tax: 144, itemProfit: 300, netProfit: 300, orderCount: 0, cancelled: 1 })
  expect(report.topItems).toMatchObject([{ quantity: 2, margin: 400 }])
  expect([...report.payments].at(-1)).toEqual(['Easypaisa', 1194])
  expect(buildRestaurantReport([paid], [], 'day', at(9, 0))).toMatchObject({ sale: 0, orderCount: 1 })
})

test('items that another device added after the payment are no sale and no money in the drawer, and none goes back', () => {
  // Doubles the goods to 2000, so a report that counted the late line could not give 1044.
  const late = { ...paid, lines: [...paid.lines, { ...paid.lines[0], id: 'late' }], closedLines: [''] }
  const { sale, payments } = buildRestaurantReport([late], [], 'day', at(10, 0))
  expect([sale, payments.get('Easypaisa')]).toEqual([1044, 1194])
  const paidBack = { ...late, status: 'cancelled', cancelledAt: at(11, 12) }
  const cash = [10, 11].map((day) => buildRestaurantReport([paidBack], [], 'day', at(day, 0)).payments.get('Easypaisa'))
  expect(cash).toEqual([1194, -1194])
})

test.each([
  ['day', 10, '2p', '10p'],
  ['day', 11, '10a', '11p'],
  ['month', 1, '1', '29'],
  ['year', 1, 'Jan', 'Dec'],
] as const)('the chart of the %s around 2028-02-%d runs from %s to %s', (kind, day, first, last) => {
  // The only sale is at 14 h, and a day shows at least nine hours, so the bars run from 14 to 22,
  // 2p to 10p. The 11th has no sale and shows the hours from 10 on.
  const { chart } = buildRestaurantReport([paid], [], kind, at(day, 0))
  expect([chart[0].label, chart.at(-1)?.label]).toEqual([first, last])
})
