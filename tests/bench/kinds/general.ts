/*
 * Seeds a general store with products, bills, add-ons and purchases, and describes the steps to be
 * timed at the counter, in the reports and in bulk editing. Barcodes are computed from the product
 * number, so scanning, saving and the import file can name products without reading the database.
 * Several reports have no preparation: they rely on the leave step of the one before to open their
 * page, and the last ones on staying in the same report screen. The jobs are chained in the same
 * way, since rates are typed into the grid left open and the import follows the file just read.
 * Their order is therefore part of the setup.
 */
import type { Page } from 'playwright-core'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { billAddOns } from '#core/sales/billAddOns.ts'
import { saleExtras } from '#core/sales/saleExtras.ts'
import { buildWorkbook } from '#documents/workbook/buildWorkbook.ts'
import { back, button, home } from '../controls.ts'
import { billUid, type ShopFiller } from '../fiveYearShop.ts'
import type { KindBench } from '../KindBench.ts'

const bills = 200_000
const barcodeOf = (product: number) => String(8_964_000_000_000 + product)
const purchases = 5_000

/** A shop that charges GST writes one for each bill. */
export function addBillAddOns({ add, pick, timeOf }: ShopFiller, count: number): void {
  // Bills are numbered from 1, and the key made from billUid attaches the add-on to its bill. The
  // count must not exceed the bills already seeded.
  for (let bill = 1; bill <= count; bill++) {
    // as const keeps the literal 'bx' from widening to string.
    const values = { k: 'bx', gst: pick(900), salesman: ['Imran', 'Bilal', 'Sana'][pick(3)] } as const
    add(billAddOns, values, timeOf(bill, count), billAddOns.keyOf(billUid(bill)))
  }
}

/**
 * Gives back a function instead of clicking at once, so it fits wherever a prepare or leave step
 * is expected.
 */
const open = (name: RegExp) => (page: Page) => button(name)(page).click()
const allTime = button(/^All Time$/)

async function scrollGrid(page: Page): Promise<void> {
  // Wheel events go to whatever is under the mouse, so the pointer has to rest on a row of the
  // grid first.
  await page.getByRole('table', { name: 'Products' }).getByRole('row').nth(3).hover()
  for (let turn = 0; turn < 40; turn++) {
    // Turns 0, 10, 20 and 30 leap 150,000 pixels to rows far away; the other 36 move by 400.
    await page.mouse.wheel(0, turn % 10 ? 400 : 150_000)
    // Waits for the next frame, so the 40 turns are spread over frames and not sent in one burst.
    await page.evaluate(() => new Promise(requestAnimationFrame))
  }
}

async function typeRates(page: Page): Promise<void> {
  await page
    .getByLabel(/^Sale: /)
    .nth(10)
    .focus()
  // The arrow comes before the text, so the field focused above keeps its rate and the 30 below it
  // change. The save job waits for exactly that number.
  for (let row = 0; row < 30; row++) {
    await page.keyboard.press('ArrowDown')
    await page.keyboard.insertText('77.5')
  }
}

/** The first half of the rows are products of the shop. */
async function offerPriceList(page: Page): Promise<void> {
  // Steps of two reach the odd product numbers. Row 9,999 is product 19,999, the last one in the
  // shop; row 10,000 would be 20,001, which is new. That gives the 10,000 changed and 10,000 new
  // products the import waits for.
  const rows = Array.from({ length: 20_000 }, (_, row) =>
    [8_964_000_000_001 + row * 2, `Naya maal ${row}`, 'Kiryana', 80, 99.5, 12].map(String),
  )
  // The header must keep the order of the cells in each row.
  const sheet = { name: 'Rates', header: ['Barcode', 'Name', 'Category', 'Cost', 'Sale', 'Stock'], rows }
  const buffer = Buffer.from(buildWorkbook([sheet], 'Noor Traders'))
  // Registered before any chooser is open; the press on the file button in the job opens it and
  // receives this workbook.
  page.once('filechooser', (chooser) => chooser.setFiles({ name: 'rates.xlsx', mimeType: '', buffer }))
  await open(/Excel Import/)(page)
}

export const bench: KindBench = {
  shop: '20,000 products, 200,000 bills with an add-on document each, 600,000 lines',
  fill(shop) {
    shop.addTables({ products: 20_000, bills, customers: 3_000 })
    addBillAddOns(shop, bills)
    // Every fortieth bill, 5,000 in all, has an offer besides its add-on.
    for (let bill = 40; bill <= bills; bill += 40) {
      const values = { offer: 'Eid offer', offerAmt: shop.pick(90) }
      shop.add(saleExtras, values, shop.timeOf(bill, bills), saleExtras.keyOf(billUid(bill)))
    }
    for (let bill = 1; bill <= purchases; bill++) {
      const at = shop.timeOf(bill, purchases)
      const values = { at, ref: `N-${bill}`, supplierName: 'Noor Traders', total: shop.pick(90_000) }
      shop.add(purchaseBills, values, at)
    }
  },
  mainJob: { button: 'Counter', ready: '[data-label="Item ya barcode"]' },
  search: { words: ['chai', 'noor', 'ghee'], results: '[data-highlighted]' },
  scan: { code: barcodeOf, shows: (scan) => `${scan} items • qty` },
  save: {
    async prepare(page, round) {
      for (let line = 1; line <= 8; line++) {
        // Round 1 scans products 9 to 16 and round 2 goes on with 17 to 24, so no product is
        // shared between rounds.
        await page.keyboard.type(barcodeOf(round * 8 + line))
        await page.keyboard.press('Enter')
      }
      // This F9 opens the checkout and the timed one saves. Without the wait for the heading, the
      // second could arrive before the checkout is there.
      await page.keyboard.press('F9')
      await page.getByRole('heading', { name: 'CheckOut' }).waitFor()
    },
    press: 'F9',
    shows: 'Bill ban gaya',
    leave: (page) => page.keyboard.press('Enter'),
  },
  menu: {
    Products: { press: button(/^Products/), shows: 'Aata Bolan 1', leave: home },
    'Sales List': { press: button(/Sales List/), shows: 'A1B-200000', leave: back },
    Closing: { press: button(/Closing/), shows: 'Hona chahiye', leave: back },
  },
  reports: {
    Sales: { prepare: open(/^Reports/), press: allTime, shows: 'Bills (200,', leave: open(/^Profit & Loss/) },
    'Profit & Loss': { press: allTime, shows: '.00All Time', leave: back },
    'Top Selling': { prepare: open(/^Top Selling/), press: allTime, shows: 'products • All Time', leave: home },
    Udhaar: { press: button(/Store Reports/), shows: 'Udhaar report •', leave: open(/^Supplier$/) },
    Supplier: { press: allTime, shows: 'Supplier report • All Time' },
    Purchase: { press: button(/^Purchase$/), shows: 'Purchase report • All Time' },
    Salesman: { press: button(/^Salesman$/), shows: 'Salesman report • All Time' },
    Category: { press: button(/^Category$/), shows: 'Category report • All Time' },
  },
  jobs: {
    'product grid opened, then scrolled': {
      prepare: open(/^Menu$/),
      press: button(/Bulk Edit/),
      shows: 'Aata Bolan 1',
      after: scrollGrid,
      limit: 200,
    },
    '30 rates of the grid saved': {
      prepare: typeRates,
      press: 'Control+s',
      shows: '30 products save',
      leave: home,
      limit: 200,
    },
    'workbook of 20,000 rows read': {
      prepare: offerPriceList,
      press: button(/^File chunein/),
      shows: 'Import (20000)',
      limit: 2_000,
    },
    '10,000 new and 10,000 changed products imported': {
      press: button(/^Import \(/),
      shows: '10000 naye, 10000 update',
      limit: 5_000,
    },
  },
  limits: { ready: 1_000, loaded: 2_500, heap: 350 },
}
