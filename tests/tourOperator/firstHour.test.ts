import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'
import { button, fill, goTo, shows, signUpAgency } from './agencyPage.ts'

const program = testProgram()
let page: Page

const dialogsClose = () => page.getByRole('dialog').waitFor({ state: 'detached' })

/** Ctrl+S saves a dialog or a page, like its button. */
async function saveByKey(): Promise<void> {
  await page.keyboard.press('Control+s')
  await dialogsClose()
}

async function pick(label: string, name: string): Promise<void> {
  await page.getByLabel(label).filter({ visible: true }).first().press('Space')
  await page.getByPlaceholder('Search — naam').waitFor()
  await type(page, name)
  await page.getByPlaceholder('Search — naam').waitFor({ state: 'detached' })
}

async function khataOf(name: string, ...texts: string[]): Promise<void> {
  await goTo(page, 'Customers')
  await page.getByRole('main').getByText(name).first().click()
  await shows(page, `${name} ·`, ...texts)
}

test('the first hour of an agency ends on the figures of a paper account, with nothing that nobody typed', async () => {
  page = await program.start()
  await signUpAgency(page)

  // Old debts both ways.
  await goTo(page, 'Customers')
  await button(page, 'Add Customer').click()
  await fill(page, { Naam: 'Noor Bibi', 'Opening Balance': '5000' })
  await saveByKey()
  await goTo(page, 'Suppliers & FAM')
  await button(page, 'Naya Supplier').click()
  await fill(page, { 'Supplier Name': 'Al Haram', 'Total Payable Amount': '20000' })
  await saveByKey()

  // Goods that are there already; two are sold on credit, and come back.
  await goTo(page, 'Inventory (Stock)')
  await button(page, 'Naya Item').click()
  await fill(page, { Naam: 'Ihram', 'Buy Rate': '1000', 'Sale Rate': '1500', 'Opening stock': '10' })
  await saveByKey()
  await goTo(page, 'POS Sale')
  await shows(page, 'Ihram')
  await type(page, 'ihram', 'ihram')
  await button(page, /^Agent \/ Customer$/).click()
  await pick('Customer', 'noor')
  await button(page, 'Udhaar').click()
  await button(page, 'Charge & Print').click()
  await shows(page, 'Receipt POS-0001', 'Baqi — khate mein Rs. 3,000')
  await page.keyboard.press('Escape')
  await shows(page, '8 pcs')
  await button(page, 'Return').click()
  await shows(page, 'POS-0001 return / delete karein?')
  await page.getByRole('dialog').getByRole('button', { name: 'Return' }).click()
  await shows(page, '10 pcs')

  // A walk-in pays a part, and gets an account afterwards.
  await goTo(page, 'General Invoices')
  await button(page, 'New General Invoice').click()
  await fill(page, { 'Customer Name': 'Noor', 'Description *': 'Visa form', 'Selling Amount': '10000' })
  await page.getByLabel('Add Receivings').check()
  await fill(page, { 'Amount (PKR)': '4000' })
  await page.keyboard.press('Control+s')
  await shows(page, 'GINV-0001', 'Partial')
  await button(page, 'Edit').click()
  await fill(page, { 'Customer Name': '' })
  // a part of her name and Enter mean her
  await type(page, 'bibi', '')
  await saveByKey()
  await shows(page, 'Noor Bibi', 'Partial')
  // 5,000 + 10,000 − 4,000
  await khataOf('Noor Bibi', 'Balance Rs. 11,000 Lena', '2 bill(s)')

  // What she pays on her account settles the opening balance and the oldest bill.
  await goTo(page, 'Clients')
  await page.getByRole('main').getByText('Noor Bibi').first().click()
  await fill(page, { Amount: '6000' })
  await button(page, 'Receive').click()
  await shows(page, 'receive ho gaya')
  await goTo(page, 'Dashboard')
  await shows(page, 'Cash & Bank Rs. 10,000', '(Lena) Rs. 5,000', '(Dena) Rs. 20,000')
  await page.getByText('Receivable (Lena)').click()
  await shows(page, 'Noor Bibi', 'TOTAL 5,000')
  expect(await seriousFaults(page)).toEqual([])

  // The invoice was a mistake, and the money for it, too.
  await goTo(page, 'General Invoices')
  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await dialogsClose()
  await khataOf('Noor Bibi', 'Balance Rs. 1,000 Dena', 'Overdue Rs. 0')
  await goTo(page, 'Dashboard')
  await shows(page, 'Cash & Bank Rs. 6,000', '(Lena) Rs. 0', '(Dena) Rs. 20,000', 'profit Rs. 0')
})
