import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { billLayout as autoPartsBill } from '#editions/autoparts/billLayout.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { billLayout as hardwareBill } from '#editions/hardware/billLayout.ts'
import { closingBreakdown } from '#editions/hardware/closing/closingBreakdown.ts'
import { dayClosingId } from '#editions/hardware/closing/dayClosing.ts'
import { hardware, hardwareDb } from '#editions/hardware/kind.ts'
import { expensesIn } from '#editions/hardware/reports/hardwareReports.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import type { BooksKind, TradeKind } from '#editions/shopTemplate/BooksKind.ts'
import { type BooksStore, booksStore } from '#editions/shopTemplate/BooksStore.ts'
import type { BooksBillLine } from '#editions/shopTemplate/bills/bill.ts'
import { foundTotals } from '#editions/shopTemplate/bills/foundTotals.ts'
import { type CounterOpening, cartFigures, openCart } from '#editions/shopTemplate/counter/cart.ts'
import { datedIn, periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { netProfit as netProfitOf } from '#editions/shopTemplate/dashboard/saleFigures.tsx'
import { type BillLayout, billPaper } from '#editions/shopTemplate/papers/billPaper.ts'
import { billOpen } from '#editions/shopTemplate/parties/aging.ts'
import { customerBalance, receivableTotal, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { customerKhata, supplierKhata } from '#editions/shopTemplate/parties/khata.ts'
import { supplierRate } from '#editions/shopTemplate/purchases/lastPurchaseRate.ts'
import { dailySection } from '#editions/shopTemplate/reports/booksReports.ts'
import { usualRefund } from '#editions/shopTemplate/returns/refund.ts'
import { billMoneyColumns } from '#editions/shopTemplate/settings/booksWorkbook.ts'
import { totalQty } from '#editions/shopTemplate/stock/stock.ts'
import type { Counter, Figures, Terms, Way } from '../Counter.ts'
import { documentBackup } from './backups.ts'
import { dueOn } from './read.ts'

export const [ali, sana] = ['cust_ali', 'cust_sana']
export const karimIn = ({ families }: BooksKind): string => families.suppliers.keyOf('karim')
const methods = { cash: 'cash', bank: 'online', udhaar: 'udhaar' }

/** Bilal, who is entered on the form that chooses a bill's customer unless he is on it. */
export async function bilalIn({ customers, kind, db }: BooksStore): Promise<string> {
  const known = customers.rows.find(({ name }) => name === 'Bilal')
  return known?.uid ?? accepted(await db.addCustomer(kind.families.customers.newId(), { name: 'Bilal' })).uid
}

/** What auto parts, hardware and pharmacy have in common. */
export function template(books: BooksStore, layout: BillLayout) {
  const { db, kind } = books
  const karim = karimIn(kind)
  const pay = async (side: string, party: string, amount: number, way: Way) => {
    const payment = { kind: side, party, amount, method: methods[way] }
    return accepted(await db.addPayment(kind.families.payments.newId(), payment)).uid
  }
  return {
    async people() {
      for (const [uid, name] of [
        [ali, 'Ali'],
        [sana, 'Sana'],
      ])
        accepted(await db.addCustomer(uid, { name }))
      accepted(await db.addSupplier(karim, { name: 'Karim' }))
    },
    figures(day): Figures {
      const { sale, profit } = periodTotals(books, day)
      const listed = foundTotals(books, datedIn(books.bills.rows, day), day)
      const [, , daily = 0, , , , earned = 0] = (dailySection(books, day).total ?? []) as number[]
      return {
        owes: { list: customerBalance(books, ali), khata: customerKhata(books, ali).at(-1)?.balance ?? 0 },
        receivable: receivableTotal(books).total,
        owed: { list: supplierBalance(books, karim), khata: supplierKhata(books, karim).at(-1)?.balance ?? 0 },
        sale: { dashboard: sale, report: daily, bills: listed.sale },
        profit: { dashboard: profit, report: earned, bills: listed.profit },
      }
    },
    asks(uid) {
      const bill = books.bills.get(uid)!
      return {
        list: billOpen(books, bill),
        paper: dueOn(billPaper(books, bill, layout).receipt),
        workbook: Number(billMoneyColumns(books).Baqi(bill)),
      }
    },
    cancel: async (bill) => accepted(await db.setBillCancelled(bill, true)),
    async remove(bill) {
      accepted(await db.setBillCancelled(bill, true))
      return async () => accepted(await db.setBillCancelled(bill, false))
    },
    receive: (amount, way) => pay('cust', ali, amount, way),
    deletePayment: async (payment) => accepted(await db.deletePayment(payment)),
    payOut: (amount) => pay('cust', ali, -amount, 'cash'),
    deleteAli: async () => accepted(await db.deleteCustomer(ali)),
    openAli: async (opening) => accepted(await db.changeCustomer(ali, { opening })),
    openKarim: async (opening) => accepted(await db.changeSupplier(karim, { opening })),
    paySupplier: (amount, way) => pay(kind.supplierSide, karim, amount, way),
    getBack: (amount) => pay(kind.supplierSide, karim, -amount, 'cash'),
    deletePurchase: async (purchase) => accepted(await db.deletePurchase(purchase)),
    ...documentBackup(books.shop, { collections: ['cfg', 'ord', 'log'].map((part) => `${kind.prefix}_${part}`) }),
  } satisfies Partial<Counter> & { people(): Promise<void> }
}

function trade(shop: ShopController, kind: TradeKind, layout: BillLayout): Counter {
  const books = booksStore(shop, kind)
  const { db } = books
  const { purchases, quotations, returns, stockMoves } = kind.families
  const shared = template(books, layout)
  const [item, dearer] = ['cement', 'sariya'].map(kind.families.items.keyOf)
  const goods = { item, name: 'Cement', unit: 'pc', f: 1 }

  /** The counter's cart becomes a bill. */
  async function checkOut(
    lines: CounterOpening['lines'],
    method: string,
    terms: Terms,
    cust = ali,
    opening: Pick<CounterOpening, 'from' | 'rate'> = {},
  ): Promise<string> {
    const { paid = 0, discount: disc = 0 } = terms
    const cart = { ...openCart(books, { cust, lines, ...opening }), method, disc, paidNow: String(paid) }
    const { site, rate, delivery, note, quote, loc } = cart
    const { priced: _, subtotal, total, unpaid, change, balance, balanceAfter, ...figures } = cartFigures(books, cart)
    const sale = { cust, site, rate, delivery, note, method, quote, loc, ...figures }
    return accepted(await db.saveBill(cart.uid, sale)).uid
  }
  async function takeBack(bill: string, quantityOf: (line: BooksBillLine) => number): Promise<string> {
    const sold = books.bills.get(bill)!
    const lines = sold.lines.map((line) => ({ ...line, qty: quantityOf(line), rate: line.price }))
    const terms = { kind: 'cust', bill, party: ali, refund: usualRefund(books, sold) }
    accepted(await db.addReturn(returns.newId(), { ...terms, lines }))
    return bill
  }
  async function buy(line: object, paid: number, method = 'cash'): Promise<string> {
    const purchase = {
      sup: karimIn(kind),
      lines: [{ ...goods, rate: 600, qty: 1, ...line }],
      paid,
      method,
      date: Date.now(),
    }
    return accepted(await db.addPurchase(purchases.newId(), purchase)).uid
  }

  return {
    ...shared,
    async open() {
      await shared.people()
      const cement = { name: 'Cement', base: 'pc', units: [{ n: 'box', f: 10 }], cost: 600, retail: 1_000, openD: 100 }
      accepted(await db.addItem(item, cement))
      accepted(await db.addItem(dearer, { name: 'Sariya', base: 'pc', cost: 900, retail: 1_500, openD: 100 }))
    },
    figures: (day) => ({ ...shared.figures(day), stock: totalQty(books, item) }),
    sell: (qty, way, terms = {}) => checkOut([{ item, unit: 'pc', qty, price: terms.price }], methods[way], terms),
    async quote(qty) {
      const quoted = { cust: ali, rate: 'retail', lines: [{ ...goods, qty, price: 1_000, cost: 600 }] }
      return accepted(await db.addQuotation(quotations.newId(), quoted)).uid
    },
    sellQuoted(uid) {
      const from = { quotation: books.quotations.get(uid)!, to: 'convert' } as const
      return checkOut([], 'udhaar', {}, ali, { from })
    },
    sellBox(loose) {
      const lines = [
        { item, unit: 'box', qty: 1 },
        { item, unit: 'pc', qty: loose },
      ]
      return checkOut(lines, 'udhaar', {})
    },
    sellBoth(terms) {
      const lines = [
        { item, unit: 'pc', qty: 3 },
        { item: dearer, unit: 'pc', qty: 1 },
      ]
      return checkOut(lines, 'cash', terms)
    },
    async sellToBilal(qty) {
      const bilal = await bilalIn(books)
      await checkOut([{ item, unit: 'pc', qty }], 'udhaar', {}, bilal)
      return customerBalance(books, bilal)
    },
    takeBack: (bill) => takeBack(bill, ({ qty }) => qty),
    takeBackPart: (bill, pieces, wanted = 'usual') =>
      takeBack(bill, (line) => (line.item === (wanted === 'usual' ? item : dearer) ? pieces : 0)),
    async deleteReturn(bill) {
      for (const { uid } of books.returns.where('bill', bill)) accepted(await db.deleteReturn(uid))
    },
    buy: (qty, paid) => buy({ qty }, paid),
    buyByBank: (qty) => buy({ qty }, qty * 600, methods.bank),
    buyBox: () => buy({ unit: 'box', f: 10, rate: 6_000 }, 0),
    buyAt: (rate, retail) => buy({ qty: 10, rate, retail }, 0),
    async correctGoods(uid) {
      const seen = books.purchases.get(uid)!
      const lines = seen.lines.map(({ id, qty }) => ({ ...goods, id, qty, item: dearer, name: 'Sariya', rate: 900 }))
      accepted(await db.changePurchase(uid, { lines }, seen))
    },
    async sendBack(qty, cash) {
      const terms = { kind: 'sup', party: karimIn(kind), refund: cash > 0 ? 'cash' : 'khata' }
      const rate = supplierRate(books, books.items.get(item)!, 1, { sup: terms.party })
      accepted(await db.addReturn(returns.newId(), { ...terms, lines: [{ ...goods, qty, rate }] }))
    },
    async correctPurchase(uid, rate) {
      const seen = books.purchases.get(uid)!
      accepted(await db.changePurchase(uid, { lines: seen.lines.map((line) => ({ ...line, rate })) }, seen))
    },
    async correctPieces(uid, qty) {
      const seen = books.purchases.get(uid)!
      accepted(await db.changePurchase(uid, { lines: seen.lines.map((line) => ({ ...line, qty })) }, seen))
    },
    correctOpening: async (openD) => accepted(await db.changeItem(item, { openD })),
    count: async (qty) => accepted(await db.countStock(stockMoves.newId(), { item, qty })),
    setPrice: async (retail) => accepted(await db.changeItem(item, { retail })),
  }
}

/** Only its bills may carry GST. */
export function autoPartsShop(shop: ShopController): Counter {
  const { settings } = autoParts.families
  return {
    ...trade(shop, autoParts, autoPartsBill),
    chargeGst: (gstPct) => updateSettings(shop, settings, { gst: true, gstPct }),
  }
}

/** It also counts its drawer and its expenses. */
export function hardwareShop(shop: ShopController): Counter {
  const counter = trade(shop, hardware, hardwareBill)
  const cash = (day: number) => closingBreakdown(booksStore(shop, hardware), day)
  return {
    ...counter,
    figures(day) {
      const books = booksStore(shop, hardware)
      const { opening, cashIn, cashOut } = cash(day.start)
      const drawer = opening + cashIn - cashOut
      const closing = books.closings.get(dayClosingId(day.start))
      const difference = closing && closing.counted - drawer
      const netProfit = netProfitOf(periodTotals(books, day).profit, expensesIn(books)!(day))!.left
      return { ...counter.figures(day), netProfit, difference, drawer }
    },
    async spend(amount) {
      const expense = { cat: 'chai', amount, method: 'cash', date: Date.now() }
      accepted(await hardwareDb(shop).addExpense(hardware.families.expenses.newId(), expense))
    },
    async spendOn({ start }, amount) {
      const expense = { cat: 'chai', amount, date: start }
      return accepted(await hardwareDb(shop).addExpense(hardware.families.expenses.newId(), expense)).uid
    },
    correctExpense: async (uid, amount) => accepted(await hardwareDb(shop).changeExpense(uid, { amount })),
    deleteExpense: async (uid) => accepted(await hardwareDb(shop).deleteExpense(uid)),
    closeDay: async (counted) =>
      accepted(await hardwareDb(shop).closeDay(Date.now(), { opening: cash(Date.now()).opening, counted })),
  }
}
