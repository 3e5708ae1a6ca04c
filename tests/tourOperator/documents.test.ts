import type { Locator, Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'
import { button, fill, goTo, signUpAgency } from './agencyPage.ts'

// One agency goes through these tests in their order. Every figure is worked out by hand in the comments.

const program = testProgram()
let page: Page

const dialog = () => page.getByRole('dialog').last()
const dialogsClose = () => page.getByRole('dialog').waitFor({ state: 'detached' })

const plain = (text: string) =>
  text
    .replace(/\s+/g, ' ')
    .replace(/(PKR|Rs\.?) ?(?=\d)/g, '')
    .toLowerCase()

/** Waits for the texts, with amounts written without their currency. */
async function shows(...texts: string[]): Promise<void> {
  const shown = async () => plain(await page.locator('body').innerText())
  for (const text of texts) await expect.poll(shown).toContain(plain(text))
}

beforeAll(async () => {
  page = await program.start()
  await signUpAgency(page)
  await goTo(page, 'Quick Actions')
  for (const [kind, name] of [
    ['Supplier', 'Haram Hotels'],
    ['Supplier', 'Zam Telecom'],
    ['Client', 'Noor Travels'],
  ]) {
    await button(page, `Add ${kind}`).click()
    await dialog().getByLabel('Name').fill(name)
    await page.keyboard.press('Control+s')
    await dialogsClose()
  }
})

async function setRiyalRate(rate: string): Promise<void> {
  await goTo(page, 'Settings')
  await fill(page, { 'SAR Rate': rate })
  await button(page, '💾 Save Settings').click()
  await shows(`SAR ${rate}`)
}

/** Chooses in the search that is opening. */
async function choose(name: string): Promise<void> {
  const search = page.getByPlaceholder('Search — naam')
  await search.waitFor()
  await page.keyboard.type(name)
  await page.keyboard.press('Enter')
  await search.waitFor({ state: 'detached' })
}

async function pick(field: Locator, name: string): Promise<void> {
  await field.click()
  await choose(name)
}

async function tabTo(target: Locator): Promise<void> {
  for (let presses = 0; presses < 40; presses++) {
    if (await target.evaluate((element) => element.contains(document.activeElement))) return
    await page.keyboard.press('Tab')
  }
  throw new Error(`The keyboard does not reach ${target}.`)
}

async function correctVoucher(fields: Record<string, string>): Promise<void> {
  await goTo(page, 'Package Entry')
  await button(page, /^Edit$/).click()
  await fill(page, fields)
  await button(page, 'SAVE VOUCHER').click()
  await shows('All Package Vouchers')
}

test('a package sold in riyal keeps its rate, and only what is priced again takes the new one', async () => {
  await setRiyalRate('75')
  await goTo(page, 'Package Entry')
  await button(page, 'New Package Voucher').click()
  await pick(page.getByLabel('Party Account *'), 'Noor')
  // the form has a visa, a ticket, a hotel and a transport row, in this order
  for (const row of [0, 2]) await pick(page.getByLabel('Supplier Account *').nth(row), 'Haram')
  for (const side of [0, 1]) await page.getByLabel('Currency *').nth(side).selectOption({ label: 'SAR @ 75.00' })
  await page.getByText('Add Receivings', { exact: true }).click()
  await fill(page, {
    'Customer Name *': 'haji karm',
    'Buying Rate *': '400',
    'Sale Rate *': '500',
    'Hotel Name': 'dar al safa',
    'Rooms/Beds': '2',
    Nights: '4',
    'Buying Rate P.Night': '100',
    'Sale Rate P.Night': '125',
    'Amount (PKR)': '50000',
  })
  expect(await seriousFaults(page)).toEqual([])
  await button(page, 'SAVE VOUCHER').dblclick()
  // bought (400 + 8 × 100) × 75, sold (500 + 8 × 125) × 75
  const asSold = ['Buying 90,000', 'Selling 112,500', 'P/L 22,500', 'Partial']
  await shows(...asSold)

  await setRiyalRate('80')
  await correctVoucher({ 'Customer Name *': 'haji karim', 'Lead Pax *': 'haji karim' })
  await shows('HAJI KARIM', ...asSold)

  // the visa stays at 30,000 and 37,500; the hotel is now 10 × 100 × 80 and 10 × 125 × 80
  await correctVoucher({ Nights: '5' })
  await shows('Buying 110,000', 'Selling 137,500', 'P/L 27,500')
  await button(page, /^View$/).click()
  await shows('Total: 137,500', 'Received: 50,000', 'Balance: 87,500')
  await page.keyboard.press('Escape')
  await dialogsClose()
})

test('goods are bought twice and sold at their average cost, by keyboard alone', async () => {
  await goTo(page, 'Inventory (Stock)')
  await button(page, '+ Buy (saman)').click()
  await pick(dialog().getByLabel('Supplier').first(), 'Zam')
  await fill(page, {
    'Naye item ka naam': 'Saudi SIM',
    Quantity: '10',
    'Buy Rate': '1800',
    'Sale Rate': '2500',
    'Abhi kitna diya': '8000',
  })
  await button(page, 'Save Purchase').dblclick()
  await dialogsClose()
  await button(page, 'Buy more').click()
  await fill(page, { Quantity: '10', 'Buy Rate': '2000' })
  await button(page, 'Save Purchase').click()
  await dialogsClose()

  await goTo(page, 'POS Sale')
  await shows('Sale #POS-0001')
  // Enter in the empty search goes to the money; what is too little gives way to the next amount
  await type(page, 'sim', 'sim', 'sim', '', '800')
  await page.keyboard.type('8000')
  await shows('Wapas (change) 500')
  await page.keyboard.press('Enter')
  await shows('Receipt POS-0001', 'TOTAL 7,500', 'Paid (Cash) 7,500')
  await page.keyboard.press('Escape')
  await dialogsClose()

  await type(page, 'sim', 'sim')
  await tabTo(button(page, /^Agent \/ Customer$/))
  await page.keyboard.press('Space')
  await tabTo(page.getByLabel('Customer', { exact: true }))
  await page.keyboard.press('Space')
  await choose('Noor')
  await shows('Pehle ka balance: 87,500 Lena')
  await tabTo(page.getByLabel('Abhi mila'))
  await type(page, '2000')
  await shows('Receipt POS-0002', 'Baqi — khate mein 3,000')
  await page.keyboard.press('Escape')
  await dialogsClose()
  // five sold at 2,500 that cost 1,900 each; fifteen are left
  await shows('Aaj: 12,500 • profit 3,000', '15 pcs')
  expect(await seriousFaults(page)).toEqual([])
})

test('the customer’s statement, the suppliers, the cash and the profit agree with it all', async () => {
  await goTo(page, 'Customers')
  await page.getByText('Noor Travels').first().click()
  // 137,500 less 50,000 for the package, 5,000 less 2,000 at the counter
  await shows('HAJI KARIM 137,500 137,500 Lena', '50,000 87,500 Lena', 'POS-0002')
  await shows('Balance 90,500 Lena')

  await goTo(page, 'Suppliers & FAM')
  await shows('110,000 0 110,000', '38,000 8,000 30,000')
  await goTo(page, 'Inventory (Stock)')
  await shows('Stock Value (Cost) 28,500')

  await goTo(page, 'Dashboard')
  // cash: 50,000 − 8,000 + 7,500 + 2,000; profit: 27,500 + 3,000
  await shows('Cash & Bank 51,500', '(Lena) 90,500', '(Dena) 140,000', 'profit 30,500')
})

test('a hold gets the airline’s PNR afterwards, and its invoice shows that', async () => {
  await goTo(page, 'Flight Search')
  await fill(page, { Origin: 'isb', Destination: 'jed' })
  await button(page, 'Search Flights').click()
  await button(page, /^Select$/).click()
  await fill(page, { 'Passenger Name': 'bilal', 'Net Fare': '90000', Markup: '4000' })
  await button(page, 'Hold PNR').dblclick()
  await button(page, /^Airline PNR$/).click()
  await dialog()
    .getByLabel(/^Airline PNR/)
    .fill('qw12er')
  await page.keyboard.press('Control+s')
  await dialogsClose()
  await button(page, /^Issue$/).click()
  await dialog().getByRole('button', { name: 'Issue' }).click()
  await button(page, /^Invoice$/).click()
  await shows('No: QW12ER', '• PNR QW12ER •', 'Balance: 94,000')
  await page.keyboard.press('Escape')
  await dialogsClose()
})

test('a refund note without prices does not tell its charges', async () => {
  await goTo(page, 'Ticket Invoices')
  await page.getByText('Return / Refund Tickets').click()
  await button(page, 'New Return Ticket').click()
  await fill(page, { 'PAX Name': 'ayesha', 'Refund from Supplier': '900', 'Refund to Customer': '800' })
  await page.keyboard.press('Control+s')
  await shows('Refund: AYESHA • charges 100')
  await button(page, /^Print$/).click()
  await button(page, 'Hide Prices').click()
  await shows('Prices are not shown')
  expect(await dialog().innerText()).not.toContain('charges')
})
