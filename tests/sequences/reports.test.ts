import { expect, test } from 'vitest'
import { periodFigures } from '#core/closing/periodFigures.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { salesOfPeriod } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { billRows } from '#documents/reports/billRows.ts'
import { profitAndLoss, soldProducts } from '#editions/generalStore/reports/salesFigures.ts'
import { storeReport } from '#editions/generalStore/reports/storeReports.ts'
import type { Work } from '#editions/generalStore/reports/useFigures.ts'
import { storeSteps } from './counterSteps.ts'
import { playWeeks } from './playWeeks.ts'

const seeds = 200

function result<T>(work: Work<T>): T {
  for (;;) {
    const step = work.next()
    if (step.done) return step.value
  }
}

/** What a period sold and earned, from every place that says so. */
function salesAndProfits(shop: ShopController, range: DateRange): Record<string, readonly number[]> {
  const period = { ...range, name: '' }
  const closing = periodFigures(shop, period)
  const sheet = result(profitAndLoss(shop, period))
  const rows = billRows(salesOfPeriod(shop, period), period)
  const goods = result(soldProducts(shop, period))
  const column = (kind: 'salesman' | 'category', place: number) =>
    sumOf(result(storeReport(shop, kind, period)).sections[0].rows, (row) => Number(row[place]))
  return {
    closing: [closing.sales, closing.profit],
    'profit and loss': [sheet.net, sheet.profit],
    'from top to bottom': [sheet.gross - sheet.discounts + sheet.additions, sheet.net - sheet.additions - sheet.cost],
    'exported bills': [sumOf(rows, (sale) => sale.grandTotal), sumOf(rows, (sale) => sale.totalProfit)],
    'by salesman': [column('salesman', 2), column('salesman', 3)],
    'by category': [column('category', 2), column('category', 3)],
    'top selling': [
      sumOf(goods, ({ revenue }) => revenue) - sheet.discounts + sheet.additions,
      sumOf(goods, ({ profit }) => profit),
    ],
  }
}

const start = (month: number, day = 1) => new Date(2025, month, day).getTime()
const days = Array.from({ length: 80 }, (_, day) => ({ start: start(11, 1 + day), end: start(11, 2 + day) - 1 }))
const months = [11, 12, 13].map((month) => ({ start: start(month), end: start(month + 1) - 1 }))
const allTime = { start: 0, end: start(14) }

test('every page and report says the same of a day, a month and all time, and the days add up', async () => {
  for (let seed = 1; seed <= seeds; seed++) {
    const shop = await playWeeks(seed, storeSteps)
    for (const range of [...days.filter((day) => salesOfPeriod(shop, day).length > 0), ...months, allTime]) {
      const { closing, ...others } = salesAndProfits(shop, range)
      for (const [place, figures] of Object.entries(others)) {
        // each bill's cost is rounded to the paisa
        const differ = !figures.every((figure, at) => showsAsZero(figure - closing[at]))
        expect(differ ? { seed, place, range, figures } : {}).toEqual(differ ? closing : {})
      }
    }
    const sales = (ranges: DateRange[]) => sumOf(ranges, (range) => periodFigures(shop, range).sales)
    expect(sales(days), `seed ${seed}`).toBeCloseTo(sales([allTime]))
    expect(sales(months), `seed ${seed}`).toBeCloseTo(sales([allTime]))
  }
})
