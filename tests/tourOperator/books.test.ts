import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { beforeAll, test } from 'vitest'
import { testProgram } from '../testProgram.ts'
import { button, fill, goTo, shows, signUpAgency } from './agencyPage.ts'

// One agency keeps its books for a day. Every figure below was worked out by hand.

const program = testProgram()
let page: Page

beforeAll(async () => {
  page = await program.start()
  await signUpAgency(page)
})

const dialog = () => page.getByRole('dialog').last()
const row = (text: string) => page.getByRole('row').filter({ hasText: text }).first()
const choose = (label: string, choice: string) => dialog().getByLabel(label).selectOption({ label: choice })

/** Presses the button, and waits until its dialog has closed. */
async function save(label: string): Promise<void> {
  await dialog().getByRole('button', { name: label }).last().click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
}

async function pick(label: string, name: string, within: Pick<Page, 'getByLabel'> = page): Promise<void> {
  await within.getByLabel(label).filter({ visible: true }).first().click()
  await page.getByPlaceholder('Search — naam').fill(name)
  await dialog().getByText(name).first().click()
}

test('openings of a bank account, an agent and a supplier', async () => {
  await goTo(page, 'Chart of Accounts')
  await row('Bank Accounts').getByRole('button', { name: 'CREATE ACCOUNT' }).click()
  await fill(page, { 'Account Name': 'City Bank', 'Opening Balance': '300000' })
  await save('Create Account')

  await goTo(page, 'Agents')
  await button(page, 'Add Agent').click()
  await fill(page, { Naam: 'Noor Travels', 'Opening Balance': '5000' })
  await save('Save')

  await goTo(page, 'Suppliers & FAM')
  await button(page, 'Naya Supplier').click()
  await fill(page, { 'Supplier Name': 'Al Haram', 'Total Payable Amount': '20000' })
  await save('Save Supplier')
  await shows(page, 'Remaining Payable Rs. 20,000')
})

test('one receipt pays the opening, the rest of a ticket and part of a visa', async () => {
  await goTo(page, 'Flight Tickets')
  await button(page, 'Issue New Ticket').click()
  await pick('Sold To', 'Noor Travels')
  await pick('Supplier / Vendor', 'Al Haram')
  await fill(page, { 'Passenger Name': 'Sana Bibi', 'Purchase Price': '18000', 'Sale Price': '20000' })
  await fill(page, { 'Amount Received': '8000' })
  await button(page, 'Save Ticket').click()
  await shows(page, 'TKT-0001')

  await goTo(page, 'Visa & Transport')
  await pick('Customer Account', 'Noor Travels')
  await pick('Supplier / Transport Co.', 'Al Haram')
  await fill(page, { 'Passenger Name': 'Sana Bibi', 'Purchase Rate': '11000' })
  // the tablet is turned, and turned back
  await page.setViewportSize({ width: 820, height: 1180 })
  await button(page, 'Back').waitFor()
  await fill(page, { 'Selling Price': '15000' })
  await page.setViewportSize({ width: 1366, height: 800 })
  await button(page, /^New$/).waitFor()
  await button(page, 'Save & Post Ledger').click()
  // the form is ready for the next one
  await shows(page, 'New • VT-0002')

  await goTo(page, 'Payments (RV / PV)')
  await button(page, 'New Receipt (RV)').click()
  await dialog().getByLabel('Agent / Customer').and(page.locator(':focus')).waitFor()
  await pick('Agent / Customer', 'Noor Travels')
  await fill(page, { 'Amount (Rs.)': '32001' })
  await button(page, 'Receive & Print RV').click()
  await shows(page, 'Pending sirf Rs. 32,000 hai.')
  await fill(page, { 'Amount (Rs.)': '26000' })
  await button(page, 'Receive & Print RV').dblclick()
  await shows(page, 'RV-0002', 'Opening balance Rs. 5,000', 'Sana Bibi Rs. 12,000', 'VT-0001 Visa Rs. 9,000')
  await page.keyboard.press('Escape')
})

test('a supplier is paid from the bank, and an expense is corrected', async () => {
  await goTo(page, 'Suppliers & FAM')
  await row('Al Haram').getByRole('button', { name: 'More' }).click()
  await button(page, 'Pay Supplier').click()
  await fill(page, { 'Amount (Rs.)': '30000' })
  await dialog().getByText('Bank Transfer').click()
  await choose('Bank Account', '1003 — City Bank')
  await save('Pay & Sync Ledger')

  await goTo(page, 'Office Expenses')
  await button(page, 'Record New Expense').click()
  await fill(page, { 'Expense Title': 'Bijli', 'Amount (Rs.)': '1000' })
  await save('Save Expense')
  await row('Bijli').getByRole('button', { name: 'Edit' }).click()
  await fill(page, { 'Amount (Rs.)': '1500' })
  await choose('Payment Mode', 'Cheque')
  await choose('Bank Account', '1003 — City Bank')
  await save('Save Expense')
  await shows(page, 'Cash Outflows Rs. 0', 'Cheque Outflows Rs. 1,500')
})

test('riyals are bought and partly sold, and a journal takes cash to the bank', async () => {
  await goTo(page, 'Currency Exchange')
  for (const [type, Amount, rate] of [
    ['CURRENCY PURCHASE', '200', '75'],
    ['CURRENCY SALE', '120', '80'],
  ]) {
    await button(page, 'Record New Deal').click()
    await dialog().getByText(type).click()
    await fill(page, { Amount })
    await page.getByLabel(/^(Buy|Sale) Rate/).fill(rate)
    await save('Confirm & Post Deal')
  }
  await shows(page, 'Overall Profit Rs. 600', 'SAR 80 avg 75.00')

  await goTo(page, 'Entry Vouchers')
  await button(page, 'New Entry Voucher').click()
  await button(page, 'Add Row').click()
  const lines = [
    ['1002 — Bank Account', 'Debit', '10000'],
    ['5003 — Bank Charges', 'Debit', '200'],
    ['1001 — Cash in Hand', 'Credit', '10200'],
  ]
  for (const [at, [account, side, amount]] of lines.entries()) {
    const line = page.getByLabel(`Line ${at + 1}`, { exact: true })
    await pick('Account', account, line)
    await line.getByLabel(side).fill(amount)
  }
  await button(page, 'Save Voucher').click()
  await shows(page, 'Voucher JV-0001 save ho gaya')
})

/** Debit and credit; each side adds up to 339,600. */
const trialBalance = {
  'CASH IN HAND 1001': '18,400 0', // 8,000 + 26,000 − 15,000 + 9,600 − 10,200
  'BANK ACCOUNT 1002': '10,000 0',
  'CITY BANK 1003': '268,500 0', // 300,000 − 30,000 − 1,500
  'CLIENT RECEIVABLES 1100': '6,000 0', // 5,000 + 15,000 − 5,000 − 9,000
  'FOREX VAULT (FCY) 1200': '6,000 0', // 80 riyals at 75
  'SUPPLIER PAYABLES 2001': '0 19,000', // 20,000 + 18,000 + 11,000 − 30,000
  'OWNER CAPITAL 3001': '0 285,000', // 300,000 + 5,000 − 20,000
  'TICKET SALES REVENUE 4001': '0 20,000',
  'FOREX SALE REVENUE 4003': '0 600',
  'VISA REVENUE 4005': '0 15,000',
  'OFFICE EXPENSES 5001': '1,500 0',
  'SUPPLIER COST (COGS) 5002': '29,000 0',
  'BANK CHARGES 5003': '200 0',
}

async function expectTheBooks(): Promise<void> {
  await goTo(page, 'Chart of Accounts')
  const rows = Object.entries(trialBalance).map(
    ([account, sides]) => `${account} ${account.endsWith('1003') ? 'Rehmat Ali' : 'System'} ${sides} `,
  )
  await shows(page, ...rows, 'AgentAccount 6,000 0', 'SupplierLedger 0 19,000')

  await row('1001').getByRole('button', { name: 'Statement' }).click()
  // The corrected expense went out of the cash and came back.
  await shows(page, 'Total Debit 44,600', 'Total Credit 26,200', 'Closing 18,400 Dr', 'Reversal: expense #1 edited')
  await page.getByRole('tab', { name: 'Pending' }).click()
  await shows(page, 'Aggregate Outstanding Rs. 6,000', '1 Items')
  await page.getByRole('tab', { name: 'Ledger' }).click()
  await shows(page, 'Available Liquidity Rs. 296,900', 'AGGREGATE EXPOSURE: Rs. 6,000', 'Net Profit Rs. 5,100')

  await goTo(page, 'Agents')
  await shows(page, 'Total Sale Rs. 35,000', 'Receivable Rs. 6,000')
  await button(page, 'Khata page kholein').click()
  await shows(
    page,
    'Balance Rs. 6,000 Lena',
    '(is party se) Rs. 6,000',
    'auto-pay: VT-0001 Rs. 9,000',
    'Rs. 32,000 Lena',
  )

  await goTo(page, 'Suppliers & FAM')
  await row('Al Haram').getByRole('button', { name: 'More' }).click()
  await button(page, 'Statement').click()
  await shows(page, 'TOTAL PAYABLE Rs. 49,000', 'PAID DISBURSED Rs. 30,000', 'REMAINING OWED Rs. 19,000')
  await page.keyboard.press('Escape')

  // 2,000 on the ticket and 600 on the riyals, less 1,500; the reports count the 4,000 on the visa too
  await goTo(page, 'Profit & Loss')
  await shows(page, 'Rs. 20,000 +Rs. 2,000', 'Forex Profit +Rs. 600', '(LOSS) Rs. 1,100')
  await goTo(page, 'Reports')
  await button(page, 'Sale - cost - expenses').click()
  await shows(page, 'NET PROFIT 44,600 39,500 5,100')
}

test('chart, statements, receivables and profit agree', expectTheBooks)

test('they are the same after a restart', async () => {
  page = await program.start()
  await shows(page, 'Executive Dashboard')
  await expectTheBooks()
})

test('they are the same in an empty agency that restores the backup', async () => {
  await goTo(page, 'Settings')
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, 'Download Backup').click()])
  const file = join(program.folder, 'backup.json')
  await download.saveAs(file)

  page = await program.startOnNewComputer()
  await signUpAgency(page)
  await goTo(page, 'Settings')
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Restore from File').click()])
  await chooser.setFiles(file)
  await button(page, '♻ Restore').click()
  await shows(page, 'Data restore ho gaya')
  await expectTheBooks()
})
