/*
 * Tries random series of sales, payments and purchases on a shop of each kind, and hands the
 * resulting figures to `shop.says` after every step. A generated step names a deed and two
 * numbers; the deed turns these into records and amounts, and `book` keeps what a later deed may
 * correct or end. Shop and book are new for each generated day, so no day depends on another.
 */
import fc from 'fast-check'
import { test } from 'vitest'
import { NotForThisKind, type Way } from './Counter.ts'
import { kinds } from './kinds.ts'
import { earned, worth } from './laws.ts'
import { allows, lowest, openShop, type Shop } from './openShop.ts'

/** What was written down today and can still be put right. */
interface Book {
  bills: { uid: string; pieces: number }[]
  payments: string[]
  purchases: string[]
}

/** `a` and `b` choose records and amounts, `way` how it is paid. */
type Deed = (shop: Shop, book: Book, choices: { a: number; b: number; way: Way }) => unknown

/**
 * An empty list gives undefined, since any number % 0 is NaN. Otherwise choice 7 among 3 records
 * takes index 1.
 */
const pick = <T>(list: readonly T[], choice: number): T | undefined => list[choice % list.length]

/**
 * The record leaves the list only after the deed has succeeded. If the deed rejects, the record
 * stays and can be chosen again.
 */
async function endOne<T>(list: T[], choice: number, deed: (one: T) => Promise<unknown>): Promise<void> {
  const one = pick(list, choice)
  if (one === undefined) return
  await deed(one)
  list.splice(list.indexOf(one), 1)
}

const deeds: Record<string, Deed> = {
  async sell(shop, { bills }, { a, b, way }) {
    const pieces = 1 + (a % 5)
    // b = 3 pays 300 and leaves the rest on udhaar, b = 4 takes 100 off and is paid by `way`, b =
    // 5 has no terms and is on udhaar.
    const terms = b % 3 === 0 ? { paid: 300 } : b % 3 === 1 ? { discount: 100 } : {}
    bills.push({ uid: await shop.sell(pieces, b % 2 ? 'udhaar' : way, terms), pieces })
  },
  async correct(shop, { bills }, { a, b }) {
    const [bill, pieces] = [pick(bills, a), 1 + (b % 6)]
    if (!bill) return
    await shop.correct(bill.uid, pieces, b % 2 ? 900 : 1_000)
    bill.pieces = pieces
  },
  changeWay: (shop, { bills }, { a, way }) => bills.length > 0 && shop.changeWay(pick(bills, a)!.uid, way),
  takeBack: (shop, { bills }, { a }) => endOne(bills, a, ({ uid }) => shop.takeBack(uid)),
  cancel: (shop, { bills }, { a }) => endOne(bills, a, ({ uid }) => shop.cancel(uid)),
  async takeBackPart(shop, { bills }, { a, b }) {
    const bill = pick(bills, a)
    if (!bill || bill.pieces === 1) return
    // At least one piece stays on the bill: of 4 pieces, b = 5 takes back 1 + 5 % 3 = 3. A bill of
    // one piece has returned above, as % 0 would give NaN.
    const pieces = 1 + (b % (bill.pieces - 1))
    bill.uid = await shop.takeBackPart(bill.uid, pieces)
    bill.pieces -= pieces
  },
  receive: async (shop, { payments }, { a, way }) => payments.push(await shop.receive(500 + 500 * (a % 6), way)),
  deletePayment: (shop, { payments }, { a }) => endOne(payments, a, (payment) => shop.deletePayment(payment)),
  async payOut(shop, { payments }) {
    const owes = lowest(shop.figures().owes)
    if (owes >= 0) return
    await shop.payOut(-owes)
    // they are no mistake any more
    payments.length = 0
  },
  buy: async (shop, { purchases }, { a, b }) => purchases.push(await shop.buy(1 + (a % 9), b % 2 ? 600 : 0)),
  async correctPurchase(shop, { purchases }, { a, b }) {
    const purchase = pick(purchases, a)
    // The second correction settles the rate at 600, whatever the first one set.
    for (const rate of [b % 2 ? 500 : 700, 600]) if (purchase) await shop.correctPurchase(purchase, rate)
  },
  sendBack: (shop, _, { a, b }) => shop.sendBack(1 + (a % 3), b % 2 ? 600 * (1 + (a % 3)) : 0),
  paySupplier: (shop, _, { a, way }) => shop.paySupplier(600 * (1 + (a % 6)), way),
  spend: (shop) => shop.spend(200),
}

/** Leaves out what the kind does not have. */
const ifItCan = (deed: () => unknown) =>
  allows(Promise.resolve().then(deed)).catch((error) => {
    if (!(error instanceof NotForThisKind)) throw error
  })

const choice = fc.nat(99)
const step = fc.record({ deed: fc.constantFrom(...Object.keys(deeds)), a: choice, b: choice })
const days = fc.array(step, { minLength: 5, maxLength: 15, size: 'max' })

test.each(Object.entries(kinds))('%s: whatever is done on a day, and put right, the books agree', async (_, kind) => {
  const agrees = fc.asyncProperty(days, async (day) => {
    const { shop } = await openShop(kind)
    const book: Book = { bills: [], payments: [], purchases: [] }
    const { drawer, bank, owes: khata } = shop.figures()
    // a group of the tour operator is paid by itself
    const hasKhata = typeof khata === 'object'
    const [hasBank, hasWorth] = [bank !== undefined, bank !== undefined && drawer !== undefined]
    const before = hasWorth ? worth(shop) : 0
    for (const { deed, a, b } of day) {
      // Remainders 2 and 3 choose the bank, so b = 6 pays by bank and b = 4 in cash. A kind
      // without a bank figure gets cash.
      await ifItCan(() => deeds[deed](shop, book, { a, b, way: hasBank && b % 4 > 1 ? 'bank' : 'cash' }))
      const now = shop.figures()
      const same = Object.entries(now).map(([name, figure]) => [name, figure && lowest(figure)])
      shop.says({ ...Object.fromEntries(same), ...(hasWorth && earned(shop, worth(shop) - before)) })
      if (hasKhata) shop.says({ receivable: Math.max(0, lowest(now.owes)) })
    }
    if (!hasKhata) return
    // who has paid all that he owes is asked for nothing
    const owes = lowest(shop.figures().owes)
    if (owes > 0) await shop.receive(owes, 'cash')
    for (const { uid } of book.bills) await ifItCan(() => shop.asks(uid, 0))
  })
  // The fixed seed generates the same days on every run, so a failure can be repeated.
  await fc.assert(agrees, { numRuns: 60, seed: 1 })
})
