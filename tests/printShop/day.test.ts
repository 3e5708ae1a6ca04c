import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { firstButton, focusIn, goTo, shows } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
let page: Page

async function addSizedLine(rate: string, length: string, width: string, unitKey: string, quantity: string) {
  await page.keyboard.press('F2')
  await focusIn(page, 'Kaam / material dhoondein')
  await type(page, rate)
  await focusIn(page, 'Lambai')
  await type(page, length, width, unitKey, quantity)
}

async function choosePhoto(buffer: Buffer): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), firstButton(page, 'Photo add').click()])
  await chooser.setFiles({ name: 'proof.png', mimeType: 'image/png', buffer })
}

/** A large picture of noise, which no single JPEG step makes small enough. */
async function noisyPicture(): Promise<Buffer> {
  const url = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1200, height: 1000 })
    const picture = new ImageData(1200, 1000)
    for (let at = 0; at < picture.data.length; at++) picture.data[at] = at % 4 === 3 ? 255 : Math.random() * 256
    canvas.getContext('2d')!.putImageData(picture, 0, 0)
    return canvas.toDataURL()
  })
  return Buffer.from(url.split(',')[1], 'base64')
}

/** A step that follows another at once is taken for a double click, so the press is repeated until it counts. */
async function step(label: string): Promise<void> {
  await firstButton(page, label).waitFor()
  await expect
    .poll(async () => {
      await firstButton(page, label)
        .click({ timeout: 2_000 })
        .catch(() => undefined)
      return page.getByRole('button', { name: label }).filter({ visible: true }).count()
    })
    .toBe(0)
}

async function takeFirstOrderByKeyboard(): Promise<void> {
  await firstButton(page, 'Naya Order').press('Enter')
  await page.locator(':focus', { hasText: 'Customer chunein' }).press('Enter')
  await focusIn(page, 'Customer ka naam ya phone')
  // Typed at a test's speed the name would count as a scan, whose Enter presses no button.
  await page.keyboard.insertText('Madina Sweets')
  await page.getByLabel('Phone (optional)').fill('0300-1112233')
  await firstButton(page, 'Naya: Madina Sweets').press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await addSizedLine('panaflex', '10', '3', '', '2')
  await addSizedLine('vinyl', '24', '36', 'i', '4')
  await addSizedLine('china', '300', '90', 'c', '1')
  // 60 sq ft at 65, 24 sq ft at 120, 29.06 sq ft at 28
  await shows(page, '30 sq ft x 2', '6 sq ft x 4', '29.06 sq ft x 1', 'Kul (3 lines) Rs. 7,594')
  await page.keyboard.press('Enter')
  await focusIn(page, 'Discount')
  await type(page, '94')
  await page.keyboard.type('9000')
  await page.keyboard.press('Control+s')
  await shows(page, 'Advance total se zyada hai')
  await page.getByLabel('Advance (abhi liya)').fill('2000')
  expect(await seriousFaults(page)).toEqual([])
  await page.keyboard.press('Control+s')
  await shows(page, 'INV-0001', 'Total Rs. 7,500', 'Wusool / advance Rs. 2,000', 'Baqi Rs. 5,500')
}

async function checkBooks(): Promise<void> {
  await goTo(page, 'Material Stock')
  // 60 sq ft off a 10 ft roll, 24 off a 4 ft roll, 29.06 off a 6 ft roll; the cancelled cards took nothing
  await shows(
    page,
    'Star Flex 10 ft roll 144 ft / 150',
    'Vinyl Sticker 4 ft 144 ft / 150',
    '295.16 ft / 300',
    '(matt) 6 ream',
  )
  await goTo(page, 'Customers')
  await shows(page, 'Madina Sweets 0300-1112233 1 7,500 7,500 0')
  await goTo(page, 'Reports')
  await firstButton(page, 'Saal').click()
  // 7,500 less material for 2,880 + 1,920 + 639.38, less 300 spent
  await shows(page, '113 sq ft', 'Naya udhaar Rs. 0', 'Munafa (andaza) Rs. 1,761')
  expect(await seriousFaults(page)).toEqual([])
}

test('an order goes from the counter to delivery and is paid, another is cancelled', async () => {
  page = await program.start()
  await signUp(page, 'Inkvora', 'Khush aamdeed!')
  await firstButton(page, 'Shuru ke rates + stock').click()
  await shows(page, 'Rate list tayyar hai')
  await takeFirstOrderByKeyboard()

  await choosePhoto(Buffer.from('no picture'))
  await shows(page, 'Ye photo nahi chal saki')
  await choosePhoto(await noisyPicture())
  await firstButton(page, 'v1').click()
  await firstButton(page, 'Customer ne OK kiya').click()
  await shows(page, 'v1 ✓')
  expect(await seriousFaults(page)).toEqual([])

  await goTo(page, 'Jobs Board')
  await step('Design par')
  expect(await seriousFaults(page)).toEqual([])
  await step('Printing par')
  await step('Tayyar par')
  await firstButton(page, /^Nahi$/).click()
  await step('Delivered par')
  await shows(page, '0 kaam chal rahe hain', 'Delivered (aaj) 1')

  await firstButton(page, 'Naya Order').dblclick()
  await firstButton(page, /^Visiting Card/).click()
  await focusIn(page, 'Packs (1000 pcs)')
  await page.keyboard.type('2')
  await page.getByLabel('Advance (abhi liya)').fill('500')
  await firstButton(page, 'Save Order').click()
  await focusIn(page, 'Customer ka naam ya phone')
  await type(page, 'madina')
  await shows(page, 'Pichla baqi Rs. 5,500')
  await firstButton(page, 'Save Order').dblclick()
  await shows(page, 'INV-0002', 'Baqi Rs. 3,100')
  await firstButton(page, /^Aur$/).click()
  await firstButton(page, 'Order cancel karein').click()
  await firstButton(page, /^Cancel karein/).click()
  await shows(page, 'Order cancel hai')

  // The cancelled order's advance now counts for the first bill.
  await goTo(page, 'Payments')
  await firstButton(page, 'Payment lein').click()
  await focusIn(page, 'Customer ka naam ya phone')
  await type(page, 'madina')
  await focusIn(page, 'Raqam')
  // Enter goes on to the method, past the buttons that would put another amount into the field.
  await type(page, '700', '')
  await shows(page, 'Is ke baad baqi: Rs. 4,300')
  await firstButton(page, 'Poora 5,000').click()
  await shows(page, 'INV-0001', 'Paid ✓', 'Is ke baad baqi: Rs. 0')
  await firstButton(page, 'Sirf save').dblclick()
  await shows(page, '3 payments • Rs. 7,500')

  await goTo(page, 'Kharcha')
  await firstButton(page, 'Naya kharcha').click()
  await focusIn(page, 'Raqam')
  await page.keyboard.type('300')
  await page.keyboard.press('Control+s')
  await shows(page, 'Kul kharcha Rs. 300')
  await checkBooks()

  page = await program.start()
  await checkBooks()
  await goTo(page, 'Settings')
  const [download] = await Promise.all([page.waitForEvent('download'), firstButton(page, 'Backup file').click()])
  const { docs } = JSON.parse(readFileSync(await download.path(), 'utf8'))
  expect(docs.xk_ord).toHaveLength(2)
  const photo = docs.xk_log.find(({ uid }: { uid: string }) => uid.startsWith('img_')).data
  expect(photo).toMatchObject({ label: 'v1', ok: true })
  expect(Buffer.from(photo.data.split(',')[1], 'base64').length).toBeLessThanOrEqual(153_600)
})
