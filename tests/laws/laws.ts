import { expect } from 'vitest'
import { type Figures, NotForThisKind, type Terms } from './Counter.ts'
import { allows, lowest, type Shop, sleep, wait } from './openShop.ts'

type Laws = Record<string, (shop: Shop) => Promise<void>>

/** Leaves out what the kind does not have. */
async function ifItCan(deed: () => Promise<unknown>): Promise<void> {
  try {
    await deed()
  } catch (error) {
    if (!(error instanceof NotForThisKind)) throw error
  }
}

// What holds in every shop. A piece costs 600 and goes for 1,000, so five of them bring 5,000 and a profit of 2,000.

const sales: Record<string, (shop: Shop) => Promise<string>> = {
  'paid in cash': (shop) => shop.sell(5, 'cash'),
  'paid by bank': (shop) => shop.sell(5, 'bank'),
  'on udhaar': (shop) => shop.sell(5, 'udhaar'),
  'paid in part': (shop) => shop.sell(5, 'udhaar', { paid: 2_000 }),
}

/** What the shop then owes Ali is handed to him. */
async function payAliOut(shop: Shop): Promise<void> {
  const owes = lowest(shop.figures().owes)
  if (owes < 0) await shop.payOut(-owes)
}

const ofSales = Object.entries(sales).map(
  ([paid, sell]): Laws => ({
    [`a bill ${paid} shows as the same sale and profit everywhere`]: async (shop) => {
      await sell(shop)
      shop.says({ stock: 95, sale: 5_000, profit: 2_000 })
    },
    [`a bill ${paid}, wholly taken back, leaves every figure as before`]: async (shop) => {
      const before = shop.figures()
      const bill = await sell(shop)
      await shop.takeBack(bill)
      await ifItCan(async () => shop.asks(bill, 0))
      await payAliOut(shop)
      shop.says(before)
    },
    [`a bill ${paid}, cancelled, leaves every figure as before`]: async (shop) => {
      const before = shop.figures()
      const bill = await sell(shop)
      await shop.cancel(bill)
      await ifItCan(async () => shop.asks(bill, 0))
      await payAliOut(shop)
      shop.says(before)
    },
  }),
)

/** Five pieces each, with what a piece then brings and earns. */
const reckoned: Record<string, { discount?: number; gst?: number; piece: number; profit: number }> = {
  'with a discount': { discount: 500, piece: 900, profit: 300 },
  'with GST': { gst: 10, piece: 1_100, profit: 400 },
  'with a discount and GST': { discount: 500, gst: 10, piece: 990, profit: 300 },
}

const ofParts = Object.entries(reckoned).map(([name, { discount, gst, piece, profit }]): Laws => {
  async function sell(shop: Shop, pieces: number, way: 'cash' | 'udhaar', terms: Terms): Promise<string> {
    if (gst) await shop.chargeGst(gst)
    return shop.sell(pieces, way, terms)
  }
  return {
    [`a bill ${name} brings and earns that much less or more`]: async (shop) => {
      await sell(shop, 5, 'cash', { discount })
      shop.says({ stock: 95, sale: 5 * piece, profit: 5 * profit, drawer: 5 * piece })
    },
    [`what comes back of a bill ${name} is worth what was paid for it`]: async (shop) => {
      await shop.takeBackPart(await sell(shop, 5, 'udhaar', { discount }), 2)
      shop.says({ stock: 97, owes: 3 * piece, sale: 3 * piece, profit: 3 * profit })
    },
    [`a bill ${name} that comes back piece by piece leaves every figure as before`]: async (shop) => {
      const before = shop.figures()
      for (const parts of [
        [1, 1, 1],
        [1, 2],
        [2, 1],
      ]) {
        let bill = await sell(shop, 3, 'cash', { discount: discount && 100 })
        for (const pieces of parts) bill = await shop.takeBackPart(bill, pieces)
        shop.says(before)
      }
    },
  }
})

const ofGoods: Laws = {
  'the goods of a bill come back in any order': async (shop) => {
    const before = shop.figures()
    await ifItCan(() => shop.chargeGst(10))
    for (const order of [['usual', 'dearer'] as const, ['dearer', 'usual'] as const]) {
      let bill = await shop.sellBoth({ discount: 100 })
      for (const goods of order) bill = await shop.takeBackPart(bill, goods === 'usual' ? 3 : 1, goods)
      shop.says(before)
    }
  },
  'a discount is never larger than the bill': async (shop) => {
    if (await allows(shop.sell(1, 'cash', { discount: 1_500 }))) shop.says({ sale: 0, profit: -600, drawer: 0 })
  },
  'an exchange for the same goods changes no figure': async (shop) => {
    const bill = await shop.sell(5, 'cash', { discount: 500 })
    const before = shop.figures()
    await shop.exchange(bill, 2, 'usual')
    shop.says(before)
  },
  'an exchange for dearer goods costs the difference': async (shop) => {
    await shop.exchange(await shop.sell(5, 'cash'), 2, 'dearer')
    shop.says({ stock: 97, sale: 6_000, profit: 2_400, drawer: 6_000 })
  },
  'a journey whose date was changed can still be taken back': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    await shop.changeDate(bill)
    await shop.takeBack(bill)
    shop.says({ owes: 1_000, drawer: 0, sale: 1_000, profit: 400 })
  },
  'a box is its ten pieces, and comes back as them': async (shop) => {
    const before = shop.figures()
    const bill = await shop.sellBox(3)
    shop.says({ stock: 87, owes: 13_000, sale: 13_000, profit: 5_200 })
    await shop.takeBack(bill)
    shop.says(before)
  },
  'a box that is bought is ten pieces': async (shop) => {
    await shop.buyBox()
    shop.says({ stock: 110, owed: 6_000 })
  },
  'loose weight at an odd price is the same amount everywhere, and comes back whole': async (shop) => {
    const before = shop.figures()
    const bill = await shop.sell(1.375, 'udhaar', { price: 333.33 })
    const owes = lowest(shop.figures().owes)
    // some kinds round each line to whole rupees
    expect(Math.round(owes)).toBe(458)
    shop.says({ stock: 98.625, owes, receivable: owes, sale: owes, profit: owes - 825 })
    await ifItCan(() => shop.takeBack(bill).then(() => shop.says(before)))
  },
}

/** Each puts right a bill on udhaar of three pieces at 1,000. */
const corrections: Record<string, [pieces: number, price: number, figures: Figures]> = {
  'its pieces': [5, 1_000, { stock: 95, owes: 5_000, sale: 5_000, profit: 2_000 }],
  'its price': [3, 900, { stock: 97, owes: 2_700, sale: 2_700, profit: 900 }],
}

const ofCorrections = Object.entries(corrections).map(
  ([name, [pieces, price, figures]]): Laws => ({
    [`a bill that is corrected in ${name} counts as if it had been right at once`]: async (shop) => {
      const bill = await shop.sell(3, 'udhaar')
      await shop.correct(bill, pieces, price)
      shop.says({ ...figures, receivable: figures.owes })
      await ifItCan(async () => shop.asks(bill, lowest(figures.owes)))
    },
  }),
)

const ofPartsBack: Laws = {
  'a bill is never corrected to less than what came back of it': async (shop) => {
    const bill = await shop.takeBackPart(await shop.sell(5, 'udhaar'), 3)
    const before = shop.figures()
    expect(await allows(shop.correct(bill, 2, 1_000))).toBe(false)
    shop.says(before)
  },
}

const ofMoney: Laws = {
  'what a sale brings by bank is not in the drawer': async (shop) => {
    await shop.sell(5, 'bank')
    shop.says({ drawer: 0, bank: 5_000 })
  },
  'a sale whose way of payment is corrected counts as if it had been right at once': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    await shop.changeWay(bill, 'bank')
    shop.says({ drawer: 0, bank: 5_000, sale: 5_000, profit: 2_000 })
  },
  'udhaar that is paid by bank is not in the drawer': async (shop) => {
    await shop.sell(5, 'udhaar')
    await shop.receive(5_000, 'bank')
    shop.says({ owes: 0, drawer: 0, bank: 5_000 })
  },
  'what a supplier is paid by bank does not leave the drawer': async (shop) => {
    await shop.buy(10, 0)
    await shop.paySupplier(6_000, 'bank')
    shop.says({ owed: 0, drawer: 0, bank: -6_000 })
  },
  'goods that are paid by bank at once take nothing out of the drawer, and bring nothing back': async (shop) => {
    const purchase = await shop.buyByBank(10)
    shop.says({ owed: 0, drawer: 0, bank: -6_000 })
    await shop.deletePurchase(purchase)
    shop.says({ owed: 0, drawer: 0, bank: 0 })
  },
}

const ofTheKhata: Laws = {
  'who has paid his udhaar owes nothing, and his bill says so': async (shop) => {
    const bill = await shop.sell(5, 'udhaar')
    await shop.receive(5_000, 'cash')
    shop.says({ owes: 0, receivable: 0, drawer: 5_000 })
    shop.asks(bill, 0)
  },
  'who paid in advance owes nothing for his next bill, and it says so': async (shop) => {
    await shop.receive(5_000, 'cash')
    const bill = await shop.sell(3, 'udhaar')
    shop.says({ owes: -2_000, receivable: 0 })
    shop.asks(bill, 0)
  },
  'what an advance has paid for is an advance again when it comes back': async (shop) => {
    await shop.receive(5_000, 'cash')
    await shop.takeBackPart(await shop.sell(3, 'udhaar'), 2)
    shop.says({ owes: -4_000, receivable: 0, drawer: 5_000 })
  },
  'what the shop owes a customer can be paid out': async (shop) => {
    await shop.receive(5_000, 'cash')
    await shop.payOut(5_000)
    shop.says({ owes: 0, drawer: 0 })
  },
  'an advance that was paid out pays for no later bill': async (shop) => {
    await shop.receive(5_000, 'cash')
    await shop.payOut(5_000)
    const bill = await shop.sell(3, 'udhaar')
    shop.says({ owes: 3_000, receivable: 3_000 })
    shop.asks(bill, 3_000)
  },
  'a payment that is deleted is owed again': async (shop) => {
    await shop.sell(5, 'udhaar')
    await shop.deletePayment(await shop.receive(5_000, 'cash'))
    shop.says({ owes: 5_000, receivable: 5_000, drawer: 0 })
  },
  'who pays more than he owes has an advance': async (shop) => {
    await shop.sell(5, 'udhaar')
    await shop.receive(2_000, 'cash')
    if (await allows(shop.receive(4_000, 'cash'))) shop.says({ owes: -1_000, receivable: 0, drawer: 6_000 })
  },
  'goods that come back lower what their own bill asks for, and not an older one': async (shop) => {
    const older = await shop.sell(5, 'udhaar')
    const newer = await shop.takeBackPart(await shop.sell(3, 'udhaar'), 2)
    shop.says({ owes: 6_000 })
    shop.asks(newer, 1_000)
    shop.asks(older, 5_000)
  },
  'what a customer owed before the program came is paid first': async (shop) => {
    await shop.openAli(3_000)
    shop.says({ owes: 3_000, receivable: 3_000, drawer: 0, sale: 0, profit: 0 })
    const bill = await shop.sell(2, 'udhaar')
    await shop.receive(3_000, 'cash')
    shop.says({ owes: 2_000, receivable: 2_000 })
    shop.asks(bill, 2_000)
  },
  'what a customer had paid before the program came is taken off his next bill': async (shop) => {
    await shop.openAli(-3_000)
    shop.says({ owes: -3_000, receivable: 0, drawer: 0, sale: 0, profit: 0 })
    await shop.sell(5, 'udhaar')
    shop.says({ owes: 2_000, receivable: 2_000 })
  },
  'a bill that is removed and brought back is as it was': async (shop) => {
    const bill = await shop.sell(5, 'udhaar', { paid: 2_000 })
    await shop.receive(1_000, 'cash')
    const before = shop.figures()
    const bringBack = await shop.remove(bill)
    await bringBack()
    shop.says(before)
  },
  'a bill on udhaar that was for another customer takes its debt to him': async (shop) => {
    await shop.giveToSana(await shop.sell(5, 'udhaar'))
    shop.says({ owes: 0, receivable: 5_000 })
  },
  'a paid bill that was for another customer takes its money to him': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    await shop.giveToSana(bill)
    shop.says({ owes: 0, receivable: 0 })
    shop.asks(bill, 0)
  },
  'what is taken back for less than its price is paid back at that': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    await shop.takeBackFor(bill, 4_000)
    shop.says({ owes: 0, drawer: 1_000, sale: 1_000 })
  },
  'the debt of a deleted customer is still somewhere': async (shop) => {
    await shop.sell(5, 'udhaar')
    await allows(shop.deleteAli())
    shop.says({ receivable: 5_000 })
  },
  'what a deleted customer owed before the program came is still somewhere': async (shop) => {
    await shop.openAli(3_000)
    await allows(shop.deleteAli())
    shop.says({ receivable: 3_000 })
  },
  'a customer who had paid and was deleted gets his money back with his goods': async (shop) => {
    const bill = await shop.sell(5, 'udhaar')
    await shop.receive(5_000, 'cash')
    await allows(shop.deleteAli())
    await shop.takeBackPart(bill, 2)
    await payAliOut(shop)
    shop.says({ drawer: 3_000, receivable: 0 })
  },
  'the bills of a deleted customer who had paid ask for nothing': async (shop) => {
    const bill = await shop.sell(5, 'udhaar')
    await shop.receive(5_000, 'cash')
    await allows(shop.deleteAli())
    shop.asks(bill, 0)
  },
  ...Object.fromEntries(
    [3, 7].map((pieces): [string, Laws[string]] => [
      `a deleted customer who had paid for 5 pieces has a khata again when his bill is corrected to ${pieces}`,
      async (shop) => {
        const bill = await shop.sell(5, 'udhaar')
        await shop.receive(5_000, 'cash')
        if (!(await allows(shop.deleteAli())) || !(await allows(shop.correct(bill, pieces, 1_000)))) return
        if (pieces > 5) await shop.receive(2_000, 'cash')
        else await shop.payOut(2_000)
        shop.says({ owes: 0, receivable: 0, drawer: pieces * 1_000, sale: pieces * 1_000 })
      },
    ]),
  ),
}

const ofPlans: Laws = {
  'an installment comes off the khata and into the drawer, until it is deleted': async (shop) => {
    const bill = await shop.sellOnPlan(5, 2_000)
    shop.says({ stock: 95, owes: 3_000, drawer: 2_000, sale: 5_000, profit: 2_000 })
    const installment = await shop.payInstallment(bill, 1_000)
    shop.says({ owes: 2_000, receivable: 2_000, drawer: 3_000, sale: 5_000 })
    await shop.deleteInstallment(installment)
    shop.says({ owes: 3_000, receivable: 3_000, drawer: 2_000, sale: 5_000 })
  },
  'goods on installments that come back leave every figure as before': async (shop) => {
    const before = shop.figures()
    const bill = await shop.sellOnPlan(5, 2_000)
    await shop.payInstallment(bill, 1_000)
    await shop.takeBack(bill)
    await payAliOut(shop)
    shop.says(before)
  },
}

/** What is charged in the end for a repair with 500 in advance. */
const repairs = { 'more than its advance': 2_000, 'less than its advance': 300, nothing: 0 }

const ofRepairs = Object.entries(repairs).map(
  ([name, charges]): Laws => ({
    [`a repair that costs ${name} brings just that`]: async (shop) => {
      await shop.endRepair(await shop.takeRepair(500), charges)
      shop.says({ owes: 0, drawer: charges, sale: charges, profit: charges })
    },
  }),
)

const ofSuppliers: Laws = {
  'a supplier who is paid more than his bill keeps an advance': async (shop) => {
    if (await allows(shop.buy(10, 7_000))) shop.says({ stock: 110, owed: -1_000, drawer: -7_000 })
  },
  'what a supplier was owed before the program came is owed': async (shop) => {
    await shop.openKarim(2_000)
    await shop.buy(10, 0)
    shop.says({ owed: 8_000, drawer: 0, profit: 0 })
  },
  'what a supplier had been paid before the program came is taken off his next bill': async (shop) => {
    await shop.openKarim(-2_000)
    await shop.buy(10, 0)
    shop.says({ owed: 4_000, drawer: 0, profit: 0 })
  },
  'goods that go back to a supplier who is owed come off his account': async (shop) => {
    await shop.buy(10, 0)
    await shop.sendBack(4, 0)
    shop.says({ stock: 106, owed: 3_600, drawer: 0, profit: 0, netProfit: 0 })
  },
  'goods that go back to a supplier who is paid are an advance': async (shop) => {
    await shop.buy(10, 6_000)
    await shop.sendBack(4, 0)
    shop.says({ stock: 106, owed: -2_400, drawer: -6_000, profit: 0, netProfit: 0 })
  },
  'goods that go back to a supplier for cash bring it into the drawer': async (shop) => {
    await shop.buy(10, 6_000)
    await shop.sendBack(4, 2_400)
    shop.says({ stock: 106, owed: 0, drawer: -3_600, profit: 0, netProfit: 0 })
  },
  'what a supplier was paid in advance can come back': async (shop) => {
    await shop.paySupplier(5_000, 'cash')
    shop.says({ owed: -5_000, drawer: -5_000 })
    await shop.getBack(5_000)
    shop.says({ owed: 0, drawer: 0, profit: 0 })
  },
  'a paid purchase that is corrected, and corrected back, is still paid': async (shop) => {
    const purchase = await shop.buy(10, 6_000)
    await shop.correctPurchase(purchase, 500)
    await shop.correctPurchase(purchase, 600)
    shop.says({ owed: 0, drawer: -6_000 })
  },
  'a purchase that is deleted leaves every figure as before': async (shop) => {
    const before = shop.figures()
    await shop.deletePurchase(await shop.buy(10, 0))
    shop.says(before)
  },
}

const ofMistakes: Laws = {
  'a purchase that is deleted leaves its goods the price that it gave them': async (shop) => {
    await shop.deletePurchase(await shop.buyAt(700, 1_100))
    await shop.sell(5, 'cash')
    shop.says({ sale: 5_500 })
  },
}

/** All that the shop has, less what it owes: cash, money at the bank, goods and debts. */
export function worth(shop: Shop): number {
  const { drawer, bank, owes, owed, stock } = shop.figures()
  if (drawer === undefined) throw new NotForThisKind('no drawer')
  return lowest(drawer) + lowest(bank) + lowest(owes) - lowest(owed) + 600 * lowest(stock)
}

/** Where a kind shows but one profit, its expenses are in that. */
export const earned = (shop: Shop, amount: number): Figures =>
  shop.figures().netProfit === undefined ? { profit: amount } : { netProfit: amount }

const deeds: Record<string, (shop: Shop) => Promise<unknown>> = {
  'a sale': (shop) => shop.sell(5, 'udhaar', { paid: 2_000 }),
  'a purchase': (shop) => shop.buy(10, 2_000),
  'a payment': (shop) => shop.receive(2_000, 'cash'),
  'a part taken back of a bill that is paid in part': async (shop) =>
    shop.takeBackPart(await shop.sell(5, 'udhaar', { paid: 4_000 }), 2),
  'a paid bill that is corrected to less': async (shop) => allows(shop.correct(await shop.sell(5, 'cash'), 3, 900)),
  'a paid purchase that is deleted': async (shop) => shop.deletePurchase(await shop.buy(10, 6_000)),
}

const ofWorth = Object.entries(deeds).map(
  ([name, deed]): Laws => ({
    [`${name} makes the shop richer by the profit alone`]: async (shop) => {
      const before = worth(shop)
      await deed(shop)
      shop.says(earned(shop, worth(shop) - before))
    },
  }),
)

const ofStock: Laws = {
  'a count sets the stock, and is no loss and no profit': async (shop) => {
    await shop.count(97)
    shop.says({ stock: 97, ...earned(shop, 0) })
    await shop.count(110)
    shop.says({ stock: 110, ...earned(shop, 0) })
  },
  'pieces that broke leave the stock, and lower no profit': async (shop) => {
    await shop.throwAway(3)
    shop.says({ stock: 97, ...earned(shop, 0) })
  },
  'pieces that expired leave the stock, and lower no profit': async (shop) => {
    await shop.throwExpired()
    shop.says({ stock: 0, ...earned(shop, 0) })
  },
  'who was deleted has a khata again when his deleted bill comes back': async (shop) => {
    const bringBack = await shop.remove(await shop.sell(5, 'udhaar'))
    if (!(await allows(shop.deleteAli())) || !(await allows(bringBack()))) return
    await shop.receive(5_000, 'cash')
    shop.says({ owes: 0, receivable: 0, drawer: 5_000, sale: 5_000 })
  },
  'an expense is out of the drawer and in the profit': async (shop) => {
    await shop.spend(500)
    shop.says({ drawer: -500, ...earned(shop, -500) })
  },
}

type Paper = [
  write: (shop: Shop) => Promise<string>,
  change: (shop: Shop, paper: string) => Promise<unknown>,
  moves: number,
]

/** Papers from before a count, what is done to them after it, and how many pieces come in by that. */
const papers: Record<string, Paper> = {
  'a purchase that is deleted takes its goods': [
    (shop) => shop.buy(10, 0),
    (shop, uid) => shop.deletePurchase(uid),
    -10,
  ],
  'a purchase that is corrected moves the difference': [
    (shop) => shop.buy(10, 0),
    (shop, uid) => shop.correctPieces(uid, 4),
    -6,
  ],
  'a purchase that was of other goods takes its own': [
    (shop) => shop.buy(10, 0),
    (shop, uid) => shop.correctGoods(uid),
    -10,
  ],
  'a first stock that is corrected moves the difference': [async () => '', (shop) => shop.correctOpening(90), -10],
  'a bill that is taken back brings its goods': [
    (shop) => shop.sell(5, 'udhaar'),
    (shop, uid) => shop.takeBack(uid),
    5,
  ],
  'a bill that is cancelled brings its goods': [(shop) => shop.sell(5, 'udhaar'), (shop, uid) => shop.cancel(uid), 5],
  'a return that is deleted takes its goods': [
    async (shop) => shop.takeBackPart(await shop.sell(10, 'udhaar'), 5),
    (shop, uid) => shop.deleteReturn(uid),
    -5,
  ],
}

const ofPapers = Object.entries(papers).map(
  ([name, [write, change, moves]]): Laws => ({
    [`${name}, also after a count, and the next one holds`]: async (shop) => {
      const paper = await write(shop)
      wait()
      await shop.count(150)
      wait()
      await change(shop, paper)
      shop.says({ stock: 150 + moves })
      await shop.count(150)
      shop.says({ stock: 150 })
    },
  }),
)

/** A bit of all that the kind has. */
export async function busyDay(shop: Shop): Promise<void> {
  const deeds: (() => Promise<unknown>)[] = [
    () => shop.sell(5, 'cash'),
    () => shop.sell(3, 'udhaar', { paid: 500 }),
    () => shop.receive(700, 'cash'),
    () => shop.buy(10, 1_000),
    () => shop.spend(300),
    async () => shop.takeBack(await shop.sell(2, 'cash')),
  ]
  for (const deed of deeds) await ifItCan(deed)
}

const ofBackups: Laws = {
  'a backup that is restored leaves every figure as before': async (shop) => {
    await busyDay(shop)
    const before = shop.figures()
    await shop.restore(await shop.backUp())
    shop.says(before)
  },
  'a backup shows every figure as before on a new computer': async (shop) => {
    await busyDay(shop)
    const file = await shop.backUp()
    const anew = await shop.anew()
    await anew.restore(file)
    anew.says(shop.figures())
  },
}

/** Whose books several people keep has a log, in which the owner sees in the evening what became of his money. */
const ofLogs: Laws = {
  'a bill that is corrected leaves its old and its new sum in the log': async (shop) => {
    shop.log()
    const bill = await shop.sell(5, 'udhaar')
    await shop.correct(bill, 3, 900)
    expect(logged(shop)).toContain('5000 > 2700')
    expect(logged(shop)).toContain('3000 > 1800')
  },
  'a bill that goes to another customer leaves both names in the log': async (shop) => {
    shop.log()
    await shop.giveToSana(await shop.sell(5, 'udhaar'))
    expect(logged(shop)).toContain('Ali > Sana')
  },
  'a payment that is deleted leaves its sum and its customer in the log': async (shop) => {
    shop.log()
    await shop.sell(5, 'udhaar')
    await shop.deletePayment(await shop.receive(700, 'cash'))
    expect(logged(shop)).toMatch(/700.*Ali|Ali.*700/)
  },
  'an old balance that is changed leaves both sums in the log': async (shop) => {
    shop.log()
    await shop.openAli(5_000)
    await shop.openAli(0)
    expect(logged(shop)).toMatch(/5000.* > 0/)
  },
}

const logged = (shop: Shop) => shop.log().replaceAll(',', '')

/** Done today; what is given back undoes it. */
const undone: Record<string, (shop: Shop) => Promise<() => Promise<unknown>>> = {
  'a bill taken back': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    return () => shop.takeBack(bill)
  },
  'a bill cancelled': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    return () => shop.cancel(bill)
  },
}

const ofDays: Laws = {
  'the morning begins with what was counted in the evening': async (shop) => {
    await shop.sell(5, 'cash')
    await shop.closeDay(4_900)
    sleep()
    shop.says({ drawer: 4_900 })
  },
  'what is sold after the closing is in the drawer in the morning': async (shop) => {
    await shop.sell(5, 'cash')
    await shop.closeDay(5_000)
    await shop.sell(1, 'cash')
    sleep()
    shop.says({ drawer: 6_000 })
  },
  'who comes after the closing brings nothing back that was gone by then': async (shop) => {
    await shop.sell(5, 'cash')
    await shop.closeDay(1_000)
    await shop.sell(1, 'cash')
    sleep()
    shop.says({ drawer: 2_000 })
  },
  'the cash of a day that nobody closed is in the drawer': async (shop) => {
    await shop.sell(5, 'cash')
    await shop.closeDay(5_000)
    sleep()
    await shop.sell(2, 'cash')
    sleep()
    shop.says({ drawer: 7_000 })
  },
}

const ofLateEntries: Laws = {
  'what is spent after the closing is out of the morning’s drawer': async (shop) => {
    await shop.sell(5, 'cash')
    await shop.closeDay(5_000)
    await shop.spend(100)
    sleep()
    shop.says({ drawer: 4_900 })
  },
  'an expense of a closed day that is written down, corrected or deleted later changes its difference, and no later drawer':
    async (shop) => {
      await shop.sell(5, 'cash')
      await shop.closeDay(4_700)
      const yesterday = sleep()
      const expense = await shop.spendOn(yesterday, 300)
      shop.says({ difference: 0 }, yesterday)
      await shop.correctExpense(expense, 500)
      shop.says({ difference: 200 }, yesterday)
      await shop.deleteExpense(expense)
      shop.says({ difference: -300 }, yesterday)
      shop.says({ drawer: 4_700 })
    },
  'what the closing lacked, and what is typed anew after it, is no more cash in the morning': async (shop) => {
    const payment = await shop.receive(5_000, 'cash')
    await shop.closeDay(4_690)
    if (!(await allows(shop.deletePayment(payment)))) return
    await shop.receive(5_000, 'cash')
    await shop.spend(300)
    sleep()
    shop.says({ drawer: 4_690 })
  },
  'a payment of a closed day that is deleted was never made': async (shop) => {
    await shop.sell(5, 'udhaar')
    const payment = await shop.receive(5_000, 'cash')
    await shop.closeDay(0)
    const yesterday = sleep()
    if (!(await allows(shop.deletePayment(payment)))) return
    shop.says({ difference: 0 }, yesterday)
    shop.says({ owes: 5_000, drawer: 0 })
  },
}

const ofPartsOfYesterday: Laws = {
  'a part of a bill taken back the next day counts then, and not yesterday': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    const { sale, profit } = shop.figures()
    const yesterday = await shop.endDay()
    await shop.takeBackPart(bill, 2)
    shop.says({ sale, profit }, yesterday)
    shop.says({ sale: -2_000, profit: -800 })
  },
}

const ofYesterday = Object.entries(undone).map(
  ([name, deed]): Laws => ({
    [`${name} the next day changes nothing of yesterday`]: async (shop) => {
      const undo = await deed(shop)
      const { sale, profit, drawer } = shop.figures()
      const yesterday = await shop.endDay()
      await allows(undo())
      shop.says({ sale, profit, drawer }, yesterday)
    },
    [`${name} after the closing is out of the morning's drawer`]: async (shop) => {
      const undo = await deed(shop)
      await shop.closeDay(5_000)
      const isUndone = await allows(undo())
      sleep()
      shop.says({ drawer: isUndone ? 0 : 5_000 })
    },
    [`${name} the next day takes its cash out of the drawer then`]: async (shop) => {
      const undo = await deed(shop)
      await shop.closeDay(5_000)
      sleep()
      if (await allows(undo())) shop.says({ sale: -5_000, profit: -2_000, drawer: 0 })
    },
  }),
)

export const laws: Laws = Object.assign(
  {},
  ...ofSales,
  ...ofParts,
  ofGoods,
  ...ofCorrections,
  ofPartsBack,
  ofMoney,
  ofTheKhata,
  ofPlans,
  ...ofRepairs,
  ofSuppliers,
  ofMistakes,
  ...ofWorth,
  ofStock,
  ...ofPapers,
  ofDays,
  ...ofYesterday,
  ofLateEntries,
  ofPartsOfYesterday,
  ofBackups,
  ofLogs,
)
