import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium, type Page } from 'playwright-core'
import { findBrowser } from '../../app/findBrowser.ts'
import { preparePage } from '../../tools/preparePage.ts'
import { serveTestPage } from '../serveTestPage.ts'
import { bareSqlite } from './bareSqlite.ts'
import { fiveYears, writeShop } from './fiveYearShop.ts'
import { measureSync } from './measureSync.ts'

// Fills a shop with five years of work in a real browser and prints how long its user waits, beside what SQLite alone
// needs for the same rows. The limits are for a quiet machine.

const middle = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1]

function print(what: string, took: number, limit?: number, bare?: number, unit = 'ms'): void {
  const figure = (value: number) => `${value < 10 ? value.toFixed(1) : Math.round(value).toLocaleString('en')} ${unit}`
  const columns = [
    what.padEnd(50),
    figure(took).padStart(10),
    (limit === undefined ? '' : `at most ${figure(limit)}`).padEnd(18),
  ]
  console.log(columns.join('  '), bare === undefined ? '' : `bare SQLite ${figure(bare)}`)
}

/** Opens the counter as soon as there is a way to it, as a hurried cashier does. */
function openCounter(): void {
  // Before the program's own listener, which keeps some keys to itself.
  addEventListener('keydown', (event) => Object.assign(window, { pressed: event.timeStamp }), true)
  const look = () => {
    if (document.querySelector('[data-label="Item ya barcode"]')) return void performance.mark('counter ready')
    const buttons = [...document.querySelectorAll('button')]
    buttons.find((button) => /^Counter/.test(button.textContent.trim()))?.click()
    requestAnimationFrame(look)
  }
  requestAnimationFrame(look)
}

async function openProgram(browser: BrowserContext, address: string): Promise<Page> {
  const page = await browser.newPage()
  await page.addInitScript(openCounter)
  await page.goto(address)
  await page.waitForFunction(() => performance.getEntriesByName('all lists read').length > 0)
  await page.waitForFunction(() => performance.getEntriesByName('counter ready').length > 0)
  return page
}

async function measureStart(browser: BrowserContext, address: string) {
  const counter: number[] = []
  const lists: number[] = []
  let heap = 0
  for (let round = 0; round < 5; round++) {
    const page = await openProgram(browser, address)
    const reached = (name: string) => page.evaluate((name) => performance.getEntriesByName(name)[0].startTime, name)
    counter.push(await reached('counter ready'))
    lists.push(await reached('all lists read'))
    const devtools = await browser.newCDPSession(page)
    await devtools.send('HeapProfiler.collectGarbage')
    heap = (await devtools.send('Runtime.getHeapUsage')).usedSize / 1e6
    await page.close()
  }
  return { counter: middle(counter), lists: middle(lists), heap }
}

/** From the key until what it brings stands in the place. */
async function timeOfKey(page: Page, key: string, text: string, place: string): Promise<number> {
  await page.evaluate(
    ([text, place]) => {
      const { pressed } = Object(window)
      Object(window).took = new Promise((resolve) => {
        const look = () => {
          const shown = document.querySelector(place)?.textContent.toLowerCase()
          const isThere = Object(window).pressed !== pressed && shown?.includes(text)
          if (isThere) resolve(performance.now() - Object(window).pressed)
          else setTimeout(look)
        }
        look()
      })
    },
    [text, place],
  )
  await page.keyboard.press(key)
  return page.evaluate(() => Object(window).took)
}

async function measureCounter(browser: BrowserContext, address: string) {
  const page = await openProgram(browser, address)
  const letters: number[] = []
  for (const word of ['chai', 'noor', 'ghee']) {
    for (const [place, letter] of [...word].entries())
      letters.push(await timeOfKey(page, letter, word.slice(0, place + 1), '[data-highlighted]'))
    await page.keyboard.press('Escape')
  }
  const sales: number[] = []
  for (let round = 0; round < 7; round++) {
    for (let line = 1; line <= 8; line++) {
      await page.keyboard.type(String(8_964_000_000_000 + round * 8 + line))
      await page.keyboard.press('Enter')
    }
    await page.keyboard.press('F9')
    await page.getByRole('heading', { name: 'CheckOut' }).waitFor()
    sales.push(await timeOfKey(page, 'F9', 'bill ban gaya', 'body'))
    await page.keyboard.press('Enter')
  }
  await page.close()
  return { letter: middle(letters), sale: middle(sales) }
}

async function measureDocuments(page: Page) {
  return { picture: await page.evaluate('receiptPicture()'), pdf: await page.evaluate('reportPdf()') } as Record<
    string,
    number
  >
}

const folder = mkdtempSync(join(tmpdir(), 'tallivo-bench-'))
if (!preparePage()) process.exit(1)
console.log('A shop of five years: 20,000 products, 200,000 bills, 600,000 lines …')
writeShop(folder, 'shop.db', fiveYears)
const server = await serveTestPage('tests/bench/index.html', folder)
const browser = await chromium.launchPersistentContext(join(folder, 'browser'), {
  executablePath: findBrowser(),
  viewport: { width: 1366, height: 800 },
  // the window of the desktop program has none
  serviceWorkers: 'block',
})
try {
  const page = browser.pages()[0]
  await page.goto(server.page)
  const problem = await page.evaluate(`fill('/files/shop.db')`)
  if (problem) throw new Error(String(problem))
  const bare = bareSqlite(join(folder, 'shop.db'))
  const start = await measureStart(browser, server.program)
  print('page opened → counter ready for the first scan', start.counter, 1_000)
  print('page opened → all lists there', start.lists, 2_500, bare.readAll)
  print('heap with all lists', start.heap, 350, undefined, 'MB')
  const counter = await measureCounter(browser, server.program)
  print('"complete sale" pressed → stored and shown', counter.sale, 50, bare.sale)
  print('a letter typed in the product search → results', counter.letter, 16)
  const documents = await measureDocuments(page)
  print('receipt picture for the printer', documents.picture, 150)
  print('2,000-row report as PDF', documents.pdf, 1_000)
  const { upload, download } = await measureSync(join(folder, 'sync'))
  print('a year of bills → an empty server', upload.took)
  print('a sale meanwhile', upload.sale, 50)
  print('a year of bills → a second device', download.took)
  print('a sale meanwhile', download.sale, 50)
} finally {
  await browser.close()
  server.close()
  rmSync(folder, { recursive: true, force: true })
}
