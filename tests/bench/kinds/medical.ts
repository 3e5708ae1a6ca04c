/*
 * Seeds a pharmacy in which bills and purchases agree batch by batch, then describes the steps to
 * be timed. Bills are made first and count what they take from each batch; the purchases then buy
 * in that amount, plus some extra in the newest year. Both sides work out a batch from medicine
 * and year with the same function, so no list of batches is kept. The ids of distributors,
 * customers and medicines are collected beforehand, because bills, purchases and photos refer to
 * them.
 */
import type { Page } from 'playwright-core'
import { MedicineLine } from '#editions/pharmacy/counter/bill.ts'
import { pharmacy } from '#editions/pharmacy/kind.ts'
import { photos } from '#editions/pharmacy/photos/photo.ts'
import { expiryAfter } from '#editions/pharmacy/stock/expiry.ts'
import type { ShopFiller } from '../fiveYearShop.ts'
import type { KindBench, Press } from '../KindBench.ts'

const size = { medicines: 12_000, batches: 60_000, bills: 200_000, photos: 2_000, customers: 2_000, distributors: 40 }
/**
 * Must divide the number of medicines, so that a purchase never runs from one year's batches into
 * the next.
 */
const linesPerPurchase = 20
const { medicines, customers, suppliers, purchases, bills, payments } = pharmacy.families

const brands = ['Aramol', 'Dardex', 'Shifamox', 'Maidazol', 'Sugarmin', 'Dabaolin']
const nameOf = (med: number) => `${brands[med % brands.length]} ${med}`
const barcodeOf = (med: number) => String(8_960_000_000_000 + med)

/** Every medicine gets a new batch each year, from which that year's bills are served. */
function fill({ add, pick, timeOf }: ShopFiller): void {
  const many = (count: number, make: (number: number) => string) => Array.from({ length: count }, (_, at) => make(at))
  const dists = many(size.distributors, (at) => add(suppliers, { name: `Distributor ${at}` }))
  const people = many(size.customers, (at) => add(customers, { name: `Customer ${at}`, phone: `0300${at}` }))
  const meds = many(size.medicines, (at) => {
    const names = {
      name: nameOf(at),
      formula: `Salt ${at % 900}`,
      company: `Pharma ${at % 150}`,
      barcode: barcodeOf(at),
    }
    // At 5 a piece and 10 pieces to a patta, a patta costs 50, the price on the bill lines.
    return add(medicines, {
      ...names,
      perPatta: 10,
      perDabba: 10,
      rate: 5,
      tp: 4,
      minStock: 20,
      dist: dists[at % dists.length],
    })
  })
  // 60,000 batches over 12,000 medicines make 5 years.
  const years = size.batches / size.medicines
  // Read once, so that a batch gets the same expiry on a bill as on its purchase, however long the
  // fill takes.
  const now = Date.now()
  // With 5 years, medicine 35 hands expiryAfter 5 for year 4 and -43 for year 0, so the oldest
  // batches have expired and the newest have not.
  const batchOf = (med: number, year: number) => ({
    b: `B${year}-${med}`,
    e: expiryAfter((year - years + 1) * 12 + (med % 30), now),
  })
  // Counts pattas sold per batch. It is complete only after the last bill, which is why the
  // purchases come later.
  const sold = new Map<string, number>()
  for (let no = 1; no <= size.bills; no++) {
    const date = timeOf(no, size.bills)
    const lines = Array.from({ length: 1 + pick(4) }, () => {
      const med = pick(size.medicines)
      // Taking 1 off keeps the last bill in range: bill 40,000 is in year 0, bill 40,001 in year
      // 1, and bill 200,000 gives 4.99, so year 4.
      const batch = batchOf(med, Math.trunc(((no - 1) * years) / size.bills))
      // Adds 1 because each line sells one patta; another qty below would need the same change
      // here.
      sold.set(batch.b, (sold.get(batch.b) ?? 0) + 1)
      return new MedicineLine({
        med: meds[med],
        name: nameOf(med),
        unit: 'patta',
        qty: 1,
        price: 50,
        base: 10,
        tp: 4,
        alloc: [{ ...batch, q: 10 }],
      })
    })
    // Every twentieth bill is on credit to a customer. The others are paid in full, so three lines
    // come to 150.
    const payment =
      no % 20 === 0 ? { method: 'udhaar', cust: people[pick(people.length)] } : { paid: lines.length * 50 }
    add(bills, { no, date, lines, ...payment, by: 'shifa@example.com', createdAt: date }, date)
  }
  for (let first = 0; first < size.batches; first += linesPerPurchase) {
    // The year changes with every 12,000 batches: first 11,980 is still year 0 and 12,000 begins
    // year 1.
    const [date, dist, year] = [
      timeOf(first + 1, size.batches),
      dists[pick(dists.length)],
      Math.trunc(first / size.medicines),
    ]
    const lines = Array.from({ length: linesPerPurchase }, (_, at) => {
      // Wraps around, so each year goes through all medicines once. Batch 12,005 is medicine 5
      // again.
      const med = (first + at) % size.medicines
      const { b, e } = batchOf(med, year)
      // Older batches are bought in exactly as sold and end at nothing, or at a qty of 0 when
      // never sold. The newest year adds at least 1, so every medicine has stock left.
      const qty = (sold.get(b) ?? 0) + (year === years - 1 ? 1 + pick(40) : 0)
      return {
        med: meds[med],
        name: nameOf(med),
        batch: b,
        exp: e,
        unit: 'patta',
        factor: 10,
        qty,
        bonus: 0,
        tpUnit: 40,
        disc: 0,
        rate: 5,
      }
    })
    add(purchases, { date, dist, billNo: `${first}`, lines, createdAt: date }, date)
    add(payments, { date, kind: 'dist', party: dist, amount: 7_000 }, date)
  }
  const image = `data:image/jpeg;base64,${'A'.repeat(120_000)}`
  // There are as many photos as customers, so everyone gets one.
  for (const owner of people.slice(0, size.photos))
    add(photos, { owner, image, date: now }, now, photos.keyOf(`${owner}_1`))
}

/**
 * Looking inside the navigation with an exact label avoids the same words elsewhere on the page.
 */
const menuRow = (label: string) => (page: Page) => page.getByRole('navigation').getByText(label, { exact: true })
/**
 * Returns a label and press pair, the shape Object.fromEntries needs to build the menu.
 */
const entry = (label: string, shows: string): [string, Press] => [label, { press: menuRow(label), shows }]

export const bench: KindBench = {
  shop: '12,000 medicines, 60,000 batches, 200,000 bills, 2,000 photos',
  fill,
  mainJob: { button: 'Nayi Sale', ready: '[data-label^="Naam, formula"]' },
  search: { words: ['dardex', 'shifamox', 'maidazol'], results: '[aria-label="Dawaiyan"]' },
  scan: { code: barcodeOf, shows: (scan) => `${scan} items (Subtotal)` },
  save: {
    async prepare(page, round) {
      // A different medicine in each round, found by its barcode.
      await page.getByLabel('Naam, formula').fill(barcodeOf(100 + round))
      // an Enter right after that of the bill before would be a scanner's second one
      await page.keyboard.press('End')
      await page.keyboard.press('Enter')
      // Without this wait, Save could be pressed while the bill is still empty. The total going
      // back to 0 items then marks the finished save.
      await page.getByText('1 items (Subtotal)').waitFor()
    },
    press: (page) => page.getByRole('button', { name: 'Save', exact: true }),
    shows: '0 items (Subtotal)',
  },
  menu: Object.fromEntries([
    entry('Sales / Bills', ' bills • Rs'),
    entry('Dawaiyan / Stock', 'dawaiyan • maal'),
    entry('Expiry', 'Is saal wapas kiya'),
    entry('Short List', 'distributor-wise order'),
    entry('Distributors', 'kul dena'),
    entry('Customers / Udhaar', 'kul lena'),
    entry('Reports', 'reports — tareekh'),
  ]),
  report: {
    async prepare(page) {
      // The range button is on the Reports page, so that page is opened first.
      await menuRow('Reports')(page).click()
      await page.getByRole('button', { name: 'Sab', exact: true }).click()
    },
    press: (page) => page.getByText('Dawai-wise sale'),
    shows: 'Tadaad',
  },
}
