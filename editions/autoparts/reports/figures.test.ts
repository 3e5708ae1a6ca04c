import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { receiptWidgetFor } from '#documents/receipt/receiptWidgetFor.tsx'
import { agingNow } from '#editions/shopTemplate/parties/aging.ts'
import {
  booksPaymentReceipt,
  customerStatement,
  khataReminderText,
} from '#editions/shopTemplate/parties/khataPapers.ts'
import { dailyReport } from '#editions/shopTemplate/reports/booksReports.ts'
import {
  agingReport,
  reorderReport,
  stockValueReport,
  supplierReport,
} from '#editions/shopTemplate/reports/tradeReports.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { fillSmallShop } from '#editions/shopTemplate/testSmallShop.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { autoPartsData } from '../data.ts'
import { autoPartsAlerts } from '../home/alerts.ts'
import { autoParts } from '../kind.ts'
import { autoPartsSheets } from '../settings/autoPartsSheets.ts'
import { brandReport, deadStockReport, gstReport, salesmanReport } from './autoPartsReports.ts'

const now = Date.now()
const today = { ...periodRange('today', now), name: 'Aaj' }
const always = { ...periodRange('all', now), name: 'Ab tak' }

async function partsShop() {
  const { books } = await testBooks(autoParts, autoPartsData)
  await fillSmallShop(books, 'mechanic', now)
  return books
}

test('the reports agree with the figures worked out by hand', async () => {
  const books = await partsShop()
  const tables = (report: { make?: typeof brandReport.make }, period = today) => report.make!(books, period).sections
  expect(tables(dailyReport)[0].total).toEqual(['Kul', 2, 3_600, 2_800, 800, 0, 800])
  expect(tables(dailyReport, always)[0].rows.map((row) => row[2])).toEqual([3_000, 2_500, 3_600])
  expect(tables(brandReport).map(({ rows }) => rows)).toEqual([
    [
      ['Brake', 2_500, '69%', 500],
      ['Filter', 1_100, '31%', 300],
    ],
    [
      ['-', 2_500, 500],
      ['Local', 1_100, 300],
    ],
    [
      ['Brake Pad', '1 set', 2_500],
      ['Oil Filter', '2 pc', 1_100],
    ],
  ])
  expect(tables(agingReport(''))[0].total).toEqual(['Kul', '', '', 5_300, 800, 2_500, 2_000])
  expect(tables(reorderReport)).toMatchObject([
    { title: 'Madni Traders', rows: [['Oil Filter', '', '10 pc', '-7 pc', '3 pc', '5 pc', '7 pc']] },
  ])
  expect(tables(stockValueReport)[0].total).toEqual(['Kul', 4_000, 13_200, 17_200, 21_800])
  expect(tables(supplierReport, always)[0].rows).toEqual([['Madni Traders', '0321-7654321', 4_000, 0, 3_500]])
  expect(tables(salesmanReport)[0].rows).toEqual([['Asif', '2%', 1, 1_100, 800, 22]])
})

test('alerts and aging follow a payment', async () => {
  const books = await partsShop()
  const titles = () => autoPartsAlerts(books.shop).flatMap((alert) => (alert ? [alert.title] : []))
  expect(titles()).toEqual([
    '1 parts kam reh gaye',
    '1 party limit se upar',
    expect.stringMatching(/^Purana udhaar .* 2,000$/),
  ])
  await books.db.addPayment('pay_2', { kind: 'cust', party: 'cust_akram', amount: 2_100 })
  expect(agingNow(books, books.customers.get('cust_akram')!)).toEqual([800, 2_400, 0])
  expect(titles()).toEqual(['1 parts kam reh gaye'])
})

test('a vehicle’s statement has its own rows, while the receipt of its payment tells the whole khata', async () => {
  const books = await partsShop()
  const akram = books.customers.get('cust_akram')!
  const statement = customerStatement(books, akram, { site: 'LEA-1234' })
  expect(statement).toMatchObject({
    subtitle: 'Gari: LEA-1234',
    total: 2_000,
    qrData: 'TALLIVO|APKHATA|Akram Workshop|2000',
  })
  expect(statement.tableRows.map((row) => row.slice(2))).toEqual([
    ['3,000', '', '3,000'],
    ['', '1,000', '2,000'],
  ])
  expect(booksPaymentReceipt(books, books.payments.get('pay_1')!)).toMatchObject({
    summaryRows: [['Pichla baqi', 'Rs 6,300']],
    stamp: 'BAQI Rs 5,300',
  })
})

test('the page on which a vehicle’s statement goes out names what was paid for the whole khata', async () => {
  const books = await partsShop()
  const page = () => {
    const statement = customerStatement(books, books.customers.get('cust_akram')!, { site: 'LEA-1234', days: today })
    return renderToStaticMarkup(receiptWidgetFor(statement, 'a4'))
  }
  expect(page()).not.toContain('Payment (Gari ke baghair)')
  accepted(await books.db.addPayment('pay_2', { kind: 'cust', party: 'cust_akram', amount: 700, method: 'cash' }))
  expect(page().replace(/<[^>]*>/g, '')).toMatch(/Payment \(Gari ke baghair\).{0,3}Rs\.? 700/)
})

test('what a reminder lists comes to what it asks for', async () => {
  const books = await partsShop()
  accepted(await books.db.changeCustomer('cust_akram', { opening: 4_000 }))
  accepted(await books.db.addPayment('pay_2', { kind: 'cust', party: 'cust_akram', amount: 700, method: 'cash' }))
  const amounts = khataReminderText(books, books.customers.get('cust_akram')!).matchAll(/Rs (-?[\d,]+)/g)
  expect([...amounts].map(([, amount]) => amount)).toEqual(['8,600', '2,000', '2,500', '4,000', '800', '-700'])
})

test('who has paid in advance reads so on every paper', async () => {
  const books = await partsShop()
  const akram = books.customers.get('cust_akram')!
  const payment = { kind: 'cust', party: akram.uid, amount: 6_300, method: 'cash' }
  const receipt = booksPaymentReceipt(books, accepted(await books.db.addPayment('pay_more', payment)))
  const ofVehicle = customerStatement(books, akram, { site: 'LEA-1234' })
  for (const { blocks } of [receipt, customerStatement(books, akram), ofVehicle])
    expect(blocks.at(-1)?.lines).toEqual(['Advance baqi: Rs 1,000'])
  expect(khataReminderText(books, akram)).toMatch(/advance: \*Rs\.? 1,000\*/)
})

test('the statement of one day begins with what was owed before it', async () => {
  const books = await partsShop()
  const { tableRows, summaryRows, total } = customerStatement(books, books.customers.get('cust_akram')!, {
    days: today,
  })
  expect(tableRows.map((row) => row.slice(1))).toEqual([
    ['Pichla baqi', '', '', '5,500'],
    ['Bill 0003', '1,100', '300', '6,300'],
    ['Payment • Cheque', '', '1,000', '5,300'],
  ])
  expect(summaryRows[0]).toEqual(['Pichla baqi', 'Rs 5,500'])
  expect(total).toBe(5_300)
})

test('the statement of past days asks for nothing that was paid since', async () => {
  const books = await partsShop()
  const akram = books.customers.get('cust_akram')!
  const past = () => customerStatement(books, akram, { days: { start: 0, end: today.start - 1 } })
  expect(past()).toMatchObject({ total: 5_500, paidRows: [['Aaj ka baqi', 'Rs 5,300']], stamp: 'BAQI' })
  const rest = { kind: 'cust', party: akram.uid, amount: 5_300, method: 'cash', date: today.start }
  accepted(await books.db.addPayment('pay_rest', rest))
  const { blocks, ...paid } = past()
  expect(paid).toMatchObject({ total: 5_500, paidRows: [['Aaj ka baqi', 'Rs 0']], stamp: 'CLEAR' })
  expect(blocks[0].lines).toEqual(['Khata clear hai!'])
})

test('the workbook keeps a cancelled bill, with nothing to its total', async () => {
  const sheets = autoPartsSheets(await partsShop())
  const { header, rows } = sheets[1]
  expect(header.join()).toBe('Bill #,Tareekh,Customer,Gari,Salesman,Rate,Parts,GST,Total,Diya,Baqi,Tareeqa,Status')
  expect(rows[0].slice(-5)).toEqual(['0', '0', '0', 'Cash', 'Cancel'])
})

test('dead stock is what lies unsold, and GST is counted without cancelled bills', async () => {
  const books = await partsShop()
  await books.db.addItem('item_lamp', { name: 'Lamp', cost: 700, openG: 3, createdAt: now - 200 * 86_400_000 })
  const lines = [{ item: 'item_pad', name: 'Brake Pad', unit: 'set', f: 1, qty: 1, price: 2_500, cost: 0 }]
  const bill = { date: now, lines, disc: 500, delivery: 800, tax: 360, paid: 3_160 }
  for (const uid of ['bill_taxed', 'bill_void']) await books.db.saveBill(uid, bill)
  await books.shop.db.upsertDoc(autoParts.families.bills.write({ cancelled: true }, 'bill_void'))
  expect(deadStockReport(180).make!(books, always).sections[0].rows).toEqual([
    ['Lamp', '', '', '3 pc', 'Kabhi nahi', 700, 2_100],
  ])
  expect(gstReport.make!(books, today).sections[0].total?.slice(2)).toEqual(['1 bills', 2_000, 800, 360, 3_160])
  const { header, rows } = autoPartsSheets(books)[1]
  expect(rows.map((row) => row[header.indexOf('GST')]).sort()).toEqual(['0', '0', '0', '0', '0', '0', '360'])
})
