import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { chromium, type Locator, type Page } from 'playwright-core'
import { findBrowser } from '#app/findBrowser.ts'

export interface OpenProgram {
  page: Page
  /** where it runs; handed in again after `close`, the same shop opens */
  port: number
  /** the titles of what the page has printed */
  printed(): Promise<string[]>
  close(): Promise<void>
}

/** How long a test waits for the page, in milliseconds. What passes on a quiet machine has to pass on a busy one. */
export const patience = 90_000

const hoursWest = new Date().getUTCHours() - 12

/** A zone in which it is about noon now, so that no shop's day ends during a test. */
export const timezoneId = `Etc/GMT${hoursWest < 0 ? '' : '+'}${hoursWest}`

/** The environment for every program that a test starts. Its Wi-Fi sync listens and searches on loopback only. */
export const programEnv = (home: string, port: number | string = 0): NodeJS.ProcessEnv => ({
  ...process.env,
  TALLIVO_PORT: String(port),
  TALLIVO_HOME: home,
  TALLIVO_WIFI_LISTEN: '127.0.0.1',
  TALLIVO_WIFI_SEARCH: '127.0.0.1',
  TALLIVO_WIFI_PORT: '0',
  TALLIVO_WIFI_SEARCH_PORT: '0',
})

/** Starts the program and opens its page, each with its data in `folder`: once more in it is a restart. */
export async function openProgram(folder: string, port = 0): Promise<OpenProgram> {
  const program = spawn('node', [join(import.meta.dirname, '../app/main.ts'), '--no-window'], {
    env: programEnv(join(folder, 'home'), port),
  })
  const said = String(await Promise.race([once(program.stdout, 'data'), once(program.stderr, 'data')]))
  const address = said.match(/http:\S+/)?.[0]
  if (!address) throw new Error(said)
  const browser = await chromium.launchPersistentContext(join(folder, 'browser'), {
    executablePath: findBrowser(),
    args: [
      // a window without an address bar, which takes the browser seconds to prepare
      '--app=data:,',
      // no test reaches the internet, also not by a link to WhatsApp
      '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1',
    ],
    viewport: { width: 1366, height: 800 },
    timezoneId,
    // like the desktop program's window, which keeps no offline copy of the page
    serviceWorkers: 'block',
  })
  browser.setDefaultTimeout(patience)
  const page = browser.pages()[0] ?? (await browser.newPage())
  await page.addInitScript(printAtOnce)
  await page.goto(address)
  return {
    page,
    printed: () => page.evaluate(() => Object(window).printed ?? []),
    port: Number(new URL(address).port),
    async close() {
      await browser.close()
      program.kill()
      await once(program, 'exit')
    },
  }
}

/** A print dialog would wait for somebody. The program prints from a frame in its page. */
function printAtOnce(): void {
  window.print = () => {
    const shop = Object(window.top)
    shop.printed = [...(shop.printed ?? []), shop.document.title]
    window.dispatchEvent(new Event('afterprint'))
  }
}

/**
 * An Enter soon after one in a search field is not for what that has opened, unless another key came between. This one does
 * nothing else: it is held, so that it takes no message away.
 */
export async function nextEnter(page: Page): Promise<void> {
  await setTimeout(100)
  await page.evaluate(() => void window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Shift', repeat: true })))
}

/** Each text as a scanner or a quick cashier types it, with Enter after it. An empty one leaves what stands there. */
export async function type(page: Page, ...texts: string[]): Promise<void> {
  for (const text of texts) {
    if (!text) await nextEnter(page)
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
  }
  await nextEnter(page)
}

/**
 * Makes an account for a new shop on the program's own server, as its first user does, and waits for a text or a part of its
 * home. `kind` is what its card says: `card.name`, or else `shortName`, in `core/kinds.ts`.
 */
export async function signUp(
  page: Page,
  kind = 'General Store',
  home: string | Locator = 'Aaj ki Sale',
): Promise<void> {
  await page.getByRole('button', { name: 'Free account banayein' }).click()
  const typed = {
    'Business ka naam': 'Rehmat Super Store',
    'Aapka naam': 'Rehmat Ali',
    'Mobile number': '0300-0001234',
    Shehar: 'Multan',
    'Email address': 'rehmat@example.com',
  }
  for (const [label, text] of Object.entries(typed)) await page.getByLabel(label).fill(text)
  await page.getByLabel('Password', { exact: true }).fill('secret12')
  await page.getByText(kind, { exact: true }).first().click()
  await page.getByRole('button', { name: 'Account Banayein' }).click()
  await page.getByRole('button', { name: 'Haan, account banayein' }).click()
  // the welcome over the home may say the same words
  await (typeof home === 'string' ? page.getByText(home).first() : home).waitFor()
}
