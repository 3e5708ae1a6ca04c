import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { restaurantCalls } from '#editions/restaurant/calls.ts'
import { menuItems } from '#editions/restaurant/dishes/menuItem.ts'
import { lateTotal, orderTotal, restaurantOrders } from '#editions/restaurant/orders/order.ts'
import { openOrders } from '#editions/restaurant/orders/orderLists.ts'
import { buildRestaurantReport, summarizeRestaurantPeriod } from '#editions/restaurant/reports/figures.ts'
import { restaurantBackup } from '#editions/restaurant/settings/backup.ts'
import {
  currentBalances,
  inventoryItems,
  purchaseDue,
  purchasePaid,
  restaurantPurchases,
} from '#editions/restaurant/stock/stock.ts'
import { type Counter, NotForThisKind, type Way } from '../Counter.ts'
import { documentBackup } from './backups.ts'
import { none } from './read.ts'

const dish = menuItems.keyOf('karahi')
const chicken = inventoryItems.keyOf('chicken')
const methods = { cash: 'Cash', bank: 'Online' }

/** Sells a dish that takes one chicken. It gives no udhaar and counts no drawer. */
export function restaurant(shop: ShopController): Counter {
  const calls = restaurantCalls(shop)
  const purchases = () => shop.docs.of(restaurantPurchases).rows
  const bought = (q: number, r: number) => ({ supplier: 'Karim', note: '', lines: [{ s: chicken, q, r }] })

  async function serve(q: number): Promise<string> {
    const { price: p, cost: c } = shop.docs.get(menuItems, dish)!
    const karahi = { m: dish, n: 'Karahi', s: '', p, c, note: '', st: 'Kitchen', r: 1 }
    const lines = [{ ...karahi, id: systemSource.newUid(), q }]
    return accepted(await calls.createOrder(systemSource.newUid(), { type: 'take', lines })).order.uid
  }
  async function pay(bill: string, way: Way, discount = 0): Promise<void> {
    const total = orderTotal({ ...shop.docs.get(restaurantOrders, bill)!, discount })
    accepted(await calls.payOrder(bill, { discount, delivery: 0, method: methods[way], received: 0, total }))
  }
  return {
    async open() {
      const item = { name: 'Chicken', unit: 'pcs', counted: 100, rate: 600 } as const
      accepted(await calls.saveInventoryItem(chicken, item, true))
      const recipe = [{ s: chicken, q: 1 }]
      accepted(await calls.addMenuItem(dish, { name: 'Karahi', price: 1_000, cost: 600, active: true, recipe }))
    },
    figures(day) {
      const [orders, expenses] = [shop.docs.of(restaurantOrders).rows, shop.expenses.rows]
      const home = summarizeRestaurantPeriod(orders, expenses, day)
      const report = buildRestaurantReport(orders, expenses, 'day', day.start)
      return {
        stock: currentBalances(shop)?.get(chicken) ?? 0,
        open: sumOf(openOrders(shop), orderTotal),
        owed: sumOf(purchases(), purchaseDue),
        bank: report.payments.get('Online'),
        sale: { home: home.sale, report: report.sale },
        profit: { home: home.itemProfit, report: report.itemProfit },
        netProfit: { home: home.netProfit, report: report.netProfit },
      }
    },

    serve,
    pay,
    merge: async (bill, into) => accepted(await calls.mergeOrders(into, bill)),
    async split(bill, pieces) {
      const [line] = shop.docs.get(restaurantOrders, bill)!.lines
      return accepted(await calls.splitOrder(bill, { [line.id]: pieces }, restaurantOrders.newId()))!.uid
    },
    async sell(pieces, way, terms = {}) {
      none(terms, 'price')
      if (way === 'udhaar') throw new NotForThisKind('no udhaar')
      const bill = await serve(pieces)
      await pay(bill, way, terms.discount)
      return bill
    },
    /** An open bill gets another round. */
    async correct(bill, pieces) {
      const [line] = shop.docs.get(restaurantOrders, bill)!.lines
      const more = { ...line, id: systemSource.newUid(), q: pieces - line.q }
      accepted(await calls.addOrderRound(systemSource.newUid(), bill, [more]))
    },
    asks: (bill) => lateTotal(shop.docs.get(restaurantOrders, bill)!),
    changeWay: async (bill, way) => accepted(await calls.changePayMethod(bill, methods[way], true)),
    async cancel(bill) {
      const isPaid = shop.docs.get(restaurantOrders, bill)?.status === 'paid'
      accepted(await (isPaid ? calls.payBackOrder : calls.cancelOrder)(bill, 'Ghalti', true))
    },

    async buy(pieces, paid) {
      if (paid > pieces * 600) throw new NotForThisKind('no khata that could hold an advance')
      return accepted(await calls.savePurchase(restaurantPurchases.newId(), { ...bought(pieces, 600), paid })).uid
    },
    async correctPurchase(uid, rate) {
      const seen = shop.docs.get(restaurantPurchases, uid)!
      accepted(await calls.changePurchase(uid, { ...bought(seen.lines[0].q, rate), paid: purchasePaid(seen) }, seen))
    },
    async correctPieces(uid, pieces) {
      const seen = shop.docs.get(restaurantPurchases, uid)!
      accepted(await calls.changePurchase(uid, { ...bought(pieces, 600), paid: 0 }, seen))
    },
    deletePurchase: async (uid) => accepted(await calls.deletePurchase(uid)),
    async paySupplier(amount, way) {
      if (way === 'bank') throw new NotForThisKind('no way of payment on purchases')
      const [purchase] = purchases()
      if (!purchase) throw new NotForThisKind('no khata that could hold an advance')
      accepted(await calls.payPurchase(purchase.uid, amount, systemSource.newUid()))
    },
    count: async (counted) => accepted(await calls.saveInventoryItem(chicken, { counted })),
    setPrice: async (price) => accepted(await calls.changeMenuItem(dish, { price }, shop.docs.get(menuItems, dish))),
    chargeGst: async (taxPct) => accepted(await calls.saveRestaurantSettings({ taxPct })),
    spend: async (amount) =>
      accepted(await calls.saveRestaurantExpense(systemSource.newUid(), { title: 'Chai', amount }, true)),
    ...documentBackup(shop, restaurantBackup),
  }
}
