import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { dayKey } from '#core/formats/dates.ts'
import { supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { fillSmallShop } from '#editions/shopTemplate/testSmallShop.ts'
import { hardwareData } from '../data.ts'
import { hardware, hardwareDb } from '../kind.ts'
import { closingBreakdown } from './closingBreakdown.ts'
import { closingPaper } from './closingPaper.ts'
import { dayClosingId, dayClosings } from './dayClosing.ts'

const date = new Date(2026, 2, 10, 15).getTime()
const nextMidnight = new Date(2026, 2, 11).getTime()

test('only the day’s cash counts, a day has one closing, and the next day opens with what was left', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  const db = hardwareDb(books.shop)
  // 300 on an udhaar bill and 2,500 in cash; a cancelled bill and a cheque stay out.
  await fillSmallShop(books, 'thekedar', date)
  const goods = (rate: number) => [{ item: 'item_pad', name: 'Pad', unit: 'set', f: 1, qty: 1, rate }]
  const work = [
    db.saveBill('bill_bank', { date, method: 'online', paid: 9, lines: [{ ...goods(0)[0], price: 9, cost: 0 }] }),
    db.addPayment('pay_in', { date, kind: 'cust', party: 'cust_akram', amount: 700 }),
    db.addPayment('pay_out', { date, kind: 'sup', party: 'sup_madni', amount: 400 }),
    db.addPurchase('pur_cash', { date, sup: 'sup_madni', lines: goods(2_000), paid: 500 }),
    db.addPurchase('pur_bank', { date, sup: 'sup_madni', lines: goods(900), paid: 900, method: 'online' }),
    db.addReturn('ret_in', { date, kind: 'sup', lines: goods(60) }),
    db.addReturn('ret_out', { date, lines: goods(80) }),
    db.addReturn('ret_khata', { date, refund: 'khata', party: 'cust_akram', lines: goods(5) }),
    db.addExpense('exp_tea', { date, amount: 120 }),
    db.addExpense('exp_bank', { date, amount: 999, method: 'online' }),
    db.addExpense('exp_tomorrow', { date: nextMidnight, amount: 7 }),
  ]
  for (const answer of await Promise.all(work)) accepted(answer)

  const first = accepted(
    await db.closeDay(date, { opening: 1_000, counted: 3_430, notes: { 1000: 3, coins: 430 }, by: 'first' }),
  )
  expect(first.parts).toEqual({ sale: 2_800, wasool: 700, supRet: 60, pur: 500, supPay: 400, exp: 120, custRet: 80 })
  expect(first.expected).toBe(3_460)
  expect(closingPaper(books, first).receipt).toMatchObject({
    stamp: 'BARABAR',
    billNo: 'DC-20260310',
    dueRow: undefined,
  })

  const second = accepted(await db.closeDay(date + 1, { opening: 1_000, counted: 3_400, deposit: 3_000, by: 'second' }))
  expect(books.closings.rows.map(({ by, notes }) => [by, notes])).toEqual([['first', {}]])
  expect(closingPaper(books, second).slip?.('58mm')).toMatch(
    /Hona chahiye +3,460\n=+\nGINA HUA CASH +3,400\n=+\nSHORT +60\n/,
  )
  expect(closingBreakdown(books, nextMidnight)).toMatchObject({ opening: 400, cashIn: 0, cashOut: 7 })
})

test('the money of a deleted purchase never left the drawer', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  accepted(await books.db.addSupplier('sup_madni', { name: 'Madni' }))
  const lines = [{ item: 'item_pad', name: 'Pad', unit: 'set', f: 1, qty: 1, rate: 600 }]
  accepted(await books.db.addPurchase('pur_1', { date, sup: 'sup_madni', lines, paid: 600 }))
  accepted(await books.db.deletePurchase('pur_1'))
  expect(supplierBalance(books, 'sup_madni')).toBe(0)
  expect(closingBreakdown(books, date)).toMatchObject({ cashOut: 0 })
})

test('a day that is counted again is sent whole, so no other counter’s deposit is taken off this count', async () => {
  const { shop } = (await testBooks(hardware, hardwareData)).books
  const { closeDay } = hardwareDb(shop)
  await closeDay(date, { opening: 0, counted: 3_400 })
  const { row } = (await shop.db.nextToSend(0, {}, []))!
  await closeDay(date, { opening: 0, counted: 3_430 })
  expect((await shop.db.nextToSend(row, {}, []))!.writes[0].set).toMatchObject({ counted: 3_430, deposit: 0 })
})

test('a closed day stays its date when the computer is set to another time zone', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  // closed where midnight came three hours earlier
  const day = new Date(2026, 2, 10).getTime() - 3 * 3_600_000
  await books.shop.db.upsertDoc(dayClosings.write({ day, counted: 500 }, dayClosingId(date)))
  expect(books.closings.rows.map((closing) => dayKey(closing.day))).toEqual(['2026-03-10'])
  expect(closingBreakdown(books, date).opening).toBe(0)
  expect(closingBreakdown(books, nextMidnight).opening).toBe(500)
})
