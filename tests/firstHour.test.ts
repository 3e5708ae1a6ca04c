import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { enterParty, openTile } from './mainShell.ts'
import { focusIn, pageText, press, typeFrom } from './onScreen.ts'
import { signUp } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()
let page: Page

const shows = (name: string, text: string | RegExp) => expect.poll(() => pageText(page, name)).toMatch(text)
const formClosed = () => page.getByRole('dialog').waitFor({ state: 'detached' })

const open = (tile: string | RegExp) => openTile(page, tile)

/** Saleem owes 4,000, Nasreen nothing, and the shop owes Noor Traders 2,500. */
async function enterOldDebts(): Promise<void> {
  await open('Parties')
  await enterParty(page, 'Customer', 'Haji Saleem', '4000')
  await enterParty(page, 'Customer', 'Nasreen')
  await enterParty(page, 'Supplier', 'Noor Traders', '2500')
}

/** 20 packets of sugar stand on the shelf already. */
async function enterOwnStock(): Promise<void> {
  await press(page, 'Products')
  await press(page, 'Add Product')
  // name, category, unit and its chips, purchase, sale and wholesale rate
  await typeFrom(page, 'Product Name', 'Cheeni', '', '', '', '140', '160', '')
  await typeFrom(page, 'Stock (Pcs)', '20')
  await page.keyboard.press('Control+s')
  await shows('Products', 'Cheeni')
}

/** 10 packets of tea at 400, which the shop has not sold before; 1,000 are paid. */
async function buyTea(): Promise<void> {
  await open(/Purchase Bill\b/)
  await page.getByLabel('Supplier', { exact: true }).focus()
  await page.keyboard.type('Noor')
  await press(page, 'Item add karein')
  await typeFrom(page, 'Naam ya barcode', 'Chai Patti')
  await typeFrom(page, 'Product Name', '', '', '', '', '400', '500')
  await page.keyboard.press('Control+s')
  await typeFrom(page, 'Qty (Pcs)', '10')
  await page.getByLabel('Abhi kitne diye').fill('1000')
  await page.keyboard.press('Control+s')
  await page.getByLabel('Abhi kitne diye').waitFor({ state: 'detached' })
}

/** Five packets of sugar and one of tea for 1,300, of which two of sugar come back. */
async function sellOnUdhaar(): Promise<void> {
  await press(page, 'Counter')
  await typeFrom(page, 'Item ya barcode', 'cheeni')
  await shows('Counter (POS)', '1 items')
  await page.keyboard.type('++++')
  await typeFrom(page, 'Item ya barcode', 'chai')
  await shows('Counter (POS)', '2 items • qty 6')
  await page.keyboard.press('F9')
  await page.getByLabel('Cash Received').waitFor()
  await page.keyboard.press('F3')
  await focusIn(page, 'Customer Name')
  await page.keyboard.type('haji saleem')
  await page.keyboard.press('F9')
  await page.getByText('Haji Saleem ke khate mein').waitFor()
  await press(page, 'New Sale')
  await open(/Return$/)
  await page.getByRole('listitem').filter({ hasText: 'Haji Saleem' }).first().press('Enter')
  await page.getByLabel('Wapas: Cheeni', { exact: true }).fill('2')
  await page.keyboard.press('Control+s')
  await page.getByText('Exchange ho gaya').waitFor()
  await formClosed()
}

/** What nobody has entered yet is sold to Saleem for 160, who gives 500. */
async function sellNewGoods(): Promise<void> {
  await press(page, 'Counter')
  await typeFrom(page, 'Item ya barcode', '8964000000011')
  await press(page, 'No product found – add new')
  await typeFrom(page, 'Product Name', 'Toffee', '', '', '', '100', '160')
  await page.getByLabel('Stock (Pcs)').fill('5')
  await page.keyboard.press('Control+s')
  await focusIn(page, 'Item ya barcode')
  await shows('Counter (POS)', '1 items')
  await page.keyboard.press('F9')
  await page.getByLabel('Cash Received').waitFor()
  await page.getByLabel('Customer naam').fill('Haji Saleem')
  await press(page, '500')
  await page.keyboard.press('F9')
  await page.getByText('Wapas dein: PKR 340.00').waitFor()
  await press(page, 'New Sale')
}

test('a first hour by keyboard ends on the figures of a paper account, with nothing stored that was not typed', async () => {
  page = await program.start()
  await signUp(page)
  await enterOldDebts()
  await enterOwnStock()
  await buyTea()
  await sellOnUdhaar()
  await sellNewGoods()

  // 4,000 + 1,300 - 320 from Saleem; 2,500 + 4,000 - 1,000 to Noor Traders
  await open('Parties')
  await shows('Parties', 'Lena hai PKR 4,980 Dena hai PKR 5,500')
  await press(page, 'Products')
  await shows('Products', /Chai Patti .* 9 Pcs .*Cheeni .* 17 Pcs /)
  await open(/Closing/)
  await page.getByLabel('Subah galle mein').fill('5000')
  await page.getByLabel('Galla gin kar').fill('4160')
  await page.keyboard.press('Control+s')
  await page.getByText('Hisaab barabar hai').waitFor()
})
