/*
 * Walks through the frame around the agency's pages in a real browser: quick desk, embedded
 * portal, menu, leaving a changed form, and login. All tests share the one page opened in
 * beforeAll, and what an earlier test saved stays in place for the later ones. The last test
 * relies on this when it checks that the clerk does not see the group made in the first.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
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

/**
 * A function and not a value, because expect.poll calls it again until the menu has changed.
 */
const menu = () => page.locator('aside').getByRole('navigation').innerText()

test('what the quick desk takes in shows on the dashboard and in the profit and loss', async () => {
  await goTo(page, 'Quick Actions')
  await button(page, 'Group Payment').click()
  // No group exists yet, so there is nothing to take a payment for.
  await shows(page, 'Koi record mojood nahi.')
  await button(page, 'Add Supplier').click()
  await fill(page, { Name: 'Haram Hotels' })
  await page.keyboard.press('Control+s')
  await shows(page, 'Supplier add ho gaya')
  await button(page, 'Create Group').click()
  await fill(page, {
    'Group Name': 'Rajab',
    Leader: 'Qari Saeed',
    Cost: '70000',
    'Sale Price': '90000',
    Advance: '10000',
  })
  // The second click must not make a second group: its advance would raise the 40,000 expected on
  // the dashboard below.
  await button(page, 'Save Group').dblclick()
  await shows(page, 'Group bana diya gaya', 'Group Created')

  await button(page, 'Group Payment').click()
  // The form offers what is still due, 90,000 less the advance of 10,000. Waiting for it makes
  // sure the group's figures have arrived before the amount is overwritten.
  await page.getByLabel('Amount Received').and(page.locator('[value="80000"]')).waitFor()
  await fill(page, { 'Amount Received': '0' })
  await type(page, '')
  // An amount of 0 is turned down and the pending sum stays as it was.
  await shows(page, 'Amount likhein.', 'Pending: Rs. 80,000')
  await fill(page, { 'Amount Received': '30000' })
  await type(page, '')
  await shows(page, 'Payment receive ho gayi')
  expect(await seriousFaults(page)).toEqual([])

  await goTo(page, 'Dashboard')
  await fill(page, { 'Base SAR Cost': '100', 'Riyal Rate': '75', 'Roundtrip Ticket Cost': '120000' })
  // Cash is 10,000 + 30,000, the client still owes 90,000 - 40,000, and the profit is 90,000 -
  // 70,000. The last figure is 100 riyals at 75 plus the ticket, 7,500 + 120,000.
  await shows(page, 'Cash & Bank Rs. 40,000', '(Lena) Rs. 50,000', 'profit Rs. 20,000', 'Rs. 127,500')
  expect(await seriousFaults(page)).toEqual([])
  await goTo(page, 'Profit & Loss')
  await shows(page, '(LOSS) Rs. 20,000', 'Qari Saeed Rs. 50,000')
})

test('the booking page shows the agency’s portal, which reaches nothing of the shop', async () => {
  const portal = createServer((_, response) => response.setHeader('Content-Type', 'text/html').end('<h1>Portal</h1>'))
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await once(portal.listen(0, '127.0.0.1'), 'listening')
  try {
    await goTo(page, 'Booking Dashboard')
    await button(page, 'Address lagayein').click()
    // A javascript: address is no web address and has to be turned down with a message.
    await fill(page, { Address: 'javascript:alert(1)' })
    await type(page, '')
    await shows(page, 'Sahi web address likhein.')
    await fill(page, { Address: `http://127.0.0.1:${(portal.address() as AddressInfo).port}` })
    await type(page, '')
    const heading = page.frameLocator('iframe').getByText('Portal')
    // A sandboxed frame without same-origin rights reports its origin as 'null'. The next check
    // shows the effect: reading the parent's document throws.
    expect(await heading.evaluate(() => window.origin)).toBe('null')
    await expect(heading.evaluate(() => parent.document.title)).rejects.toThrow()
  } finally {
    // close() only stops new connections; those the browser keeps open have to be dropped as well
    // for the server to end.
    portal.close().closeAllConnections()
  }
})

test('a changed form asks before the menu leads away, and a feature that is switched off leaves the menu', async () => {
  await goTo(page, 'Entry Vouchers')
  await button(page, 'New Entry Voucher').click()
  await page.getByRole('main').getByRole('textbox').first().fill('Kiraya')
  // The changed form holds this up with a question, which the next click answers. The switch used
  // below is then found only if Settings did open.
  await goTo(page, 'Settings')
  await button(page, 'Band karein').click()

  // Checked before switching, so that its absence afterwards can only come from the switch.
  expect(await menu()).toContain('Office Expenses')
  await page.getByRole('switch', { name: 'Office Expenses' }).click()
  await expect.poll(menu).not.toContain('Office Expenses')
  await button(page, 'Default').click()
  await expect.poll(menu).toContain('Office Expenses')
})

test('a login leads back to the page that was open, and staff reach their own password but not the pairing PIN', async () => {
  await goTo(page, 'Admin Panel')
  await button(page, 'Add Staff').click()
  await fill(page, { 'Naya password': 'owner-pass', 'Dobara likhein': 'owner-pass' })
  await type(page, '')
  await fill(page, { 'Full Name': 'Sana', 'Email (login)': 'sana@example.com', 'Password (min 6)': 'sana-pass' })
  await button(page, 'Create Account').click()
  // The owner signs out from this page, and the clerk's login must lead back to it.
  await goTo(page, 'Quick Actions')
  await shows(page, 'Quick Entry')
  await button(page, 'Rehmat Ali').click()
  await button(page, 'Sign Out').click()
  await fill(page, { Email: 'sana@example.com' })
  await page.getByLabel('Password', { exact: true }).fill('sana-pass')
  await type(page, '')
  await shows(page, 'Quick Entry', 'login')
  // The first test saw this text on the same page, so its absence shows that the owner's entries
  // do not stay for the next user.
  expect(await page.getByRole('main').innerText()).not.toContain('Group Created')

  await button(page, 'WiFi Sync').click()
  await shows(page, 'Aap ko is ki ijazat nahi')
  await button(page, 'Sana').click()
  await button(page, 'Settings & 2FA').click()
  await shows(page, 'Purana Password')
})
