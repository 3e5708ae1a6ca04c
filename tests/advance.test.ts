/*
 * Plays one customer's account through the screens: payments in advance, a sale that uses them up,
 * a sale on udhaar, and goods brought back. The steps build on each other, since each balance and
 * bill number comes from those before it. Sugar sells at 145, and the amounts below follow from
 * that.
 */
import { expect, test } from 'vitest'
import { press, shows, typeAt, typeFrom, visibleText } from './onScreen.ts'
import { signUp } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()

test('who has paid a part in advance owes nothing for the rest, nor when he brings goods back', async () => {
  const page = await program.start()
  await signUp(page)
  await press(page, 'Products')
  await press(page, 'Add Product')
  const sugar = { 'Product Name': 'Cheeni', 'Purchase Rate': '130', 'Selling Rate': '145', 'Stock (Pcs)': '20' }
  for (const [label, value] of Object.entries(sugar)) await page.getByRole('textbox', { name: label }).fill(value)
  await page.keyboard.press('Control+s')
  // Waits for the saved product to appear before moving on, so the counter can find it later.
  await visibleText(page, 'Cheeni').waitFor()

  await press(page, 'Home')
  await press(page, 'Customers')
  await press(page, 'Add Customer')
  await typeFrom(page, 'Name', 'Haji Saleem', '0300-0001234')
  await page.keyboard.press('Control+s')
  await page.getByText('0300-0001234').waitFor()
  await typeAt(page, 'Naam ya phone', 'haji')
  // Nothing has been bought yet, so this 200 and the 45 entered below are both advance: 245
  // together.
  await press(page, 'Udhaar wasool')
  await typeFrom(page, 'Amount received', '200', '')
  await press(page, 'Rehne dein')
  await press(page, 'Len den')
  await press(page, 'Aur payment li')
  await typeFrom(page, 'Raqam', '45', '')
  await press(page, 'Rehne dein')

  await press(page, 'Home')
  await press(page, 'Counter')
  // of what nobody knows nothing is sold, and no more of the goods before it
  await typeFrom(page, 'Item ya barcode', 'chee', 'chee', '8964000999999', '1')
  // F9 is pressed twice in a sale: here to get to the payment, later to finish the bill.
  await page.keyboard.press('F9')
  // Two sugars cost 290, so 200 in cash is refused.
  await typeFrom(page, 'Cash Received', '200')
  await page.getByText('Raqam kam hai').waitFor()
  // Typing straight on must replace the refused amount; the field would otherwise read 200300.
  await page.keyboard.type('300')
  expect(await page.getByLabel('Cash Received').inputValue()).toBe('300')
  await page.getByLabel('Customer naam').fill('Haji Saleem')
  await visibleText(page, 'Advance: PKR 245').waitFor()
  // his advance pays what he leaves on his khata
  await page.keyboard.press('F3')
  await page.getByLabel('Paid now').fill('45')
  // Of 290 he pays 45 now. The remaining 245 is exactly his advance, so the customer list shows
  // him as clear.
  await page.keyboard.press('F9')
  await page.getByText('Bill ban gaya').waitFor()
  await press(page, 'Home')
  await press(page, 'Customers')
  await page.getByText('clear', { exact: true }).waitFor()

  // what he takes on udhaar later changes nothing of that
  await press(page, 'Home')
  await press(page, 'Counter')
  await typeFrom(page, 'Item ya barcode', 'chee')
  await page.keyboard.press('F9')
  await page.getByLabel('Customer naam').fill('Haji Saleem')
  await page.keyboard.press('F3')
  await page.getByLabel('Paid now').waitFor()
  // One more sugar goes on the khata with nothing paid, so he owes 145.
  await page.keyboard.press('F9')
  await page.getByText('Bill ban gaya').waitFor()

  await press(page, 'Home')
  await press(page, /Return$/)
  await typeAt(page, 'Bill number', '00001')
  await page.getByLabel('Wapas: Cheeni', { exact: true }).fill('1')
  await typeAt(page, 'Naya maal talash karein', 'chee')
  const taken = page.getByLabel('Naya: Cheeni', { exact: true })
  // Finding an item among the new goods puts it in with a quantity of 1.
  await expect.poll(() => taken.inputValue()).toBe('1')
  // A quantity of 0 takes the item out again once the field is left, so only the returned sugar
  // counts.
  await taken.fill('0')
  await page.keyboard.press('Tab')
  await taken.waitFor({ state: 'detached' })
  // The first bill still shows its own split, 45 paid and 245 through the khata. The sugar brought
  // back is worth 145, which goes to his khata and evens out what he owed.
  await shows(page, 'Customer ne pehle diye PKR 45 Khate mein diye PKR 245 Khate mein jama PKR 145')
  await press(page, 'Exchange mukammal karein')
  await page.getByText('Customer ke khate mein jama: PKR 145').waitFor()
  expect(await page.getByText(/Customer dega|Customer ke khate mein: /).count()).toBe(0)

  // goods that he has paid for leave him an advance, which pays for new ones
  await typeAt(page, 'Bill number', '00002')
  // The second bill was settled by that credit, so returning its sugar leaves him 145 in advance.
  await press(page, 'Sab wapas')
  await press(page, 'Exchange mukammal karein')
  await typeAt(page, 'Bill number', '00003')
  // One sugar of 145 less the 45 paid in cash leaves the 100 shown for the khata. The new sugar
  // also costs 145 and is covered by the advance, so nothing remains to be paid.
  await typeAt(page, 'Naya maal talash karein', 'chee')
  await shows(page, 'Khate mein diye PKR 100 Advance se PKR 145 Farq Barabar')
})
