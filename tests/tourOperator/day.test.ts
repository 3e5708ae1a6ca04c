import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'
import { button, fill, goTo, shows, signUpAgency } from './agencyPage.ts'

// One agency goes through these tests in their order.

const program = testProgram()
let page: Page

beforeAll(async () => {
  page = await program.start()
  await signUpAgency(page)
})

const dialogsClosed = () => page.getByRole('dialog').first().waitFor({ state: 'detached' })

async function saveDialog(label: string): Promise<void> {
  await page.getByRole('dialog').getByRole('button', { name: label }).click()
  await dialogsClosed()
}

async function closeDialog(): Promise<void> {
  await page.keyboard.press('Escape')
  await dialogsClosed()
}

async function pick(field: string, name: string): Promise<void> {
  await page.getByRole('main').getByRole('button', { name: field }).first().click()
  await page.getByRole('dialog').getByText(name).click()
  await dialogsClosed()
}

/** Presses Tab until the field or button of that name has the focus. */
async function tabTo(name: string): Promise<void> {
  const focused = page.getByLabel(name).or(page.getByRole('button', { name })).and(page.locator(':focus'))
  for (let presses = 0; (await focused.count()) === 0; presses++) {
    if (presses === 120) throw new Error(`The keyboard does not reach "${name}".`)
    await page.keyboard.press('Tab')
  }
}

test('a ticket from pasted booking text is paid in two parts and refunded', async () => {
  await goTo(page, 'Suppliers & FAM')
  for (const name of ['Falcon Air', 'Haram Hotels']) {
    await button(page, 'Naya Supplier').click()
    await fill(page, { 'Supplier Name': name })
    await saveDialog('Save Supplier')
  }
  await goTo(page, 'Agents')
  await button(page, 'Add Agent').click()
  await fill(page, { Naam: 'Bilal Travels', Phone: '03001234567' })
  await saveDialog('Save')

  await goTo(page, 'Flight Tickets')
  await button(page, 'Issue New Ticket').click()
  await fill(page, {
    GDS: 'PNR: K7QX2M\n1.1KHAN/AHMED RAZA MR\nPK 741 Y 12JUN LHEJED\nPK 742 Y 28JUN JEDLHE\nTKT 214 1234567890',
  })
  await button(page, 'Auto-fill').click()
  await pick('Sold To', 'Bilal Travels')
  await pick('Supplier / Vendor', 'Falcon Air')
  await fill(page, {
    'Date of Birth': '14/08/1958',
    'Ticket Purchase Price': '82000',
    'Ticket Sale Price': '95000',
    'Amount Received': '40000',
  })
  expect(await seriousFaults(page)).toEqual([])
  await button(page, 'Save Ticket').dblclick()
  await shows(page, '1 tickets', 'K7QX2M 2141234567890', 'AHMED RAZA KHAN', 'LHE → JED RETURN', 'Pend: Rs. 55,000')

  // A credit of 30,000 gives him nothing back: he has paid 40,000, and 65,000 would stay with the agency.
  await button(page, 'Ticket Detail').click()
  await button(page, 'Refund / Void').click()
  await fill(page, { 'Customer Refund': '30000' })
  await shows(page, 'penalty kept): Rs. 65,000', 'Refund due after this: Rs. 0')
  await page.keyboard.press('Escape')
  await button(page, 'Band karein').click()
  await dialogsClosed()
  await button(page, 'Back to Tickets').click()

  await button(page, 'Receive Payment').click()
  await fill(page, { 'Amount (Rs.)': '55001' })
  await button(page, 'Receive & Post').click()
  await shows(page, 'Amount pending se zyada hai.')
  await fill(page, { 'Amount (Rs.)': '55000' })
  await saveDialog('Receive & Post')
  await shows(page, 'Recv: Rs. 95,000 ✓ Paid')

  // The agency keeps 10,000 and the airline 6,000.
  await button(page, 'Ticket Detail').click()
  await button(page, 'Refund / Void').click()
  await fill(page, { 'Customer Refund': '85000', 'Pay Now': '50000', 'Airline Refund': '76000' })
  await shows(page, 'penalty kept): Rs. 10,000', 'Refund due after this: Rs. 35,000')
  await saveDialog('Confirm & Credit Note')
  await button(page, 'Pay refund (PV)').click()
  await fill(page, { 'Amount (Rs.)': '15000' })
  await button(page, 'Pay & Print PV').click()
  await shows(page, 'PV-0002', 'Fifteen Thousand')
  await closeDialog()
  await button(page, /^Credit Note$/).click()
  await shows(page, 'paid (gross) 95,000', 'paid back 65,000', 'Refund still due 20,000')
  await closeDialog()
})

test('a ticket is issued by keyboard alone', async () => {
  await tabTo('Back to Tickets')
  await type(page, '')
  await shows(page, 'Total Sale')
  await tabTo('Issue New Ticket')
  await type(page, '')
  await page.getByLabel('Sold To').and(page.locator(':focus')).waitFor()
  await tabTo('Supplier / Vendor')
  await page.keyboard.press('Space')
  await page.getByRole('dialog').locator('input:focus').waitFor()
  await type(page, 'falcon')
  await dialogsClosed()
  await tabTo('Naya walk-in')
  await type(page, 'Zubair Shah')
  await shows(page, 'Zubair Shah •')
  const typed = {
    'Passenger Name': 'zubair shah',
    Source: 'khi',
    Destination: 'dxb',
    'Ticket Purchase Price': '30000',
    'Ticket Sale Price': '33500',
    'Amount Received': '10000',
  }
  for (const [label, text] of Object.entries(typed)) {
    await tabTo(label)
    await page.keyboard.type(text)
  }
  await page.keyboard.press('Control+s')
  await shows(page, 'Walk-in: Zubair Shah KHI → DXB', 'Pend: Rs. 23,500')
})

test('a group with pilgrims gets its hotel voucher, and the QR code on that paper verifies', async () => {
  await goTo(page, 'Tour Groups')
  await button(page, 'Create Group').click()
  await fill(page, { 'Group Name': 'Rajab', 'Buy Price': '540000' })
  await page.getByLabel('Select Supplier').selectOption({ index: 1 })
  await fill(page, { 'Selling Price': '630000', 'Amount Paid': '200000' })
  await saveDialog('Save Group')
  await button(page, 'Group ledger').click()
  await fill(page, { 'Members ke naam': 'Qari Saeed\n\n  Bilqees Saeed ' })
  await button(page, 'Add Members').dblclick()
  await shows(page, 'Members (2)')

  await goTo(page, 'Mutamers (Pilgrims)')
  await button(page, 'Fetch MAQAM Data').click()
  await shows(page, 'portal se data nahi laata')
  await fill(page, { MRZ: 'P<PAKBIBI<<ZAINAB<NOOR\nAB12345671PAK5802144F3503172' })
  await button(page, 'Read MRZ').click()
  await page.getByLabel('Group Affiliation').selectOption({ label: 'Rajab' })
  await saveDialog('Save Pilgrim')
  await shows(page, 'ZAINAB NOOR BIBI Rajab AB1234567 Exp: 17-03-2035', 'F Adult')

  // 2 rooms for 3 nights at 100 and 120 riyal, which stands at 75.10: bought for 45,060 and sold for 54,072.
  await goTo(page, 'Hotel Vouchers')
  await button(page, 'New Voucher').click()
  await page.getByLabel('Link Tour Group').selectOption({ label: 'Rajab (3 pax)' })
  await fill(page, { 'Family Head': 'Qari Saeed' })
  await pick('Customer Account', 'Bilal Travels')
  await pick('Supplier', 'Haram Hotels')
  const stay = { 'Hotel Name': 'Burj Noor', Rooms: '2', Nights: '3', 'Buying Rate': '100', 'Selling Rate': '120' }
  for (const [label, text] of Object.entries(stay)) await page.getByLabel(label).first().fill(text)
  await button(page, 'Generate Voucher').click()

  await button(page, 'Print A4').click()
  await shows(page, 'Burj Noor', 'Bilqees Saeed', 'AB1234567')
  const paper = join(program.folder, 'voucher.jpg')
  const [saved] = await Promise.all([page.waitForEvent('download'), button(page, 'Save JPG').click()])
  await saved.saveAs(paper)
  await closeDialog()

  await button(page, /^Verify$/).click()
  await button(page, 'Scan QR').click()
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Tasveer se').click()])
  await chooser.setFiles(paper)
  await shows(page, 'VERIFIED VOUCHER', 'Qari Saeed, Bilqees Saeed, ZAINAB NOOR BIBI')
  await page.keyboard.press('Escape')
  await page.getByText('VERIFIED VOUCHER').waitFor({ state: 'detached' })
  await closeDialog()
})

async function showsTheDaysFigures(): Promise<void> {
  // Tickets 10,000 − 6,000 and 3,500; the group 90,000; the voucher 9,012.
  // Money: 95,000 − 65,000 + 10,000 + 200,000.
  await shows(page, 'profit Rs. 106,512', 'Cash & Bank Rs. 240,000', '(Lena) Rs. 487,572', '(Dena) Rs. 621,060')
  await goTo(page, 'Profit & Loss')
  await shows(page, '+Rs. 7,500', '+Rs. 90,000', '(LOSS) Rs. 97,500')

  const statements = [
    // 95,000 sold and paid, 85,000 credited, 65,000 paid back, 54,072 for the voucher
    ['Agents', 'Bilal Travels', 'Rs. 34,072 Lena'],
    ['Customers', 'Zubair Shah', 'Rs. 23,500 Lena'],
    // 6,000 of the refunded ticket and 30,000
    ['Suppliers & FAM', 'Falcon Air', 'Rs. 36,000 Dena'],
    // 540,000 for the group and 45,060 for the voucher
    ['Suppliers & FAM', 'Haram Hotels', 'Rs. 585,060 Dena'],
  ]
  for (const [list, name, balance] of statements) {
    await goTo(page, list)
    await page.getByRole('main').getByText(name).first().click()
    await shows(page, `${name} ·`, `Balance ${balance} yeh raqam`)
  }
  await goTo(page, 'Tour Groups')
  await shows(page, '3 Total Pax', 'Balance Receivable Rs. 430,000')
}

test('the statements, the suppliers and the profit agree with the day', async () => {
  await goTo(page, 'Dashboard')
  await showsTheDaysFigures()
})

test('they are the same after a restart', async () => {
  page = await program.start()
  await showsTheDaysFigures()
  await goTo(page, 'Flight Tickets')
  await button(page, 'Ticket Detail').click()
  await button(page, 'Edit Ticket').click()
  expect(await page.getByLabel('Date of Birth').inputValue()).toBe('14/08/1958')
})
