/*
 * Drives the auto parts shop through the real page in one long test, so every step builds on the
 * stock and debts that earlier steps left. Parts come in by CSV, are bought with charges on top,
 * moved between the two stock places, corrected, sold by vehicle, taken back and claimed from the
 * supplier. The small helpers find visible elements on the shared `page`, which the test sets
 * before it calls any of them. The closing totals hold only if every step in between counted
 * exactly once.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { type OpenProgram, openProgram, signUp, type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'

const folder = mkdtempSync(join(tmpdir(), 'tallivo-goods-'))
let program: OpenProgram
let page: Page

afterAll(async () => {
  // The program may have failed to open, hence the `?.`. It is closed before its folder is
  // deleted, because it works in that folder.
  await program?.close()
  rmSync(folder, { recursive: true })
})

/**
 * A dialog can repeat a name that the page behind it also shows. Of several visible matches this
 * takes the last in document order, while `text` takes the first.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true }).last()
const text = (shown: string | RegExp) => page.getByText(shown).filter({ visible: true }).first()
const field = (label: string | RegExp) => page.getByLabel(label).filter({ visible: true }).last()
const goTo = (entry: string) => page.getByRole('navigation').getByText(entry, { exact: true }).first().click()
/**
 * Reads the whole page text again until the matcher holds, so a check need not wait for the screen
 * itself. Without `await` the check would not be waited for.
 */
const shown = () => expect.poll(() => page.locator('body').innerText())
/**
 * Waits until the focused element is also the one with this label. Typed keys go wherever the
 * focus is, so typing earlier could land in another field.
 */
const focusIn = (label: string) => page.locator(':focus').and(page.getByLabel(label)).waitFor()

async function importParts(file: string): Promise<void> {
  // Listening starts before the click, otherwise the file chooser could open before anybody waits
  // for it.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button('Excel se import').click()])
  await chooser.setFiles({ name: 'parts.csv', mimeType: 'text/csv', buffer: Buffer.from(file) })
}

/** By keyboard: search, quantity, unit, rate, new retail rate. */
async function addLine(search: string, qty: string, rate: string, retail = ''): Promise<void> {
  await button('Part add karein').press('Enter')
  await focusIn('Part no. / naam dhoondein')
  await type(page, search)
  await focusIn('Miqdar')
  await type(page, qty, '', rate, retail)
  // The next line starts from the button behind this dialog, so the dialog must be gone first.
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
}

test('parts are imported, bought with freight, shifted, sold by their vehicle, returned and claimed', async () => {
  program = await openProgram(folder)
  page = program.page
  await signUp(page, 'Auto Parts', 'Pehle apne parts')
  await goTo('Parts / Stock')
  // The bulb has no cost, only a retail price. The shock's cost of 90 is what the purchase rate is
  // compared with later.
  const file = 'Name,Part no,Gari,Cost,Retail\nShock,S-100,Corolla 2014-20,90,200\nBulb,B-200,CD 70,,50'
  await importParts(file)
  await text('2 naye parts mile.').waitFor()
  await button(/^Import$/).click()
  await text('S-100').waitFor()
  // The same file a second time must find nothing new, or every repeated import would double the
  // parts.
  await importParts(file)
  await text('Koi naya part nahi mila').waitFor()
  const [labels] = await Promise.all([page.waitForEvent('download'), button('Labels print').click()])
  expect(readFileSync(await labels.path(), 'latin1')).toMatch(/^%PDF/)

  // 10 pc at 100 and 5 boxes of 10 at 300 share 500 of charges: they land at 120 and 36 a piece.
  await goTo('Purchase')
  await button('Naya purchase').click()
  // The search has to find S-100 although it is typed without the hyphen and in lower case.
  await addLine('s100', '10', '100', '250')
  await addLine('bulb', '5', '300')
  await field('Bilty / cargo kiraya').fill('400')
  await field('Custom / loading').fill('100')
  await field('Diya').fill('1000')
  // Goods cost 10 × 100 + 5 × 300 = 2,500, so 500 of charges add 20%: 100 becomes 120, and a box
  // of 300 becomes 360, or 36 for each of its 10 pieces. The rise from 90 to 100 is 11.1%. The `s`
  // flag lets `.*` run across line breaks.
  await shown().toMatch(/Rate 11.1% barh gaya.*laagat 120\/pc • retail 250.*laagat 36\/pc/s)
  // 1,000 of 3,000 is paid, and the rest has to be owed to somebody, so saving is refused until a
  // supplier is chosen.
  await page.keyboard.press('Control+s')
  await text('Baqi ke liye supplier chunein').waitFor()
  await button('Naya supplier').click()
  await field(/^Naam/).fill('Madni')
  await page.keyboard.press('Control+s')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  expect(await seriousFaults(page)).toEqual([])
  // A double click must store one purchase. Two would show as 2 bills and 6,000.
  await button(/^Save \(stock/).dblclick()
  await shown().toMatch(/1 supplier bills • Rs\.\s3,000.*Baqi Rs\.\s2,000/s)

  // The bulb loses its box. Correcting the purchase afterwards must not make 5 pieces of the 5 boxes.
  await goTo('Parts / Stock')
  await text('B-200').click()
  await button(/^Badlein$/).click()
  await button('Unit 1 hatayein').click()
  await button(/^Save$/).click()
  await text('RATE (1 PC)').waitFor()
  await goTo('Purchase')
  await text('2 parts • Godam').click()
  await field('Bill #').fill('77')
  await button(/^Save$/).click()
  await text('Madni • 77').waitFor()

  await goTo('Godam')
  // 10 × 120 + 50 × 36 = 3,000, which proves that the corrected purchase still counts 50 bulbs.
  await shown().toMatch(/Godam ka maal\s+Rs\.\s3,000/)
  await text(/^Shock$/).click()
  await button('Godam shift').click()
  await focusIn('Miqdar')
  await type(page, '4', '', '')
  await shown().toMatch(/Godam\s+6 pc\s+Vodevu\s+4 pc/)
  await button('Stock theek karein').click()
  await focusIn('Asal stock')
  await type(page, 'abc', '', '')
  // Text that is no number is refused and the dialog stays open, so the same field can be filled
  // again.
  await text('Asal stock likhein').waitFor()
  await field('Asal stock').fill('3')
  await page.keyboard.press('Control+s')
  // The correction touches one place: the 4 shifted pieces become 3, and the 6 in the godown stay.
  // 9 shocks remain.
  await shown().toMatch(/Godam\s+6 pc\s+Vodevu\s+3 pc/)

  await goTo('Gari se Part')
  await button('Corolla (1)').click()
  // The part was imported for 2014-20, so 2021 must find nothing and 2016 must find it.
  await field('Saal').selectOption('2021')
  await text('Koi part fit nahi').waitFor()
  await field('Saal').selectOption('2016')
  await text(/^Shock$/).click()
  await button('Bill banayein (1)').click()
  await text('Toyota Corolla 2016').waitFor()
  await button(/^Save$/).click()
  // The saved bill is opened as 0001 below; 0002 is the number waiting for the next one.
  await text('Bill # 0002').waitFor()

  await goTo('Sales / Bills')
  await text('0001').click()
  await button('Maal wapas').click()
  // One shock was sold at 250. Asking for 5 back is cut to that one, so the refund is 250 and not
  // 1,250.
  await page.getByRole('textbox', { name: 'Shock' }).fill('5')
  await page.keyboard.press('Control+s')
  await text(/Customer ko Rs\.\s250 wapas dein/).waitFor()
  await goTo('Sales / Bills')
  await text('0001').click()
  await button('Maal wapas').click()
  await text('poora wapas ho chuka').waitFor()
  expect(await button('Shock: +').isDisabled()).toBe(true)
  await button(/^Wapas$/).click()

  await button('Supplier / company claim').click()
  await field(/^Supplier$/).selectOption({ label: 'Madni' })
  await field('Paise').selectOption({ label: 'Khate mein kam karein' })
  await button('Part add karein').click()
  await focusIn('Part no. / naam dhoondein')
  await type(page, 'shock')
  await button('Wapsi save karein').click()
  // The claimed shock has left the stock, and its cost of 120 comes off the supplier's debt: 2,000
  // - 120 = 1,880.
  await button(/^Claim pending \(1\)/).click()
  await shown().toContain('1 returns • 1 claim pending')
  await button(/^Pending$/).click()
  await button('Reject').click()
  await shown().toContain('0 returns • 0 claim pending')

  // 8 shocks at 120 and 50 bulbs at 36; the claim has lowered the debt, whatever became of it.
  await goTo('Parts / Stock')
  await shown().toMatch(/2 parts • maal Rs\.\s2,760/)
  await goTo('Purchase')
  await shown().toMatch(/Suppliers ko dena\s+Rs\.\s1,880/)
})
