import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { focusIn, goTo, press, shows, typeFrom } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
let page: Page

const dialogsClose = () => page.getByRole('dialog').waitFor({ state: 'detached' })

/** Opens a form with this button, and fills it in from its first field to its save. */
async function enter(button: string | RegExp, field: string, ...texts: string[]): Promise<void> {
  await press(page, button)
  await typeFrom(page, field, ...texts)
  await dialogsClose()
}

async function enterOldDebts(): Promise<void> {
  await goTo(page, 'Customers')
  await enter('Naya customer', 'Naam / shop', 'Madina Sweets', '', '', '4000', '', '')
  await enter('Naya customer', 'Naam / shop', 'City School', '', '', '-500', '', '')
}

async function stockRolls(): Promise<void> {
  await goTo(page, 'Material Stock')
  await enter('Naya roll', 'Naam', 'Star Flex', '10', '150', '')
  await enter('Naya roll', 'Naam', 'Vinyl', '4', '', '')
  // opened for no material, the cursor stands on the first
  await enter(/^Naya maal/, 'Material', 'Vinyl', '100', '12000', '')
  await goTo(page, 'Rate List')
  // name, category, way of counting, rate, cost, material and whether it is in use
  await enter('Naya rate', 'Kaam / material', 'Panaflex', '', '', '65', '40', 'Star', '')
}

async function takeOrder(): Promise<void> {
  await press(page, /^Naya Order/)
  await page.locator(':focus', { hasText: 'Customer chunein' }).press('Enter')
  await typeFrom(page, 'Customer ka naam ya phone', 'madina')
  await dialogsClose()
  await page.keyboard.press('F2')
  await typeFrom(page, 'Kaam / material dhoondein', 'panaflex')
  await typeFrom(page, 'Lambai', '10', '3', '', '2')
  await shows(page, 'Pichla baqi Rs. 4,000', 'Total Rs. 3,900')
  await page.keyboard.press('Control+s')
  await shows(page, 'INV-0001', 'Baqi Rs. 3,900')
  await press(page, 'Edit')
  const quantity = page.getByLabel('Tadaad')
  await quantity.press('Control+a')
  await type(page, '1')
  const rate = page.getByLabel('Rate', { exact: true })
  await rate.fill('65')
  await page.keyboard.press('Control+s')
  await shows(page, 'Order update ho gaya', 'Baqi Rs. 1,950')
}

/** For a customer whose khata has an advance, which pays a part. */
async function takeOrderPaidInAdvance(): Promise<void> {
  await press(page, /^Naya Order/)
  await page.locator(':focus', { hasText: 'Customer chunein' }).press('Enter')
  await typeFrom(page, 'Customer ka naam ya phone', 'city')
  await dialogsClose()
  await page.keyboard.press('F2')
  await typeFrom(page, 'Kaam / material dhoondein', 'panaflex')
  await typeFrom(page, 'Lambai', '10', '1')
  await shows(page, 'Total Rs. 650', 'Advance se − Rs. 500', 'Baqi Rs. 150')
  await page.getByLabel('Advance (abhi liya)').fill('150')
  await page.keyboard.press('Control+s')
  await shows(page, 'INV-0002', 'Wusool / advance Rs. 650', 'Baqi Rs. 0')
  await press(page, 'Edit')
  await page.getByLabel('Discount').fill('50')
  await page.keyboard.press('Control+s')
  await shows(page, 'Order update ho gaya', 'Total Rs. 600')
}

// On paper: 150 ft of flex, 10 ft wide. Madina Sweets owe 4,000, and City School have paid 500 too much. 100 ft of vinyl
// come, which is new. Madina Sweets order two banners of 30 sq ft at 65 on udhaar, and then want only one. They pay 3,000.
// City School order one of 10 sq ft: 500 of its 650 are paid, 150 come in, and then they get 50 off. So 146 ft of flex are
// left, Madina Sweets owe 2,950, City School have 50 left, and 2,550 were billed for work that cost 1,600.
test("a print shop's first hour, by keyboard, ends on the figures of its paper account", async () => {
  page = await program.start()
  await signUp(page, 'Inkvora', 'Khush aamdeed!')
  await enterOldDebts()
  await stockRolls()
  await takeOrder()
  await takeOrderPaidInAdvance()
  await goTo(page, 'Payments')
  await press(page, 'Payment lein')
  await typeFrom(page, 'Customer ka naam ya phone', 'madina')
  await focusIn(page, 'Raqam')
  await page.keyboard.type('3000')
  await press(page, 'Sirf save')
  await dialogsClose()

  await press(page, 'Aaj')
  await shows(page, 'Rs. 3,150 Cash Rs. 0 JazzCash', '2 payments • Rs. 3,150')
  await goTo(page, 'Customers')
  await shows(page, 'City School 1 100 150 -50', 'Madina Sweets 1 5,950 3,000 2,950')
  await goTo(page, 'Material Stock')
  await shows(page, 'Star Flex 146 ft / 150 ft', 'Vinyl 100 ft / 100 ft')
  await goTo(page, 'Reports')
  await press(page, 'Aaj')
  await shows(page, 'ka kaam Rs. 2,550', 'Wusool Rs. 3,150', 'Kharcha Rs. 0', 'Munafa (andaza) Rs. 950')
})
