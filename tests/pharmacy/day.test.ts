/*
 * Takes a pharmacy through a day on the screen: medicines come in from a workbook, are bought,
 * sold, returned and paid for, and the totals are compared with sums done by hand. One program
 * serves all three tests, and its data passes from step to step and from test to test, so the
 * order matters. The two later tests need the signed-up shop, and the last one also its stock of
 * Aramol and the customer Sadiq.
 */
import { strToU8, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { firstButton, focusIn, goTo, visibleText } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()

const barcode = '8961234500028'
const search = 'Naam, formula ya barcode'

const press = (key: string) => program.page.keyboard.press(key)

/**
 * Runs of white space become one space, so that a pattern can reach across lines and table cells.
 * It polls, as figures may still be changing.
 */
const pageShows = (pattern: RegExp) =>
  expect.poll(async () => (await program.page.locator('body').innerText()).replace(/\s+/g, ' ')).toMatch(pattern)

async function typeInto(label: string, ...texts: string[]): Promise<void> {
  await focusIn(program.page, label)
  await type(program.page, ...texts)
}

/** As a spreadsheet program writes it: a date is the number of its day, in a cell with a date format. */
async function importWorkbook(from: string, rows: (string | number | Date)[][]): Promise<void> {
  // Spreadsheets give 1 January 1970 the day number 25,569. 15 January 2020 is 18,276 days later,
  // so its cell holds 43,845. `s="1"` points to the second format in the styles, number 14, a
  // built-in date format. Text goes in as it is, so it must not hold markup characters.
  const cell = (value: string | number | Date) => {
    if (value instanceof Date) return `<c s="1"><v>${value.getTime() / 86_400_000 + 25_569}</v></c>`
    return typeof value === 'number' ? `<c><v>${value}</v></c>` : `<c t="inlineStr"><is><t>${value}</t></is></c>`
  }
  const sheet = rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('')
  const files = {
    'xl/worksheets/sheet1.xml': strToU8(`<worksheet><sheetData>${sheet}</sheetData></worksheet>`),
    'xl/styles.xml': strToU8('<styleSheet><cellXfs><xf numFmtId="0"/><xf numFmtId="14"/></cellXfs></styleSheet>'),
  }
  // The wait starts before the click; started after it, it could miss the event.
  const chooser = program.page.waitForEvent('filechooser')
  await firstButton(program.page, from).click()
  await (await chooser).setFiles({
    name: 'list.xlsx',
    mimeType: 'application/zip',
    buffer: Buffer.from(zipSync(files)),
  })
}

async function importMedicines(): Promise<void> {
  await goTo(program.page, 'Dawaiyan / Stock')
  await importWorkbook('Import (Excel)', [
    ['Name', 'Formula', 'Goli', 'Dabba', 'Trade Rate', 'Retail Rate'],
    ['Aramol', 'Paracetamol', 10, 10, 3, 5],
    ['Syrup Khansil', 'Dextromethorphan', '', 12, 80, 100],
  ])
  await visibleText(program.page, '2 nayi dawaiyan mili').waitFor()
  await firstButton(program.page, /^Import$/).click()
  await firstButton(program.page, /^Edit$/).click()
  // `sell` types this barcode and expects the batches of Aramol, so the first Edit button has to
  // be the one of Aramol.
  await program.page.getByLabel('Barcode (optional)').fill(barcode)
  await press('Control+s')
  await program.page.getByRole('dialog').waitFor({ state: 'detached' })
}

/** 400 + 960 + 720 = 2,080, of which 500 are paid. With the bonus A1 has 200 tablets and B2 has 300. */
async function buy(): Promise<void> {
  await goTo(program.page, 'Purchase')
  await firstButton(program.page, 'Naya distributor').click()
  await typeInto('Naam', 'Madina')
  await press('Control+s')
  await visibleText(program.page, 'Payment terms: 30 din').waitFor()
  // Name and batch differ in case from what the later steps look for, Aramol and A1. The syrup has
  // long expired, which gives `settle` something to claim.
  await importWorkbook('Excel se', [
    ['Item', 'Batch', 'Expiry', 'Qty', 'Bonus', 'Retail Rate', 'Trade Rate'],
    ['ARAMOL', 'a1', new Date('2098-03-31'), 1, 1, 5, 400],
    ['Syrup Khansil', 'old', new Date('2020-01-15'), 1, 0, 100, 960],
  ])
  await visibleText(program.page, '2 lines add hui').waitFor()
  await program.page.getByPlaceholder('Naam likhein ya scan').focus()
  await type(program.page, 'aram')
  // Two boxes at 400 less 10% are 720. The bonus box costs nothing but counts as stock: 3 boxes of
  // 10 strips of 10 tablets are 300.
  await typeInto('Batch #', 'b2', '06/99', '2', '1', '400', '10', '5')
  await program.page.getByLabel('Abhi diya').fill('500')
  // 2,080 less the 500 paid now.
  await pageShows(/Khate mein Rs\. 1,580/)
  await press('Control+s')
  await visibleText(program.page, 'Bill save • 3 dawaiyan stock mein').waitFor()
}

/** 25 strips are scanned and held while 3 loose tablets are sold; then they go at 10% off: 1,125. */
async function sell(): Promise<void> {
  await press('Alt+2')
  await typeInto(search, barcode)
  await visibleText(program.page, 'Batch A1 • Exp 03/98').waitFor()
  await press('Alt+Q')
  // 25 strips are 250 tablets. A1 expires first but has 200, so the bill reaches into B2.
  await typeInto('Tadaad (patta)', '25')
  await visibleText(program.page, 'Batch A1+B2').waitFor()
  expect(await seriousFaults(program.page)).toEqual([])
  await focusIn(program.page, search)
  await press('F6')
  await firstButton(program.page, /^Ruke hue bills \(1\)/).waitFor()
  await typeInto(search, 'parac')
  await visibleText(program.page, 'Batch A1').waitFor()
  await press('Alt+Q')
  await typeInto('Tadaad (patta)', '3')
  await focusIn(program.page, search)
  // The same 3 counts first as boxes, 3 x 100 x 5 = 1,500, and then as tablets, 3 x 5 = 15. The
  // space after 15 keeps the pattern from matching the 150 of three strips.
  for (const shown of [/TOTAL Rs\. 1,500/, /TOTAL Rs\. 15 /]) {
    await press('Alt+U')
    await pageShows(shown)
  }
  await press('F9')
  await press('F9')
  await expect.poll(program.printed).toEqual(['0001'])
  await focusIn(program.page, search)
  await press('F7')
  await program.page.locator(':focus').getByText('1 dawai').first().waitFor()
  await press('Enter')
  // The three loose tablets have left 197 in A1, so the 250 are now shared as 197 from A1 and 53
  // from B2. The return in `settle` rests on this split.
  await visibleText(program.page, 'Batch A1+B2').waitFor()
  await press('F8')
  await typeInto('Kitne %', '10')
  await focusIn(program.page, search)
  await press('F10')
  await focusIn(program.page, 'Customer ka naam ya phone')
  await program.page.keyboard.type('Sadiq')
  await firstButton(program.page, /^Naya/).press('Enter')
  await program.page.getByRole('dialog').waitFor({ state: 'detached' })
  await press('F9')
  await expect.poll(program.printed).toEqual(['0001', '0002'])
}

/** Six strips come back for 300 less 10%: 53 tablets to B2 and 7 to A1. The syrup is claimed for 960, and 400 are paid. */
async function settle(): Promise<void> {
  await goTo(program.page, 'Returns')
  await firstButton(program.page, 'Customer wapsi').click()
  await visibleText(program.page, '0002 • Sadiq').click()
  // 6 strips of 10 tablets at 5 are 300, and the bill's 10% comes off: 270.
  await program.page.getByRole('textbox', { name: /Aramol/ }).fill('6')
  await press('Control+s')
  await visibleText(program.page, 'Wapsi save • Rs. 270 khate se kam').waitFor()
  await goTo(program.page, 'Expiry')
  // Just the syrup has expired, hence the 1 on the next button.
  await firstButton(program.page, 'Sab select').click()
  await firstButton(program.page, '1 wapas karein').click()
  await firstButton(program.page, 'Haan, wapas').click()
  await visibleText(program.page, 'Return bill ban gaye').waitFor()
  await goTo(program.page, 'Distributors')
  await visibleText(program.page, 'Terms 30 din').click()
  await firstButton(program.page, 'Payment dein').click()
  await program.page.getByLabel('Raqam').fill('400')
  // A double click must save one payment. `checkFigures` would notice a second: 1,580 - 960 - 400
  // leaves the 220 it expects.
  await firstButton(program.page, 'Save payment').dblclick()
  await visibleText(program.page, 'Payment • Cash').waitFor()
}

/** 1,140 were sold and 270 came back. A tablet costs 4: 253 were sold, and 60 of them came back. */
async function checkFigures(): Promise<void> {
  await goTo(program.page, 'Dashboard')
  await program.page.getByText('Sab', { exact: true }).click()
  // Sale: 1,125 + 15 - 270 = 870. Profit: 870 less 193 tablets at 4, which is 98. Sadiq owes 1,125
  // - 270 = 855.
  await pageShows(/KI SALE Rs\. 870 .*PROFIT Rs\. 98 .*\(LENA\) Rs\. 855 .*\(DENA\) Rs\. 220 /)
  await goTo(program.page, 'Dawaiyan / Stock')
  // A1 was sold out and has the 7 returned tablets. B2 gave 53 and got 53 back, so its 300 make
  // three full boxes.
  await pageShows(/Khansil .*Khatam.* A1 Exp 03\/2098 • Madina 7 goli .*B2 Exp 06\/2099 • Madina 3 dabba /)
  // The panel beside the list follows the search.
  await program.page.getByPlaceholder('Dawai, formula, company ya barcode').fill('khansil')
  await pageShows(/Kul stock Khatam/)
}

/** One of the seven tablets in A1 is missing. */
async function countBatch(): Promise<void> {
  await program.page.getByPlaceholder('Dawai, formula, company ya barcode').fill('aram')
  await firstButton(program.page, 'Stock theek').click()
  await program.page.getByLabel('Asal mein kitni goli').fill('6')
  await press('Control+s')
  // 6 in A1 and 300 in B2.
  await pageShows(/= 306 goli .*A1 .* 6 goli .*B2 .* 3 dabba /)
}

test("a pharmacy's day ends on the figures worked out by hand, also after a restart", async () => {
  await program.start()
  await signUp(program.page, 'Medical Store', 'Pehle apni dawaiyan')
  // One after the other, since each step works on what the one before it has left.
  for (const step of [importMedicines, buy, sell, settle, checkFigures]) await step()
  await program.start()
  await checkFigures()
  // This changes the stock, so it comes after the last `checkFigures`, which expects 7 tablets in
  // A1.
  await countBatch()
})

test('a medicine that the counter does not know is entered there, with its batch, and stands on the bill', async () => {
  const { page } = program
  await press('Alt+2')
  await typeInto(search, '8964000999999')
  await firstButton(page, 'Nayi dawai').click()
  // The code that found nothing is carried over into the form.
  expect(await page.getByLabel('Barcode (optional)').inputValue()).toBe('8964000999999')
  const typed = { 'Dawai ka naam': 'Zincol', 'Trade price': '4', 'Retail price': '6', 'Batch #': 'Z1' }
  for (const [label, text] of Object.entries(typed)) await page.getByLabel(label).fill(text)
  // By default a label also matches as part of a longer one; `exact` rules that out.
  await page.getByLabel('Patte', { exact: true }).fill('5')
  await press('Control+s')
  // The new medicine goes on the bill as one strip: 10 tablets at 6.
  await pageShows(/Zincol Batch Z1 .* TOTAL Rs\. 60 /)
  // Leaves an empty bill for the next test.
  await press('Delete')
  await visibleText(page, 'Bill khali hai').waitFor()
})

test('on a phone the big button pays in the way that was chosen', async () => {
  const { page } = program
  await page.setViewportSize({ width: 390, height: 844 })
  await press('Alt+2')
  await page.getByPlaceholder(search).fill('aram')
  await press('Enter')
  await firstButton(page, 'Customer').click()
  await typeInto('Customer ka naam ya phone', 'Sadiq')
  await page.getByRole('main').getByText('Udhaar', { exact: true }).first().click()
  // One strip of Aramol, 10 x 5. The button names the chosen way of paying along with the sum.
  await firstButton(page, 'Udhaar Rs. 50').click()
  await pageShows(/Tareeqa Udhaar/)
})
