import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { typeAt } from './onScreen.ts'
import { signUp, type } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()
let page: Page

const press = (name: string | RegExp) => page.getByRole('button', { name }).first().press('Enter')

async function addProduct(values: Record<string, string>): Promise<void> {
  await press('Add Product')
  await page.getByLabel('Product Name').waitFor()
  for (const [label, value] of Object.entries(values)) {
    await page.getByRole('textbox', { name: label }).fill(value)
  }
  await page.keyboard.press('Control+s')
  await page.getByText(values['Product Name']).first().waitFor()
}

const flour = '8960001000011'
const sugar = '8960001000028'

async function addGoods(): Promise<void> {
  await press('Products')
  await addProduct({
    'Product Name': 'Aata 10 kg',
    'Purchase Rate': '1000',
    'Selling Rate': '1150',
    'Stock (Pcs)': '20',
    'Barcode (empty': flour,
  })
  const rates = { 'Purchase Rate': '130', 'Selling Rate': '145' }
  await addProduct({ 'Product Name': 'Cheeni', Unit: 'kg', ...rates, 'Stock (kg)': '30', 'Barcode (empty': sugar })
}

/** Two bags and two and a half kilos wait while the next customer pays one bag by card. */
async function holdForTheNext(): Promise<void> {
  await press('Counter')
  await type(page, flour, flour, 'chee')
  await page.getByText('145.00 × 1 kg').waitFor()
  await page.keyboard.press('F3')
  // asked for by money, the weight follows the rate
  await page.getByLabel('50 ki cheeni').fill('50')
  await page.getByLabel('Rate / kg').fill('125')
  await expect.poll(() => page.getByLabel('Qty (kg)').inputValue()).toBe('0.4')
  await page.getByLabel('Qty (kg)').fill('2.5')
  await page.getByLabel('Rate / kg').fill('')
  await page.keyboard.press('Enter')
  await page.getByText('145.00 × 2.5 kg').waitFor()
  await page.keyboard.press('F6')
  await type(page, 'Bhai sahab')
  await page.getByText('Cart khali hai').waitFor()
  await type(page, flour)
  for (const key of ['F9', 'F3', 'F3', 'F9']) await page.keyboard.press(key)
  await page.getByText('Bill ban gaya').waitFor()
  await page.keyboard.press('Enter')
}

/** 2,662.50 less 12.50, with delivery for 100: 1,000 by wallet and 2,000 in cash. */
async function sellHeldBill(): Promise<void> {
  await page.keyboard.press('F8')
  await page.getByText('Bhai sahab').waitFor()
  // what was sold meanwhile does not wait beside it
  expect(
    await page
      .getByRole('dialog')
      .getByText(/items •/)
      .count(),
  ).toBe(1)
  await page.keyboard.press('Enter')
  await page.getByText('145.00 × 2.5 kg').waitFor()
  await page.keyboard.press('F9')
  await page.keyboard.press('F4')
  await page.keyboard.type('12.5')
  await press(/^Mazeed/)
  await press(/^Charge$/)
  await page.getByRole('dialog', { name: 'Charges' }).waitFor()
  await type(page, '100')
  await page.keyboard.press('F7')
  await page.getByLabel('Raqam (EasyPaisa)').waitFor()
  await type(page, '1000')
  await page.getByText('Cash lena').waitFor()
  await page.keyboard.press('F6')
  await type(page, '2000')
  await page.getByText('Wapas dein: PKR 250.00').waitFor()
}

/** Nobody without a name gets goods on account; what was typed stays. */
async function sellOnAccount(): Promise<void> {
  await type(page, flour)
  await page.keyboard.press('F9')
  await page.keyboard.press('F3')
  await page.keyboard.press('F9')
  await page.getByText('Udhaar ke liye customer ka naam likhein.').waitFor()
  await page.keyboard.type('Haji Saleem')
  await page.keyboard.press('F9')
  await page.getByText('Haji Saleem ke khate mein: PKR 1,150.00').waitFor()
  await page.keyboard.press('Enter')
}

test('a shop sells for cash, by card, in parts and on account, prints a bill and takes it back', async () => {
  page = await program.start()
  await signUp(page)
  await addGoods()
  await holdForTheNext()
  await sellHeldBill()
  const bill = await page.getByRole('heading', { level: 1 }).last().innerText()
  await press('Print Receipt')
  await expect.poll(program.printed).toEqual([`Bill ${bill}`])
  // the next customer's first code needs no other key
  await sellOnAccount()

  await press('Home')
  await press(/Return$/)
  // who brings sugar back and no paper finds his bill by it
  await typeAt(page, 'Bill number, customer ya phone', sugar)
  await page.getByRole('heading', { name: `Exchange • #${bill}` }).waitFor()

  // an Enter so soon would be the scanner's second one
  await page.getByRole('button', { name: 'Home' }).first().click()
  await press('Sales List')
  await page.getByLabel('Bill number, customer ya phone').fill(bill)
  await page.getByRole('listitem').filter({ hasText: bill }).press('Enter')
  await page.getByText('A4', { exact: true }).click()
  await press('Print Receipt')
  await expect.poll(program.printed).toEqual([`Bill ${bill}`, `Bill_${bill}`])
  await press('Return Sale')
  await press(/^Return$/)
  await page.getByText('Bill returned: stock restored').waitFor()
  await page.keyboard.press('Escape')
  await page.getByLabel('Bill number, customer ya phone').fill('')
  const sales = page.getByRole('region', { name: 'Sales List' })
  await expect.poll(() => sales.innerText()).toMatch(/2 bills\s+Sale PKR 2,300 • Udhaar PKR 1,150/)
  await press('Products')
  const goods = (await page.getByRole('list', { name: 'Products' }).innerText()).replace(/\s+/g, ' ')
  expect(goods).toMatch(/Aata 10 kg .* 18 Pcs .*Cheeni .* 30 kg/)
})
