import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openTile } from './mainShell.ts'
import { pageText, press, typeFrom } from './onScreen.ts'
import { signUp, type } from './openProgram.ts'
import { testProgram } from './testProgram.ts'

const program = testProgram()
const teaBarcode = '8964000000011'
const priceList = [
  'Product Name,Category,Barcode,Cost,Sale Price,Qty,Expiry,Rack',
  `Chai Patti,Chai,${teaBarcode},400 Rs,"500/-",10 pcs,`,
  'Cheeni,Kiryana,8964000000028,90,100,4,31/01/2020',
  'Namak,Kiryana,,20,,5,',
  'Purana Sabun,Kiryana,,20,30,5,,A1',
  'Total,,,,630,24,',
].join('\r\n')
let page: Page

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const dialogClosed = () => page.getByRole('dialog').waitFor({ state: 'detached' })
const shows = (name: string, text: string) => expect.poll(() => pageText(page, name)).toContain(text)

const open = (tile: string | RegExp) => openTile(page, tile)

async function chooseFile(name: string, content: string | Buffer): Promise<void> {
  const chooser = page.waitForEvent('filechooser')
  await press(page, /^File chunein/)
  await (await chooser).setFiles({ name, mimeType: '', buffer: Buffer.from(content) })
}

async function importPriceList(): Promise<void> {
  await open('Excel Import')
  await chooseFile('rates.xlsx', 'no workbook')
  await page.getByText('File nahi parh saka: ye file kharab hai').waitFor()
  await chooseFile('rates.csv', priceList)
  await page.getByText('Row 4: rate nahi').waitFor()
  await page.getByText('ye nahi liya jata: Rack, total (row 6)').waitFor()
  await page.getByLabel('Row 5 import karein').press('Space')
  await press(page, 'Import (2)')
  await page.getByText('2 naye, 0 update, 2 chhor diye').waitFor()
}

/** 20 packets at 410 come to 8,200, of which 1,200 are paid. */
async function buy(): Promise<void> {
  await open(/Purchase Bill\b/)
  await press(page, 'Item add karein')
  // an Enter too many takes no item
  await typeFrom(page, 'Naam ya barcode', '', 'chai')
  await typeFrom(page, 'Qty (Pcs)', '20', '410')
  await page.getByLabel('Abhi kitne diye').fill('1200')
  await page.keyboard.press('Control+s')
  await page.getByText('Baqi (udhaar) ke liye supplier chunein.').waitFor()
  await press(page, 'Naya supplier')
  await typeFrom(page, 'Name', 'Noor Traders', '')
  await page
    .locator(':focus')
    .and(page.getByRole('combobox', { name: 'Supplier' }))
    .waitFor()
  await button(/^Save • PKR 8,200/).dblclick()
  await page.getByLabel('Abhi kitne diye').waitFor({ state: 'detached' })
}

/** 3,000 are paid; 5 packets go back for 2,050, of which 50 come as cash. */
async function settleWithSupplier(): Promise<void> {
  await open('Parties')
  await page.getByRole('listitem').filter({ hasText: 'Noor Traders' }).press('Enter')
  await press(page, 'Payment dein')
  await typeFrom(page, 'Raqam', '3000', '')
  await dialogClosed()
  await press(page, 'Maal wapas')
  await press(page, 'Item add karein')
  await typeFrom(page, 'Naam ya barcode', 'chai')
  await typeFrom(page, 'Qty (Pcs)', '31')
  await page.keyboard.press('Control+s')
  await page.getByText('Chai Patti: stock sirf 30 hai.').waitFor()
  await page.getByLabel('Qty (Pcs)').fill('5')
  await page.getByLabel('Cash wapas mila').fill('50')
  await page.keyboard.press('Control+s')
  await shows('Noor Traders', 'PKR 2,000.00 Kul khareed PKR 6,150 • Diye PKR 4,150')
}

/** Two of 25 packets are missing, and the sugar has expired. */
async function checkShelves(): Promise<void> {
  await open(/Stock Ginti/)
  await typeFrom(page, 'naam ya barcode', 'patti')
  await typeFrom(page, 'Gina: Chai Patti', '21')
  await page.getByLabel('naam ya barcode').fill('')
  // two more lie on another shelf
  await type(page, teaBarcode, teaBarcode, '8964000999999')
  await page.getByLabel('naam ya barcode').fill('')
  await shows('Stock Ginti', '1 items badlenge • zyada PKR 0 • kam PKR 820')
  await press(page, 'Stock theek karein')
  await press(page, 'Haan')
  await shows('Stock Ginti', 'App mein 23 Pcs')
  await open(/Expiry/)
  await page.getByRole('listitem').filter({ hasText: '2020-01-31' }).press('Enter')
  await press(page, 'Stock hatayein')
  await press(page, 'Hatayein')
  await shows('Expiry', 'Stock 0 Pcs')
}

async function changeRates(): Promise<void> {
  await open('Rate Badlein')
  await press(page, '+10%')
  await press(page, '2 products ki rate badlein')
  await press(page, 'Haan, badlein')
  await page.getByText('2 products ki rate badal di').waitFor()
  await press(page, 'Menu')
  await press(page, /Bulk Edit/)
  await page.getByLabel('Sale: Chai Patti', { exact: true }).press('ArrowDown')
  await page.keyboard.type('120')
  await page.keyboard.press('Control+s')
  await page.getByText('1 products save ho gaye').waitFor()
}

async function importOwnExport(): Promise<void> {
  const download = page.waitForEvent('download')
  await press(page, 'Excel download')
  const workbook = readFileSync(await (await download).path())
  await open('Excel Import')
  await chooseFile('products.xlsx', workbook)
  await press(page, 'Import (2)')
  await page.getByText('0 naye, 2 update').waitFor()
}

/** Two packets at 550 are over the limit of 1,000, until 300 are paid at once. */
async function runIntoLimit(): Promise<void> {
  await open(/Udhaar Yaad/)
  await page.getByRole('region', { name: 'Udhaar Reminder & Limit' }).getByRole('button', { name: 'Settings' }).click()
  await typeFrom(page, 'Har customer ki udhaar limit', '1000')
  await page.keyboard.press('Space')
  await page.keyboard.press('Control+s')
  await dialogClosed()
  await press(page, 'Counter')
  await typeFrom(page, 'Item ya barcode', teaBarcode, teaBarcode)
  await page.keyboard.press('F9')
  await page.getByLabel('Cash Received').waitFor()
  await page.keyboard.press('F3')
  await page.getByLabel('Customer Name').fill('Haji Saleem')
  await page.keyboard.press('F9')
  await page.getByText('Is bill ke baad 1100 ho jayega. Bill nahi ban sakta (limit).').waitFor()
  await page.getByLabel('Paid now').fill('300')
  await page.keyboard.press('F9')
  await press(page, 'New Sale')
}

async function checkBooks(): Promise<void> {
  await press(page, 'Products')
  await expect.poll(() => pageText(page, 'Products')).toMatch(/Chai Patti .*21 Pcs.*550 .*Cheeni .*120/)
  await shows('Products', 'Stock: khareed PKR 8,610 • sale PKR 11,550')
  await open('Parties')
  await shows('Parties', 'Lena hai PKR 800 Dena hai PKR 2,000')
  await open('Purchase Bills')
  await press(page, 'All Time')
  await shows('Purchase Bills', 'Khareed PKR 6,150 Diye PKR 4,150 Baqi PKR 2,000')
  await open(/Store Reports/)
  await press(page, 'Supplier')
  await press(page, 'All Time')
  await shows('Store Reports', '6,150 4,150 2,000')
  await open(/Closing/)
  await shows('Day Closing', 'Sale (1 bill) PKR 1,100 Munafa PKR 280')
  // 5,000 + 300 from the customer - 1,200 - 3,000 + 50
  await page.getByLabel('Subah galle mein').fill('5000')
  await page.getByLabel('Galla gin kar').fill('1150')
  await page.getByText('Hisaab barabar hai').waitFor()
}

test('buying, counting, new rates and a limit end on the books worked out by hand, also after a restart', async () => {
  page = await program.start()
  await signUp(page)
  await importPriceList()
  await buy()
  await settleWithSupplier()
  await checkShelves()
  await changeRates()
  await importOwnExport()
  await runIntoLimit()
  await checkBooks()

  page = await program.start()
  await checkBooks()
})
