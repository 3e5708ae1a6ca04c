import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { focusIn, goTo, lastButton, visibleText } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
let page: Page

const field = (label: string | RegExp) => page.getByLabel(label).filter({ visible: true }).last()
const shown = () => expect.poll(() => page.locator('body').innerText())

async function importParts(file: string): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), lastButton(page, 'Excel se import').click()])
  await chooser.setFiles({ name: 'parts.csv', mimeType: 'text/csv', buffer: Buffer.from(file) })
}

/** By keyboard: search, quantity in the largest unit, rate, new retail rate. */
async function addLine(search: string, qty: string, rate: string, retail = ''): Promise<void> {
  await lastButton(page, 'Part add karein').press('Enter')
  await focusIn(page, 'Part no. / naam dhoondein')
  await type(page, search)
  await focusIn(page, 'Miqdar')
  await type(page, qty, rate, retail)
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
}

test('parts are imported, bought with freight, shifted, sold by their vehicle, returned and claimed', async () => {
  page = await program.start()
  await signUp(page, 'Auto Parts', 'Pehle apne parts')
  await goTo(page, 'Parts / Stock')
  const file = 'Name,Part no,Gari,Cost,Retail\nShock,S-100,Corolla 2014-20,90,200\nBulb,B-200,CD 70,,50'
  await importParts(file)
  await visibleText(page, '2 naye parts mile.').waitFor()
  await lastButton(page, /^Import$/).click()
  await visibleText(page, 'S-100').waitFor()
  await importParts(file)
  await visibleText(page, 'Koi naya part nahi mila').waitFor()
  const [labels] = await Promise.all([page.waitForEvent('download'), lastButton(page, 'Labels print').click()])
  expect(readFileSync(await labels.path(), 'latin1')).toMatch(/^%PDF/)

  // 10 pc at 100 and 5 boxes of 10 at 300 share 500 of charges: they land at 120 and 36 a piece.
  await goTo(page, 'Purchase')
  await lastButton(page, 'Naya purchase').click()
  await addLine('s100', '10', '100', '250')
  await addLine('bulb', '5', '300')
  await field('Bilty / cargo kiraya').fill('400')
  await field('Custom / loading').fill('100')
  await field('Diya').fill('1000')
  await shown().toMatch(/Rate 11.1% barh gaya.*laagat 120\/pc • retail 250.*laagat 36\/pc/s)
  await page.keyboard.press('Control+s')
  await visibleText(page, 'Baqi ke liye supplier chunein').waitFor()
  await lastButton(page, 'Naya supplier').click()
  await field(/^Naam/).fill('Madni')
  await page.keyboard.press('Control+s')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  expect(await seriousFaults(page)).toEqual([])
  await lastButton(page, /^Save \(stock/).dblclick()
  await shown().toMatch(/1 supplier bills • Rs\.\s3,000.*Baqi Rs\.\s2,000/s)

  // The bulb loses its box. Correcting the purchase afterwards must not make 5 pieces of the 5 boxes.
  await goTo(page, 'Parts / Stock')
  await visibleText(page, 'B-200').click()
  await lastButton(page, /^Badlein$/).click()
  await lastButton(page, 'Unit 1 hatayein').click()
  await lastButton(page, /^Save$/).click()
  await visibleText(page, 'RATE (1 PC)').waitFor()
  await goTo(page, 'Purchase')
  await visibleText(page, '2 parts • Godam').click()
  await field('Bill #').fill('77')
  await lastButton(page, /^Save$/).click()
  await visibleText(page, 'Madni • 77').waitFor()

  await goTo(page, 'Godam')
  await shown().toMatch(/Godam ka maal\s+Rs\.\s3,000/)
  await visibleText(page, /^Shock$/).click()
  await lastButton(page, 'Godam shift').click()
  await focusIn(page, 'Miqdar')
  await type(page, '4', '', '')
  await shown().toMatch(/Godam\s+6 pc\s+Dukaan\s+4 pc/)
  await lastButton(page, 'Stock theek karein').click()
  await focusIn(page, 'Asal stock')
  await type(page, 'abc', '', '')
  await visibleText(page, 'Raqam sirf number mein likhein').waitFor()
  await field('Asal stock').fill('3')
  await page.keyboard.press('Control+s')
  await shown().toMatch(/Godam\s+6 pc\s+Dukaan\s+3 pc/)

  await goTo(page, 'Gari se Part')
  await lastButton(page, 'Corolla (1)').click()
  await field('Saal').selectOption('2021')
  await visibleText(page, 'Koi part fit nahi').waitFor()
  await field('Saal').selectOption('2016')
  await visibleText(page, /^Shock$/).click()
  await lastButton(page, 'Bill banayein (1)').click()
  await visibleText(page, 'Toyota Corolla 2016').waitFor()
  await lastButton(page, /^Save$/).click()
  await visibleText(page, 'Bill # 0002').waitFor()

  await goTo(page, 'Sales / Bills')
  await visibleText(page, '0001').click()
  await lastButton(page, 'Maal wapas').click()
  await page.getByRole('textbox', { name: 'Shock' }).fill('5')
  await lastButton(page, /^Warranty$/).click()
  await page.keyboard.press('Control+s')
  await visibleText(page, /Customer ko Rs\.\s250 wapas dein/).waitFor()
  // the bill is in sight again
  await lastButton(page, 'Maal wapas').click()
  await visibleText(page, 'poora wapas ho chuka').waitFor()
  expect(await lastButton(page, 'Shock: +').isDisabled()).toBe(true)
  await lastButton(page, /^Wapas$/).click()

  await goTo(page, 'Return / Claim')
  await lastButton(page, 'Supplier / company claim').click()
  await field(/^Supplier$/).selectOption({ label: 'Madni' })
  await field('Paise').selectOption({ label: 'Khate mein kam karein' })
  await lastButton(page, 'Part add karein').click()
  await focusIn(page, 'Part no. / naam dhoondein')
  await type(page, 'shock')
  await lastButton(page, 'Wapsi save karein').click()
  await lastButton(page, /^Claim pending \(1\)/).click()
  await shown().toContain('1 returns • 1 claim pending')
  await lastButton(page, /^Pending$/).click()
  await lastButton(page, 'Reject').click()
  await shown().toContain('0 returns • 0 claim pending')

  // 8 shocks at 120 and 50 bulbs at 36. The claim has lowered the debt, whatever became of it: by the 100 that Madni had asked
  // for the shock, without its freight.
  await goTo(page, 'Parts / Stock')
  await shown().toMatch(/2 parts • maal Rs\.\s2,760/)
  await goTo(page, 'Purchase')
  await shown().toMatch(/Suppliers ko dena\s+Rs\.\s1,900/)
})
