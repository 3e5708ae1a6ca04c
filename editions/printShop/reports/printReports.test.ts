/*
 * Tests the reports against figures worked out by hand, against each other and against the printed
 * bill. Fixed cases pin down a small day, sales tax and the wording of rates. A property test then
 * fills a shop with random orders, payments, expenses and cancellations, and passes many periods
 * to `checkPeriod`. That helper recomputes the totals from the stored records and expects the same
 * amount wherever a report, `periodFigures` or the bars show it.
 */
import fc from 'fast-check'
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { columnSum } from '#kit/data/report.ts'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import { billPaper } from '../bills/billPaper.ts'
import { expenses } from '../expenses/expense.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { orders, orderTotal, sumOfWork, workOf } from '../orders/order.ts'
import { payments } from '../payments/payment.ts'
import { testPrintShop } from '../testPrintShop.ts'
import { type ChosenRange, datedPeriods, periodFigures, workBars } from './periodFigures.ts'
import { buildPrintReport, type ReportKey } from './printReports.ts'
import { totalAmount } from './recordColumns.ts'

test('the reports and the bill of a small day agree with figures worked out by hand', async () => {
  const { khata, source, order, lineOf, pay } = await testPrintShop(1000)
  const now = source.time
  // 10 x 3 ft is 30 sq ft at 65, so 1950; five shirts at 180 make 900. Together 2850, or 2800
  // after the discount of 50 below.
  const lines = [
    lineOf('Panaflex (Star)', { l: 10, w: 3 }),
    lineOf('Heat Press (shirt)', { l: 12, w: 12, su: 'in', qty: 5 }),
  ]
  // Due one millisecond before now, so that the job counts as late once it is called ready.
  const bill = await order(0, { lines, disc: 50, due: now - 1 }, 800)
  accepted(await khata.db.changeOrder(bill.uid, { status: 'ready' }))
  // A second, equal order is cancelled at once. It must leave no trace in the day's counts and
  // amounts, nor among the late jobs.
  accepted(await khata.db.changeOrder((await order(0, { lines, due: now - 1 })).uid, { cancelled: true }))
  // Dated outside today but due today: it is missing from the day's work, yet it counts in the
  // balance, the due list and the late jobs.
  const old = await order(700, { date: now - 40 * dayLength, due: now - 1 })
  accepted(await khata.db.changeOrder(old.uid, { status: 'delivered' }))
  await pay(200)
  accepted(await khata.db.addRecord(expenses.name, 'exp_1', { date: now, cat: 'Ink', amount: 100 }))

  const rows = (key: ReportKey, section = 0) =>
    buildPrintReport(khata, key, chosen('today', now)).sections[section].rows
  // The date in the first column is cut off. Received is 800 with the order plus 200 later, and
  // 1000 less the expense of 100 leaves 900.
  expect(rows('day').map((row) => row.slice(1))).toEqual([[1, 2800, 1000, 100, 900]])
  // A shirt print of 12 x 12 inches is 1 sq ft, hence 5 in the area column. The amounts are before
  // discount: 1950 + 900 is 2850, not 2800.
  expect(rows('cat')).toEqual([
    ['Flex', 1, 30, 1950],
    ['Heat Press', 1, 5, 900],
  ])
  expect(rows('cat', 1)).toEqual([
    ['Panaflex (Star)', '30 sq ft', 1950, 1440, 510],
    ['Heat Press (shirt)', '5 pc', 900, 450, 450],
  ])
  // The last column is the whole balance and not that of the day: 1000 opening + 2800 + 700 - 1000
  // received = 3500.
  expect(rows('cust')).toEqual([['Ali', 1, 2800, 1000, 3500]])
  expect(rows('due')).toEqual([['Ali', '0300', 2, expect.stringMatching(/^\d+ din$/), 3500]])
  expect(rows('pay')).toEqual([['Cash', 1000]])
  // The discount of 50 is for information, being already taken off the 2800. Profit is 2800 - 1890
  // - 100 = 810, where 1890 is the cost of 1440 + 450.
  expect(rows('profit').map(([, amount]) => amount)).toEqual([2800, 50, -1890, -100, 810])
  // 30 sq ft from a roll 10 ft wide use up 3 ft of its length.
  expect(rows('mat')).toContainEqual(['Star Flex 10 ft roll', '3 ft', 0, 0, '147 ft'])
  expect(rows('mat')).toContainEqual(['Sublimation paper', '5 sheet', 0, 0, '135 sheet'])
  // Sixteen characters keep the wording and drop the date and time after it. The third order went
  // straight to delivered, which stands in for the missing ready time.
  expect(rows('late').map(([label, , , , state]) => [label, String(state).slice(0, 16)])).toEqual([
    ['INV-0001', 'Late tayyar hua '],
    ['INV-0003', 'Late tayyar hua '],
  ])

  const { receipt, slip } = billPaper(khata, bill)
  // The bill still owes 2800 - 800 = 2000: the later payment of 200 is not counted towards it.
  expect(receipt).toMatchObject({
    total: 2800,
    stamp: 'BAQI',
    dueRow: ['BAQI', 'Rs 2,000'],
    items: [{ rateText: '65' }, { rateText: '180' }],
  })
  expect(slip?.('80mm')).toContain(
    'Panaflex (Star)\n  10 x 3 ft                1,950\nHeat Press (shirt)\n  12 x 12 inch x5            900\n',
  )
})

test('sales tax is in the bill and not in the profit', async () => {
  const { khata, order, lineOf, source } = await testPrintShop()
  const lines = [lineOf('Mug Printing', { qty: 10 })]
  const taxed = await order(0, { lines, disc: 500, taxPct: 17 })
  // 10 x 450 - 500 = 4000, and 17% of that is 680, which makes 4680.
  expect(orderTotal(taxed)).toBe(4680)
  const { work, profit } = periodFigures(khata, periodRange('today', source.time))
  expect([work, profit]).toEqual([4680, 1500])
  // A function, so that each call reads the clock anew: the second call below asks for the
  // following day.
  const rows = () => buildPrintReport(khata, 'profit', chosen('today', source.time)).sections[0].rows
  expect(rows()).toContainEqual(['Sales tax (aap ka nahi)', -680])
  source.time += 86_400_000
  accepted(await khata.db.changeOrder(taxed.uid, { cancelled: true }))
  // Cancelling a day later books the reversal on that later day, so the tax row changes its sign.
  expect(rows()).toContainEqual(['Sales tax (aap ka nahi)', 680])
})

/**
 * The preset doubles as the name, by which `checkPeriod` recognises a single day.
 */
const chosen = (preset: Period, now: number) => ({ ...periodRange(preset, now), preset, name: preset })

/** What stands in more than one report of a period, and on the papers of its days. */
function checkPeriod(khata: PrintKhata, range: ChosenRange): void {
  const { start, end, name } = range
  // Both ends belong to the period, and the filter is written out here instead of borrowing
  // `recordsIn`, which the figures under test rely on.
  const dated = <Row extends { date: number }>(rows: readonly Row[]) =>
    rows.filter(({ date }) => date >= start && date <= end)
  const billed = dated(khata.all(orders).flatMap(workOf))
  const [work, received, spent] = [
    sumOfWork(billed, orderTotal),
    totalAmount(dated(khata.all(payments))),
    totalAmount(dated(khata.all(expenses))),
  ]
  const cost = sumOfWork(billed, ({ lines }) => sumOf(lines, (line) => line.cost * line.qty))
  // Tax is taken on the lines less the discount and rounded to whole units for each bill, before
  // the bills are added up.
  const tax = sumOfWork(billed, ({ lines, disc, taxPct }) =>
    Math.round(((sumOf(lines, (line) => line.price * line.qty) - disc) * taxPct) / 100),
  )
  const sum = (key: ReportKey, column: number, section = 0) =>
    columnSum(buildPrintReport(khata, key, range).sections[section].rows, column)
  const figures = periodFigures(khata, { start, end })
  const profit = work - tax - cost - spent
  const [{ rows }] = buildPrintReport(khata, 'profit', range).sections
  // Without the discount and the profit itself, the remaining rows must add up to the profit.
  const parts = rows.filter(([name]) => !/^(Discount|Munafa)/.test(String(name)))
  // Each row lists one amount as found in different places, in the same order as `expected`.
  const found = [
    [figures.work, sum('day', 2), sum('cust', 2), sumOf(workBars(khata, range), ({ values }) => values[0])],
    [figures.received, sum('day', 3), sum('pay', 1), sum('pay', 4, 1)],
    [figures.spent, sum('day', 4), sum('profit', 1, 1)],
    [figures.profit, columnSum(parts, 1), rows.at(-1)?.[1]],
  ]
  const expected = [work, received, spent, profit]
  found.forEach((same, at) => {
    // the bars of a single day are those of its week
    const places = at === 0 && name === 'today' ? same.slice(0, 3) : same
    for (const figure of places) expect(Number(figure), `${name}, ${at}`).toBeCloseTo(expected[at], 2)
  })
}

test('after months of any work the reports of each period agree with each other and with the papers', async () => {
  const entry = fc.tuple(
    fc.constantFrom('order', 'pay', 'spend', 'cancel'),
    fc.nat(120),
    fc.integer({ min: 1, max: 999 }),
  )
  const holds = fc.asyncProperty(fc.array(entry, { minLength: 30, maxLength: 40 }), async (entries) => {
    // Each run starts with a fresh shop, so a failing list of entries can be shrunk without
    // leftovers from earlier runs.
    const { khata, order, lineOf, typed } = await testPrintShop()
    // A leap year's end of February is among the days.
    const dayAt = (back: number, second: number) => new Date(2028, 2, 31 - back, 23, 59, second).getTime()
    // The same number `n` decides the second, amount, discount, tax, quantity and the order to
    // cancel. A cancellation drawn before there is an order does nothing.
    for (const [kind, back, n] of entries) {
      const date = dayAt(back, n % 60)
      const cust = typed({}).cust
      if (kind === 'order')
        await order(0, {
          date,
          disc: n % 90,
          taxPct: n % 3 ? 0 : 17,
          lines: [lineOf('Mug Printing', { qty: 1 + (n % 5) })],
        })
      else if (kind === 'pay')
        accepted(await khata.db.addPayment({ cust, date, amount: n, method: n % 2 ? 'cash' : 'ep' }))
      else if (kind === 'spend')
        accepted(await khata.db.addRecord(expenses.name, '', { date, cat: 'Bijli', amount: n }))
      else if (khata.all(orders).length > 0)
        accepted(await khata.db.changeOrder(khata.all(orders)[n % khata.all(orders).length].uid, { cancelled: true }))
    }
    // The last seconds of 31 March 2028, 29 February 2028 and 31 December 2027: `Date` rolls days
    // below 1 back into earlier months.
    for (const now of [dayAt(0, 59), dayAt(31, 59), dayAt(91, 59)])
      for (const { value } of datedPeriods) checkPeriod(khata, chosen(value, now))
    // Ranges without a preset, as when the user types dates. 1 and 29 days give bars by day; 100
    // days are more than 62 and give bars by month.
    for (const days of [1, 29, 100])
      checkPeriod(khata, {
        start: periodRange('today', dayAt(days + 9, 0)).start,
        end: periodRange('today', dayAt(10, 0)).end,
        name: `${days} days`,
      })
  })
  await fc.assert(holds, { numRuns: 10 })
})

test('a bill says what a rate is for, where that is not the piece', async () => {
  const { khata, order, lineOf } = await testPrintShop()
  const lines = [
    lineOf('Visiting Card (matt)', { qty: 2 }),
    lineOf('Flex China', { l: 6, w: 3 }),
    lineOf('Mug Printing'),
  ]
  // Two packs of 1000 cards print as 2000 pieces but cost 2 x 1800 = 3600; 18 sq ft at 28 make
  // 504. A rate for a single piece needs no explanation, so the mug's line stays empty.
  expect(billPaper(khata, await order(0, { lines })).receipt.items).toMatchObject([
    { qtyText: '2000', rateText: '1,800', amountText: '3,600', subText: '2000 pcs • Rate per 1000 pcs' },
    { qtyText: '1', rateText: '28', amountText: '504', subText: '6 x 3 ft • 18 sq ft • Rate per sq ft' },
    { qtyText: '1', rateText: '450', amountText: '450', subText: '' },
  ])
})
