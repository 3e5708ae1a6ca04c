import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signUp, type } from '../openProgram.ts'
import { testProgram } from '../testProgram.ts'
import { shopPage } from './shopPage.ts'

const program = testProgram()
let page: Page

const cement = { name: 'Cement', base: 'kg', units: [{ n: 'bori', f: 50, r: 1500 }], barcode: '8961234500011' }
const masters = {
  item_cement: { ...cement, cost: 26, retail: 32, thekedar: 30, openG: 1000 },
  item_lock: { name: 'Taala', cost: 400, retail: 650 },
  cust_rafiq: { name: 'Rafiq', kind: 'thekedar', limit: 5000, opening: 1000 },
}

/** An old computer takes seconds for the picture of a bill. */
function drawSlowly(): void {
  const { toBlob } = HTMLCanvasElement.prototype
  HTMLCanvasElement.prototype.toBlob = function (...how) {
    setTimeout(() => toBlob.apply(this, how), 3000)
  }
}

const shownText = () => page.locator('body').innerText()
const search = 'Item, size ya barcode'

test('a cashier holds a bill, sells another and finishes the first on udhaar, by keyboard alone', async () => {
  page = await program.start()
  await signUp(page, 'Hardware & Paint', 'Pehle apne items')
  const { button, focusIn, typeInto, restoreMasters } = shopPage(page)
  await restoreMasters('Tallivo Hardware Store', 'hw_cfg', masters)

  await page.keyboard.press('Alt+2')
  await typeInto(search, cement.barcode)
  await page.getByText('= 50 kg', { exact: true }).waitFor()
  await page.keyboard.press('Alt+Q')
  await typeInto('Miqdar (bori)', '4')
  await focusIn(search)
  await page.keyboard.press('F6')
  await button(/^Ruke hue bills \(1\)/).waitFor()

  await typeInto(search, 'taala')
  await page.keyboard.press('F9')
  await page.keyboard.press('F9')
  await page.getByText('Taala: 0 piece bacha hai').waitFor()
  await page.keyboard.press('Enter')
  await expect.poll(program.printed).toEqual(['0001'])

  await focusIn(search)
  await page.keyboard.press('F7')
  await page.locator(':focus').getByText('1 items').first().waitFor()
  await page.keyboard.press('Enter')
  await page.getByText('= 200 kg').waitFor()
  // Udhaar asks for the customer, who gets his own rate: 4 × 1,406.
  await page.keyboard.press('F10')
  await typeInto('Customer ka naam ya phone', 'raf')
  await page.keyboard.press('F12')
  // what is no number is still refused after a look at another page
  await focusIn('Abhi diye')
  await page.keyboard.type('5k')
  await page.keyboard.press('Alt+4')
  await page.getByRole('heading', { name: 'Sales / Bills' }).waitFor()
  await page.keyboard.press('Alt+2')
  await button('Cement: 4').waitFor()
  await page.keyboard.press('F9')
  await page.getByText('Raqam sirf number mein likhein').first().waitFor()
  await typeInto('Abhi diye', '624')
  await page.getByText('Is bill ke baad baqi Rs. 6,000 ho jaye ga.').waitFor()
  await button('Haan, dein').press('Enter')
  await expect.poll(program.printed).toEqual(['0001', '0002'])
  await page.getByText('800 kg').waitFor()

  await page.keyboard.press('Alt+4')
  await page.getByRole('heading', { name: 'Sales / Bills' }).waitFor()
  await button(/^Sab$/).click()
  await expect.poll(shownText).toMatch(/Sale\s+Rs\.\s6,274\s+Profit\s+Rs\.\s674\s+Udhaar\s+Rs\.\s5,000/)
})

test('of two customers who are served in a moment each gets his bill', async () => {
  const { typeInto, text } = shopPage(page)
  await page.evaluate(drawSlowly)
  await page.keyboard.press('Alt+2')
  for (const _ of [1, 2]) {
    await typeInto(search, cement.barcode)
    await text(/^Subtotal \(1/).waitFor()
    await page.keyboard.press('F9')
    await text(/^Subtotal \(0/).waitFor()
  }
  await expect.poll(program.printed).toEqual(['0001', '0002', '0003', '0004'])
  await page.keyboard.press('Alt+4')
})

test('of goods that were sold by the sack some kilos come back', async () => {
  const { button, field, text } = shopPage(page)
  await text(/^0002/).click()
  await button('Maal wapas').click()
  await page
    .getByRole('group', { name: /^Cement.*: unit$/ })
    .getByText('kg')
    .click()
  await field(/^Cement$/).fill('10')
  await page.keyboard.press('Control+s')
  await text('Khate mein Rs. 281 kam ho gaya').waitFor()
})

test('what is typed after a press on a button is searched for', async () => {
  await page.keyboard.press('Alt+2')
  await page.getByRole('main').getByText('Wholesale', { exact: true }).click()
  await type(page, 'taala')
  await shopPage(page).text('Subtotal (1 items)').waitFor()
})

test('goods that are scanned again are the ones whose quantity is asked for', async () => {
  const { field, text } = shopPage(page)
  await type(page, 'cement')
  await text('Subtotal (2 items)').waitFor()
  await type(page, 'taala')
  await page.keyboard.press('Alt+Q')
  expect(await field(/^Miqdar \(piece\)/).inputValue()).toBe('2')
  await page.keyboard.press('Escape')
})

test('goods that nobody knows are entered with the code that was scanned, and stand on the bill', async () => {
  const { button, field, fillForm, text } = shopPage(page)
  await type(page, '8964000999999')
  await button('Naya item').click()
  expect(await field(/^Barcode/).inputValue()).toBe('8964000999999')
  await fillForm({ Naam: 'Qabza', 'Khareed / laagat': '80', 'Retail rate': '120', 'Shuru ka stock dukaan': '9' })
  await text('Subtotal (3 items)').waitFor()
  await type(page, '8964000999999')
  await button('Qabza: 2').waitFor()
  await page.keyboard.press('Delete')
  await text('Subtotal (2 items)').waitFor()
})

test('on a laptop enlarged to 150 % the newest line can be read', async () => {
  await page.setViewportSize({ width: 911, height: 512 })
  await type(page, 'cement')
  const isInFront = (line: Element) => {
    const { x, y, width, height } = line.getBoundingClientRect()
    return line.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  }
  await expect.poll(() => page.getByLabel('Cement hatayein').evaluate(isInFront)).toBe(true)
})
