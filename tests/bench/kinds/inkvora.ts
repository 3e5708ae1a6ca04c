/*
 * Seeds a print shop and describes the steps to be timed on its order form, lists and reports. A
 * material leads to a rate, the rate to order lines, and customers and orders to payments and
 * proofs, so rows are added in that order and pass their ids on. The save step depends on two
 * seeded names, one customer and the design rate, and finds them by their text. The reports share
 * one screen: a later one starts where the one before went back to.
 */
import type { Page } from 'playwright-core'
import { expenseCategories, expenses } from '#editions/printShop/expenses/expense.ts'
import { customers } from '#editions/printShop/khata/customer.ts'
import { materials } from '#editions/printShop/materials/material.ts'
import { orders } from '#editions/printShop/orders/order.ts'
import { newLine } from '#editions/printShop/orders/orderLine.ts'
import { statuses } from '#editions/printShop/orders/status.ts'
import { payments } from '#editions/printShop/payments/payment.ts'
import { proofPhotos } from '#editions/printShop/proofs/proofPhoto.ts'
import { rates } from '#editions/printShop/rates/rate.ts'
import { staffMembers } from '#editions/printShop/staff/staffMember.ts'
import { back, entry } from '../controls.ts'
import type { KindBench } from '../KindBench.ts'

const orderCount = 50_000
/**
 * The newest 120 orders are the ones still being worked on.
 */
const inHand = 120
const names = ['Madina', 'Noor', 'City', 'Shaheen', 'Karim']
/**
 * 120,000 base64 characters stand for 90,000 bytes, which gives each proof the weight of a small
 * picture.
 */
const photo = `data:image/jpeg;base64,${'A'.repeat(120_000)}`

/**
 * Hidden buttons with the same name are skipped, and first() avoids the error Playwright raises
 * when a click matches several elements.
 */
const button = (name: RegExp) => (page: Page) => page.getByRole('button', { name }).filter({ visible: true }).first()
/**
 * Has no first(), so exactly one visible element may carry the name when it is clicked.
 */
const openReport = (name: string) => (page: Page) => page.getByText(name, { exact: true }).filter({ visible: true })

export const bench: KindBench = {
  shop: '50,000 orders, 40,000 payments, 3,000 customers, 5,000 proofs',
  fill({ add, pick, timeOf }) {
    const stock = add(materials, { name: 'Star roll', kind: 'roll', width: 10, unit: 'ft', opening: 900_000 })
    const staff = add(staffMembers, { name: 'Usman' })
    // The rate and all order lines take name, unit, cost and stock from this one object, so they
    // cannot drift apart.
    const flex = { name: 'Panaflex', cat: 'Flex', unit: 'sqft', cost: 48, stock } as const
    const rate = add(rates, { ...flex, rate: 65 })
    // The save step clicks this rate by its name to get a line on the order.
    add(rates, { name: 'Design charges', cat: 'Design', unit: 'fixed', rate: 500 })
    // The name follows from the number: 1002 % 5 is 2, which makes "City Traders 1002", the
    // customer the save step looks for.
    const people = Array.from({ length: 3_000 }, (_, number) =>
      add(customers, { name: `${names[number % 5]} Traders ${number}`, phone: `0300${1_000_000 + number}` }),
    )
    for (let no = 1; no <= orderCount; no++) {
      const date = timeOf(no, orderCount)
      const cust = people[pick(people.length)]
      // The smallest line is 2 by 2 at 65, which is 260, while the largest payment below is 259.
      // Raising the payment or lowering these sizes would break the rule stated there.
      const lines = Array.from({ length: 1 + pick(3) }, () =>
        newLine({ ...flex, rate, price: 65, l: 2 + pick(10), w: 2 + pick(4) }),
      )
      // Orders 49,881 to 50,000 get one of the first four statuses; all earlier ones are
      // delivered.
      const status = no > orderCount - inHand ? statuses[pick(4)] : 'delivered'
      const due = date + 2 * 86_400_000
      // The computed key records the time under the order's own status, for example { delivered:
      // date }.
      const ord = add(
        orders,
        { no, date, cust, lines, status, statusAt: { [status]: date }, due, staff, createdAt: date },
        date,
      )
      // never more than an order comes to, so nobody has an advance that a new order would ask about
      if (no % 5 > 0) add(payments, { date, cust, ord, amount: 100 + pick(160), createdAt: date }, date)
      // Every tenth order has a proof, 5,000 in all. These orders are also among the fifth that
      // have no payment.
      if (no % 10 === 0) add(proofPhotos, { ord, data: photo, label: 'v1', at: date }, date)
      if (no % 10 === 0) add(expenses, { date, cat: expenseCategories[pick(9)], amount: 100 + pick(3000) }, date)
    }
  },
  mainJob: { button: 'Naya Order', ready: '[data-label="Discount"]' },
  search: {
    async prepare(page) {
      await button(/Customer chunein/)(page).click()
      await page.getByRole('dialog').waitFor()
    },
    words: ['madina', 'shaheen', 'karim'],
    results: '[role="dialog"] [data-highlighted]',
  },
  save: {
    async prepare(page) {
      // The customer comes from a dialog, so the name is looked up inside it and not in the page
      // behind.
      await button(/Customer chunein/)(page).click()
      await page.getByRole('dialog').getByText('City Traders 1002').click()
      await button(/^Design charges/)(page).click()
      await page.getByLabel('Advance (abhi liya)').fill('200')
    },
    press: 'Control+s',
    shows: 'Wusool / advance',
    // Goes back from the saved order and opens an empty one, so the next round can prepare on a
    // fresh form.
    async leave(page) {
      await back(page)
      await button(/^Naya Order/)(page).click()
    },
  },
  menu: {
    'Jobs Board': { press: entry('Jobs Board'), shows: 'kaam chal rahe hain' },
    Bills: { press: entry('Bills'), shows: 'Sab orders / invoices' },
    Customers: { press: entry('Customers'), shows: '3000 customers' },
    Payments: { press: entry('Payments'), shows: ' payments' },
    'Material Stock': { press: entry('Material Stock'), shows: 'ft baqi' },
    Kharcha: { press: entry('Kharcha'), shows: 'Is mahine • ' },
    Reports: { press: entry('Reports'), shows: 'Munafa (andaza)' },
    Staff: { press: entry('Staff'), shows: 'is mahine mukammal' },
    Dashboard: { press: entry('Dashboard'), shows: 'Sab se zyada baqi' },
  },
  reports: {
    'all bills': {
      prepare: (page) => entry('Bills')(page).click(),
      press: button(/^Sab$/),
      shows: 'invoices • Ab tak',
    },
    'Udhaar list': {
      prepare: (page) => entry('Reports')(page).click(),
      press: openReport('Udhaar list'),
      shows: 'Baqi bills',
      leave: back,
    },
    'the year by day': {
      // Does not open Reports itself: the list before it goes back there, and this step just
      // switches the range to the year.
      prepare: (page) => button(/^Saal$/)(page).click(),
      press: openReport('Roz ka hisaab'),
      shows: 'Bacha',
      leave: back,
    },
  },
}
