import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { focusIn, press, typeAt, typeFrom } from './onScreen.ts'
import { signUp, type } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()
let page: Page

/** Goes on to the next choice, takes it and leaves the group. */
async function takeNextChoice(): Promise<void> {
  for (const key of ['Tab', 'Space', 'Enter']) await page.keyboard.press(key)
}

/** A packet of tea, bought just now: 24 at 400, of which 1,000 are paid. */
async function addProduct(): Promise<void> {
  await press(page, 'Products')
  await press(page, 'Add Product')
  // name, category, unit and its chips, purchase, selling and wholesale rate, stock
  await typeFrom(page, 'Product Name', 'Chai Patti 190 g', 'Chai', '', '', '400', '470.50', '', '24')
  await takeNextChoice()
  await type(page, 'Noor Traders', 'N-7')
  await takeNextChoice()
  await type(page, '1000', '')
  await page.keyboard.press('Space')
  await page.getByRole('dialog', { name: 'Expiry' }).getByRole('button').last().press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  // past the date, then a carton of 12 at 5,500
  await page.keyboard.press('Enter')
  await page.keyboard.press('Space')
  await type(page, '', '', '12', '5500')
  await page.keyboard.press('Control+s')
  await page.getByText('24 Pcs').waitFor()
}

/** Two packets for cash. */
async function sell(): Promise<void> {
  await press(page, 'Counter')
  await typeFrom(page, 'Item ya barcode', 'chai', 'chai')
  await page.keyboard.press('F9')
  await page.getByLabel('Cash Received').waitFor()
  await page.keyboard.press('F9')
  await press(page, 'New Sale')
}

async function receiveUdhaar(): Promise<void> {
  await press(page, 'Home')
  await press(page, 'Customers')
  await press(page, 'Add Customer')
  await typeFrom(page, 'Name', 'Haji Saleem', '0300-0001234')
  await typeAt(page, 'Opening balance (udhaar)', '1500.50', '')
  await page.getByText('0300-0001234').waitFor()
  await typeAt(page, 'Naam ya phone', 'haji')
  await press(page, 'Udhaar wasool')
  // all that he owes stands there, and goes away with the first key
  await focusIn(page, 'Amount received')
  expect(await page.getByLabel('Amount received').inputValue()).toBe('1500.5')
  await typeFrom(page, 'Amount received', '500.25', 'EasyPaisa')
  await press(page, 'Rehne dein')
}

async function printStatement(): Promise<string[]> {
  await press(page, 'Print')
  await press(page, /^A4 page/)
  await expect.poll(program.printed).toHaveLength(1)
  return program.printed()
}

async function closeDay(): Promise<void> {
  await press(page, 'Home')
  await press(page, 'Expense')
  await typeFrom(page, 'Title', 'Bijli bill', '120.75', '', '')
  await page.getByText('Bijli bill').waitFor()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press(page, 'Home')
  await press(page, /Closing/)
  await page.getByLabel('Subah galle mein').fill('2000')
  // 2,000 + 941 sold + 500.25 wasooli - 120.75 spent - 1,000 to the supplier
  const counted = page.getByLabel('Galla gin kar')
  await counted.fill('2319.50')
  await page.getByText('Galle mein PKR 1 KAM hain').waitFor()
  await counted.fill('2320.50')
  await page.getByText('Hisaab barabar hai').waitFor()
  await press(page, 'Din band karein')
  await page.getByText('Din band ho gaya.').waitFor()
}

/** What the shop's pages say of stock, khata and drawer. */
async function readBooks(): Promise<string[]> {
  await press(page, 'Products')
  const goods = await page.getByRole('list', { name: 'Products' }).innerText()
  await press(page, 'Home')
  await press(page, 'Customers')
  await page.getByText('Haji Saleem').click()
  const khata = await page.getByRole('region', { name: 'Haji Saleem' }).innerText()
  await press(page, 'Home')
  await press(page, /Closing/)
  const drawer = await page.getByRole('region', { name: 'Day Closing' }).innerText()
  return [goods, khata, drawer].map((text) => text.replace(/\s+/g, ' '))
}

/** The sale of 941 cost 800; the product's purchase of 9,600 is not paid in full. */
async function checkReports(): Promise<void> {
  const shows = (name: string, text: string) =>
    expect
      .poll(async () => (await page.getByRole('region', { name, exact: true }).innerText()).replace(/\s+/g, ' '))
      .toContain(text)
  await press(page, 'Reports')
  await press(page, 'All Time')
  await shows('Reports', 'PKR 941 1 bills')
  await press(page, 'Profit & Loss')
  await press(page, 'All Time')
  await shows('Profit & Loss', 'Gross profit PKR 141.00 Expenses − PKR 120.75 Net profit PKR 20.25')
  await press(page, 'Home')
  await press(page, /Store Reports/)
  await press(page, 'Supplier')
  await press(page, 'All Time')
  await shows('Store Reports', 'Noor Traders 1 9,600 1,000 8,600')
  for (const [button, begins] of [
    ['PDF', '%PDF'],
    ['Excel', 'PK\x03\x04'],
  ]) {
    const download = page.waitForEvent('download')
    await press(page, button)
    expect(readFileSync(await (await download).path()).toString('latin1', 0, 4)).toBe(begins)
  }
  await press(page, 'Salesman')
  await press(page, 'Commission %')
  await typeAt(page, 'Naya salesman', 'Imran')
  await typeFrom(page, 'Imran', '150')
  await page.keyboard.press('Control+s')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press(page, 'Commission %')
  expect(await page.getByLabel('imran').inputValue()).toBe('100')
  await page.getByLabel('imran').fill('')
  await page.keyboard.press('Control+s')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await press(page, 'Commission %')
  await page.getByLabel('Naya salesman').waitFor()
  expect(await page.getByLabel('imran').count()).toBe(0)
}

test('goods, khata, drawer and reports of a day agree to the paisa, also after a restart', async () => {
  page = await program.start()
  await signUp(page)
  await addProduct()
  await sell()
  await receiveUdhaar()
  expect(await printStatement()).toEqual(['Khata Haji Saleem'])
  await closeDay()
  const books = await readBooks()
  const [goods, khata, drawer] = books
  expect(goods).toContain('22 Pcs')
  expect(khata).toContain('PKR 1,000.25')
  expect(drawer).toContain('Sale (1 bill) PKR 941 Munafa PKR 141')

  page = await program.start()
  // khata and drawer say that they are loading until all is read
  await expect.poll(readBooks).toEqual(books)
  await checkReports()
})
