import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, expect, test, vi } from 'vitest'
import { findBrowser } from '#app/findBrowser.ts'
import { makeDigest } from '#core/account/digest.ts'
import { testRestaurant } from '#editions/restaurant/testRestaurant.ts'
import { firstButton, goTo } from '../onScreen.ts'
import { patience, signUp, timezoneId, type } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'

const program = testProgram()
const qrKey = 'A'.repeat(20)
const devices: Page[] = []
let others: Browser

afterAll(() => others?.close())

const press = (page: Page, name: string | RegExp) => firstButton(page, name).click()
const textOf = async (page: Page) => (await page.locator('body').innerText()).replace(/\s+/g, ' ')

/** Waits for a text, while all devices sync without waiting for their timers. */
const sees = (page: Page, text: string | RegExp) =>
  vi.waitFor(
    async () => {
      const shown = await textOf(page)
      if (typeof text === 'string' ? shown.includes(text) : text.test(shown)) return
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      for (const device of devices) await device.evaluate(() => dispatchEvent(new Event('online')))
      expect(shown).toMatch(text)
    },
    { timeout: patience, interval: 400 },
  )

/** The demo menu with a recipe, 5 % tax, Rs 100 for a delivery, and staff with their PINs. */
async function backupFile() {
  const shop = testRestaurant()
  shop.source.time = 1
  shop.do.saveRestaurantSettings({
    qrKey,
    taxPct: 5,
    deliveryCharge: 100,
    inventory: true,
    autoPrintBill: true,
    adminPin: await makeDigest('9999'),
  })
  shop.do.saveInventoryItem('stock_chicken', { name: 'Chicken', counted: 10 }, true)
  shop.do.changeMenuItem(shop.dish('Zinger').uid, { recipe: [{ s: 'stock_chicken', q: 0.2 }] })
  for (const [role, name, pin] of [
    ['cashier', 'Sana', '1111'],
    ['kitchen', 'Ustad', '2222'],
    ['rider', 'Bilal', '3333'],
  ])
    shop.do.changeStaffUser(`user_${role}`, {
      name,
      pin: await makeDigest(pin),
      permissions: { qr_orders: true, riders: true },
    })
  const expenses = [{ title: 'Old gas', amount: 900, dateTimestamp: 1, uid: 'gas' }]
  const content = { app: 'Tallivo Dinaro', docs: { qd_cfg: shop.tx((tx) => tx.listDocs('qd_cfg')) }, expenses }
  return {
    table: shop.tables[0].uid,
    file: { name: 'backup.json', mimeType: 'application/json', buffer: Buffer.from(JSON.stringify(content)) },
  }
}

async function logIn(page: Page, name: string, pin: string): Promise<void> {
  await sees(page, name)
  await press(page, name)
  await page.getByLabel(`${name} – PIN`).fill(pin)
  await page.keyboard.press('Enter')
}

async function openDevice(name: string, pin: string): Promise<Page> {
  const page = await others.newPage({ viewport: { width: 1366, height: 800 }, timezoneId, serviceWorkers: 'block' })
  page.setDefaultTimeout(patience)
  await page.addInitScript(() => {
    window.print = () => void dispatchEvent(new Event('afterprint'))
  })
  await page.goto(`http://localhost:${program.port}/`)
  await page.getByLabel('Email').fill('rehmat@example.com')
  await page.getByLabel('Password', { exact: true }).fill('secret12')
  await press(page, 'Login Karein')
  await logIn(page, name, pin)
  devices.push(page)
  return page
}

async function guestOrders(table: string): Promise<Page> {
  const guest = await others.newPage({ viewport: { width: 390, height: 844 } })
  guest.setDefaultTimeout(patience)
  const loaded: Promise<Buffer>[] = []
  guest.on('response', (response) => response.request().resourceType() !== 'image' && loaded.push(response.body()))
  await guest.goto(`http://localhost:${program.port}/menu/?s=${qrKey}&t=${table}`)
  for (let naan = 0; naan < 3; naan++) await press(guest, 'Garlic Naan: +')
  expect(Buffer.concat(await Promise.all(loaded)).length).toBeLessThan(150_000)
  guest.removeAllListeners('response')
  await press(guest, 'Order dekhein')
  await guest.getByLabel('Aap ka naam').fill('<b>Hina</b>')
  await guest.getByRole('button', { name: 'Order bhejein • Rs 360' }).dblclick()
  await sees(guest, '3× Garlic Naan Bhej diya')
  return guest
}

async function openBill(page: Page, place: string): Promise<void> {
  await goTo(page, 'Billing / Orders')
  await sees(page, place)
  await page.getByText(place, { exact: true }).click()
}

async function pay(page: Page): Promise<void> {
  await press(page, 'Generate Bill & Print')
  await page.getByRole('heading', { name: 'Billing / Orders' }).waitFor()
}

/** Three bills of 1,008, 648 and 683 + 100 for the delivery; three burgers at 380 and three naans at 40 were made. */
async function expectFigures(page: Page): Promise<void> {
  await goTo(page, 'Reports')
  await page.getByText('Saal', { exact: true }).click()
  for (const figure of [
    'SALE Rs 2,339',
    'NET PROFIT Rs 967',
    'DISCOUNT Rs 83',
    'Cash Rs 1,791',
    'Card Rs 648',
    'Tax Rs 112',
  ])
    await sees(page, figure)
  await goTo(page, 'Inventory')
  await sees(page, '9.4 kg')
}

test('a waiter, a guest, the kitchen, a cashier and a rider work a day together', async () => {
  const waiter = await program.start()
  devices.push(waiter)
  await signUp(waiter, 'Dinaro')
  const { file, table } = await backupFile()
  await goTo(waiter, 'Settings')
  await sees(waiter, '/menu/?s=')
  const [chooser] = await Promise.all([waiter.waitForEvent('filechooser'), press(waiter, /^Restore/)])
  await chooser.setFiles(file)
  await waiter.getByLabel('RESTORE likhein').fill('RESTORE')
  await waiter.keyboard.press('Enter')
  await sees(waiter, '1 kharchay')
  others = await chromium.launch({ executablePath: findBrowser() })
  // in the order in which they join, the devices mark their numbers
  const cashier = await openDevice('Sana', '1111')
  const kitchen = await openDevice('Ustad', '2222')

  for (const page of [kitchen, cashier]) {
    await page.getByRole('button', { name: 'User badlein' }).waitFor()
    await press(page, 'WiFi Sync')
    await page.getByRole('dialog', { name: 'Admin PIN' }).getByRole('button', { name: 'Cancel' }).click()
  }

  await goTo(waiter, 'POS / New Order')
  await waiter.locator(':focus').and(waiter.getByLabel('Item ka naam ya barcode')).waitFor()
  await type(waiter, 'zinger', 'zinger')
  expect(await seriousFaults(waiter)).toEqual([])
  await waiter.keyboard.press('F9')
  await waiter.getByRole('button', { name: /^T-01/ }).press('Enter')
  await sees(kitchen, '2× Zinger Burger')

  const guest = await guestOrders(table)
  await goTo(cashier, 'Table Orders (QR)')
  await sees(cashier, /Naye 1 .*<b>Hina<\/b>.*Bill #1 khula/)
  await press(cashier, 'Punch')
  await sees(kitchen, /Round 2 3× Garlic Naan/)

  // Cut off from the others, the kitchen cooks the tickets whose table the cashier is changing.
  await kitchen.route('**/api/**', (route) => route.abort())
  for (const round of [1, 2])
    await kitchen.getByLabel(`KOT #1 Round ${round}`).getByRole('button', { name: 'Accept' }).click()
  await kitchen.getByLabel('KOT #1 Round 2').getByRole('button', { name: 'Ready' }).click()
  await openBill(cashier, '#1 • T-01')
  await press(cashier, 'Table badlein')
  await cashier.getByText('T-02', { exact: true }).click()
  await goTo(waiter, 'Kitchen Display')
  await sees(waiter, 'Dine-in • T-02')
  await kitchen.unroute('**/api/**')
  for (const page of [kitchen, waiter]) await sees(page, /#1 Cooking .*T-02 2× Zinger.*#1 Ready .*T-02 Round 2/)
  await sees(guest, 'Tayyar hai')
  for (const page of [kitchen, cashier, guest]) expect(await seriousFaults(page)).toEqual([])

  // Of a discount that is typed for both each guest has his part.
  await cashier.getByLabel('Discount (Rs)').fill('83')
  await press(cashier, 'Bill alag karein')
  await cashier.getByLabel('PIN', { exact: true }).fill('9999')
  await cashier.keyboard.press('Enter')
  await press(cashier, 'Zinger Burger: +')
  await press(cashier, /^Alag karein/)
  await sees(cashier, 'Subtotal Rs 1,010 • Tax Rs 48 Rs 1,008')
  await press(cashier, 'Unpaid bill')
  await cashier.getByRole('dialog', { name: 'Bill #1 (unpaid)' }).getByRole('button', { name: 'Print' }).click()
  await openBill(waiter, '#1 • T-02')
  await sees(waiter, 'Subtotal Rs 1,010 • Tax Rs 48 Rs 1,008')
  // What the guests have on paper is taken without asking again.
  await openBill(cashier, '#1 • T-02')
  await pay(cashier)
  await openBill(cashier, '#2.1 • T-02')
  await cashier.getByText('Card', { exact: true }).click()
  await pay(cashier)

  await goTo(cashier, 'POS / New Order')
  await cashier.getByText('Delivery', { exact: true }).click()
  // a wrong tap: she may delete nothing by herself
  await press(cashier, /^Garlic Naan/)
  await press(cashier, 'Admin PIN')
  await cashier.getByRole('dialog', { name: 'Admin PIN' }).getByLabel('PIN').fill('9999')
  await cashier.keyboard.press('Enter')
  await sees(cashier, 'Cart khali hai')
  await press(cashier, /^Zinger Burger/)
  await cashier.route('**/api/**', (route) => route.abort())
  await press(cashier, 'Send to Kitchen')
  for (const [label, text] of [
    ['Phone', '0300 1234567'],
    ['Address', 'Gali 4'],
  ])
    await cashier.getByRole('dialog').getByLabel(label).fill(text)
  await cashier.keyboard.press('Enter')
  await sees(cashier, 'Order #3.1 save ho gaya, lekin abhi sirf isi device par')
  await cashier.unroute('**/api/**')
  await sees(cashier, 'Order #3.1 kitchen ko bhej diya')
  await sees(kitchen, /#3\.1 .*Delivery/)
  await goTo(cashier, 'Riders')
  await press(cashier, 'Assign')
  await cashier.getByRole('dialog').getByText('Bilal').click()
  await cashier.getByRole('dialog', { name: 'Rider slip #3.1' }).getByRole('button', { name: 'Print' }).click()
  await press(kitchen, 'User badlein')
  const rider = kitchen
  await logIn(rider, 'Bilal', '3333')
  await sees(rider, 'Rs 783 Cash lena hai')
  await press(rider, /^Notifications/)
  await press(rider, '1 deliveries aap ke paas')
  for (const step of ['Order utha liya', 'Raste mein', /^Delivered/, 'Haan, delivered']) await press(rider, step)
  await sees(cashier, 'Deliveries (0)')
  await openBill(cashier, '#3.1 • Delivery')
  await pay(cashier)

  await expectFigures(waiter)
  devices.length = 0
  await program.start()
  await expectFigures(program.page)
})
