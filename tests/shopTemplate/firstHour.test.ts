import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { signUp, type } from '../openProgram.ts'
import { testProgram } from '../testProgram.ts'
import { shopPage } from './shopPage.ts'

// The first hour of a new shop, as its owner keeps it on paper. He has 12 locks at 400, which he sells at 650. Rafiq owes
// him 5,000 and he owes Madni 20,000. Madni brings 10 drums of paint, which are new, at 900 for 1,200, and gets 2,000 of
// the 9,000. Rafiq takes 3 drums and 2 locks on udhaar, for 4,900, and brings a lock back. So 11 locks and 7 drums are
// left, worth 10,700; Rafiq owes 9,250 and Madni gets 27,000; 1,150 are earned, and the drawer has given 2,000.

const hardware = {
  name: 'Hardware & Paint',
  item: 'Item',
  picker: 'Item dhoondein',
  search: 'Item, size ya barcode',
  entries: { items: 'Stock / Items', khata: 'Thekedar / Udhaar' },
}

const autoParts: typeof hardware = {
  name: 'Auto Parts',
  item: 'Part',
  picker: 'Part no. / naam dhoondein',
  search: 'Part no., OEM, naam ya gari',
  entries: { items: 'Parts / Stock', khata: 'Mechanic / Khata' },
}

type Kind = typeof hardware

async function setUp(page: Page, kind: Kind): Promise<void> {
  const { button, fillForm, goTo, text } = shopPage(page)
  await goTo(kind.entries.items)
  await button(`Naya ${kind.item.toLowerCase()}`).press('Enter')
  await fillForm({
    Naam: 'Taala',
    'Khareed / laagat': '400',
    'Retail rate': '650',
    'Shuru ka stock dukaan': '12',
  })
  await text(/^Taala$/).waitFor()
  await goTo(kind.entries.khata)
  await button(/^Naya/).press('Enter')
  await fillForm({ Naam: 'Rafiq', 'Pichla baqi': '5000' })
  await text(/^Rafiq$/).waitFor()
}

async function buy(page: Page, kind: Kind): Promise<void> {
  const { button, fillForm, goTo, shown, text, typeInto } = shopPage(page)
  await goTo('Purchase')
  await button('Naya purchase').press('Enter')
  await button('Naya supplier').press('Enter')
  await fillForm({ Naam: 'Madni', 'Pichla dena': '20000' })
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await button(new RegExp(`^${kind.item} add karein`)).press('Enter')
  await typeInto(kind.picker, 'Paint')
  await text(`Naya ${kind.item.toLowerCase()}`).waitFor()
  await fillForm({ 'Base unit': 'drum', 'Retail rate': '1200' })
  await typeInto('Miqdar', '10', '900', '')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await fillForm({ Diya: '2000' })
  await shown().toMatch(/1 supplier bills • Rs\. 9,000.*Suppliers ko dena Rs\. 27,000/)
}

async function sell(page: Page, kind: Kind): Promise<void> {
  const { button, field, goTo, shown, text, typeInto } = shopPage(page)
  await page.keyboard.press('Alt+2')
  await typeInto(kind.search, 'paint')
  await text(/^Subtotal \(1/).waitFor()
  await page.keyboard.type('++')
  await type(page, 'taala')
  await text(/^Subtotal \(2/).waitFor()
  await page.keyboard.type('+')
  await page.keyboard.press('F10')
  await typeInto('Customer ka naam ya phone', 'raf')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await shown().toContain('4,900')
  await page.keyboard.press('F9')
  await text(/^Subtotal \(0/).waitFor()

  await goTo('Sales / Bills')
  await text(/^0001$/).click()
  await button('Maal wapas').press('Enter')
  await field(/^Taala$/).fill('1')
  await page.keyboard.press('Control+s')
  await text('Khate mein Rs. 650 kam ho gaya').waitFor()
}

/** The numbers in a backup's records of these kinds, without their times. Those of 0 are left out. */
async function storedNumbers(page: Page, kinds: string[]): Promise<object[]> {
  const { button, goTo } = shopPage(page)
  await goTo('Settings')
  const [file] = await Promise.all([page.waitForEvent('download'), button(/^Backup/).press('Enter')])
  const { docs }: { docs: Record<string, { data: { k: string } }[]> } = JSON.parse(
    readFileSync(await file.path(), 'utf8'),
  )
  const numbersOf = (data: object) =>
    Object.entries(data).filter(([key, value]) => typeof value === 'number' && value && !key.endsWith('At'))
  const records = Object.values(docs).flat()
  return records.filter(({ data }) => kinds.includes(data.k)).map(({ data }) => Object.fromEntries(numbersOf(data)))
}

test.each([hardware, autoParts])(
  'the first hour of a shop of $name ends on the figures of its paper account',
  async (kind) => {
    const program = testProgram(onTestFinished)
    const page = await program.start()
    await signUp(page, kind.name, 'Pehle apne')
    for (const work of [setUp, buy, sell]) await work(page, kind)
    const { fillForm, goTo, shown } = shopPage(page)
    await goTo(kind.entries.items)
    await shown().toMatch(/maal Rs\. 10,700/)
    await goTo(kind.entries.khata)
    await shown().toMatch(/Rafiq.* 9,250/)
    await goTo('Reports')
    await page.getByRole('list', { name: 'Reports' }).getByText('Roz ki sale').first().click()
    await shown().toMatch(/Kul 1 4,250 0 4,250 0 1,150/)
    // No rate, limit or stock that nobody typed.
    const stored = await storedNumbers(page, ['item', 'sup'])
    expect(stored).toHaveLength(3)
    expect(stored).toEqual(
      expect.arrayContaining([
        { cost: 400, retail: 650, openD: 12 },
        { cost: 900, retail: 1_200 },
        { opening: 20_000 },
      ]),
    )
    if (kind === hardware) {
      await goTo('Day Closing')
      await fillForm({ Opening: '10000', 'Rs 1000': '8' })
      await shown().toContain('Din band — hisaab barabar')
    }
  },
)
