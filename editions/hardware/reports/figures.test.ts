import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { categoryReport } from '#editions/shopTemplate/reports/tradeReports.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { fillSmallShop } from '#editions/shopTemplate/testSmallShop.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { dayClosings } from '../closing/dayClosing.ts'
import { hardwareData } from '../data.ts'
import { expenses } from '../expenses/expense.ts'
import { hardware } from '../kind.ts'
import { closingReport, expenseReport, shadeReport } from './hardwareReports.ts'

const now = Date.now()
const today = { ...periodRange('today', now), name: 'Aaj' }
const always = { ...periodRange('all', now), name: 'Ab tak' }

test('expenses come off the profit, and a closing within the tolerance is even', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  await fillSmallShop(books, 'thekedar', now)
  await books.shop.db.writeDocs([
    expenses.write({ date: now, cat: 'chai', amount: 950 }),
    expenses.write({ date: today.start - 1, cat: 'chai', amount: 77 }),
    dayClosings.write({ day: today.start, expected: 1_000, counted: 950 }),
    dayClosings.write({ day: today.start - 1, expected: 1_000, counted: 949 }),
  ])
  expect(expenseReport.make!(books, today).sections[0].rows.map(([, amount]) => amount)).toEqual([
    3_600, 800, 950, -150,
  ])
  expect(closingReport.make!(books, always).sections[0].rows.map((row) => row.slice(6))).toEqual([
    [-50, 'Barabar'],
    [-51, 'SHORT'],
  ])
})

test('the shades are ranked by what was sold of them', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  await books.db.addItem('item_paint', { name: 'Emulsion' })
  const can = { item: 'item_paint', name: 'Emulsion', unit: 'gallon', f: 4, price: 3_000, cost: 0, qty: 1 }
  const lines = [can, { ...can, shade: 'Mint' }, { ...can, shade: 'Mint' }, { ...can, shade: 'Rose', qty: 3 }]
  accepted(await books.db.saveBill('bill_1', { date: now, lines, disc: 1_800, delivery: 500, paid: 16_700 }))
  expect(shadeReport.make!(books, today).sections[0].rows).toEqual([
    ['Rose', 1, 8_100],
    ['Mint', 2, 5_400],
  ])
  expect(categoryReport('Category-wise sale', '').make!(books, today).sections[0]).toMatchObject({
    rows: [
      ['Hardware', 16_200, '97%', 16_200],
      ['Delivery', 500, '3%', 0],
    ],
    total: ['Kul', 16_700, '100%', 16_200],
  })
})
