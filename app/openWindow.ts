import {
  accessSync,
  chmodSync,
  constants,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  readlinkSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { hostname } from 'node:os'
import { join } from 'node:path'
import puppeteer, { type Browser, type Page, type Permission } from 'puppeteer-core'
import { errorText } from '#core/formats/texts.ts'
import type { ProgramOperations } from '#core/sync/HostOperations.ts'
import { bridge } from './bridge.ts'
import { rememberBrowser } from './findBrowser.ts'
import { keepOutForeignPages } from './keepOutForeignPages.ts'
import { openedOnce } from './openOutside.ts'
import { identifyWindow } from './ownServer.ts'

interface WindowOptions {
  /** the next one is tried when one fails */
  browsers: string[]
  /** the per-user folder; the window's storage lies in it */
  folder: string
  /** the page's address, without a closing "/" */
  origin: string
  operations: ProgramOperations
  openOutside: (address: string) => unknown
  /** further command line options of the browser */
  browserOptions?: string[]
}

export interface ProgramWindow {
  page: Page
  comeForward(): Promise<void>
  close(): Promise<void>
  /** Settles when the window is closed and the browser has written everything. */
  closed: Promise<void>
}

/** Granted together, because granting some denies all others. Without the first, the browser may drop a shop's data. */
const permissions: Permission[] = [
  'persistent-storage',
  'camera',
  'clipboard-read',
  'clipboard-write',
  'clipboard-sanitized-write',
  'notifications',
  'geolocation',
]

/** The browser reads them when it first starts, and keeps them. */
const firstPreferences = {
  // it offers to save passwords and addresses, and fills in those of other customers: a till must not
  credentials_enable_service: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
  // it would print date, title and address around every paper with margins
  printing: { print_header_footer: false },
}

function prepareProfile(profile: string): void {
  const folder = join(profile, 'Default')
  const file = join(folder, 'Preferences')
  mkdirSync(folder, { recursive: true })
  // the shop's data is for this user of the computer only
  chmodSync(profile, 0o700)
  if (!existsSync(file)) writeFileSync(file, JSON.stringify(firstPreferences))
}

/**
 * A browser that lost its power has left its lock behind. Once the computer has another name, the lock seems to be another
 * computer's, and the browser would ask about it instead of opening the shop.
 */
function removeForeignLock(profile: string): void {
  const lock = join(profile, 'SingletonLock')
  try {
    // such as "computer-4711"
    if (readlinkSync(lock).replace(/-\d+$/, '') !== hostname()) rmSync(lock)
  } catch {
    // there is none
  }
}

/** With these bytes ends every table of the list in which the browser finds a page's files. */
const endOfTable = Buffer.from('57fb808b247547db', 'hex')

/**
 * A power cut can leave a table of that list empty or cut off, and the browser would then refuse the shop its files for good.
 * Without the table it makes a new list, and after a login the shop has its data again. What lay here is kept aside.
 */
function removeCutTables(profile: string): void {
  const storage = join(profile, 'Default', 'File System')
  const names = existsSync(storage) ? readdirSync(storage, { recursive: true, encoding: 'utf8' }) : []
  const cut = names
    .filter((name) => name.endsWith('.ldb'))
    .map((name) => join(storage, name))
    .filter((table) => !readFileSync(table).subarray(-endOfTable.length).equals(endOfTable))
  if (cut.length === 0) return
  const aside = `${storage}.damaged`
  try {
    cpSync(storage, aside, { recursive: true })
  } catch (error) {
    // on a full disk the shop itself needs the room
    rmSync(aside, { recursive: true, force: true })
    throw error
  }
  for (const table of cut) rmSync(table)
}

/**
 * The browser keeps the code that it has compiled for the next start. Left to itself it forgets to look for the page's, and
 * to store the database's: an old computer would compile both again every morning, before the first sale.
 */
export const keepCompiledCode = [
  '--disable-features=BackgroundResourceFetch',
  '--js-flags=--wasm-caching-timeout-ms=0 --wasm-caching-threshold=40000',
]

/** On a full disk the shop still opens. */
function whereThereIsRoom(write: () => void): void {
  try {
    write()
  } catch (error) {
    console.error(errorText(error))
  }
}

function launch(browser: string, { folder, origin, browserOptions = [] }: WindowOptions): Promise<Browser> {
  const profile = join(folder, 'window')
  removeForeignLock(profile)
  whereThereIsRoom(() => prepareProfile(profile))
  whereThereIsRoom(() => removeCutTables(profile))
  return puppeteer.launch({
    executablePath: browser,
    pipe: true,
    // the browser would keep a copy of all that the page loads, and of every receipt that is drawn for the printer
    networkEnabled: false,
    headless: false,
    userDataDir: profile,
    defaultViewport: null,
    ignoreDefaultArgs: ['--enable-automation', 'about:blank'],
    // a signal ends the program in order, with the shop's data written
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    args: [
      `--app=${origin}/`,
      // in the system's bar it is a program of its own, not one more window of the browser
      '--class=Tallivo',
      '--window-size=1366,800',
      '--window-position=0,0',
      '--start-maximized',
      '--no-default-browser-check',
      '--hide-crash-restore-bubble',
      '--autoplay-policy=no-user-gesture-required',
      // the Main device's page serves the whole shop, also while its window is minimised or covered
      '--disable-background-timer-throttling',
      '--disable-backgrounding-occluded-windows',
      '--disable-renderer-backgrounding',
      ...keepCompiledCode,
      '--remote-debugging-pipe',
      // from an administrator's terminal on Windows, Chrome and Edge would start themselves again and lose the pipe
      '--do-not-de-elevate',
      '--edge-skip-compat-layer-relaunch',
      ...browserOptions,
      // as root it only runs without its sandbox; the second option hides the warning about that
      ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
    ],
  })
}

async function comeForward(page: Page): Promise<void> {
  const session = await page.createCDPSession()
  const { windowId, bounds } = await session.send('Browser.getWindowForTarget')
  if (bounds.windowState === 'minimized') {
    await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } })
  }
  await session.detach()
  await page.bringToFront()
}

/**
 * Opens the program's window. Serve the page only after this has resolved: until then foreign pages are not blocked and
 * the bridge is missing.
 */
export async function openWindow(options: WindowOptions): Promise<ProgramWindow> {
  const failures: unknown[] = []
  for (const program of options.browsers) {
    let browser: Browser | undefined
    try {
      browser = await launch(program, options)
      const window = await connect(browser, program, options)
      whereThereIsRoom(() => rememberBrowser(options.folder, program))
      return window
    } catch (error) {
      failures.push(error)
      await browser?.close().catch(() => {})
    }
  }
  const reason = mayWriteIn(options.folder)
    ? 'Browser ki window nahi khuli. Computer restart karein ya doosra browser install karein.'
    : `Dukaan ke folder mein kuch likha nahi ja sakta: ${options.folder}. Disk aur is folder ki permission check karwayein.`
  // what the browsers said is for whoever helps the shopkeeper
  throw new Error(reason, { cause: failures })
}

/** Not on a disk that became read-only after errors, nor in what an administrator's start has left behind. */
function mayWriteIn(folder: string): boolean {
  try {
    for (const place of [folder, join(folder, 'window')]) if (existsSync(place)) accessSync(place, constants.W_OK)
    return true
  } catch {
    return false
  }
}

async function connect(browser: Browser, program: string, options: WindowOptions): Promise<ProgramWindow> {
  const { origin, operations } = options
  const { handOn, takeBack } = openedOnce(program, options.openOutside)
  const closed = new Promise<void>((resolve) => browser.process()!.once('exit', () => resolve()))
  const session = await browser.target().createCDPSession()
  // `browser.close()` would kill a browser that is already closing, while it still writes the shop's data
  const close = () => {
    session.send('Browser.close').catch(() => {})
    return closed
  }
  await keepOutForeignPages(browser, origin, handOn, takeBack)
  await identifyWindow(browser, origin)
  await browser.defaultBrowserContext().overridePermissions(origin, permissions)
  const [page] = await browser.pages()
  await bridge(page, origin, { ...operations, openOutside: async (address) => handOn(address) })
  page.once('close', close)
  return { page, comeForward: () => comeForward(page), close, closed }
}
