import { execFileSync } from 'node:child_process'
import type { Page } from 'puppeteer-core'
import type { KindBench } from './KindBench.ts'

/** Megabytes of the page's process when all that can be freed is: the heap, and pictures and fonts beside it. */
async function memoryOf(page: Page): Promise<number> {
  const devtools = await page.createCDPSession()
  // What only a finalizer holds is freed by the next collection.
  for (let round = 0; round < 3; round++) await devtools.send('HeapProfiler.collectGarbage')
  await devtools.detach()
  await new Promise((resolve) => setTimeout(resolve, 2_000))
  const browser = await page.browser().target().createCDPSession()
  const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
  await browser.detach()
  const pages = processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => String(id))
  const sizes = execFileSync('ps', ['-o', 'rss=', '-p', pages.join()], { encoding: 'utf8' }).trim().split('\n')
  return Math.max(...sizes.map(Number)) / 1_000
}

// The browser library's own search for texts keeps every page that it has looked at.
const shown = (page: Page, text: string) =>
  page.waitForFunction((text) => document.body.textContent.includes(text), { polling: 'raf' }, text)
const press = (page: Page, label: string) =>
  page.evaluate((label) => {
    const buttons = [...document.querySelectorAll('button')]
    buttons.find(({ textContent }) => textContent.trim().startsWith(label))!.click()
  }, label)

/** Sells at a counter that never closes, prints each receipt, and gives the memory after so many sales. */
export async function measureMemory(page: Page, { code }: NonNullable<KindBench['scan']>, after: number[]) {
  page.setDefaultTimeout(120_000)
  await page.waitForFunction(() => performance.getEntriesByName('all lists read')[0])
  await press(page, 'Counter')
  const sizes: number[] = []
  for (let sale = 1; sale <= Math.max(...after); sale++) {
    // It also ends the print before: a headless browser opens no dialog and tells nothing.
    await page.keyboard.type(`${code(sale)}\n`)
    await page.keyboard.press('F9')
    await shown(page, 'Confirm Sale')
    await page.keyboard.press('F9')
    await shown(page, 'Bill ban gaya')
    await press(page, 'Print Receipt')
    // the name of the print job, while it is open
    await page.waitForFunction(() => document.title.startsWith('Bill '), { polling: 'raf' })
    if (after.includes(sale)) sizes.push(await memoryOf(page))
  }
  return sizes
}
