/*
 * Seeds a clothes shop whose products are the sizes and colours of 2,000 articles, then times its
 * screens and a large file import. One product id is the source of everything about a variant:
 * variantOf turns it into article, colour and size, and the product row, the variant row and the
 * import file all use that result. Counter, search by scan and saving are taken over from the
 * general shop. The import job has no preparation of its own and presses a button that reading the
 * file brings up, so the two jobs must run in the order they are listed.
 */
import type { Page } from 'playwright-core'
import { extras } from '#core/products/productExtras.ts'
import { garmentVariants, variantName } from '#core/products/variants.ts'
import { offers } from '#core/sales/offers/offer.ts'
import { creditNoteCode, creditNotes } from '#core/sales/returns/creditNote.ts'
import { saleExtras } from '#core/sales/saleExtras.ts'
import { button, home } from '../controls.ts'
import { billUid, productUid } from '../fiveYearShop.ts'
import type { KindBench } from '../KindBench.ts'
import { bench as general } from './general.ts'

const sizes = ['S', 'M', 'L', 'XL']
const colours = ['Black', 'White', 'Maroon']
const clothes = ['Kurta', 'Polo', 'Jeans', 'Shalwar', 'Waistcoat']
/**
 * 2,000 articles by 4 sizes by 3 colours make 24,000 products.
 */
const products = 2_000 * sizes.length * colours.length
const bills = 100_000
const notes = 1_000

/**
 * Ids count from 1, and size changes fastest, then colour, then article. Id 18 is in the second
 * dozen, so it is Jeans K-2; (18 - 1) / 4 rounds down to 4, which wraps to White, and 17 % 4 picks
 * M.
 */
function variantOf(id: number) {
  const number = Math.ceil(id / (sizes.length * colours.length))
  const color = colours[Math.floor((id - 1) / sizes.length) % colours.length]
  return { article: `${clothes[number % clothes.length]} K-${number}`, color, size: sizes[(id - 1) % sizes.length] }
}

/**
 * The category is the first word of the article, which is how the offer on Polo finds its
 * products. The first 99 products have 50 in stock; the others have 0 to 8, so some are sold out
 * or at the alert level.
 */
function product(id: number) {
  const { article, color, size } = variantOf(id)
  return {
    name: variantName(article, color, size),
    category: article.split(' ')[0],
    stockQuantity: id < 100 ? 50 : id % 9,
    lowStockAlert: 1,
  }
}

async function offerArticles(page: Page): Promise<void> {
  const rows = Array.from({ length: 20_000 }, (_, row) => {
    // Ids go on after the last product. The first is 24,001, which is article 2,001, so no row
    // repeats a seeded variant.
    const { article, color, size } = variantOf(products + row + 1)
    // join puts commas between the cells without quoting, so no value here may contain a comma.
    return [article, color, size, 3, 600, 1_000, 7_000_000_000_000 + row, 'Noor'].join()
  })
  const buffer = Buffer.from(['Article,Color,Size,Qty,Khareed,Sale,Barcode,Brand', ...rows].join('\n'))
  // The handler waits for a chooser that opens later, at the job's own press on the file button.
  // It has to be set before that press and serves one time.
  page.once('filechooser', (chooser) => chooser.setFiles({ name: 'articles.csv', mimeType: '', buffer }))
  await button(/^Menu$/)(page).click()
  await button(/Excel se Articles/)(page).click()
}

export const bench: KindBench = {
  shop: '2,000 articles of 12 variants, 100,000 bills, 1,000 credit notes',
  fill({ add, addTables, pick, timeOf }) {
    addTables({ products, bills, customers: 3_000, product })
    for (let id = 1; id <= products; id++) {
      const at = timeOf(id, products)
      // productUid(id) ties the variant to the row that addTables made for the same id, and the
      // extras take their key from it too.
      add(garmentVariants, variantOf(id), at, productUid(id))
      add(
        extras,
        { k: 'px', brand: ['Noor', 'Sitara', 'Mehran'][pick(3)], season: 'Eid' },
        at,
        extras.keyOf(productUid(id)),
      )
    }
    add(offers, { title: 'Eid Sale', percent: 10, category: 'Polo' }, undefined, 'eidsale')
    // Every tenth bill carries the offer, 10,000 in all.
    for (let bill = 10; bill <= bills; bill += 10) {
      add(saleExtras, { offer: 'Eid Sale', offerAmt: pick(400) }, timeOf(bill, bills), saleExtras.keyOf(billUid(bill)))
    }
    // Codes run up to number 1,000, and the menu waits for that last one as CN-001000.
    for (let note = 1; note <= notes; note++) {
      const createdAt = timeOf(note, notes)
      add(creditNotes, { code: creditNoteCode(note), amount: 500 + pick(2_000), createdAt }, createdAt)
    }
  },
  mainJob: general.mainJob,
  search: { words: ['polo', 'jeans'], results: '[data-highlighted]' },
  scan: general.scan,
  save: general.save,
  menu: {
    Articles: { press: button(/^Articles/), shows: 'Articles: 2000', leave: home },
    'Naya Article': { press: button(/Naya Article/), shows: 'items banenge', leave: home },
    Exchange: { press: button(/Exchange(?! aaj)/), shows: 'Pehle 50 dikh', leave: home },
    Offers: { press: button(/Sale \/ Offer/), shows: ' discount', leave: home },
    'Credit Notes': { press: button(/Credit Note/), shows: 'CN-001000', leave: home },
    'Price Tags': { press: button(/^Price Tags/), shows: 'Copies = stock', leave: home },
  },
  reports: {
    Garments: {
      prepare: (page) => button(/Garments Reports/)(page).click(),
      press: button(/^All Time$/),
      shows: 'ReportsAll Time',
    },
  },
  jobs: {
    'file of 20,000 rows read': {
      prepare: offerArticles,
      press: button(/^File chunein/),
      shows: 'Import (20000)',
      limit: 2_000,
    },
    '20,000 sizes and colours imported': { press: button(/^Import \(/), shows: '20000 size/color', limit: 5_000 },
  },
}
