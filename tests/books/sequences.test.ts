/*
 * Plays random trade steps against the books and compares their figures with a recount made the
 * plain way from the stored documents. `diceOf` makes each run repeatable, so a failure that names
 * its seed and step can be played again. `expectFigures` holds the comparison, and both the random
 * runs and the demo data go through it. The steps share one clock, `source.time`, which moves
 * forward before each of them.
 */
import { expect, test } from 'vitest'
import { wrongTallies } from '../../core/database/documents/tallies.ts'
import { isRefused } from '../../core/database/refusal.ts'
import { autoPartsData } from '../../editions/autoparts/data.ts'
import { autoParts } from '../../editions/autoparts/kind.ts'
import type { TradeKind } from '../../editions/books/BooksKind.ts'
import type { TradeStore } from '../../editions/books/BooksStore.ts'
import { billNet, billProfit, billsInPeriod } from '../../editions/books/bills/bill.ts'
import { customerBalance, supplierBalance } from '../../editions/books/parties/balances.ts'
import { agingBuckets, customerKhata, supplierKhata } from '../../editions/books/parties/khata.ts'
import { sumOf } from '../../editions/books/records.ts'
import { itemHistory } from '../../editions/books/stock/itemHistory.ts'
import { godamQty, shortStockItems, vodevuQty } from '../../editions/books/stock/stock.ts'
import { testBooks } from '../../editions/books/testBooks.ts'
import { hardwareData } from '../../editions/hardware/data.ts'
import { hardware } from '../../editions/hardware/kind.ts'
import { updateSettings } from '../../editions/shared/settings/settingsDocument.ts'
import { netOf, recount } from './recount.ts'
import { type Dice, hardwareSteps, steps as tradeSteps } from './steps.ts'

/**
 * More seeds mean longer runs, and the time limit of the test grows with them.
 */
const seeds = Number(process.env.TALLIVO_SEEDS ?? 6)
const stepsPerRun = 200

function diceOf(seed: number): Dice {
  let state = seed * 7919
  const below = (limit: number) => {
    // `Math.imul` keeps the low 32 bits of the product, which an ordinary multiplication would
    // round away. `>>> 0` makes the result unsigned, so the fraction below lies from 0 up to but
    // not including 1. With a limit of 4, a state of 2 ** 31 gives 2.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * limit)
  }
  return { below, oneOf: (choices) => choices[below(choices.length)] }
}

function expectFigures(books: TradeStore, counted: ReturnType<typeof recount>, now: number, when: string): void {
  // A missing figure counts as 0, as for a party whose khata has no rows yet. One decimal place
  // allows a difference below 0.05, which leaves room for floating-point sums.
  const same = (figure: number | undefined, plain: number, name: string) =>
    expect(figure ?? 0, `${name} ${when}`).toBeCloseTo(plain, 1)
  for (const { uid, godam, vodevu, openG, openD } of counted.items) {
    same(godamQty(books, uid), godam, 'godam')
    same(vodevuQty(books, uid), vodevu, 'dukaan')
    // A shift moves goods between the two places and leaves their sum alone, so it counts as 0.
    // Opening stock is not part of the movements and is added on the next line.
    const moved = sumOf(itemHistory(books, uid), ({ qty, kind }) => (kind === 'shift' ? 0 : qty))
    same(openG + openD + moved, godam + vodevu, 'history')
  }
  for (const { uid, balance, ofSiteA, aging } of counted.customers) {
    same(customerBalance(books, uid), balance, 'balance')
    // The last row of a khata carries the running balance, which must agree with the balance
    // computed separately.
    same(customerKhata(books, uid).at(-1)?.balance, balance, 'khata')
    same(customerBalance(books, uid, 'A'), ofSiteA, 'balance of a site')
    same(customerKhata(books, uid, 'A').at(-1)?.balance, ofSiteA, 'khata of a site')
    for (const [at, due] of aging(now).entries()) same(agingBuckets(books, uid, now)[at], due, 'aging')
  }
  for (const { uid, balance } of counted.suppliers) {
    same(supplierBalance(books, uid), balance, 'supplier')
    same(supplierKhata(books, uid).at(-1)?.balance, balance, 'supplier khata')
  }
  same(sumOf(billsInPeriod(books, 0, now), billNet), counted.sale, 'sale')
  same(sumOf(billsInPeriod(books, 0, now), billProfit), counted.profit, 'profit')
  same(counted.overReturned, 0, 'returned beyond the bill')
  for (const bill of counted.allBills) same(bill.total, netOf(bill), 'stored total')
  // Sorted bill numbers must be exactly 1, 2, 3 and so on, so a gap fails as much as a number used
  // twice.
  expect(counted.allBills.map(({ no }) => no).sort((a, b) => a - b)).toEqual(counted.allBills.map((_, at) => at + 1))
  for (const { uid, bill } of counted.quotations) {
    // A quotation turned into a bill has exactly that one bill, and an open quotation has none.
    const made = counted.allBills.filter(({ quote }) => quote === uid)
    expect(
      made.map((one) => one.uid),
      `bills of a quotation ${when}`,
    ).toEqual(bill ? [bill] : [])
  }
}

test.each([
  { kind: autoParts, data: autoPartsData, ownSteps: {} },
  { kind: hardware, data: hardwareData, ownSteps: hardwareSteps },
])(
  'after random work the books of $kind.id equal a plain recount',
  { timeout: seeds * 10_000 },
  async ({ kind, data, ownSteps }) => {
    // Later entries win: a trade's own step replaces a common step of the same name.
    const steps = { ...tradeSteps, ...ownSteps } as typeof tradeSteps
    // Each name is repeated by its weight, so a step of weight 3 is drawn three times as often as
    // one of weight 1.
    const names = Object.entries(steps).flatMap(([name, [weight]]) => Array<string>(weight).fill(name))
    // Lives across the seeds: a step needs to store something in one of the runs, not in each.
    const stored = new Set<string>()
    for (let seed = 1; seed <= seeds; seed++) {
      const { books, source, tx } = await testBooks<TradeKind>(kind, data)
      const dice = diceOf(seed)
      if (kind === autoParts) await updateSettings(books.shop, autoParts.families.settings, { gst: true })
      for (let at = 1; at <= stepsPerRun; at++) {
        // Adds between 1 ms and a full day, so no two steps share a time and bills grow old enough
        // for the aging buckets.
        source.time += 1 + dice.below(86_400_000)
        const name = dice.oneOf(names)
        // The comparison is by identity. A refused step must leave the very same `docs` object,
        // not merely an equal one.
        const before = books.shop.docs
        const answer = await steps[name][1](books, dice)
        if (isRefused(answer)) expect(books.shop.docs, `a refused ${name} stores nothing`).toBe(before)
        else if (books.shop.docs !== before) stored.add(name)
        // A recount reads everything, so it runs after every 20th step, ten times per seed.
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

test.each([
  { kind: autoParts, data: autoPartsData, seed: 'seedDemoData' },
  { kind: hardware, data: hardwareData, seed: 'loadHardwareDemo' },
])('the demo data of $kind.id is made once, and is a shop that could be real', async ({ kind, data, seed }) => {
  const { books, source, tx } = await testBooks<TradeKind>(kind, data)
  const fill = Object(books.db)[seed]
  // Both calls start before either is awaited, like a double press. The first fills the shop and
  // the second must be refused.
  expect((await Promise.all([fill(), fill()])).map(isRefused)).toEqual([false, true])
  const counted = tx((tx) => recount(tx, kind.prefix))
  expectFigures(books, counted, source.time, 'of the demo')
  expect(counted.items.filter(({ godam, vodevu }) => godam < 0 || vodevu < 0)).toEqual([])
  expect([...counted.customers, ...counted.suppliers].filter(({ balance }) => balance < 0)).toEqual([])
  // No example bill may lie in the future or be sold without profit.
  expect(books.bills.rows.filter((bill) => bill.date > source.time || billProfit(bill) <= 0)).toEqual([])
  expect(shortStockItems(books).length).toBeGreaterThan(0)
})
