import { expect } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { closingBreakdown } from '#editions/hardware/closing/closingBreakdown.ts'
import { expenses } from '#editions/hardware/expenses/expense.ts'
import { type HardwareStore, hardwareDb } from '#editions/hardware/kind.ts'
import { rateChanges } from '#editions/hardware/rates/rateChange.ts'
import type { TradeStore } from '#editions/shopTemplate/BooksStore.ts'
import { cartFigures, openCart, withItem, withLine } from '#editions/shopTemplate/counter/cart.ts'
import { allUnits } from '#editions/shopTemplate/items/item.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import type { Place } from '#editions/shopTemplate/stock/stockMove.ts'

/** The choices of one random run. */
export interface Dice {
  /** from 0 to below the limit */
  below(limit: number): number
  oneOf<T>(choices: readonly T[]): T
}

/**
 * One press of a user. It may be refused, and may do nothing where the shop has no record for it yet. A new operation
 * that moves goods or money gets a step here; one that brings a new kind of document also gets its lines in recount.ts.
 */
export type Step = (books: TradeStore, dice: Dice) => unknown

const places: Place[] = ['godam', 'vodevu']
const amount = (dice: Dice, most: number) => dice.below(most * 4) / 4
const idIn = (dice: Dice, list: { rows: readonly { uid: string }[] }) => dice.oneOf(list.rows)?.uid ?? ''

/** Makes a sale as the counter does. */
function sale(books: TradeStore, dice: Dice) {
  let cart = openCart(books, { cust: dice.oneOf(['', idIn(dice, books.customers), idIn(dice, books.customers)]) })
  for (let count = 1 + dice.below(3); count > 0 && books.items.rows.length > 0; count--) {
    const item = dice.oneOf(books.items.rows)
    const [added, key] = withItem(books, cart, item)
    cart = withLine(added, key, { qty: 0.25 + amount(dice, 6), unit: dice.oneOf(allUnits(item)).n })
  }
  const method = dice.oneOf(cart.cust ? ['cash', 'udhaar', 'udhaar', 'card'] : ['cash', 'online'])
  const terms = { method, site: dice.oneOf(['', 'A', 'B']), delivery: dice.oneOf([0, 150]), loc: dice.oneOf(places) }
  cart = {
    ...cart,
    ...terms,
    discPct: dice.oneOf([0, 0, 7.5]),
    disc: dice.oneOf([0, 40, 1e5]),
    paidNow: `${amount(dice, 300)}`,
  }
  const { lines, disc, tax, paid } = cartFigures(books, cart)
  return { uid: cart.uid, quoted: { cust: cart.cust, site: cart.site, lines, disc }, billed: { ...terms, tax, paid } }
}

function goods(books: TradeStore, dice: Dice) {
  return books.items.rows
    .filter(() => dice.below(3) === 0)
    .map((item) => {
      const { n: unit, f } = dice.oneOf(allUnits(item))
      return { item: item.uid, name: item.name, unit, f, qty: 0.5 + amount(dice, 9), rate: amount(dice, 200) }
    })
}

/** The steps by name; the number says how often one is taken. */
export const steps: Record<string, [weight: number, step: Step]> = {
  addItem: [
    2,
    ({ db, kind }, dice) =>
      db.addItem(kind.families.items.newId(), {
        name: `Item ${dice.below(1000)}`,
        units: [{ n: 'box', f: dice.oneOf([12, 2.5]), r: dice.oneOf([0, 900]) }],
        retail: amount(dice, 300),
        wholesale: amount(dice, 100),
        wsMin: dice.oneOf([0, 10]),
        openG: amount(dice, 50),
        openD: amount(dice, 10),
      }),
  ],
  importItems: [
    1,
    ({ db, kind }, dice) =>
      db.addItems(
        ['A', dice.oneOf(['B', 'B', ''])].map((name) => ({
          uid: kind.families.items.newId(),
          name,
          openD: amount(dice, 9),
        })),
      ),
  ],
  changeUnits: [
    1,
    (books, dice) => books.db.changeItem(idIn(dice, books.items), { units: [{ n: 'box', f: dice.oneOf([6, 12]) }] }),
  ],
  changeOpeningStock: [1, (books, dice) => books.db.changeItem(idIn(dice, books.items), { openD: amount(dice, 10) })],
  deleteItem: [1, (books, dice) => books.db.deleteItem(idIn(dice, books.items))],
  addCustomer: [
    2,
    ({ db, kind }, dice) =>
      db.addCustomer(kind.families.customers.newId(), {
        name: 'Customer',
        kind: dice.oneOf(kind.partyKinds).key,
        opening: dice.oneOf([0, 0, 700, -250]),
      }),
  ],
  changeOpening: [
    1,
    (books, dice) => books.db.changeCustomer(idIn(dice, books.customers), { opening: amount(dice, 500) }),
  ],
  deleteCustomer: [1, (books, dice) => books.db.deleteCustomer(idIn(dice, books.customers))],
  addSupplier: [
    1,
    ({ db, kind }, dice) =>
      db.addSupplier(kind.families.suppliers.newId(), { name: 'Supplier', opening: dice.oneOf([0, 0, 900]) }),
  ],
  deleteSupplier: [1, (books, dice) => books.db.deleteSupplier(idIn(dice, books.suppliers))],
  settleAndDelete: [
    2,
    async (books, dice) => {
      const side = dice.oneOf(['cust', 'sup'])
      const party = idIn(dice, side === 'cust' ? books.customers : books.suppliers)
      const due = (side === 'cust' ? customerBalance : supplierBalance)(books, party)
      if (due > 0) await books.db.addPayment(books.kind.families.payments.newId(), { kind: side, party, amount: due })
      return side === 'cust' ? books.db.deleteCustomer(party) : books.db.deleteSupplier(party)
    },
  ],
  sell: [
    8,
    (books, dice) => {
      const { uid, quoted, billed } = sale(books, dice)
      const save = () => books.db.saveBill(uid, { ...quoted, ...billed })
      // a double press
      return Promise.all([save(), save()]).then(([answer]) => answer)
    },
  ],
  cancelOrRestore: [3, (books, dice) => books.db.setBillCancelled(books.bills.rows[0]?.uid ?? '', dice.below(3) > 0)],
  quote: [2, (books, dice) => books.db.addQuotation(books.kind.families.quotations.newId(), sale(books, dice).quoted)],
  changeQuotation: [
    1,
    (books, dice) => books.db.changeQuotation(idIn(dice, books.quotations), sale(books, dice).quoted),
  ],
  convertQuotation: [
    2,
    (books, dice) => {
      const quotation = dice.oneOf(books.quotations.rows)
      if (!quotation) return undefined
      const cart = openCart(books, { from: { quotation, to: 'convert' } })
      const { lines, disc, tax, paid } = cartFigures(books, cart)
      return books.db.saveBill(cart.uid, {
        cust: cart.cust,
        quote: cart.quote,
        method: cart.method,
        lines,
        disc,
        tax,
        paid,
      })
    },
  ],
  deleteQuotation: [1, (books, dice) => books.db.deleteQuotation(idIn(dice, books.quotations))],
  buy: [
    3,
    (books, dice) =>
      books.db.addPurchase(books.kind.families.purchases.newId(), {
        sup: idIn(dice, books.suppliers),
        lines: goods(books, dice),
        kiraya: amount(dice, 100),
        mazdoori: amount(dice, 50),
        paid: amount(dice, 900),
        loc: dice.oneOf(places),
      }),
  ],
  changePurchase: [
    1,
    (books, dice) =>
      books.db.changePurchase(idIn(dice, books.purchases), {
        sup: idIn(dice, books.suppliers),
        lines: goods(books, dice),
        loc: dice.oneOf(places),
      }),
  ],
  deletePurchase: [1, (books, dice) => books.db.deletePurchase(idIn(dice, books.purchases))],
  returnFromBill: [
    4,
    (books, dice) => {
      const bill = dice.oneOf(books.bills.rows.slice(0, 3))
      if (!bill) return undefined
      const lines = bill.lines.map((line) => ({
        ...line,
        rate: line.price,
        qty: dice.oneOf([0, line.qty / 2, line.qty]),
      }))
      const terms = { bill: bill.uid, party: bill.cust, refund: dice.oneOf(['cash', 'khata']), loc: dice.oneOf(places) }
      return books.db.addReturn(books.kind.families.returns.newId(), { ...terms, lines })
    },
  ],
  returnToSupplier: [
    1,
    (books, dice) =>
      books.db.addReturn(books.kind.families.returns.newId(), {
        kind: 'sup',
        party: idIn(dice, books.suppliers),
        refund: dice.oneOf(['cash', 'khata']),
        lines: goods(books, dice),
        loc: dice.oneOf(places),
      }),
  ],
  deleteReturn: [1, (books, dice) => books.db.deleteReturn(idIn(dice, books.returns))],
  receive: [
    3,
    (books, dice) =>
      books.db.addPayment(books.kind.families.payments.newId(), {
        kind: 'cust',
        party: idIn(dice, books.customers),
        site: dice.oneOf(['', 'A']),
        amount: amount(dice, 800),
      }),
  ],
  pay: [
    1,
    (books, dice) =>
      books.db.addPayment(books.kind.families.payments.newId(), {
        kind: 'sup',
        party: idIn(dice, books.suppliers),
        amount: amount(dice, 800),
      }),
  ],
  deletePayment: [1, (books, dice) => books.db.deletePayment(idIn(dice, books.payments))],
  shift: [
    2,
    (books, dice) =>
      books.db.shiftStock(books.kind.families.stockMoves.newId(), {
        item: idIn(dice, books.items),
        loc: dice.oneOf(places),
        qty: amount(dice, 20),
      }),
  ],
  count: [
    1,
    (books, dice) =>
      books.db.countStock(books.kind.families.stockMoves.newId(), {
        item: idIn(dice, books.items),
        loc: dice.oneOf(places),
        qty: amount(dice, 20),
      }),
  ],
  deliver: [
    2,
    ({ db, kind, bills }, dice) =>
      db.addDelivery(kind.families.deliveries.newId(), { bill: idIn(dice, bills), charge: 150, step: dice.below(4) }),
  ],
  moveDelivery: [1, (books, dice) => books.db.changeDelivery(idIn(dice, books.deliveries), { step: dice.below(4) })],
  clearDeliveries: [1, ({ db, deliveries }) => db.clearDeliveries(deliveries.rows.map(({ uid }) => uid))],
}

/** What only the hardware store does. */
export const hardwareSteps: Record<string, [weight: number, step: (books: HardwareStore, dice: Dice) => unknown]> = {
  spend: [
    2,
    ({ shop }, dice) =>
      hardwareDb(shop).addExpense(expenses.newId(), {
        amount: amount(dice, 90),
        method: dice.oneOf(['cash', 'online']),
      }),
  ],
  changeExpense: [
    1,
    (books, dice) => hardwareDb(books.shop).changeExpense(idIn(dice, books.expenses), { amount: amount(dice, 90) }),
  ],
  deleteExpense: [1, (books, dice) => hardwareDb(books.shop).deleteExpense(idIn(dice, books.expenses))],
  changeRates: [
    2,
    ({ shop, items }, dice) => {
      const changes = items.rows.map(({ uid }) => ({
        item: uid,
        rates: { retail: amount(dice, 300), cost: amount(dice, 99) },
      }))
      return hardwareDb(shop).applyRateChange(rateChanges.newId(), '', changes)
    },
  ],
  saveShade: [
    1,
    ({ shop, kind, customers }, dice) => {
      const paint = { brand: 'Berger', code: '7035', name: 'Lemon Ice', color: 'F3E9B5', product: '', size: 'gallon' }
      const tints = [{ n: 'Yellow Oxide', q: `${1 + dice.below(12)} shot`, c: 'D9A520' }]
      return hardwareDb(shop).saveShade(kind.families.shades.newId(), idIn(dice, customers), { ...paint, tints })
    },
  ],
  undoRates: [1, (books, dice) => hardwareDb(books.shop).undoRateChange(idIn(dice, books.rateChanges))],
  closeDay: [
    2,
    async (books, dice) => {
      const day = dice.oneOf(books.bills.rows)?.date ?? 0
      const { opening, cashIn, cashOut } = closingBreakdown(books, day)
      const closing = accepted(await hardwareDb(books.shop).closeDay(day, { opening, counted: amount(dice, 900) }))
      expect(closing, 'the stored closing has the figures of the screen').toMatchObject({ cashIn, cashOut })
    },
  ],
}
