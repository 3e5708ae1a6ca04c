/*
 * Puts a pharmacy's books through long runs of random work and, after every step, counts stock,
 * returns, sales and balances again from the papers to compare them with what the program reports.
 * `work` prepares two medicines and two parties, then draws its steps from `stepsOf`; the checks
 * come in as a callback. The last test does the same work on one device and expects equal figures
 * on a second device and from a backup.
 */
import { expect, test } from 'vitest'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { linesOf } from '#editions/pharmacy/counter/bill.ts'
import { pharmacyData } from '#editions/pharmacy/data.ts'
import { type PharmacyStore, pharmacy, pharmacyCalls } from '#editions/pharmacy/kind.ts'
import { batchesOf, expiryWatchList, medicineStock, shortMedicines } from '#editions/pharmacy/stock/stock.ts'
import { booksStore, untilLoaded } from '#editions/shopTemplate/BooksStore.ts'
import { periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { customerKhata, supplierKhata } from '#editions/shopTemplate/parties/khata.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { Random } from '../simulation/random.ts'
import { threeDevices } from '../threeDevices.ts'

const meds = ['med_a', 'med_b']
/**
 * A1 and a1 are one batch in two spellings. OLD has long expired, and the batch without a name has
 * no expiry date.
 */
const expiries: Record<string, number> = { A1: 209801, a1: 209801, B2: 209906, OLD: 200101, '': 0 }

/** All that a pharmacy does, with values that are often wrong: those are refused. */
function stepsOf(books: PharmacyStore, random: Random) {
  const calls = pharmacyCalls(books)
  const some = <T>(make: () => T) => Array.from({ length: 1 + random.below(3) }, make)
  // While there are no such papers yet, "none" stands in as an id that fits no record, so the call
  // can be refused and the run goes on.
  const anyOf = ({ rows }: { rows: readonly { uid: string }[] }) => (rows.length > 0 ? random.pick(rows).uid : 'none')
  const batch = (text = random.pick(Object.keys(expiries))) => ({
    med: random.pick(meds),
    batch: text,
    exp: expiries[text],
  })
  // The factor of 10 has to agree with `checkBooks`, which counts ten pieces for each unit bought.
  const bought = () => ({
    ...batch(),
    name: '',
    unit: 'patta',
    factor: 10,
    qty: 1 + random.below(9),
    bonus: random.below(2),
    tpUnit: 37,
    disc: random.below(9),
    rate: 4.5,
  })
  const sell = (id: string) =>
    calls.sellMedicines(`bill_${id}`, {
      lines: some(() => ({ med: random.pick(meds), unit: random.pick(['goli', 'patta']), qty: 1 + random.below(4) })),
      ...{ cust: random.pick(['', 'cust_a']), method: random.pick(['cash', 'udhaar']), discPct: random.below(20) },
    })
  const takeBack = (id: string) =>
    calls.takeBack(`ret_${id}`, {
      bill: anyOf(books.bills),
      refund: random.pick(['cash', 'khata']),
      reason: 'wapsi',
      quantities: some(() => random.below(3)),
    })
  // Sales and returns stand in the list twice, to be drawn twice as often. Where a step begins
  // with `random.chance`, a false ends it with nothing done, which makes deletions rarer than the
  // other work.
  const steps: ((id: string) => Promise<unknown>)[] = [
    ...[sell, sell, takeBack, takeBack],
    (id) => calls.addPurchase(`pur_${id}`, { dist: 'dist_a', lines: some(bought), paid: random.below(300) }),
    () => calls.changePurchase(anyOf(books.purchases), { lines: some(bought) }),
    async () => random.chance(0.3) && books.db.deletePurchase(anyOf(books.purchases)),
    (id) =>
      calls.addClaim(`ret_${id}`, {
        party: 'dist_a',
        reason: 'damage',
        note: '',
        lines: some(() => ({ ...batch(), base: random.below(15) })),
      }),
    () => calls.makeExpiryReturns([batch('OLD')]),
    (id) =>
      calls.correctStock(`adj_${id}`, {
        ...batch(),
        mode: random.pick(['set', 'add', 'sub'] as const),
        qty: random.below(30),
        reason: 'theek',
      }),
    () => books.db.setBillCancelled(anyOf(books.bills), random.chance(0.5)),
    async () => random.chance(0.4) && books.db.deleteReturn(anyOf(books.returns)),
    (id) => books.db.addPayment(`pay_${id}`, { kind: 'dist', party: 'dist_a', amount: random.below(200) }),
  ]
  return steps
}

/**
 * One seed gives one sequence of steps, so a failing run can be repeated. The preparations must be
 * accepted, while the outcome of a random step is not looked at, because a refusal is a proper
 * answer there.
 */
async function work(books: PharmacyStore, seed: number, afterEach = () => {}): Promise<void> {
  const random = new Random(seed)
  for (const uid of meds)
    accepted(await pharmacyCalls(books).addMedicine(uid, { name: uid, perPatta: 10, rate: 4.5, minStock: 150 }))
  accepted(await books.db.addCustomer('cust_a', { name: 'Sadiq', opening: 100 }))
  accepted(await books.db.addSupplier('dist_a', { name: 'Madina' }))
  const steps = stepsOf(books, random)
  for (let step = 0; step < 120; step++) {
    // The step's number becomes part of the ids, so no two steps add a record under the same one.
    await random.pick(steps)(`${step}`)
    afterEach()
  }
}

type Pieces = [med: string, batch: string, pieces: number]

/**
 * Sums pieces by medicine and batch, with the batch in capitals: 30 in a1 and -10 in A1 give 20
 * under med_a/A1. Sums of zero are dropped, so that an emptied batch equals one that was never
 * there.
 */
function added(rows: Pieces[]): Record<string, number> {
  const groups = Map.groupBy(rows, ([med, batch]) => `${med}/${batch.toUpperCase()}`)
  return Object.fromEntries(
    [...groups].map(([key, group]) => [key, sumOf(group, (row) => row[2])]).filter(([, sum]) => sum !== 0),
  )
}

/**
 * A cancelled bill counts as nothing sold. A line can draw on several batches and gives one row
 * for each.
 */
const soldOn = (bill: PharmacyStore['bills']['rows'][number]) =>
  bill.cancelled ? [] : linesOf(bill).flatMap(({ med, alloc }) => alloc.map(({ b, q }): Pieces => [med, b, q]))

const shownStock = (books: PharmacyStore) =>
  added(meds.flatMap((med) => batchesOf(books, med).map(({ key, stock }): Pieces => [med, key, stock])))

function checkBooks(books: PharmacyStore): void {
  // Purchases add their bonus too: 3 bought and 1 free are 40 pieces. Stock moves carry their own
  // sign, bills take away, and returns add, except those to a distributor, which take away.
  const recount = added([
    ...books.purchases.rows.flatMap(({ lines }) =>
      lines.map((line): Pieces => [line.med, line.batch, (line.qty + line.bonus) * 10]),
    ),
    ...books.stockMoves.rows.map(({ med, batch, qty }): Pieces => [med, batch, qty]),
    ...books.bills.rows.flatMap(soldOn).map(([med, batch, pieces]): Pieces => [med, batch, -pieces]),
    ...books.returns.rows.flatMap(({ kind, lines }) =>
      lines.map(({ med, batch, base }): Pieces => [med, batch, kind === 'dist' ? -base : base]),
    ),
  ])
  expect(shownStock(books)).toEqual(recount)
  for (const med of meds) expect(sumOf(batchesOf(books, med), ({ stock }) => stock)).toBe(medicineStock(books, med))
  for (const bill of books.bills.rows) {
    const sold = added(soldOn(bill))
    const back = books.returns
      .where('bill', bill.uid)
      .flatMap(({ lines }) => lines.map(({ med, batch, base }): Pieces => [med, batch, base]))
    // No batch may get back more than the bill took from it, and a batch that is not on the bill
    // counts as 0. For a cancelled bill `sold` is empty, so no returned pieces may stand against
    // it.
    expect(Object.entries(added(back)).filter(([key, pieces]) => pieces > (sold[key] ?? 0))).toEqual([])
    expect(soldOn(bill).filter(([, batch]) => batch === 'OLD')).toEqual([])
  }
  // The last line of a khata has to agree with the balance that is worked out apart from it, to
  // within 0.05.
  expect(customerKhata(books, 'cust_a').at(-1)?.balance).toBeCloseTo(customerBalance(books, 'cust_a'), 1)
  // A supplier without any entry yet has no last line, hence the 0.
  expect(supplierKhata(books, 'dist_a').at(-1)?.balance ?? 0).toBeCloseTo(supplierBalance(books, 'dist_a'), 1)
}

/** What the bills have brought, less what came back: counted from the papers. */
function checkSale(books: PharmacyStore): void {
  const bills = books.bills.rows.filter(({ cancelled }) => !cancelled)
  // Each line is rounded to a whole amount before the discount comes off: 3 x 4.5 = 13.5 counts as
  // 14. The tiny addition lifts a half that floating point has left just below itself.
  const netOf = ({ lines, disc }: (typeof bills)[number]) =>
    sumOf(lines, ({ qty, price }) => Math.round(qty * price + 1e-7)) - disc
  const paidBack = bills.map((bill) => {
    const lines = books.returns.where('bill', bill.uid).flatMap((goods) => goods.lines)
    const [sold, back] = [sumOf(linesOf(bill), ({ base }) => base), sumOf(lines, ({ base }) => base)]
    const refund = sumOf(lines, ({ value }) => value)
    // All of the goods give back all that they have brought, and a part of them never more.
    if (sold === back) expect(refund).toBeCloseTo(netOf(bill), 2)
    else expect(refund).toBeLessThanOrEqual(netOf(bill) + 0.001)
    // The cost comes from the bill the goods were sold on. The `!` relies on `checkBooks` having
    // run first, which fails if a returned medicine is not on its bill.
    const costOf = (item: string) => linesOf(bill).find(({ med }) => med === item)!.tp
    return { refund, cost: sumOf(lines, ({ med, base }) => base * costOf(med)) }
  })
  const sale = sumOf(bills, netOf) - sumOf(paidBack, ({ refund }) => refund)
  const cost = sumOf(bills.flatMap(linesOf), ({ base, tp }) => base * tp) - sumOf(paidBack, (returned) => returned.cost)
  // The period spans all times, so no paper falls outside it.
  const totals = periodTotals(books, { start: 0, end: Number.MAX_SAFE_INTEGER })
  expect(totals.sale).toBeCloseTo(sale, 2)
  expect(totals.profit).toBeCloseTo(sale - cost, 2)
  // What was paid at once and what went on udhaar must together make up the whole sale.
  expect(totals.cash + totals.udhaar).toBeCloseTo(sale, 2)
}

/** These two lists are kept from step to step, and only mended where the stock has changed. */
function checkKeptLists(books: PharmacyStore): void {
  const stock = shownStock(books)
  // A batch that is missing from the stock gives undefined, which is not above 0, so it drops out.
  // The order of `meds` is also the order expected of the list.
  const expired = meds.map((med) => [med, stock[`${med}/OLD`]] as const).filter(([, pieces]) => pieces > 0)
  expect(expiryWatchList(books).map(({ medicine, batch }) => [medicine.uid, batch.stock])).toEqual(expired)
  // The limit itself counts as short: 150 pieces are on the list, 151 are not.
  expect(shortMedicines(books).map(({ uid }) => uid)).toEqual(meds.filter((med) => medicineStock(books, med) <= 150))
}

/**
 * Eight runs, with the seeds 0 to 7, unless the environment asks for another number.
 */
const seeds = Array.from({ length: Number(process.env.TALLIVO_SEEDS ?? 8) }, (_, seed) => seed)

test.each(seeds)('after random work %i the batches add up, and no more has come back than was sold', async (seed) => {
  const { books, tx } = await testBooks(pharmacy, pharmacyData)
  let steps = 0
  await work(books, seed, () => {
    checkBooks(books)
    checkSale(books)
    // With the later seeds many changes come between two looks.
    if (++steps % (1 + seed ** 2) === 0) checkKeptLists(books)
  })
  expect(tx(wrongTallies)).toEqual([])
  // Guards against a run in which every sale was refused and the checks had nothing to compare.
  expect(books.bills.rows.length).toBeGreaterThan(0)
})

test("a pharmacy's batches, khatas and photos reach a second device, and come back from a backup", async () => {
  const devices = await threeDevices('medical', async (shop) => {
    const books = booksStore(shop, pharmacy)
    await work(books, 1)
    const photo = { owner: 'pur:pur_1', image: 'data:image/jpeg;base64,AA', caption: '' }
    accepted(await pharmacyCalls(books).addPhoto(photo))
  })
  const [counter, office, fromBackup] = devices.map((shop) => booksStore(shop, pharmacy))
  async function figures(books: PharmacyStore) {
    // The lists have to be loaded before they are read, or the figures could come from books still
    // filling up.
    await untilLoaded(books)
    const photos = await pharmacyCalls(books).photosOf('pur:pur_1')
    return [
      meds.map((med) => batchesOf(books, med)),
      customerBalance(books, 'cust_a'),
      supplierBalance(books, 'dist_a'),
      photos.length,
    ]
  }
  const expected = await figures(counter)
  // Without this, a photo lost on every device would pass as equal.
  expect(expected.at(-1)).toBe(1)
  // The first device's figures are fixed by now; the others are polled until they have caught up.
  for (const books of [office, fromBackup]) await expect.poll(() => figures(books)).toEqual(expected)
})
