import fc from 'fast-check'
import { expect, test } from 'vitest'
import { talliesOf } from '#core/database/documents/tallies.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { testShop } from '#core/database/testShop.ts'
import { allTime, type DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { backupPiece, readBackupFile, restoreDocs } from '#editions/shared/backup/backupDocs.ts'
import { printShopData } from '../data.ts'
import { materialBooks, materials } from '../materials/material.ts'
import { orders, orderTotal } from '../orders/order.ts'
import { lineSqFt } from '../orders/orderLine.ts'
import { statuses } from '../orders/status.ts'
import { payments } from '../payments/payment.ts'
import { totalAmount } from '../reports/recordColumns.ts'
import { printBackup } from '../settings/allData.ts'
import { testPrintShop } from '../testPrintShop.ts'
import { customerBooks, customerInUse, customers } from './customer.ts'
import { balanceReminderText, customerStatementReceipt } from './khataPapers.ts'

test.each([
  { opening: 1000, paid: 1200, balance: 300, open: 300 },
  { opening: -200, paid: 0, balance: 300, open: 300 },
  { opening: 0, paid: 700, balance: -200, open: 0 },
])(
  'an opening of $opening, a bill of 500 and $paid paid leave $open open',
  async ({ opening, paid, balance, open }) => {
    const { khata, cust, order, pay } = await testPrintShop(opening)
    const bill = await order(500)
    if (paid) await pay(paid)
    expect([khata.balance(cust), khata.openAmount(bill), khata.statementRows(cust).at(-1)?.balance]).toEqual([
      balance,
      open,
      balance,
    ])
  },
)

test('work that is added to an order while its form is open is no earlier balance', async () => {
  const { khata, cust, order, pay } = await testPrintShop(100)
  const opened = await order(500)
  accepted(await khata.db.changeOrder(opened.uid, { lines: [...opened.lines, { ...opened.lines[0], price: 300 }] }))
  await pay(200, opened.uid)
  expect(khata.balanceWithout(cust, opened)).toBe(100)
})

test('what a reminder lists comes to what it asks for', async () => {
  const { khata, order, cust } = await testPrintShop(500)
  for (let bill = 1; bill <= 10; bill++) await order(bill * 100)
  const amounts = balanceReminderText(khata, khata.get(customers, cust)!).matchAll(/Rs ([\d,]+)/g)
  const [asked, ...listed] = [...amounts].map(([, amount]) => Number(amount.replace(',', '')))
  expect([asked, sumOf(listed, (amount) => amount)]).toEqual([6_000, 6_000])
})

test('an advance pays its own order first, and the older bills once that is cancelled', async () => {
  const { khata, cust, order } = await testPrintShop(100)
  const old = await order(400, { date: 1 })
  const recent = await order(900, {}, 300)
  expect([khata.paidOn(old), khata.paidOn(recent)]).toEqual([0, 300])
  expect(khata.allocationPreview(cust, 550)).toMatchObject([
    { id: 'opening', paid: 100 },
    { id: old.uid, paid: 400 },
    { paid: 50, left: 550 },
  ])
  const cancelled = accepted(await khata.db.changeOrder(recent.uid, { cancelled: true }))
  expect([khata.paidOn(old), khata.paidOn(cancelled), khata.balance(cust)]).toEqual([200, 0, 200])
  expect(refusalOf(await khata.db.deleteCustomer(cust))).toBe(customerInUse)
})

test('an order that is taken up again after its money went back is as open as its khata', async () => {
  const { khata, cust, order, pay, source } = await testPrintShop()
  const [older, undone] = [await order(500, { date: 1 }, 500), await order(900, {}, 600)]
  accepted(await khata.db.changeOrder(undone.uid, { cancelled: true }))
  await pay(-600)
  expect(khata.balance(cust)).toBe(0)
  accepted(await khata.db.changeOrder(undone.uid, { cancelled: false }))
  expect([khata.balance(cust), khata.openAmount(undone), khata.openAmount(older)]).toEqual([900, 900, 0])
  const paidAtOnce = await order(700, { date: source.time + 1 }, 700)
  expect([khata.openAmount(undone), khata.openAmount(paidAtOnce)]).toEqual([900, 0])
})

test('an order that is cancelled on a later day stays in the khata of its own', async () => {
  const { khata, cust, order } = await testPrintShop()
  const [old, today] = [await order(4_000, { date: 86_400_000 }), await order(500)]
  for (const { uid } of [old, today]) accepted(await khata.db.changeOrder(uid, { cancelled: true }))
  expect(khata.statementRows(cust).map(({ debit, credit, balance }) => [debit, credit, balance])).toEqual([
    [4_000, 0, 4_000],
    [0, 4_000, 0],
  ])
})

test('a statement of some days counts as work and as paid what the whole khata does', async () => {
  const { khata, cust, order, pay } = await testPrintShop(-200)
  const undone = await order(4_000, { date: 86_400_000 }, 1_000)
  await order(300)
  accepted(await khata.db.changeOrder(undone.uid, { cancelled: true }))
  await pay(-700)
  const sums = (days?: DateRange) => {
    const { metaRows, summaryRows } = customerStatementReceipt(khata, khata.get(customers, cust)!, days)
    return [...metaRows.filter(([label]) => label === 'Bills'), ...summaryRows]
  }
  const expected = [
    ['Bills', '1'],
    ['Pichla baqi', 'Rs -200'],
    ['Kul kaam', 'Rs 300'],
    ['Kul wusool', 'Rs 300'],
  ]
  expect([sums(), sums({ start: 1, end: allTime.end }), sums(allTime)]).toEqual([expected, expected, expected])
})

type Shop = Awaited<ReturnType<typeof testPrintShop>>
const oneOfRows = <Row>(rows: readonly Row[], n: number): Row | undefined => rows[n % rows.length]

const steps: ((shop: Shop, n: number) => unknown)[] = [
  ({ order, lineOf }, n) =>
    order(
      0,
      { date: n, taxPct: n % 2 ? 16 : 0, lines: [lineOf('Flex China', { l: 200 + n, w: 91, su: 'cm' })] },
      n % 300,
    ),
  ({ order, lineOf }, n) =>
    order(0, { date: n, disc: n, lines: [lineOf('Visiting Card (matt)', { qty: 1 + (n % 3) })] }),
  ({ khata, pay }, n) => pay(n + 0.25, n % 2 ? oneOfRows(khata.all(orders), n)?.uid : ''),
  ({ khata }, n) => khata.db.changeOrder(oneOfRows(khata.all(orders), n)?.uid ?? 'ord_', { cancelled: n % 3 > 0 }),
  ({ khata }, n) =>
    khata.db.changeOrder(oneOfRows(khata.all(orders), n)?.uid ?? 'ord_', {
      status: statuses[n % statuses.length],
      disc: n,
    }),
  ({ khata, cust, pay }) => khata.balance(cust) < -1 && pay(khata.balance(cust)),
  ({ khata }, n) => khata.db.deleteRecord(payments.name, oneOfRows(khata.all(payments), n)?.uid ?? 'pay_'),
  ({ khata, cust }, n) => khata.db.changeRecord(customers.name, cust, { opening: n - 300 }),
]

function checkAgainstRecount({ khata, cust, lineOf }: Shop): void {
  const live = khata.all(orders).filter(({ cancelled }) => !cancelled)
  const { opening } = khata.get(customers, cust)!
  const [work, paid] = [sumOf(live, orderTotal), totalAmount(khata.all(payments))]
  expect(khata.balance(cust)).toBeCloseTo(opening + work - paid)
  expect(khata.statementRows(cust).at(-1)?.balance ?? 0).toBeCloseTo(opening + work - paid)
  // Bills never get more than was paid or stood as an advance, and no money lies unused beside an open bill.
  const onBills = sumOf(live, (order) => khata.paidOn(order))
  // A payment may have been deleted after its money went back.
  const money = Math.max(paid + Math.max(-opening, 0), 0)
  expect(onBills).toBeLessThan(Math.min(work, money) + 0.01)
  expect(onBills).toBeGreaterThan(Math.min(work, money - Math.max(opening, 0)) - 0.01)
  expect(khata.jobsInHand()).toEqual(live.filter(({ status }) => status !== 'delivered'))
  const roll = khata.get(materials, lineOf('Flex China').stock)!
  const drawn = live.flatMap(({ lines }) => lines).filter(({ stock }) => stock === roll.uid)
  expect(khata.stockOf(roll).left).toBeCloseTo(300 - sumOf(drawn, lineSqFt) / 6)
}

test('after any work the books agree with a plain recount, and so does their backup', async () => {
  const work = fc.array(fc.tuple(fc.constantFrom(...steps), fc.integer({ min: 1, max: 999 })), {
    minLength: 20,
    maxLength: 40,
  })
  const holds = fc.asyncProperty(work, async (chosen) => {
    const shop = await testPrintShop()
    for (const [step, n] of chosen) {
      await step(shop, n)
      checkAgainstRecount(shop)
    }
    const saved = printBackup.collections.map((name) => [
      name,
      JSON.parse(`[${shop.tx((tx) => backupPiece(tx, name, '')).json}]`),
    ])
    const file = JSON.stringify({ app: 'Inkvora', docs: Object.fromEntries(saved) })
    const { docs } = readBackupFile(file, 'Inkvora', printBackup.collections)!
    const restored = testShop(printShopData)
    restored.tx((tx) => restoreDocs(tx, docs))
    const books = (tx: Tx) =>
      [customerBooks.work, customerBooks.paid, materialBooks.units].map((book) =>
        [...talliesOf(tx, book)].filter(([, sum]) => sum),
      )
    expect(restored.tx(books)).toEqual(shop.tx(books))
  })
  await fc.assert(holds, { numRuns: 15, seed: 21 })
})
