import { expect, test } from 'vitest'
import { periodFigures } from '#core/closing/periodFigures.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { additionsOf } from '#core/sales/sale.ts'
import { countIn, salesOfPeriod } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { summarizeMobileDay, totalProfit, totalSale } from '#editions/mobile/closing/mobileDay.ts'
import { repairJobs } from '#editions/mobile/repairs/repairJob.ts'
import { mobileReportSections } from '#editions/mobile/reports/mobileReports.ts'
import { columnSum } from '#kit/data/report.ts'
import { counterSteps } from './counterSteps.ts'
import { playWeeks } from './playWeeks.ts'
import { stockSteps } from './stockSteps.ts'

const steps = { ...counterSteps, ...stockSteps }

/** Sale and profit of phones, of repairs and of everything, each from the two places that say so. */
function figures(shop: ShopController, period: DateRange): Record<string, number[][]> {
  const day = summarizeMobileDay(shop, period)
  const sections = mobileReportSections(shop, day, period, [], shop.docs.of(repairJobs).rows)
  const table = (title: string) => {
    const rows = sections.find((section) => section.title?.startsWith(title))?.rows ?? []
    return [columnSum(rows, 2), columnSum(rows, 3)]
  }
  const { sales, profit } = periodFigures(shop, period)
  const additions = sumOf(salesOfPeriod(shop, period), (sale) => countIn(period, sale) * additionsOf(sale))
  return {
    phones: [table('Model'), [day.mobilesSale, day.mobilesProfit]],
    repairs: [table('Repair'), [day.repairSale, day.repairProfit]],
    all: [
      [sales - additions, profit],
      [totalSale(day) - day.loadSale, totalProfit(day) - day.loadProfit],
    ],
  }
}

test('the tables of a phone shop add up to its day and its closing, whatever came back later', async () => {
  const month = (at: number) => ({ start: new Date(2025, at).getTime(), end: new Date(2025, at + 1).getTime() - 1 })
  for (let seed = 1; seed <= 200; seed++) {
    const shop = await playWeeks(seed, steps)
    for (const range of [month(11), month(12), month(13), { start: 0, end: month(14).end }]) {
      for (const [what, [some, same]] of Object.entries(figures(shop, range))) {
        const agree = some.every((figure, at) => showsAsZero(figure - same[at]))
        expect(agree ? {} : { seed, what, range, some, same }).toEqual({})
      }
    }
  }
})
