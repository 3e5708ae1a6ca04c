import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { billPaper } from '../bills/billPaper.ts'
import { expenses } from '../expenses/expense.ts'
import { orderTotal } from '../orders/order.ts'
import { testPrintShop } from '../testPrintShop.ts'
import { periodFigures } from './periodFigures.ts'
import { buildPrintReport, type ReportKey } from './printReports.ts'

test('the reports and the bill of a small day agree with figures worked out by hand', async () => {
  const { khata, source, order, lineOf, pay } = await testPrintShop(1000)
  const now = source.time
  const lines = [
    lineOf('Panaflex (Star)', { l: 10, w: 3 }),
    lineOf('Heat Press (shirt)', { l: 12, w: 12, su: 'in', qty: 5 }),
  ]
  const bill = await order(0, { lines, disc: 50, due: now - 1 }, 800)
  accepted(await khata.db.changeOrder(bill.uid, { status: 'ready' }))
  accepted(await khata.db.changeOrder((await order(0, { lines, due: now - 1 })).uid, { cancelled: true }))
  await order(700, { date: now - 40 * dayLength })
  await pay(200)
  accepted(await khata.db.addRecord(expenses.name, 'exp_1', { date: now, cat: 'Bijli', amount: 100 }))

  const rows = (key: ReportKey, section = 0) => buildPrintReport(khata, key, 'today', now).sections[section].rows
  expect(rows('day').map((row) => row.slice(1))).toEqual([[1, 2800, 1000, 100, 900]])
  expect(rows('cat')).toEqual([
    ['Flex', 1, 30, 1950],
    ['Heat Press', 1, 5, 900],
  ])
  expect(rows('cat', 1)).toEqual([
    ['Panaflex (Star)', '30 sq ft', 1950, 1440, 510],
    ['Heat Press (shirt)', '5 pc', 900, 450, 450],
  ])
  expect(rows('cust')).toEqual([['Ali', 1, 2800, 1000, 3500]])
  expect(rows('due')).toEqual([['Ali', '0300', 2, expect.stringMatching(/^\d+ din$/), 3500]])
  expect(rows('pay')).toEqual([['Cash', 1000]])
  expect(rows('profit').map(([, amount]) => amount)).toEqual([2800, 50, -1890, -100, 810])
  expect(rows('mat')).toContainEqual(['Star Flex 10 ft roll', '3 ft', 0, 0, '147 ft'])
  expect(rows('mat')).toContainEqual(['Sublimation paper', '5 sheet', 0, 0, '135 sheet'])
  expect(rows('late')).toEqual([expect.arrayContaining(['INV-0001', expect.stringContaining('Late tayyar hua')])])

  const { receipt, slip } = billPaper(khata, bill)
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
  expect(orderTotal(await order(0, { lines, disc: 500, taxPct: 17 }))).toBe(4680)
  const { work, profit } = periodFigures(khata, periodRange('today', source.time))
  expect([work, profit]).toEqual([4680, 1500])
  const [{ rows }] = buildPrintReport(khata, 'profit', 'today', source.time).sections
  expect(rows).toContainEqual(['Sales tax (aap ka nahi)', -680])
})

test('a bill says what a rate is for, where that is not the piece', async () => {
  const { khata, order, lineOf } = await testPrintShop()
  const lines = [
    lineOf('Visiting Card (matt)', { qty: 2 }),
    lineOf('Flex China', { l: 6, w: 3 }),
    lineOf('Mug Printing'),
  ]
  expect(billPaper(khata, await order(0, { lines })).receipt.items).toMatchObject([
    { qtyText: '2000', rateText: '1,800', amountText: '3,600', subText: '2000 pcs • Rate per 1000 pcs' },
    { qtyText: '1', rateText: '28', amountText: '504', subText: '6 x 3 ft • 18 sq ft • Rate per sq ft' },
    { qtyText: '1', rateText: '450', amountText: '450', subText: '' },
  ])
})
