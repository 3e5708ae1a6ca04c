/*
 * Seeds a restaurant with stock, dishes, tables, orders and kitchen tickets, and lists which
 * controls to press and which texts show that a screen is there. Rows are written in the order in
 * which they depend on each other: add returns an id, and that id goes into the next kind of row,
 * from stock to recipe, dish to order line, table to order and order to ticket. The texts waited
 * for repeat the seeded counts, such as 40 tables and 300 active dishes, so a change in fill has
 * to be carried into them. The ticket job swaps one message to the database worker for a made-up
 * delivery.
 */
import type { Page } from 'playwright-core'
import { builtInPhotos, menuItems } from '#editions/restaurant/dishes/menuItem.ts'
import { kitchenTickets } from '#editions/restaurant/kitchen/ticket.ts'
import { restaurantOrders } from '#editions/restaurant/orders/order.ts'
import { restaurantSettings } from '#editions/restaurant/settings/settings.ts'
import { inventoryItems } from '#editions/restaurant/stock/stock.ts'
import { diningTables } from '#editions/restaurant/tables/table.ts'
import { button, entry } from '../controls.ts'
import type { KindBench } from '../KindBench.ts'

/**
 * The pulled ticket below is number 200,001, written out by hand, and has to move along with this
 * count.
 */
const orders = 200_000

/**
 * The space after each number stops a pattern from matching a longer one: "biryani 3 " does not
 * fit "biryani 30".
 */
async function fillCart(page: Page): Promise<void> {
  await page.getByText('Takeaway', { exact: true }).first().click()
  for (const dish of [/^biryani 3 /, /^karahi 4 /, /^naan 6 /]) await button(dish)(page).click()
}

/** Runs in the page. The benchmark has no server, so the next press hands the database a pulled order and its ticket. */
function deliverTicketAtNextPress(): void {
  // The real method is kept before it is replaced, so that the wrapper can still send every
  // message through it.
  const { postMessage } = Worker.prototype
  Worker.prototype.postMessage = function (request) {
    // Other messages pass through untouched. The patch is not taken off again, so a later press
    // that advances a ticket would be swapped too.
    if (request.args?.[0] === 'dinaro.advanceTicket') {
      // page.evaluate sends the function to the page as source text, so it cannot read constants
      // of this module such as orders, and the number is repeated here.
      const data = { no: 200_001, order: 'order_new', lines: [{ id: '1', n: 'Nihari', p: 900 }], createdAt: Date.now() }
      // Both documents carry the same data. The index from map serves as rev, so the order gets 0
      // and the ticket 1.
      const docs = ['order_new', 'kot_new'].map((id, rev) => ({ id, rev, data }))
      // Just args is exchanged and the other fields of the request stay. The advance that the
      // press asked for therefore never reaches the worker.
      request.args = ['applyPulled', ['bench', 'qd_ord', docs, 1]]
    }
    postMessage.call(this, request)
  }
}

export const bench: KindBench = {
  shop: '300 dishes with recipes, 40 tables, 200,000 orders',
  fill({ add, pick, timeOf }) {
    add(restaurantSettings, { inventory: true, qrKey: 'B'.repeat(20), shop: 'Rehmat Restaurant' })
    const stock = Array.from({ length: 60 }, (_, at) =>
      add(inventoryItems, { name: `Maal ${at}`, counted: 90_000, countedAt: timeOf(at, 60) }),
    )
    const dishes = Array.from({ length: 300 }, (_, at) => {
      const picture = builtInPhotos[at % builtInPhotos.length]
      const dish = {
        name: `${picture} ${at}`,
        cat: picture,
        price: 100 + 10 * pick(150),
        cost: 80,
        photo: `asset:${picture}.jpg`,
        sort: at,
      }
      // The id stays with the dish in memory because order lines refer to it, while the recipe
      // goes to the stored row alone.
      return { ...dish, uid: add(menuItems, { ...dish, recipe: [{ s: stock[pick(60)], q: 0.2 }] }) }
    })
    // Five columns by four rows, scaled to 0 to 1. Index 27 gives x 2/4 and y 1/3, the same spot
    // as index 7, but the two are in different sections.
    const tables = Array.from({ length: 40 }, (_, at) =>
      add(diningTables, {
        name: `T-${at + 1}`,
        section: at < 20 ? 'Indoor' : 'Outdoor',
        x: (at % 5) / 4,
        y: (Math.floor(at / 5) % 4) / 3,
      }),
    )
    for (let no = 1; no <= orders; no++) {
      const createdAt = timeOf(no, orders)
      const lines = Array.from({ length: 1 + pick(5) }, (_, at) => {
        // Name and price are copied into the line beside the dish id.
        const { uid, name, price, cost } = dishes[pick(300)]
        return {
          id: `${no}-${at}`,
          m: uid,
          n: name,
          s: '',
          p: price,
          c: cost,
          q: 1 + pick(3),
          note: '',
          st: 'Kitchen',
          r: 1,
        }
      })
      // Orders 199,986 to 200,000 stay open. Their remainders by 40 all differ, so no table has
      // two open orders.
      const isOpen = no > orders - 15
      const end = isOpen ? {} : { status: 'paid', payMethod: 'Cash', paidAt: createdAt + 60_000 }
      const tableName = `T-${(no % 40) + 1}`
      const order = add(
        restaurantOrders,
        { no, table: tables[no % 40], tableName, lines, by: 'Sana', createdAt, ...end },
        createdAt,
      )
      // Tickets exist for the last 200 orders: 185 served and 15 new.
      if (no > orders - 200)
        add(
          kitchenTickets,
          { order, no, place: tableName, lines, status: isOpen ? 'new' : 'served', createdAt },
          createdAt,
        )
    }
  },
  mainJob: { button: 'New Order', ready: '[data-label="Item ka naam ya barcode"]' },
  search: { words: ['karahi', 'naan'], results: '[data-highlighted]' },
  save: { prepare: fillCart, press: 'F9', shows: 'kitchen ko bhej diya' },
  menu: {
    Billing: { press: entry('Billing / Orders'), shows: 'Open bills' },
    Kitchen: { press: entry('Kitchen Display'), shows: 'Naye orders' },
    Tables: { press: entry('Tables & QR'), shows: '40 tables' },
    Menu: { press: entry('Menu'), shows: '300 active' },
    Inventory: { press: entry('Inventory'), shows: 'Stock value' },
    Dashboard: { press: entry('Dashboard'), shows: 'paid •' },
  },
  reports: {
    Year: {
      prepare: (page) => entry('Reports')(page).click(),
      press: (page) => page.getByText('Saal', { exact: true }),
      shows: 'Mahana sale',
    },
  },
  jobs: {
    'a new ticket arrives → on the kitchen display': {
      prepare: async (page) => {
        // The display is opened first, because the Accept button that the job presses is on it.
        await entry('Kitchen Display')(page).click()
        await page.evaluate(deliverTicketAtNextPress)
      },
      press: button(/^Accept/),
      shows: 'Nihari',
      limit: 100,
    },
  },
}
