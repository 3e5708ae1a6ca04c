import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { billPaper } from '#editions/printShop/bills/billPaper.ts'
import { editedValues, type OrderDraft, startDraft, typedOrder } from '#editions/printShop/editor/orderDraft.ts'
import { expenses } from '#editions/printShop/expenses/expense.ts'
import { customers } from '#editions/printShop/khata/customer.ts'
import { PrintKhata } from '#editions/printShop/khata/PrintKhata.ts'
import { materials } from '#editions/printShop/materials/material.ts'
import { orders, orderTotal } from '#editions/printShop/orders/order.ts'
import { lineOfRate } from '#editions/printShop/orders/orderLine.ts'
import { payments } from '#editions/printShop/payments/payment.ts'
import { rates } from '#editions/printShop/rates/rate.ts'
import { periodFigures } from '#editions/printShop/reports/periodFigures.ts'
import { printReports } from '#editions/printShop/reports/printReports.ts'
import { printSettings } from '#editions/printShop/settings/settings.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import type { Counter, Terms, Way } from '../Counter.ts'
import { documentBackup } from './backups.ts'
import { dueOn } from './read.ts'

const [ali, sana] = ['ali', 'sana'].map(customers.keyOf)
const [stock, card] = [materials.keyOf('card'), rates.keyOf('card')]

/** Sells printed cards. What it buys has no supplier's khata. */
export function printShop(shop: ShopController): Counter {
  const khata = new PrintKhata(shop)
  const { db } = khata
  const pay = async (amount: number, method: Way) =>
    accepted(await db.addPayment({ cust: ali, date: Date.now(), amount, method }, payments.newId())).uid

  async function spend(date: number, amount: number): Promise<string> {
    const expense = { date, cat: 'Chai / khana', amount, method: 'cash', note: '' }
    return accepted(await db.addRecord(expenses.name, expenses.newId(), expense))
  }

  const withLine = (draft: OrderDraft, qty: number, price?: number): OrderDraft => ({
    ...draft,
    rows: draft.rows.map((row) => ({ ...row, qty: String(qty), price: price ? String(price) : row.price })),
  })
  async function sell(cust: string, qty: number, way: Way | 'udhaar', terms: Terms): Promise<string> {
    const { paid = 0, discount = 0, price } = terms
    const start = startDraft({ cust, lines: [lineOfRate(khata.get(rates, card)!, 'ft')] }, khata.settings)
    const order = typedOrder({ ...withLine(start, qty, price), disc: String(discount) }, khata.settings.taxPct)
    const amount = way === 'udhaar' ? paid : orderTotal(order)
    const advance = { amount, method: way === 'bank' ? 'bank' : 'cash', ref: '' } as const
    return accepted(await db.addOrder(orders.newId(), order, advance)).uid
  }

  return {
    async open() {
      await updateSettings(shop, printSettings, { autoStock: true })
      accepted(await db.addRecord(customers.name, ali, { name: 'Ali' }))
      accepted(await db.addRecord(customers.name, sana, { name: 'Sana' }))
      accepted(await db.addRecord(materials.name, stock, { name: 'Card', kind: 'count', opening: 100 }))
      accepted(await db.addRecord(rates.name, card, { name: 'Card', unit: 'piece', rate: 1_000, cost: 600, stock }))
    },
    figures(day) {
      const { work, profit, cash, received } = periodFigures(khata, day)
      const [[, , byDay = 0, , , left = 0] = []] = printReports.day.sections(khata, day)[0].rows
      const bank = received - cash
      return {
        stock: khata.stockOf(khata.get(materials, stock)!).left,
        owes: { list: khata.balance(ali), khata: khata.statementRows(ali).at(-1)?.balance ?? 0 },
        receivable: khata.totalReceivable(),
        drawer: Number(left) - bank,
        bank,
        sale: { home: work, report: Number(byDay) },
        profit,
      }
    },

    sell: (qty, way, terms = {}) => sell(ali, qty, way, terms),
    async sellToBilal(qty) {
      const known = khata.all(customers).find(({ name }) => name === 'Bilal')?.uid
      const bilal = known ?? accepted(await db.addRecord(customers.name, customers.newId(), { name: 'Bilal' }))
      await sell(bilal, qty, 'udhaar', {})
      return khata.balance(bilal)
    },
    asks(uid) {
      const order = khata.get(orders, uid)!
      return { list: khata.openAmount(order), paper: dueOn(billPaper(khata, order).receipt) }
    },
    cancel: async (order) => accepted(await db.changeOrder(order, { cancelled: true })),
    async remove(order) {
      accepted(await db.changeOrder(order, { cancelled: true }))
      return async () => accepted(await db.changeOrder(order, { cancelled: false }))
    },
    async correct(uid, qty, price) {
      const order = khata.get(orders, uid)!
      const typed = typedOrder(withLine(startDraft({ order }, khata.settings), qty, price), order.taxPct)
      accepted(await db.changeOrder(uid, editedValues(order, typed, khata.settings), order))
    },
    giveToSana: async (order) => accepted(await db.changeOrder(order, { cust: sana }, khata.get(orders, order))),

    receive: pay,
    deletePayment: async (payment) => accepted(await db.deleteRecord(payments.name, payment)),
    /** the way it came */
    payOut: (amount) => pay(-amount, khata.paymentsOf(ali)[0]?.method === 'bank' ? 'bank' : 'cash'),
    deleteAli: async () => accepted(await db.deleteCustomer(ali)),
    openAli: async (opening) => accepted(await db.changeRecord(customers.name, ali, { opening })),

    setPrice: async (rate) => accepted(await db.changeRecord(rates.name, card, { rate })),
    chargeGst: (taxPct) => updateSettings(shop, printSettings, { tax: true, taxPct }),
    spend: (amount) => spend(Date.now(), amount),
    spendOn: ({ start }, amount) => spend(start, amount),
    deleteExpense: async (uid) => accepted(await db.deleteRecord(expenses.name, uid)),
    ...documentBackup(shop, { collections: ['xk_cfg', 'xk_ord', 'xk_log'] }),
  }
}
