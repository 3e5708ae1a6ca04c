/*
 * Sets up a print shop on a test database and gives tests short calls for taking orders and
 * payments. testPrintShop builds the store, controller and khata, seeds the starter rates and adds
 * one customer; orderTaker then binds that customer and a fixed date to its helpers. Writes go
 * through accepted, so the helpers hand back the result itself.
 */
import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { printShopData } from './data.ts'
import { customers } from './khata/customer.ts'
import { PrintKhata } from './khata/PrintKhata.ts'
import { orders } from './orders/order.ts'
import { lineOfRate, newLine, type PrintOrderLine } from './orders/orderLine.ts'
import type { TypedOrder } from './orders/orderWrites.ts'
import { rates } from './rates/rate.ts'

/** A print shop with the starter rates and one customer, for tests. */
export async function testPrintShop(opening = 0) {
  const { store, source, tx } = testShop(printShopData)
  // A notice that does nothing is the only port supplied, so a test that reaches another port
  // needs it added here.
  const shop = new ShopController(localLink(store), { notice: () => {} } as unknown as Ports)
  // The lists are read before the khata is used.
  await shop.readLists().all
  const khata = new PrintKhata(shop)
  accepted(await khata.db.seedStarterData())
  const cust = accepted(await khata.db.addRecord(customers.name, 'cust_ali', { name: 'Ali', phone: '0300', opening }))
  return { khata, source, tx, cust, ...orderTaker(khata, cust, source.time) }
}

/** Short ways to take orders and payments of one customer. */
export function orderTaker(khata: PrintKhata, cust: string, date: number) {
  // Fills in a complete order, with the given values last so that they win over the defaults.
  const typed = (values: Partial<TypedOrder>): TypedOrder => ({
    cust,
    date,
    lines: [],
    disc: 0,
    taxPct: 0,
    status: 'order',
    due: 0,
    staff: '',
    note: '',
    ...values,
  })
  return {
    typed,
    // Finds the rate by its exact name among the shop's rates, so the starter data must have been
    // seeded. Values given by the test replace those taken from the rate.
    lineOf: (name: string, values: Partial<PrintOrderLine> = {}) => ({
      ...lineOfRate(khata.all(rates).find((rate) => rate.name === name)!, 'ft'),
      ...values,
    }),
    /** an order of one fixed charge, unless `values` has lines */
    order: async (price: number, values: Partial<TypedOrder> = {}, advance = 0) => {
      // order(500) makes one fixed line of 500. When values brings its own lines they replace that
      // line, and the price has no effect.
      const order = typed({ lines: [newLine({ name: 'Design', unit: 'fixed', price })], ...values })
      return accepted(await khata.db.addOrder(orders.newId(), order, { amount: advance, method: 'cash', ref: '' }))
    },
    // Without an order id the payment is for the customer and not for one bill.
    pay: async (amount: number, ord = '') =>
      accepted(await khata.db.addPayment({ cust, date, amount, method: 'cash', ord })),
  }
}
