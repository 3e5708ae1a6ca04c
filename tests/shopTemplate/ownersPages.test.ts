import { readFileSync } from 'node:fs'
import { strFromU8, unzipSync } from 'fflate'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { autoPartsData } from '#editions/autoparts/data.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { fillSmallShop } from '#editions/shopTemplate/testSmallShop.ts'
import { firstButton, goTo, visibleText } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
let page: Page

const heading = (name: string) => page.getByRole('heading', { name, level: 1 })
const shownText = () => page.locator('body').innerText()

async function typeInto(label: string, text: string): Promise<void> {
  await page.locator(':focus').and(page.getByLabel(label)).waitFor()
  await page.keyboard.press('Control+a')
  await type(page, text)
}

async function downloaded(name: string | RegExp): Promise<Buffer> {
  const [download] = await Promise.all([page.waitForEvent('download'), firstButton(page, name).click()])
  return readFileSync(await download.path())
}

async function restore(content: object): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), firstButton(page, /^Restore$/).click()])
  await chooser.setFiles({
    name: 'backup.json',
    mimeType: 'application/json',
    buffer: Buffer.from(JSON.stringify(content)),
  })
}

/** The small shop as a backup from the time when the PIN was stored as its digits. */
async function oldBackup() {
  const { books, tx } = await testBooks(autoParts, autoPartsData)
  await fillSmallShop(books, 'mechanic')
  await books.shop.db.upsertDoc(autoParts.families.settings.write({ pin: '4321', hideCost: true }))
  const docs = ['ap_cfg', 'ap_ord', 'ap_log'].map((name) => [name, tx((open) => open.listDocs(name))])
  return { app: 'Tallivo Auto Parts', docs: Object.fromEntries(docs) }
}

test('a restored shop with a PIN shows staff no profit and no owner’s page, also after a restart', async () => {
  page = await program.start()
  await signUp(page, 'Auto Parts', 'Pehle apne parts')
  await goTo(page, 'Settings')
  const backup = await oldBackup()
  await restore({ ...backup, app: 'Tallivo Hardware Store' })
  await page.getByText('Ye Auto Parts backup file nahi hai').waitFor()
  await restore(backup)
  await typeInto('Confirm ke liye RESTORE likhein', 'RESTORE')

  // The PIN has come with the backup, and takes the open settings away.
  await page.getByText('Staff (PIN lock)').waitFor()
  await firstButton(page, /^Sab$/).click()
  await expect.poll(shownText).toContain('9,100')
  expect(await shownText()).not.toMatch(/2,300|margin/)
  expect(await page.locator('[title*="Profit"]').count()).toBe(0)

  await goTo(page, 'Sales / Bills')
  await firstButton(page, /^Sab$/).click()
  await page.getByText('0001').click()
  await heading('Bill Print / Share').waitFor()
  expect(await shownText()).not.toContain('Profit')
  await firstButton(page, /^Wapas$/).click()
  await page.getByText('0001').filter({ visible: true }).waitFor()
  expect(await shownText()).not.toContain('Profit')
  await firstButton(page, 'PDF / Excel').click()
  const sheet = strFromU8(unzipSync(await downloaded(/^Excel/))['xl/worksheets/sheet1.xml'])
  expect(sheet).toContain('Akram Workshop')
  expect(sheet).not.toContain('Profit')

  // Akram owes 5,300, and is not on this list.
  await goTo(page, 'Mechanic / Khata')
  await page.getByPlaceholder('Naam, phone, shehar ya gari').fill('Bilal')
  await firstButton(page, 'PDF / Excel').click()
  const listed = strFromU8(unzipSync(await downloaded(/^Excel/))['xl/worksheets/sheet1.xml'])
  expect(listed).toContain('1 customers • baqi Rs. 0')
  expect(listed).not.toMatch(/5,?300/)

  // The pad costs 2,000; its 8 sets and the 3 filters that were bought at 400 are worth 17,200.
  const cost = /2,000|16,000|17,200|\b400\b|laagat|Khareed|Munafa/i
  await goTo(page, 'Parts / Stock')
  await firstButton(page, 'PDF / Excel').click()
  const parts = strFromU8(unzipSync(await downloaded(/^Excel(?! se)/))['xl/worksheets/sheet1.xml'])
  expect(parts).toContain('Brake Pad')
  expect(parts).not.toMatch(/>(2000|16000)<|Laagat/i)
  for (const [entry, part] of [
    ['Parts / Stock', 'Brake Pad'],
    ['Godam', 'Oil Filter'],
  ]) {
    await goTo(page, entry)
    await heading(entry).waitFor()
    const row = page.getByText(part, { exact: true }).filter({ visible: true })
    await row.waitFor()
    expect(await shownText()).not.toMatch(cost)
    await row.click()
    await page.getByText(/^\d+ entries$/).waitFor()
    expect(await shownText()).not.toMatch(cost)
  }
  await page.getByRole('button', { name: 'Purchase', exact: true }).last().click()
  await page.getByText('Maalik ka PIN').waitFor()
  await page.keyboard.press('Escape')
  await firstButton(page, 'Badlein').click()
  await page.getByLabel('Retail rate').waitFor()
  expect(await shownText()).not.toMatch(cost)
  await page.getByLabel(/^Shuru ka stock dukaan/).fill('2')
  await firstButton(page, /^Save$/).click()
  await page.getByText('KUL STOCK').waitFor()
  expect(await shownText()).toMatch(/KUL STOCK\s+5 pc/)
  expect(await shownText()).not.toMatch(cost)

  // Who enters a part knows what it has cost.
  await goTo(page, 'Parts / Stock')
  await firstButton(page, 'Naya part').click()
  await page.getByLabel('Naam (jaise Oil Filter Corolla)').fill('Wiper')
  await page.getByLabel(/^Shuru ka stock dukaan/).fill('4')
  await page.getByLabel('Khareed / laagat').fill('700')
  await page.keyboard.press('Control+s')
  await visibleText(page, 'Wiper').waitFor()
  expect(await shownText()).not.toMatch(/700|laagat/)

  // The list of short goods goes out with their rates, not with their cost.
  await goTo(page, 'Parts / Stock')
  await firstButton(page, /^Kam stock/i).click()
  await heading('Kam stock / Order list').waitFor()
  await firstButton(page, 'PDF / Excel').click()
  const order = strFromU8(unzipSync(await downloaded(/^Excel(?! se)/))['xl/worksheets/sheet1.xml'])
  expect(order).toMatch(/Retail.*Oil Filter.*5 pc.*>600</s)
  expect(order).not.toMatch(/Laagat|Maal/)

  await page.keyboard.press('Escape')

  // Staff see what a supplier is owed, and may take a payment. His purchases open with the PIN, as from the menu.
  await goTo(page, 'Dashboard')
  await firstButton(page, /Suppliers \(dena\)/i).click()
  await visibleText(page, 'Madni Traders').click()
  await page
    .getByText(/Oil Filter/)
    .filter({ visible: true })
    .click()
  await page.getByText('Maalik ka PIN').waitFor()
  await page.keyboard.press('Escape')
  await page.getByPlaceholder('Part no., OEM, naam, gari ya bill #').fill('0300-1234567')
  await page.keyboard.press('Enter')
  await page.getByText('Akram Workshop', { exact: true }).filter({ visible: true }).click()
  await firstButton(page, 'Wasooli').click()
  expect(await page.getByLabel('Raqam (Rs.)').inputValue()).toBe('5300')
  await page.getByLabel('Raqam (Rs.)').fill('1,300')
  await firstButton(page, /^Save$/).dblclick()
  await firstButton(page, /^Nahi$/).click()
  await expect.poll(shownText).toMatch(/AAP NE LENE HAIN\s+Rs\.\s4,000/)
  await firstButton(page, 'Wapas').click()
  await heading('Customers / Khata').waitFor()

  await goTo(page, 'Reports')
  await typeInto('PIN', '1234')
  await page.getByText('PIN galat hai').waitFor()
  expect(await heading('Reports').count()).toBe(0)
  await typeInto('PIN', '4321')
  await heading('Reports').waitFor()
  await firstButton(page, /^Sab$/).click()
  await expect.poll(shownText).toContain('2,300')

  await goTo(page, 'Settings')
  const saved = JSON.parse(String(await downloaded('Backup file')))
  expect(saved.docs.ap_log).toHaveLength(3)
  expect(saved.docs.ap_cfg.find(({ uid }: { uid: string }) => uid === 'set_main').data.pin).toMatch(/^pbkdf2/)
  expect(Object.keys(unzipSync(await downloaded('Poora data Excel')))).toContain('xl/worksheets/sheet9.xml')

  page = await program.start()
  await page.getByText('Staff (PIN lock)').click()
  await typeInto('PIN', '4321')
  await heading('Settings').waitFor()
  await firstButton(page, 'Staff lock').click()
  await heading('Dashboard').waitFor()
  await page.getByText('Staff (PIN lock)').waitFor()
  await expect.poll(shownText).toContain('4,000')

  // The lock engages while another page lies over the settings: going back must not lead into them.
  await goTo(page, 'Settings')
  await typeInto('PIN', '4321')
  await page.getByText('Help / Support').click()
  await heading('Settings').waitFor({ state: 'hidden' })
  await firstButton(page, 'Staff lock').click()
  await page.getByText('Staff (PIN lock)').waitFor()
  await firstButton(page, /^Wapas$/).click()
  await heading('Dashboard').waitFor()
})
