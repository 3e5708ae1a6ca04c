/*
 * Sets up a restaurant for tests and returns the test shop together with short helpers to build
 * lines, place orders, pay them and read documents back. The helpers write through the same
 * operations as the app, except that a guest's order is written directly as a document. One
 * counter gives the ids of lines, orders and guest orders, so they do not collide within a
 * restaurant.
 */
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { testShop } from '#core/database/testShop.ts'
import type { BillPayment } from './bills/operations.ts'
import { restaurantData } from './data.ts'
import { menuItemSeparatePrice, menuItems } from './dishes/menuItem.ts'
import type { OrderDraft } from './orders/operations.ts'
import { type OrderLine, orderTotal, type RestaurantOrder, restaurantOrders } from './orders/order.ts'
import { diningTables } from './tables/table.ts'

/** A restaurant with the demo menu and tables, and one user of each role. The owner is at work. */
export function testRestaurant() {
  const shop = testShop(restaurantData)
  shop.do.seedDemoMenu()
  shop.do.saveRestaurantSettings({ adminPin: 'digest' })
  // The ids follow the role, such as user_cashier, so a test can name a user without looking him
  // up.
  for (const role of ['cashier', 'kitchen', 'rider'] as const)
    shop.do.addStaffUser(`user_${role}`, { name: role, role })
  // Reads the live documents anew on each call, so it also sees what a test has just written.
  const all = <V>(family: DocFamily<V>) => shop.tx((tx) => liveDocs(tx, family))
  // Takes the first dish whose name begins with the text. The exclamation mark hides a miss from
  // the type check, so a misspelt name fails only where the dish is used.
  const dish = (name: string) => all(menuItems).find((item) => item.name.startsWith(name))!
  // A snapshot from the start: tables added later by a test are missing here and have to be read
  // with all.
  const tables = all(diningTables)
  // Shared by the helpers: a first line gets line1, and an order made right after it gets key2.
  let keys = 0
  const line = (name: string, q = 1, s = ''): OrderLine => {
    const item = dish(name)
    const { p, c } = menuItemSeparatePrice(item, s)
    return { id: `line${++keys}`, m: item.uid, n: item.name, s, p, c, q, note: '', st: item.station, r: 1 }
  }
  return {
    ...shop,
    all,
    dish,
    tables,
    line,
    // Gives the order as it is stored now, while an order object a test already holds does not
    // change with later writes.
    stored: (uid: string) => shop.tx((tx) => liveDoc(tx, restaurantOrders, uid))!,
    // The draft may replace the type 'take', but not the lines, which are spread in after it.
    order: (lines: OrderLine[], draft: Partial<OrderDraft> = {}) =>
      shop.do.createOrder(`key${++keys}`, { type: 'take', ...draft, lines }),
    pay: (order: RestaurantOrder, payment: Partial<BillPayment> = {}, hasAdminPin = false) => {
      // The defaults pay in cash, without a discount and with the order's own delivery charge;
      // whatever the test passes in replaces them.
      const terms = { discount: 0, delivery: order.delivery, method: 'Cash', received: 0, ...payment }
      // The total is worked out from the order with the terms laid over it, so a discount given by
      // the test is already in it. The terms are spread last, so a test can also pass a total of
      // its own.
      return shop.do.payOrder(order.uid, { total: orderTotal({ ...order, ...terms }), ...terms }, hasAdminPin)
    },
    /** as the server stores it */
    guestOrder: (lines: object[]) =>
      shop.do.upsertDoc({
        collection: 'qd_ord',
        uid: `qr_${++keys}`,
        data: { table: tables[0].uid, tableName: 'T-01', lines, createdAt: shop.source.time },
      }),
  }
}

export type TestRestaurant = ReturnType<typeof testRestaurant>
