import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openTile } from '../mainShell.ts'
import { pageText, press, typeFrom, visibleText } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
let page: Page

const see = (text: string) => visibleText(page, text).waitFor()
const isAccessible = async () => expect(await seriousFaults(page)).toEqual([])

const open = (tile: string | RegExp) => openTile(page, tile)

const shows = (title: string, text: string) => expect.poll(() => pageText(page, title)).toContain(text)

/** Three sizes in two colours, two pieces of each, at 600 and 1,000. */
async function makeArticle(): Promise<void> {
  await open(/Naya Article/)
  // name, category and its chips, purchase and sale rate, pieces
  await typeFrom(page, 'Article naam', 'Kurta K-102', '', '', '600', '1000', '2')
  await page.getByRole('button', { name: 'XL', exact: true }).press('Space')
  await page.getByLabel('Color', { exact: true }).focus()
  await type(page, 'black', 'White')
  await see('6 items banenge (3 size × 2 color)')
  await isAccessible()
  await page.keyboard.press('Control+s')
  await page.keyboard.press('Control+s')
  await see('6 items ban gaye')
}

/** Three more of each on the supplier's khata, then two black S by a purchase bill that is paid. */
async function stockIt(): Promise<void> {
  await open('Articles')
  await press(page, 'Stock in')
  await typeFrom(page, 'Sab khano mein', '3')
  await page.getByLabel('Supplier (optional)').fill('Noor Traders')
  await isAccessible()
  await press(page, 'Stock add karein • 18 pcs')
  await shows('Kurta K-102', '30 pcs')
  await isAccessible()
  await open(/Purchase$/)
  await press(page, 'Article (size / color)')
  await typeFrom(page, 'Article ka naam', 'kurta')
  await typeFrom(page, 'Sab khano mein', '', '2')
  await press(page, 'Bill mein daalein • 2 pcs')
  await press(page, 'Poore diye')
  await press(page, /^Save • PKR 1,200/)
  await press(page, 'Cancel')
}

async function makeOffer(): Promise<void> {
  await open(/Sale \/ Offer/)
  await press(page, 'Naya offer')
  await typeFrom(page, 'Naam (misal', 'Eid Sale', '')
  await page.keyboard.press('Control+s')
  await see('Offer ki value likhein')
  await page.getByLabel('Discount %').fill('10')
  await isAccessible()
  await press(page, 'Offer save karein')
  await see('Chalu • 0 bill')
}

async function addKurta(tile: RegExp): Promise<void> {
  await typeFrom(page, 'Item ya barcode', 'kurta')
  await press(page, tile)
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

async function confirmSale(total: string): Promise<void> {
  await press(page, new RegExp(`^Confirm Sale • PKR ${total}`))
  await press(page, 'New Sale')
}

/** Two black M with ten percent off: 1,800. */
async function sellWithOffer(): Promise<void> {
  await open('Counter')
  await addKurta(/^M Black/)
  await addKurta(/^M Black/)
  await page.keyboard.press('F9')
  await confirmSale('1,800')
}

/** One comes back at the 900 that it cost. Gives the code of the credit note. */
async function exchange(): Promise<string> {
  await open(/Exchange(?! aaj)/)
  const bill = page.getByRole('listitem').filter({ hasText: 'Walk-in Customer' })
  const [number] = (await bill.innerText()).match(/\S+-\d+/)!
  await bill.press('Enter')
  await page.getByLabel('Wapas: Kurta K-102 - Black - M', { exact: true }).fill('1')
  await isAccessible()
  await page.keyboard.press('Control+s')
  const line = await page.getByText(/^Credit Note: CN-\d{6} • PKR 900$/).innerText()
  // he comes once more, with his first paper
  await page.getByLabel('Bill number').fill(number)
  await type(page, '')
  await see('Kya wapas aa raha hai?')
  return line.match(/CN-\d+/)![0]
}

/** A white L for 1,000, which the offer makes 900: the note pays it. */
async function spend(code: string): Promise<void> {
  await open('Counter')
  await addKurta(/^L White/)
  await page.keyboard.press('F9')
  await press(page, 'Credit Note lagayein')
  await page.getByLabel('Credit note ka code').fill(code)
  await page.getByRole('dialog').getByRole('button', { name: 'Lagayein' }).press('Enter')
  await see(`Credit Note ${code}: -`)
  await confirmSale('900')
}

async function checkBooks(): Promise<void> {
  await open('Articles')
  await shows('Kurta K-102', 'S M L Black 7 4 5 White 5 5 4')
  await press(page, 'History')
  // in: 12 + 18 + 2 and the 2 of the returned bill; out: 2 + 1 + 1
  await shows('History • Kurta K-102', 'Aaya (pcs) 34 Gaya (pcs) 4 Abhi stock 30')
  await open(/Sale \/ Offer/)
  await see('Chalu • 2 bill • PKR 200 discount')
  await open(/Credit Note/)
  await shows('Credit Notes / Voucher', 'kul PKR 900 Istemal')
  await open('Suppliers')
  await shows('Suppliers', '10,800')
  await open('Menu')
  await press(page, /Daily Closing/)
  // 1,800 taken, 1,200 paid for the purchase bill
  await expect.poll(() => page.locator('body').innerText()).toMatch(/Galle mein hona chahiye\s+PKR\s+600\b/)
  await open(/Garments Reports/)
  await press(page, 'All Time')
  await shows('Garments Reports', 'Sale PKR 1,800 Munafa PKR 600 Bike 2 pcs Stock ki qeemat (khareed): PKR 18,000')
  await shows('Garments Reports', 'M Bika: 1 pcs • PKR 900 Munafa PKR 300')
  await isAccessible()
}

test('a garment shop stocks an article, sells it on offer, exchanges it and takes the credit note', async () => {
  page = await program.start()
  await signUp(page, 'Garments')
  await makeArticle()
  await stockIt()
  await makeOffer()
  await sellWithOffer()
  await spend(await exchange())
  await checkBooks()
  page = await program.start()
  await checkBooks()
})
