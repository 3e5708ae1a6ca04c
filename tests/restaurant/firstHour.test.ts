import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { focusIn, goTo, press, shows, typeAt, typeFrom } from '../onScreen.ts'
import { patience, signUp } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
let page: Page

const save = () => page.keyboard.press('Control+s')
const dialogsClose = () => page.getByRole('dialog').waitFor({ state: 'detached' })

async function fill(fields: Record<string, string>): Promise<void> {
  for (const [label, text] of Object.entries(fields))
    await page.getByLabel(label, { exact: true }).filter({ visible: true }).last().fill(text)
}

/** All keys at once, as no busy machine would send them one by one. */
const scan = (code: string) =>
  page.evaluate(
    (keys) => {
      for (const key of keys)
        document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    },
    [...code, 'Enter'],
  )

test('the first hour of a restaurant ends on the figures of a paper account', async () => {
  page = await program.start()
  await signUp(page, 'Dinaro', 'Pehle apna menu banayein')
  await goTo(page, 'Settings')
  for (const name of [/^Inventory/, /^Purchasing/]) await page.getByRole('switch', { name }).press('Space')

  // Ten kilos are there already; five more come, and a part of them is paid.
  await goTo(page, 'Inventory')
  await press(page, 'Stock item add')
  await focusIn(page, 'Naam (maslan Chicken)')
  await fill({ 'Naam (maslan Chicken)': 'Chicken', 'Abhi stock (kg)': '10', 'Rate per kg (Rs)': '600' })
  await save()
  await shows(page, '1 stock items', '10 kg')
  await press(page, 'Stock item add')
  await focusIn(page, 'Naam (maslan Chicken)')
  await fill({ 'Naam (maslan Chicken)': 'Oil' })
  await save()
  await shows(page, '2 stock items')
  await goTo(page, 'Purchasing')
  await press(page, 'Nayi purchase')
  await typeFrom(page, 'Supplier ka naam', 'Bashir')
  await press(page, 'Item add karein')
  await fill({ Qty: '6', Rate: '700', 'Kitna pay kiya (Rs)': '1000' })
  await save()
  await shows(page, 'Purchase voucher')
  await page.keyboard.press('Escape')
  await dialogsClose()
  await shows(page, 'Suppliers ka baqi Rs 3,200')
  // It was one kilo less.
  await page.getByRole('listitem').filter({ hasText: 'Bashir' }).press('Enter')
  await press(page, 'Edit')
  await focusIn(page, 'Supplier ka naam')
  await fill({ Qty: '5' })
  await save()
  await shows(page, 'Is mahine Rs 3,500', 'Suppliers ka baqi Rs 2,500')

  // A new dish takes half a kilo each; two are eaten.
  await goTo(page, 'Menu')
  await press(page, 'Naya item')
  await focusIn(page, 'Item ka naam')
  await scan('8961234500035')
  await fill({ 'Item ka naam': 'Karahi 4', 'Price (Rs)': '1000', 'Cost / lagat (Rs)': '350' })
  await press(page, 'Recipe item add')
  await fill({ 'Qty per item (maslan 0.2)': '0.5' })
  await save()
  await dialogsClose()
  expect(await seriousFaults(page)).toEqual([])
  await save()
  await shows(page, '1 items • 1 active')
  // A deal of one, and then of two: they cost what the dishes cost.
  await press(page, 'Naya item')
  await focusIn(page, 'Item ka naam')
  await page.getByText('Deal', { exact: true }).click()
  await press(page, 'Menu se item add')
  await page.getByRole('dialog').getByText('Karahi 4').click()
  await fill({ 'Item ka naam': 'Family 4', 'Deal price (Rs)': '1500' })
  await save()
  await shows(page, '2 items • 2 active')
  await page.getByText('Family 4', { exact: true }).click()
  await shows(page, 'Munafa: Rs 1,150')
  await press(page, 'Karahi 4: +')
  await shows(page, 'Munafa: Rs 800')
  await save()
  await shows(page, '2 items • 2 active')
  await goTo(page, 'POS / New Order')
  await typeFrom(page, 'Item ka naam ya barcode', '8961234500035')
  await page.keyboard.type('4')
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key)
  await typeFrom(page, 'Item ka naam ya barcode', '8964000999999')
  // Kamran wants it delivered, and goes; the next customer takes the same along
  await page.getByText('Delivery', { exact: true }).click()
  await press(page, 'Customer / address likhein')
  await fill({ Customer: 'Kamran', 'Phone *': '0300-0001234', 'Address *': 'Gali 5' })
  await save()
  await dialogsClose()
  await page.getByText('Takeaway', { exact: true }).click()
  await shows(page, 'Subtotal (2 items) Rs 2,000')
  await page.keyboard.press('F9')
  await goTo(page, 'Billing / Orders')
  await page.getByText(/^#1 • /).click()
  await shows(page, 'Takeaway • Rehmat Ali')
  // After the discount comes the guest's money, and what is too little gives way to the next amount.
  await typeAt(page, 'Discount (Rs)', '100')
  await typeFrom(page, 'Customer ne diye (Rs)', '200')
  await shows(page, 'Customer ki raqam total se kam hai')
  await page.keyboard.type('2500')
  await shows(page, 'Wapsi Rs 600')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog', { name: 'Bill #1' }).getByRole('button', { name: 'Print' }).click()
  await expect.poll(() => program.printed(), { timeout: patience }).toContain('Bill 1')
  await dialogsClose()

  await goTo(page, 'Reports')
  await shows(page, 'SALE Rs 1,900', 'NET PROFIT Rs 1,200', 'Cash Rs 1,900')
  await goTo(page, 'Inventory')
  await shows(page, '14 kg')
  await page.getByText('Chicken', { exact: true }).click()
  // An emptied field is no count of nothing.
  await fill({ 'Abhi stock (kg)': '' })
  await save()
  await shows(page, 'Abhi stock likhein')
  await press(page, 'Cancel')
  await dialogsClose()
  await press(page, 'Ginti (count) update')
  await fill({ 'Abhi kitna hai (kg)': '' })
  await save()
  await shows(page, 'Abhi kitna hai likhein', '14 kg')
})
