import { test } from 'vitest'
import { signUp, type } from '../openProgram.ts'
import { shopPage } from '../shopTemplate/shopPage.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()

// On paper: 10 strips of Aramol at 30, sold at 50. Sadiq owes 1,000, and Madina gets 5,000. She brings a new medicine, a
// box of 10 strips for 400, and is paid 100 of it. Sadiq takes 2 strips of Aramol and one of the new at 60 on udhaar, and
// brings a strip of Aramol back. So he owes 1,110, she gets 5,300, and 110 were sold for 70.
test("a pharmacy's first hour, by keyboard from an empty shop, ends on the figures of its paper account", async () => {
  const page = await program.start()
  await signUp(page, 'Medical Store', 'Pehle apni dawaiyan')
  const { button, fillForm, goTo, shown, text, typeInto } = shopPage(page)
  await goTo('Dawaiyan / Stock')
  await button('Nayi dawai').press('Enter')
  const opening = { 'Batch #': 'a1', Expiry: '06/2099', Patte$: '10' }
  await fillForm({ 'Dawai ka naam': 'Aramol', 'Trade price': '3', 'Retail price': '5', ...opening })
  await text(/^Aramol$/).waitFor()
  await goTo('Customers / Udhaar')
  await button('Naya customer').press('Enter')
  await fillForm({ Naam: 'Sadiq', 'Pehle ka udhaar': '1000' })
  await text(/^Sadiq$/).waitFor()

  await goTo('Purchase')
  await button('Naya distributor').press('Enter')
  await fillForm({ Naam: 'Madina', 'Pichla dena': '5000' })
  await text('Pehle ka baqi: Rs. 5,000').waitFor()
  await page.getByPlaceholder('Naam likhein ya scan').press('End')
  await page.keyboard.type('Zincol')
  await button('Nayi dawai').press('Enter')
  await fillForm({ 'Retail price': '6' })
  await typeInto('Batch #', 'z1', '05/2099', '1', '', '400', '', '')
  await fillForm({ 'Abhi diya': '100' })
  await text('Bill save • 1 dawaiyan stock mein').waitFor()

  await page.keyboard.press('Alt+2')
  await typeInto('Naam, formula ya barcode', 'aramol')
  await shown().toMatch(/TOTAL Rs\. 50 /)
  await page.keyboard.type('+')
  await type(page, 'zincol')
  await shown().toMatch(/TOTAL Rs\. 160 /)
  await page.keyboard.press('F10')
  await typeInto('Customer ka naam ya phone', 'sadiq')
  await button('Sadiq').waitFor()
  await page.keyboard.press('F9')
  await shown().toMatch(/Bill # 0002/)

  await goTo('Returns')
  await button('Customer wapsi').press('Enter')
  await text('0001 • Sadiq').click()
  await page.getByRole('textbox', { name: /Aramol/ }).fill('1')
  await page.keyboard.press('Control+s')
  await text('Wapsi save • Rs. 50 khate se kam').waitFor()
  await goTo('Dashboard')
  await shown().toMatch(/KI SALE Rs\. 110 .*PROFIT Rs\. 40 .*\(LENA\) Rs\. 1,110 .*\(DENA\) Rs\. 5,300 /)
})
