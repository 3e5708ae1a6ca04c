import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import type { BooksBill } from '#editions/shopTemplate/bills/bill.ts'
import { periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { agingNow, billOpen } from '#editions/shopTemplate/parties/aging.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { returnTotal } from '#editions/shopTemplate/returns/return.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { billLayout } from './billLayout.ts'
import { autoPartsData } from './data.ts'
import { autoParts } from './kind.ts'
import { gstReport, salesmanReport } from './reports/autoPartsReports.ts'

const dayOf = (name: 'today' | 'yesterday', now: number) => ({ ...periodRange(name, now), name })

/** Pads that cost 2,000, and Akram who may buy them. */
async function padShop() {
  const { books, source } = await testBooks(autoParts, autoPartsData)
  const pad = { item: 'item_pad', name: 'Brake Pad', unit: 'set', f: 1, qty: 1, price: 3_500, cost: 0 }
  accepted(
    await books.db.addItem('item_pad', { name: 'Brake Pad', base: 'set', cost: 2_000, retail: 3_500, openD: 50 }),
  )
  accepted(await books.db.addCustomer('cust_akram', { name: 'Akram' }))
  accepted(await books.db.addSupplier('sup_madni', { name: 'Madni' }))
  const sell = async (uid: string, bill: Partial<BooksBill> = {}) =>
    accepted(await books.db.saveBill(uid, { lines: [pad], paid: 1e6, ...bill }))
  const takeBack = async (uid: string, bill: string, qty: number, refund = 'cash') => {
    const { cust: party } = books.bills.get(bill)!
    const lines = [{ ...pad, rate: 3_500, qty }]
    return returnTotal(accepted(await books.db.addReturn(uid, { bill, party, refund, lines })))
  }
  return { books, source, pad, sell, takeBack }
}

test.each<[string, Partial<BooksBill>, number, number[]]>([
  ['less its share of the discount', { disc: 350 }, 1, [3_150]],
  ['with the GST that was charged on top, but without the freight', { disc: 500, tax: 540, delivery: 400 }, 1, [3_540]],
  ['in thirds, of which the last takes the rest', { disc: 500 }, 3, [3_333, 3_333, 3_334]],
  ['nothing for goods that were given away', { disc: 9_000 }, 1, [0]],
])('goods are paid back %s', async (_, terms, count, refunds) => {
  const { pad, sell, takeBack } = await padShop()
  await sell('bill_1', { lines: [{ ...pad, qty: count }], ...terms })
  const paidBack: number[] = []
  for (const at of refunds.keys()) paidBack.push(await takeBack(`ret_${at}`, 'bill_1', 1))
  // 3 pads for 10,500 less 500 have brought 10,000.
  expect(paidBack).toEqual(refunds)
})

test('what comes back counts on its day: in sale, profit, GST and commission', async () => {
  const { books, source, pad, sell, takeBack } = await padShop()
  const [today, yesterday] = [dayOf('today', source.time), dayOf('yesterday', source.time)]
  const terms = { date: yesterday.start, disc: 500, tax: 540, salesman: 'Asif', smPct: 10 }
  await sell('bill_old', { lines: [{ ...pad, qty: 2 }], ...terms, tax: 1_170, delivery: 800 })
  const before = periodTotals(books, yesterday)
  await takeBack('ret_1', 'bill_old', 1)
  expect(periodTotals(books, yesterday)).toEqual(before)
  expect(before).toMatchObject({ sale: 8_470, profit: 2_500, cash: 8_470 })
  // One of two pads: half of 6,500 and of 1,170.
  expect(periodTotals(books, today)).toMatchObject({ bills: 0, sale: -3_835, profit: -1_250, cash: -3_835 })
  expect(salesmanReport.make!(books, today).sections[0].rows).toEqual([['Asif', '10%', 0, -3_835, 0, -325]])
  const gst = (period: ReturnType<typeof dayOf>) => gstReport.make!(books, period).sections[0].total
  expect(gst(yesterday)?.slice(3)).toEqual([6_500, 800, 1_170, 8_470])
  expect(gst(today)?.slice(3)).toEqual([-3_250, 0, -585, -3_835])
})

test('a discount above the bill costs no more than the goods', async () => {
  const { books, source, sell } = await padShop()
  await sell('bill_1', { disc: 100_000, paid: 0 })
  expect(periodTotals(books, dayOf('today', source.time))).toMatchObject({ sale: 0, profit: -2_000 })
})

test('money that moves in the khata of a deleted party brings him back', async () => {
  const { books, pad, sell } = await padShop()
  await sell('bill_1', { cust: 'cust_akram', method: 'udhaar', paid: 0 })
  accepted(await books.db.addPayment('pay_1', { kind: 'cust', party: 'cust_akram', amount: 3_500, method: 'cheque' }))
  const lines = [{ ...pad, qty: 5, rate: 2_000 }]
  accepted(await books.db.addPurchase('pur_1', { sup: 'sup_madni', lines, paid: 10_000 }))
  await books.db.deleteCustomer('cust_akram')
  await books.db.deleteSupplier('sup_madni')
  expect([books.customers.rows, books.suppliers.rows]).toEqual([[], []])

  // the cheque bounced, and the purchase was not paid after all
  await books.db.deletePayment('pay_1')
  accepted(await books.db.changePurchase('pur_1', { paid: 0 }))
  expect(books.customers.rows.map(({ uid, name }) => [name, customerBalance(books, uid)])).toEqual([['Akram', 3_500]])
  expect(books.suppliers.rows.map(({ uid, name }) => [name, supplierBalance(books, uid)])).toEqual([['Madni', 10_000]])
})

test('an old purchase that is corrected gives its items only the prices that the correction changed', async () => {
  const { books, pad } = await padShop()
  const line = { ...pad, rate: 1_800, retail: 3_000 }
  accepted(await books.db.addPurchase('pur_old', { sup: 'sup_madni', lines: [line], loc: 'godam' }))
  accepted(await books.db.changeItem('item_pad', { cost: 2_100, retail: 3_600 }))
  accepted(await books.db.changePurchase('pur_old', { note: 'photo', lines: [{ ...line, qty: 2 }] }))
  expect(books.items.get('item_pad')).toMatchObject({ cost: 2_100, retail: 3_600 })
  accepted(await books.db.changePurchase('pur_old', { lines: [{ ...line, rate: 1_900 }] }))
  expect(books.items.get('item_pad')).toMatchObject({ cost: 1_900, retail: 3_600 })
  accepted(await books.db.deletePurchase('pur_old'))
  expect(books.items.get('item_pad')).toMatchObject({ cost: 1_900, retail: 3_600 })
})

test('a bill that a later payment has settled owes nothing, on paper and in the lists', async () => {
  const { books, source, sell } = await padShop()
  const udhaar = { cust: 'cust_akram', method: 'udhaar', paid: 0 }
  const first = await sell('bill_1', udhaar)
  const print = () => billPaper(books, first, billLayout).receipt
  expect(print()).toMatchObject({ stamp: 'UDHAAR', paidRows: [], dueRow: ['KUL BAQI', 'Rs 3,500'] })
  source.time++
  accepted(await books.db.addPayment('pay_1', { kind: 'cust', party: 'cust_akram', amount: 3_500 }))
  const since = [['Khate se wusool', 'Rs 3,500']]
  expect(print()).toMatchObject({ stamp: 'PAID', paidRows: since, dueRow: undefined })
  const second = await sell('bill_2', udhaar)
  expect([first, second].map((bill) => billOpen(books, bill))).toEqual([0, 3_500])
})

test('money for one vehicle pays its own bills, also once it was entered for the wrong one', async () => {
  const { books, source, sell } = await padShop()
  const udhaar = { cust: 'cust_akram', method: 'udhaar', paid: 0 }
  const bills: BooksBill[] = []
  for (const site of ['LEA-1234', 'ABC-55', 'ABC-55']) {
    source.time++
    bills.push(await sell(`bill_${bills.length}`, { ...udhaar, site }))
  }
  const payFor = async (site: string) => {
    const payment = { kind: 'cust', party: 'cust_akram', amount: 5_000, site }
    accepted(await books.db.addPayment(`pay_${site}`, payment))
    return bills.map((bill) => billOpen(books, bill))
  }
  expect(await payFor('LEA-1234')).toEqual([0, 2_000, 3_500])
  await books.db.deletePayment('pay_LEA-1234')
  expect(await payFor('ABC-55')).toEqual([3_500, 0, 2_000])
})

test.each([
  ['cash', 'raqam lautai'],
  ['khata', 'khate mein'],
])('a paid bill whose goods came back for %s says so on all its papers', async (refund, where) => {
  const { books, sell, takeBack } = await padShop()
  const bill = await sell('bill_1', { cust: 'cust_akram' })
  await takeBack('ret_1', 'bill_1', 1, refund)
  const { receipt, slip, text } = billPaper(books, bill, billLayout)
  expect(receipt.paidRows).toContainEqual([`Maal wapas (${where})`, 'Rs 3,500'])
  for (const paper of [slip?.('80mm'), text]) expect(paper).toMatch(new RegExp(`Maal wapas \\(${where}\\).* 3,500`))
})

test('an advance from the old books settles the oldest bill', async () => {
  const { books, sell } = await padShop()
  accepted(await books.db.changeCustomer('cust_akram', { opening: -3_000 }))
  const longAgo = Date.now() - 90 * 86_400_000
  await sell('bill_1', { cust: 'cust_akram', method: 'udhaar', paid: 0, date: longAgo })
  expect(agingNow(books, books.customers.get('cust_akram')!)).toEqual([0, 0, 500])
})
