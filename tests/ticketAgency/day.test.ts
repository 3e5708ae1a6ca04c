/*
 * Plays one working day of a ticket agency through the program's own screens and compares its
 * ledgers, reports and log with sums worked out by hand. The day's entries are made once, then the
 * same read-only check runs three times: straight after, after a restart, and on a new computer
 * restored from a backup file. Small helpers drive whatever page is current, so the steps depend
 * on the screen that the step before left open.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { pageText, visibleText } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { renewOwnersWord } from '../renewOwnersWord.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
/**
 * Reassigned at each start. The helpers read it when called, so they follow the new page without
 * being told.
 */
let page: Page

/**
 * When several visible buttons share a name, the last in the document gets the Enter key.
 */
const press = (name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().press('Enter')
/**
 * Unlike press, this picks no winner: two matching buttons in open dialogs make Playwright throw.
 */
const answer = (name: string | RegExp) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).press('Enter')
const open = (name: string) => page.locator('nav').getByText(name, { exact: true }).first().click()
const field = (label: string) => page.locator(`[data-label="${label}"]:visible`)

async function fill(values: Record<string, string>): Promise<void> {
  for (const [label, text] of Object.entries(values)) await field(label).fill(text)
}

/**
 * Keystrokes go to whatever has focus, so typing must wait for the picker's focused input. Part of
 * a name is enough: 'noor' finds Al-Noor.
 */
async function choose(label: string, name: string): Promise<void> {
  await field(label).press('Space')
  await page.getByRole('dialog').locator('input:focus').waitFor()
  await type(page, name)
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

async function addParty(name: string, opening: string, side: string): Promise<void> {
  await fill({ Name: name, 'Opening balance (previous account)': opening })
  await field('Type').selectOption({ label: side })
  await answer('Save')
  await page.getByRole('cell').getByText(name).waitFor()
}

/**
 * Ends on the saved ticket's own screen, and callers rely on that: Receive payment, Reissue and
 * Delete are pressed there without looking the ticket up.
 */
async function issueOnCredit(PNR: string, cost: string, sell: string): Promise<void> {
  await open('New Ticket')
  await fill({
    PNR,
    'Passenger name': 'Usman',
    To: 'Dubai (DXB)',
    'Air bill (cost)': cost,
    'Selling price': sell,
  })
  await choose('Sold to', 'noor')
  await choose('Supplier / vendor', 'sky')
  await field('Payment').selectOption({ label: 'Credit (due)' })
  await page.keyboard.press('Control+s')
  await page.getByRole('heading', { name: `${PNR} • Usman` }).waitFor()
}

async function workADay(): Promise<void> {
  // the empty dashboard leads to the form
  await press('Add agent')
  await addParty('Al-Noor', '3000', 'We receive')
  await open('Suppliers')
  await press('New Supplier')
  await addParty('Skyways', '5000', 'We pay')
  await issueOnCredit('AAA111', '90000', '100000')
  await press('Receive payment')
  expect(await field('Amount (Rs.)').inputValue()).toBe('100000')
  // Typed without clearing the field, so the suggested 100000 has to be replaced by the first key.
  // Otherwise the amount would not be 40000.
  await page.keyboard.type('40000')
  // A double click must still book one payment. A second 40,000 would show in the agent's credit
  // total and entry count in checkBooks.
  await page.getByRole('button', { name: 'Receive Payment', exact: true }).dblclick()
  await press('Refund')
  await press('Partial / one way (2-way ticket)')
  await fill({ 'Back from supplier (credit)': '30000', 'Penalty (from customer)': '5000', 'Back to customer': '28000' })
  await press('Save refund')
  await answer('Refund')
  // Listening starts before the button is pressed, because a download that begins earlier than the
  // wait would be missed.
  const download = page.waitForEvent('download')
  await answer(/^PDF/)
  // latin1 maps each byte to one character, so binary parts of the PDF cannot spoil the search for
  // its title.
  expect(readFileSync(await (await download).path(), 'latin1')).toContain('/Title (Credit Note CN-0001)')
  await press('Refund (more)')
  // 100,000 less 28,000, and less the penalty that was kept with them
  expect(await field('Back to customer').inputValue()).toBe('67000')
  await press('Back')

  await issueOnCredit('BBB222', '50000', '55000')
  await press('Reissue')
  // Payment is left as the form offers it, and the books later show this reissue as PAID with 0
  // due.
  await fill({ 'Air bill (cost)': '4000', 'Selling price': '6000' })
  await press('Save Reissue')
  await page.getByRole('heading', { name: 'Reissue BBB222' }).waitFor({ state: 'detached' })
  await open('Payments')
  await press('Pay Supplier')
  await choose('Paid to (party)', 'sky')
  await fill({ 'Amount (Rs.)': '70000' })
  await press('Make Payment')
  await page.getByRole('heading', { name: 'Payments' }).waitFor()

  // Deleted and then restored, this ticket must count in full again: its 21,000 and 20,000 are
  // part of the expected totals.
  await issueOnCredit('CCC333', '20000', '21000')
  await press('Delete')
  await answer('Delete')
  await page.getByRole('heading', { name: 'New Ticket' }).waitFor()
  await open('Settings')
  await press('Recycle Bin (1)')
  await visibleText(page, 'Ticket delete CCC333').waitFor()
  await press('Restore')
  await visibleText(page, 'Recycle Bin is empty').waitFor()
}

async function checkBooks(): Promise<void> {
  // Waits for a text that belongs to the loaded content, so that the page is not read half drawn.
  const read = async (title: string, marker: string) => {
    await visibleText(page, marker).waitFor()
    return pageText(page, title)
  }
  // sold 100,000 - 28,000 + 55,000 + 6,000 + 21,000; cost 90,000 - 30,000 + 50,000 + 4,000 + 20,000
  await open('Tickets')
  await page
    .getByRole('group', { name: /From date/ })
    .getByRole('button', { name: 'All' })
    .click()
  const list = await read('Tickets', 'CCC333')
  // Due is 35,000, not 32,000: of the 40,000 received, 3,000 covers Al-Noor's opening balance, and
  // 72,000 less the other 37,000 remains.
  expect(list).toMatch(/AAA111.* 72,000 12,000 35,000 PARTIAL/)
  expect(list).toMatch(/CCC333.* 21,000 1,000 21,000 CREDIT.* 6,000 2,000 0 PAID/)
  await open('Agents')
  await visibleText(page, 'Al-Noor').click()
  // Debit is 3,000 + 100,000 + 55,000 + 6,000 + 21,000; credit is 40,000 + 28,000 + 6,000 for the
  // paid reissue. The eight entries are the opening, three tickets, the reissue, two payments and
  // the refund.
  expect(await read('Al-Noor', 'TOTAL (8)')).toContain('TOTAL (8) 185,000 74,000 111,000 DB')
  await open('Reports')
  await press(/^Payables/)
  // Opening 5,000 plus cost 134,000 less 70,000 paid.
  expect(await read('Payables', 'Skyways')).toContain('Skyways 69,000 0 0 0 0 69,000')
  await press('All Reports')
  await press('All')
  // Received 40,000 + 6,000, paid 70,000, sales 154,000, and profit 154,000 less 134,000.
  expect(await read('All Reports', 'From start to')).toContain('TOTAL 46,000 70,000 154,000 20,000')
  await open('Activity Log')
  const log = await read('Activity Log', 'Restored from Recycle Bin: Ticket delete CCC333 • Usman • Rs 21000')
  for (const line of [
    'New ticket AAA111 • Usman • Rs 100000',
    'Payment received: Al-Noor • Rs 40000 (Cash)',
    'Partial refund AAA111 • Usman • to customer Rs 28000 CN-0001 (from supplier Rs 30000)',
    'Reissue BBB222 > BBB222 • Usman • charges Rs 6000 (air bill Rs 4000)',
    'Payment paid: Skyways • Rs 70000 (Cash)',
  ])
    expect(log).toContain(line)
}

async function clerkLogsIn(): Promise<void> {
  await open('Settings')
  await press('+ New User')
  await fill({ Name: 'Bilal', 'Username (login)': 'Bilal', Password: 'counter1' })
  await answer('Save')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press('Logout')
  // he could not come back
  await visibleText(page, /otherwise the MD cannot log in/).waitFor()
  await press(/^Change password/)
  await fill({ 'New password': 'malik1', 'Confirm password': 'malik1' })
  // on its way it would undo the one that the program's command gives him later
  const isSent = page.waitForResponse((response) => response.request().postData()?.includes('adminPass') ?? false)
  await answer('Save')
  await isSent
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press('Logout')
  // The clerk's password must not open the admin's login.
  await fill({ Username: 'admin', Password: 'counter1' })
  await press('Login')
  await visibleText(page, 'Username or password is wrong').waitFor()
  // Only the name changes, so the password typed before has to survive the failed attempt. The
  // lower case also shows that capitals in a username do not matter.
  await fill({ Username: 'bilal' })
  await press('Login')
  await visibleText(page, 'Office Ledger').waitFor()
  expect(await page.locator('nav').first().innerText()).not.toMatch(/Reports|Activity Log/)
  // The clerk's click on this figure must lead nowhere: the heading stays Dashboard.
  await visibleText(page, 'Receivables').click()
  expect(await page.getByRole('heading', { level: 1 }).innerText()).toBe('Dashboard')
  expect(await seriousFaults(page)).toEqual([])
  await open('New Ticket')
  await field('PNR').waitFor()
  expect(await seriousFaults(page)).toEqual([])
  await open('Settings')
  expect(await page.getByRole('button', { name: /^Server address/ }).isDisabled()).toBe(true)
}

/** With it would go what was not sent yet. */
async function clerkCannotSignOut(): Promise<void> {
  await press('Sign out of the shop account')
  // Looked up inside the dialog because the login page behind it has a Password field too.
  await page.getByRole('dialog').getByLabel('Password', { exact: true }).fill('counter1')
  await answer('Confirm')
  await page.getByRole('dialog').getByText('Wrong password').waitFor()
  await answer('Cancel')
}

/** The way that the login page names. It needs the computer, not the counter. */
async function forgetfulMdReturns(): Promise<void> {
  await press('Logout')
  await clerkCannotSignOut()
  await fill({ Username: 'admin', Password: await renewOwnersWord(page, program.home) })
  const menu = page.locator('nav').first()
  // One attempt to log in. If the button is already gone, press would hang, so the menu's
  // appearance ends the wait as well. A press that did not count yields false, and the poll tries
  // again.
  const isIn = async () => {
    // the button goes as soon as a press counts
    await Promise.any([menu.waitFor(), press('Login')])
    return menu.isVisible()
  }
  await expect.poll(isIn, { interval: 2_000 }).toBe(true)
  // The clerk's menu lacks this entry, so opening it also shows that the MD is the one logged in.
  await open('Activity Log')
  await visibleText(page, 'Logged in (MD)').waitFor()
}

test('the books of a day at the agency agree with the hand count, also after a restart and from its backup', async () => {
  page = await program.start()
  await signUp(page, 'Airvane', 'How to get started?')
  await workADay()
  await checkBooks()

  page = await program.start()
  await checkBooks()
  await open('Settings')
  const download = page.waitForEvent('download')
  await press('Create backup file')
  // Saved before the clerk and the new passwords exist, so the restored copy holds just the day's
  // books.
  const backup = join(program.folder, 'backup.json')
  await (await download).saveAs(backup)
  await clerkLogsIn()
  await forgetfulMdReturns()

  page = await program.startOnNewComputer()
  await signUp(page, 'Airvane', 'How to get started?')
  await open('Settings')
  const chooser = page.waitForEvent('filechooser')
  await press('Restore')
  await (await chooser).setFiles(backup)
  await fill({ 'Type RESTORE to confirm': 'RESTORE' })
  await answer('Restore')
  await visibleText(page, 'Restore complete').waitFor()
  // The log lines are checked here too, so the backup must carry the history as well as the
  // figures.
  await checkBooks()
})
