/*
 * Checks what a clerk with nothing but viewing rights gets to see. beforeAll loads the sample
 * data, sets the MD password, creates the clerk, reduces her rights and leaves her logged in. The
 * tests then search page text and exported files for the figures in `secrets`, after `open` has
 * waited for the page to fill. Their order matters: the MD password is entered only in the third
 * test, and the last one takes a right away.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { allModules, modules, tourBreadcrumb } from '#editions/tourOperator/access/modules.ts'
import { type } from '../openProgram.ts'
import { testProgram } from '../testProgram.ts'
import { button, fill, goTo, shows, signUpAgency } from './agencyPage.ts'

// The sample agency, with an MD password and a clerk who may look at everything and change nothing.

const program = testProgram()
let page: Page

/**
 * `atWork` must be the exact name of the user now logged in, since that is the label of the button
 * that leads to Sign Out.
 */
async function changeUser(atWork: string, email: string, password: string): Promise<void> {
  await page.getByRole('button', { name: atWork, exact: true }).click()
  await button(page, 'Sign Out').click()
  await page.getByLabel('Email', { exact: true }).fill(email)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await type(page, '')
}

beforeAll(async () => {
  page = await program.start()
  // so tall that lists draw all their rows
  await page.setViewportSize({ width: 1400, height: 3000 })
  await signUpAgency(page)
  await goTo(page, 'Settings')
  await button(page, 'Demo data').click()
  await button(page, 'Haan').click()
  await goTo(page, 'Financial Ledger')
  // The third test needs this password to uncover the costs in a supplier's khata.
  await button(page, 'Set MD Password').click()
  await fill(page, { 'New MD Password': 'md-pass', 'Confirm Password': 'md-pass' })
  await button(page, 'Save Password').click()

  await goTo(page, 'Admin Panel')
  await button(page, 'Add Staff').click()
  // These fields come up before the staff form: the owner first sets a password of his own, which
  // the last test uses to log in again.
  await fill(page, { 'Naya password': 'owner-pass', 'Dobara likhein': 'owner-pass' })
  await type(page, '')
  await fill(page, { 'Full Name': 'Sana', 'Email (login)': 'sana@example.com', 'Password (min 6)': 'sana-pass' })
  await button(page, 'Create Account').click()
  await button(page, 'FINE-TUNE ACCESS').click()
  // all() below does not wait for anything, so the boxes must be on the page before they are
  // collected.
  await page.getByLabel('Inventory & POS: Delete').waitFor()
  // The boxes come in fours with View first, so index 4 ends up ticked while 5, 6 and 7 are
  // cleared. Only a box that differs from this is clicked. A change in the number or order of the
  // rights breaks the rule.
  for (const [at, box] of (await page.getByRole('dialog').getByRole('checkbox').all()).entries())
    await box.evaluate((box: HTMLInputElement, isView) => box.checked === isView || box.click(), at % 4 === 0)
  await button(page, 'Save Permissions').click()
  await changeUser('Rehmat Ali', 'sana@example.com', 'sana-pass')
})

/** Costs and profits of its tickets, documents, groups, goods and currency sales that equal no price or payment. */
const secrets = [
  ...[96_000, 132_000, 202_000, 148_000, 31_000, 76_000, 7_000],
  ...[98_000, 41_000, 6_500, 94_626, 840_000],
  ...[1_128_000, 1_410_000, 165_000],
  ...[1_650, 2_100, 3_200, 66_000],
  ...[111_900, 1_800, 59_680, 1_040],
]

/**
 * A figure is compared as a whole, so 1,148,000 does not count as 148,000. Hits keep the commas
 * they are shown with, which is why a later check looks for '148,000'.
 */
const secretsIn = (text: string) =>
  (text.match(/\d+(,\d{3})*/g) ?? []).filter((figure) => secrets.includes(Number(figure.replaceAll(',', ''))))

const main = () => page.getByRole('main')

/** Also waits until no figure is left to be worked out. */
async function open(module: keyof typeof modules): Promise<void> {
  await goTo(page, modules[module].label)
  // The breadcrumb belongs to the new page; without this wait, the text of the page before could
  // be read instead.
  await main().getByText(tourBreadcrumb(module)).waitFor()
  await expect.poll(() => main().getByText('…', { exact: true }).count()).toBe(0)
}

async function downloaded(label: string | RegExp): Promise<string> {
  // Waiting for the download starts before the click, or a quick one could be missed.
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, label).click()])
  const rows = parseCsvRows(readFileSync(await download.path(), 'utf8'))
  // An empty file would hold no secret either and would pass for nothing.
  expect(rows).not.toEqual([])
  // The spaces keep figures in neighbouring cells from running together into one.
  return rows.flatMap(({ cells }) => cells).join(' ')
}

/**
 * Matches only at the start of a label, after an optional plus sign, and only whole words: 'Pay
 * now' is a change, 'Payments' is not.
 */
const changes =
  /^\+? ?(new|naya|add|create|edit|delete|save|receive payment|pay|mark received|refund|reissue|restore)\b/i

test('no page or export shows the clerk a cost or a profit, and no page offers her a change', async () => {
  for (const module of allModules) {
    await open(module)
    expect(secretsIn(await main().innerText()), module).toEqual([])
    // Not every page has to offer an export, and a disabled button could not be clicked, so only
    // enabled ones are counted.
    const exports = main().getByRole('button', { name: /^(Export|Excel)/, disabled: false })
    if ((await exports.count()) > 0) expect(secretsIn(await downloaded(/^(Export|Excel)/)), module).toEqual([])
    expect(await main().getByRole('button', { name: changes, disabled: false }).count(), module).toBe(0)
  }
})

test('a search hit leads to the record, whose page has no way to its form', async () => {
  await page.keyboard.press('Control+k')
  await page.keyboard.type('kamran')
  await page.getByRole('dialog').getByText('KAMRAN BUTT').click()
  // 226,000 is not among the secrets, and seeing it proves that the ticket's amounts are on the
  // page before they are searched.
  await shows(page, 'Flight Tickets / Detail', '226,000')
  expect(secretsIn(await main().innerText())).toEqual([])
  // Unlike the check over all pages, this one also counts disabled buttons: the record must not
  // show any.
  expect(await main().getByRole('button', { name: changes }).count()).toBe(0)
})

test('a supplier’s khata and its paper name each ticket’s cost only after the MD password', async () => {
  await open('suppliers')
  await main().getByText('Parwaz Ticketing House').dblclick()
  await shows(page, 'Tamam purchases')
  await button(page, 'Statement Print').click()
  await page.getByRole('dialog').getByText('Tamam purchases').first().waitFor()
  // The text of the whole body covers both the khata and the paper opened over it, and the export
  // is added to it.
  expect(secretsIn((await page.locator('body').innerText()) + (await downloaded('Excel')))).toEqual([])
  await page.keyboard.press('Escape')

  await button(page, 'MD Password').click()
  await page.getByRole('dialog').getByLabel('Password', { exact: true }).fill('md-pass')
  await type(page, '')
  // The same page now shows a figure from `secrets`, so the empty result above came from hiding
  // the costs and not from a khata without any.
  await expect.poll(async () => secretsIn(await main().innerText())).toContain('148,000')
})

test('once her right to the tickets is gone, neither their key nor a link in a khata leads there', async () => {
  // The owner has to return to change her rights, and she logs in again afterwards, so the new
  // rights are tested in a fresh session.
  await changeUser('Sana', 'admin', 'owner-pass')
  await open('users')
  await button(page, 'FINE-TUNE ACCESS').click()
  await page.getByLabel('Flight Tickets: View').uncheck()
  await button(page, 'Save Permissions').click()
  await changeUser('Rehmat Ali', 'sana@example.com', 'sana-pass')

  await open('dashboard')
  await page.keyboard.press('F1')
  // The key must end at the invoices and not at the tickets she may no longer open.
  await shows(page, tourBreadcrumb('invoices'))
  await open('agents')
  await main().getByText('Khyber Zaireen Services').dblclick()
  await main().getByRole('row', { name: 'WAQAS ALI' }).getByRole('button', { name: 'More' }).click()
  await button(page, 'Ticket kholein').click()
  // The link is still offered in the row's menu. Following it gives the refusal, and the statement
  // she came from stays open.
  await shows(page, 'Aap ko is ki ijazat nahi', 'Ledger Statement')
})
