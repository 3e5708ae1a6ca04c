/*
 * Seeds a phone shop on top of the common tables: units with an IMEI, identity photos, repair jobs
 * and instalment plans. Units and plans point at bills by number, so the tables with 60,000 bills
 * come first and the multipliers must stay within them. In each group the newest rows are left
 * unfinished: units in stock, jobs not delivered and plans partly paid. The screens and the save
 * step rely on those rows and on the seeded counts, as with job 20,001, which follows the last one
 * written.
 */
import { installmentPlans } from '#core/khata/installmentPlan.ts'
import { imeiTags, imeiUnits } from '#core/serials/imeiRecord.ts'
import { repairJobs } from '#editions/mobile/repairs/repairJob.ts'
import { back, button } from '../controls.ts'
import { billUid } from '../fiveYearShop.ts'
import type { KindBench } from '../KindBench.ts'

const units = 30_000
const inStock = 600
const jobs = 20_000
const plans = 3_000
const photos = 5_000

const models = ['Nova', 'Star', 'Pulse', 'Orbit', 'Zen']
/**
 * The base has 15 digits and adding a unit number leaves that length unchanged.
 */
const imeiOf = (unit: number) => String(356_000_000_000_000 + unit)
/**
 * Padding to seven digits keeps all numbers equally long: customer 42 has 03000000042.
 */
const phoneOf = (customer: number) => `0300${String(customer).padStart(7, '0')}`

const photo = `data:image/jpeg;base64,${'A'.repeat(120_000)}`

export const bench: KindBench = {
  shop: '30,000 units, 20,000 repair jobs, 3,000 plans, 5,000 photos, 60,000 bills',
  fill({ add, addTables, pick, timeOf }) {
    addTables({ products: 1_500, bills: 60_000, customers: 3_000 })
    for (let number = 1; number <= units; number++) {
      const addedAt = timeOf(number, units)
      const purchasePrice = 10_000 + pick(90_000)
      const unit = {
        imei: imeiOf(number),
        model: `${models[pick(5)]} ${pick(40)}`,
        purchasePrice,
        salePrice: purchasePrice + 3_000,
        addedAt,
        pta: 'PTA',
        ram: '8GB',
        storage: '128GB',
        supplier: 'Bashir Traders',
        paidCash: purchasePrice,
      }
      // Each unit is sold on an even bill, so unit 29,400 is on bill 58,800. The number of bills
      // must be at least twice that of the units sold.
      const sale = {
        status: 'sold',
        soldAt: addedAt,
        soldPrice: unit.salePrice,
        saleUid: billUid(number * 2),
        customerName: 'Imran',
        phone: phoneOf(pick(9_000)),
        warrantyMonths: 12,
      }
      // Spreading false adds nothing, so units 29,401 to 30,000 have no sale fields and count as
      // stock.
      const uid = add(imeiUnits, { ...unit, ...(number <= units - inStock && sale) }, addedAt)
      // 30,000 / 5,000 is 6, so every sixth unit has a photo. The division has to come out whole,
      // or the remainder would seldom be 0.
      if (number % (units / photos) === 0)
        add(imeiTags, { ref: uid, tag: 'cnic1', data: photo }, addedAt, imeiTags.keyOf(`${uid}_cnic1`))
    }
    for (let number = 1; number <= jobs; number++) {
      const createdAt = timeOf(number, jobs)
      // The number is stored both as text and as a number, and the two must agree.
      const job = {
        jobNo: String(number),
        no: number,
        customerName: 'Sana',
        phone: phoneOf(pick(9_000)),
        model: models[pick(5)],
        problem: 'Screen toot gayi',
        charges: 500 + pick(4_000),
        technician: ['Waqas', 'Tariq'][pick(2)],
        createdAt,
      }
      // The last 40 jobs, 19,961 to 20,000, get no status and no delivery time.
      add(
        repairJobs,
        { ...job, ...(number <= jobs - 40 && { status: 'delivered', deliveredAt: createdAt }) },
        createdAt,
      )
    }
    for (let number = 1; number <= plans; number++) {
      const startAt = timeOf(number, plans)
      // Six payments of 5,000 clear the 30,000 left after the down payment. Plans from 2,700 on
      // have two, which is the "2/6 qist" the menu waits for. The payments of a plan are a
      // millisecond apart, enough to keep their order.
      const payments = Array.from({ length: number < plans - 300 ? 6 : 2 }, (_, month) => ({
        at: startAt + month,
        amount: 5_000,
        note: '',
      }))
      // Plan 3,000 points at bill 60,000, the last one there is.
      add(
        installmentPlans,
        {
          customerName: 'Bilal',
          phone: phoneOf(number),
          item: 'Nova 5',
          total: 37_000,
          down: 7_000,
          startAt,
          payments,
          saleUid: billUid(number * 20),
        },
        startAt,
      )
    }
  },
  mainJob: { button: 'Mobile Sale', ready: '[data-label="Discount (Rs)"]' },
  search: {
    // Opens the dialog that lists the units; the results are looked for inside it.
    async prepare(page) {
      await page.keyboard.press('Alt+m')
      await page.getByRole('dialog').waitFor()
    },
    words: ['nova', 'pulse', 'orbit'],
    results: '[role="dialog"] [data-index="0"]',
  },
  save: {
    // Round 1 takes unit 29,998 and round 2 unit 29,997, since a saved sale uses its unit up.
    // Rounds must stay below 599 to find one in stock.
    async prepare(page, round) {
      await page.keyboard.press('Alt+m')
      await page
        .getByRole('dialog')
        .getByText(imeiOf(units - round - 1))
        .click()
      // Shows that the unit is on the bill, so the save is not pressed too early.
      await page.getByText('Aur mobile').waitFor()
    },
    press: 'Control+s',
    shows: 'Bill ban gaya',
    leave: (page) => page.keyboard.press('Enter'),
  },
  menu: {
    'IMEI Stock': { press: button(/^IMEI Stock/), shows: 'Yahan 5', leave: back },
    'IMEI Search': { press: button(/^IMEI Search/), shows: 'Yahan 30000', leave: back },
    'Repair Jobs': { press: button(/^Repair Jobs/), shows: '#20000', leave: back },
    Qist: { press: button(/^(Naya )?Qist/), shows: '2/6 qist', leave: back },
    Warranty: { press: button(/^Warranty/), shows: ' tak', leave: back },
  },
  reports: {
    'Mobile Reports': {
      prepare: (page) => button(/^Mobile Reports/)(page).click(),
      press: button(/^All Time$/),
      shows: 'Mobile ReportsAll Time',
      leave: back,
    },
  },
  jobs: {
    'a new repair job saved': {
      limit: 50,
      async prepare(page) {
        // The expected text names job 20,001, so this fits just the first job saved after the
        // fill.
        await button(/^Repair Jobs/)(page).click()
        await button(/^Naya Job/)(page).click()
        await page.getByLabel('Customer naam').fill('Hina')
        await page.getByLabel('Mobile model').fill('Nova 5')
      },
      press: 'Control+s',
      shows: 'Job #20001 save',
    },
  },
}
