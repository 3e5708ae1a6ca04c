import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { enterParty, openTile } from '../mainShell.ts'
import { focusIn, pageText, press, typeFrom } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
let page: Page

const save = () => page.keyboard.press('Control+s')
const shows = (name: string, text: string | RegExp) => expect.poll(() => pageText(page, name)).toMatch(text)

const open = (tile: string | RegExp) => openTile(page, tile)

async function enterOldDebts(): Promise<void> {
  await open('Parties')
  await enterParty(page, 'Customer', 'Bushra', '3000')
  await enterParty(page, 'Supplier', 'Noor Traders', '20000')
}

/** Enter alone leads through the whole form, and chooses nothing on its way. */
async function enterOwnStock(): Promise<void> {
  await open(/Naya Article/)
  await typeFrom(page, 'Article naam', 'Kurta', '', '', '600', '1000', '2')
  await typeFrom(page, 'Kam stock alert', ...Array(9).fill(''))
  await typeFrom(page, 'Qty S', '', '', '', '')
  await page.getByText('4 items ban gaye').waitFor()
}

async function buyShalwars(): Promise<void> {
  await open(/Naya Article/)
  await typeFrom(page, 'Article naam', 'Shalwar', '', '', '400', '700', '0')
  await save()
  await page.getByLabel('Article naam').waitFor({ state: 'detached' })
  await open(/Purchase$/)
  await focusIn(page, 'Supplier')
  await page.keyboard.type('Noor')
  await press(page, 'Article (size / color)')
  await typeFrom(page, 'Article ka naam', 'Shalwar')
  await typeFrom(page, 'Sab khano mein', '', '3', '3', '4')
  await save()
  await page.getByLabel('Abhi kitne diye').fill('1000')
  await save()
  await press(page, 'Cancel')
}

async function sellOnUdhaar(): Promise<void> {
  await press(page, 'Counter')
  await typeFrom(page, 'Item ya barcode', 'kurta')
  await page.getByText('Size chunein').waitFor()
  for (const key of ['ArrowRight', 'Enter']) await page.keyboard.press(key)
  await shows('Counter (POS)', '1 items • qty 1')
  await page.keyboard.type('+')
  await type(page, 'shalwar')
  await page.getByText('Size chunein').waitFor()
  await type(page, '')
  await shows('Counter (POS)', '2 items • qty 3')
  await page.keyboard.press('F9')
  await page.getByLabel('Cash Received').waitFor()
  await page.keyboard.press('F3')
  await focusIn(page, 'Customer Name')
  await page.keyboard.type('Bushra')
  await page.keyboard.press('F9')
  await page.getByText('Bushra ke khate mein').waitFor()
  await press(page, 'Return Sale')
  await page.getByRole('dialog').getByText('udhaar bhi kam ho jayega').waitFor()
  await page.keyboard.press('Escape')
  await press(page, 'New Sale')
  await open(/Exchange(?! aaj)/)
  await page.getByRole('listitem').filter({ hasText: 'Bushra' }).press('Enter')
  await page.getByLabel('Wapas: Kurta - M', { exact: true }).fill('1')
  await save()
  await page.getByText('Exchange ho gaya').waitFor()
}

// On paper: 8 kurtas at 600, sold at 1,000. Bushra owes 3,000, and Noor Traders get 20,000. They bring 10 shalwars at 400,
// which are new, for 700, and are paid 1,000. Bushra takes 2 kurtas and a shalwar on udhaar, and brings a kurta back. So 7
// kurtas and 9 shalwars are left, worth 7,800; she owes 4,700 and they get 23,000. 700 are earned.
test("a garment shop's first hour, by keyboard, ends on the figures of its paper account", async () => {
  page = await program.start()
  await signUp(page, 'Garments')
  await enterOldDebts()
  await enterOwnStock()
  await buyShalwars()
  await sellOnUdhaar()

  await open('Parties')
  await shows('Parties', 'Lena hai PKR 4,700 Dena hai PKR 23,000')
  await open(/Garments Reports/)
  await shows('Garments Reports', /Sale PKR 1,700 Munafa PKR 700 .*\(khareed\): PKR 7,800/)
  // no colour, size or piece that nobody chose
  await open('Articles')
  await shows('Articles (Size / Color)', /Kurta .*S M L XL - 2 1 2 2 .*Shalwar .*S M L XL - 2 3 4 0/)
  await open('Menu')
  await press(page, /Daily Closing/)
  await page.getByLabel('Subah galle mein').fill('5000')
  await page.getByLabel('Galla gin kar').fill('4000')
  await page.getByText('Hisaab barabar hai').waitFor()
})
