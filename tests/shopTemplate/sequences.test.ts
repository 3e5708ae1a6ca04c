import { afterEach, expect, test, vi } from 'vitest'
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { isRefused } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { autoPartsData } from '#editions/autoparts/data.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { closingBreakdown } from '#editions/hardware/closing/closingBreakdown.ts'
import { hardwareData } from '#editions/hardware/data.ts'
import { type HardwareStore, hardware } from '#editions/hardware/kind.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import type { TradeKind } from '#editions/shopTemplate/BooksKind.ts'
import { booksStore, type TradeStore, untilLoaded } from '#editions/shopTemplate/BooksStore.ts'
import { billProfit } from '#editions/shopTemplate/bills/bill.ts'
import { periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { itemSale } from '#editions/shopTemplate/dashboard/soldGoods.ts'
import { billOpen } from '#editions/shopTemplate/parties/aging.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { agingBuckets, customerKhata, supplierKhata } from '#editions/shopTemplate/parties/khata.ts'
import { dailySection } from '#editions/shopTemplate/reports/booksReports.ts'
import { itemHistory } from '#editions/shopTemplate/stock/itemHistory.ts'
import { godamQty, shopFloorQty, shortStockItems } from '#editions/shopTemplate/stock/stock.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { threeDevices } from '../threeDevices.ts'
import { netOf, recount } from './recount.ts'
import { type Dice, hardwareSteps, steps as tradeSteps } from './steps.ts'

const seeds = Number(process.env.TALLIVO_SEEDS ?? 6)
const stepsPerRun = 200

function diceOf(seed: number): Dice {
  let state = seed * 7919
  const below = (limit: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * limit)
  }
  return { below, oneOf: (choices) => choices[below(choices.length)] }
}

/** Every month from the first bill on, also over the turn of a year. */
function monthsUntil(now: number, bills: { date: number }[]): DateRange[] {
  const first = new Date(bills.reduce((earliest, { date }) => Math.min(earliest, date), now))
  const monthAt = (at: number) => new Date(first.getFullYear(), first.getMonth() + at).getTime()
  const months: DateRange[] = []
  while (monthAt(months.length) <= now)
    months.push({ start: monthAt(months.length), end: monthAt(months.length + 1) - 1 })
  return months
}

function expectFigures(books: TradeStore, counted: ReturnType<typeof recount>, now: number, when: string): void {
  const same = (figure: number | undefined, plain: number, name: string) =>
    expect(figure ?? 0, `${name} ${when}`).toBeCloseTo(plain, 1)
  for (const { uid, godam, vodevu, openG, openD } of counted.items) {
    same(godamQty(books, uid), godam, 'godam')
    same(shopFloorQty(books, uid), vodevu, 'dukaan')
    const moved = sumOf(itemHistory(books, uid), ({ qty, kind }) => (kind === 'shift' ? 0 : qty))
    same(openG + openD + moved, godam + vodevu, 'history')
  }
  for (const { uid, balance, ofSiteA, aging } of counted.customers) {
    same(customerBalance(books, uid), balance, 'balance')
    same(customerKhata(books, uid).at(-1)?.balance, balance, 'khata')
    same(customerBalance(books, uid, 'A'), ofSiteA, 'balance of a site')
    same(customerKhata(books, uid, 'A').at(-1)?.balance, ofSiteA, 'khata of a site')
    const billsOfA = books.bills.where('cust', uid).filter(({ site }) => site === 'A')
    const openOfA = sumOf(billsOfA, (bill) => billOpen(books, bill))
    expect(openOfA, `open bills of a site ${when}`).toBeLessThanOrEqual(Math.max(ofSiteA, 0) + 1)
    for (const [at, due] of aging(now).entries()) same(agingBuckets(books, uid, now)[at], due, 'aging')
    const aged = sumOf(agingBuckets(books, uid, now), (due) => due)
    // Rests of half a rupee count as paid.
    expect(Math.abs(aged - Math.max(balance, 0)), `all ages ${when}`).toBeLessThan(2)
  }
  for (const { uid, balance } of counted.suppliers) {
    same(supplierBalance(books, uid), balance, 'supplier')
    same(supplierKhata(books, uid).at(-1)?.balance, balance, 'supplier khata')
  }
  const always = { start: 0, end: now }
  const { sale, profit, cash, udhaar, other } = periodTotals(books, always)
  same(sale, counted.sale, 'sale')
  same(profit, counted.profit, 'profit')
  same(cash + udhaar + other, sale, 'parts of the sale')
  same(
    sumOf(itemSale(books, always), (sold) => sold.profit),
    profit,
    'profit of all items',
  )
  const months = monthsUntil(now, counted.allBills)
  const ofMonths = months.map((month) => periodTotals(books, month))
  same(
    sumOf(ofMonths, (month) => month.sale),
    sale,
    'sale of all months',
  )
  for (const [at, month] of months.entries()) {
    const [, bills, daily, , , , dailyProfit] = dailySection(books, month).total ?? []
    expect(bills, `bills of a month ${when}`).toBe(ofMonths[at].bills)
    same(Number(daily), ofMonths[at].sale, 'sale of all days')
    same(Number(dailyProfit), ofMonths[at].profit, 'profit of all days')
  }
  same(counted.stray, 0, 'money in the khata of deleted parties')
  same(counted.overReturned, 0, 'returned beyond the bill')
  for (const { paidBack, brought, isAll } of counted.refunds) {
    expect(paidBack, `paid back ${when}`).toBeLessThanOrEqual(brought + 0.5)
    if (isAll) expect(paidBack, `paid back for all goods ${when}`).toBeGreaterThanOrEqual(brought - 0.5)
  }
  if (books.kind.id === 'hardware') {
    const today = periodRange('today', now)
    const { cashIn, cashOut } = closingBreakdown(books as unknown as HardwareStore, now)
    same(cashIn - cashOut, counted.drawer(today.start, today.end), 'drawer')
  }
  for (const bill of counted.allBills) same(bill.total, netOf(bill), 'stored total')
  expect(counted.allBills.map(({ no }) => no).sort((a, b) => a - b)).toEqual(counted.allBills.map((_, at) => at + 1))
  for (const { uid, bill } of counted.quotations) {
    const made = counted.allBills.filter(({ quote }) => quote === uid)
    expect(
      made.map((one) => one.uid),
      `bills of a quotation ${when}`,
    ).toEqual(bill ? [bill] : [])
  }
}

afterEach(() => vi.restoreAllMocks())

const shops = [
  { kind: autoParts, data: autoPartsData, steps: tradeSteps },
  { kind: hardware, data: hardwareData, steps: { ...tradeSteps, ...hardwareSteps } as typeof tradeSteps },
]

/** Each step's name as often as its weight says. */
const weightedNames = (steps: typeof tradeSteps) =>
  Object.entries(steps).flatMap(([name, [weight]]) => Array<string>(weight).fill(name))

test.each(shops)(
  'after random work the books of $kind.id equal a plain recount',
  { timeout: seeds * 50_000 },
  async ({ kind, data, steps }) => {
    const names = weightedNames(steps)
    const stored = new Set<string>()
    for (let seed = 1; seed <= seeds; seed++) {
      const { books, source, tx } = await testBooks<TradeKind>(kind, data)
      const dice = diceOf(seed)
      // On to a new year and the end of a leap February.
      source.time = new Date(2027, 10, 20).getTime()
      // Keys decide the order of records of one name. With random keys a seed would not always take the same way.
      vi.spyOn(systemSource, 'now').mockImplementation(() => source.time)
      vi.spyOn(systemSource, 'newUid').mockImplementation(source.newUid)
      if (kind === autoParts) await updateSettings(books.shop, autoParts.families.settings, { gst: true })
      for (let at = 1; at <= stepsPerRun; at++) {
        source.time += 1 + dice.below(86_400_000)
        const name = dice.oneOf(names)
        const before = books.shop.docs
        const answer = await steps[name][1](books, dice)
        if (isRefused(answer)) expect(books.shop.docs, `a refused ${name} stores nothing`).toBe(before)
        else if (books.shop.docs !== before) stored.add(name)
        if (at % 20 === 0)
          expectFigures(
            books,
            tx((tx) => recount(tx, kind.prefix)),
            source.time,
            `(seed ${seed}, step ${at})`,
          )
      }
      expect(tx(wrongTallies)).toEqual([])
    }
    // A step that is always refused tests nothing.
    expect([...stored].sort()).toEqual(Object.keys(steps).sort())
  },
)

/** Every record of a shop, and the stock and balances that its device has worked out. */
function booksOf(books: TradeStore) {
  const { settings: _, ...families } = books.kind.families
  const records = Object.entries(families).map(([name, family]) => {
    const rows = books.shop.docs.of(family as DocFamily).rows.map(({ updatedAt: _, ...values }) => values)
    return [name, Object.fromEntries(rows.map((row) => [row.uid, row]))]
  })
  return {
    records: Object.fromEntries(records),
    stock: books.items.rows.map(({ uid }) => [godamQty(books, uid), shopFloorQty(books, uid)]),
    owed: books.customers.rows.map(({ uid }) => customerBalance(books, uid)),
    owing: books.suppliers.rows.map(({ uid }) => supplierBalance(books, uid)),
  }
}

test.each(shops)('a second device and a restored backup of $kind.id show the same books', async ({ kind, steps }) => {
  const devices = await threeDevices(kind.id, async (shop) => {
    const books = booksStore<TradeKind>(shop, kind)
    await untilLoaded(books)
    const dice = diceOf(1)
    const names = weightedNames(steps)
    for (let at = 1; at <= stepsPerRun; at++) {
      await steps[dice.oneOf(names)][1](books, dice)
      // So that changes and deletions travel too, and not only new records.
      if (at % 50 === 0) await syncNow(shop)
    }
  })
  const stores = devices.map((shop) => booksStore<TradeKind>(shop, kind))
  await Promise.all(stores.map(untilLoaded))
  const [first, second, restored] = stores.map(booksOf)
  expect(stores[0].bills.rows.length).toBeGreaterThan(10)
  expect(second).toEqual(first)
  expect(restored).toEqual(first)
})

test.each([
  { kind: autoParts, data: autoPartsData, seed: 'seedDemoData' },
  { kind: hardware, data: hardwareData, seed: 'loadHardwareDemo' },
])('the demo data of $kind.id is made once, and is a shop that could be real', async ({ kind, data, seed }) => {
  const { books, source, tx } = await testBooks<TradeKind>(kind, data)
  const fill = Object(books.db)[seed]
  expect((await Promise.all([fill(), fill()])).map(isRefused)).toEqual([false, true])
  const counted = tx((tx) => recount(tx, kind.prefix))
  expectFigures(books, counted, source.time, 'of the demo')
  expect(counted.items.filter(({ godam, vodevu }) => godam < 0 || vodevu < 0)).toEqual([])
  expect([...counted.customers, ...counted.suppliers].filter(({ balance }) => balance < 0)).toEqual([])
  expect(books.bills.rows.filter((bill) => bill.date > source.time || billProfit(bill) <= 0)).toEqual([])
  expect(shortStockItems(books).length).toBeGreaterThan(0)
})
