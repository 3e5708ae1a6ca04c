import type { Locator, Page } from 'playwright-core'
import { patience } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { type Layout, readLayout } from './readLayout.ts'

export interface Walk {
  /** the ids of the entries that were opened */
  opened: string[]
  /** the text of every screen that was looked at */
  texts: string[]
  /** how many amounts and main buttons were looked at on small monitors */
  amounts: number
  buttons: number
  faults: string[]
}

interface Size {
  width: number
  height: number
}

export const windows = { wide: { width: 1366, height: 800 }, phone: { width: 390, height: 844 } }

/** an old one, and a laptop's 1366×768 enlarged to 125 % and to 150 % */
export const smallMonitors = [
  { width: 1024, height: 768 },
  { width: 1093, height: 614 },
  { width: 911, height: 512 },
]

const tenSeconds = 10_000

/** stands for the button that opens the drawer or the menu page, which has no id */
const menuButton = '☰'
const inUse = ':not([inert] *) >> visible=true'
const brokenText = /.{0,40}(Yeh page ruk gaya|Yeh page nahi khul saka|\bundefined\b|\bNaN\b|\[object ).{0,40}/

/** Runs in the page: what the user has in front of him. `name` is empty while the screen is still loading. */
function readScreen() {
  const shown = (selector: string) =>
    [...document.querySelectorAll<HTMLElement>(selector)].filter(
      (one) => one.checkVisibility() && !one.closest('[inert]'),
    )
  const dialog = shown('[role="dialog"]').at(-1)
  const [main] = shown('main')
  // biome-ignore lint/performance/useDomNodeTextContent: hidden tabs stay in the page, and their text must not count
  const text = (dialog ?? main)?.innerText ?? ''
  const isLoading =
    !text.trim() || shown('[aria-label="Khul raha hai"]').length > 0 || /tayyar ho raha|figures ready/.test(text)
  const title = dialog ? `dialog ${dialog.querySelector('h2')?.textContent}` : shown('main h1')[0]?.textContent
  const marked = shown('[aria-current="page"]').map(({ dataset }) => dataset.command ?? '')
  const entries = shown('[data-command], button[aria-label="Menu"]').map(({ dataset }) => dataset.command ?? '☰')
  const rows = shown('nav [data-command]').map(({ dataset }) => dataset.command)
  const hasBack = shown('header button:is([aria-label="Wapas"], [aria-label="Back"])').length > 0
  return { name: isLoading ? '' : `${title} (${marked})`, isDialog: !!dialog, hasBack, marked, rows, text, entries }
}

type Screen = ReturnType<typeof readScreen>

/** The screen once it is loaded and as wanted, in two looks with a frame between them; undefined if that never comes. */
async function settled(page: Page, isWanted: (screen: Screen) => unknown): Promise<Screen | undefined> {
  let before = ''
  for (const giveUp = Date.now() + patience; Date.now() < giveUp; ) {
    const screen = await page.evaluate(readScreen)
    if (screen.name && screen.name === before && (await isWanted(screen))) return screen
    before = screen.name
    await page.evaluate(() => new Promise(requestAnimationFrame))
  }
  return undefined
}

/** Presses, and gives the other screen that this leads to. */
async function leave(page: Page, from: Screen, press: Promise<void>, problem: string): Promise<Screen> {
  await press
  const screen = await settled(page, ({ name }) => name !== from.name)
  if (!screen) throw new Error(`${problem} on ${from.name}.`)
  return screen
}

const buttonOf = (page: Page, entry: string): Locator =>
  page.locator((entry === menuButton ? 'button[aria-label="Menu"]' : `[data-command="${entry}"]`) + inUse).first()

/** As a user finds it: Escape out of a dialog, the back button of a page, or the home's entry in the menu. */
async function goHome(page: Page, from: Screen, home: Screen): Promise<void> {
  const back = page.locator(`header button:is([aria-label="Wapas"], [aria-label="Back"])${inUse}`).first()
  const homeEntry = buttonOf(page, home.marked[0])
  for (let screen = from, steps = 0; screen.name !== home.name; steps++) {
    if (steps === 5) throw new Error(`The way back from ${from.name} goes in a circle.`)
    const press = screen.isDialog ? page.keyboard.press('Escape') : (screen.hasBack ? back : homeEntry).click()
    screen = await leave(page, screen, press, 'There is no way back')
  }
}

/** A page whose menu has both the home and the next entry is no dead end, and saves the detour. */
const leadsOn = ({ isDialog, hasBack, rows }: Screen, home: Screen, [next]: string[]): boolean =>
  !isDialog && !hasBack && rows.includes(home.marked[0]) && rows.includes(next)

/**
 * Some entries only do their work and say so. Where a menu closes before its entry has loaded, the home shows in between;
 * it is the answer only where it was asked for.
 */
async function openEntry(page: Page, from: Screen, entry: string, home: Screen): Promise<Screen> {
  const notices = () => page.locator('[aria-live] > *').allTextContents()
  const before = await notices()
  await buttonOf(page, entry).click()
  const isHere = from.marked.includes(entry)
  const between = home.marked.includes(entry) ? [from.name] : [from.name, home.name]
  const hasSaid = async () => (await notices()).some((text) => !before.includes(text))
  const screen = await settled(page, ({ name }) => isHere || !between.includes(name) || hasSaid())
  if (!screen) throw new Error(`"${entry}" opens nothing.`)
  return screen
}

/** What measures itself is drawn once more, on a busy machine some time later. So a fault is only what stays. */
async function settledLayout(page: Page): Promise<Layout> {
  for (const giveUp = Date.now() + tenSeconds; ; ) {
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
    const layout = await page.evaluate(readLayout)
    if (layout.faults.length === 0 || Date.now() > giveUp) return layout
  }
}

/** Looks at the open screen on other monitors. */
async function lookOn(page: Page, monitors: Size[], walk: Walk, label: string): Promise<void> {
  for (const size of monitors) {
    await page.setViewportSize(size)
    const { amounts, buttons, faults } = await settledLayout(page)
    walk.amounts += amounts
    walk.buttons += buttons
    walk.faults.push(...faults.map((fault) => `${label}, ${size.width} wide: ${fault}`))
  }
}

/**
 * Opens every entry that can be reached from the home, also those of the menus that other entries open. An entry that
 * stands in several menus is opened once, in the first of the windows that shows it. What the very first one shows is also
 * looked at on the small monitors.
 */
export async function walkMenus(page: Page, sizes: Size[], small: Size[] = []): Promise<Walk> {
  const walk: Walk = { opened: [], texts: [], amounts: 0, buttons: 0, faults: [] }
  const known = new Set<string>()
  for (const size of sizes) {
    await page.setViewportSize(size)
    const home = await settled(page, ({ marked }) => marked.length > 0)
    if (!home) throw new Error('The home does not open.')
    known.delete(menuButton)
    const paths: string[][] = [[]]
    let screen = home
    for (const path of paths) {
      if (!leadsOn(screen, home, path)) {
        await goHome(page, screen, home)
        screen = home
      }
      for (const entry of path) screen = await openEntry(page, screen, entry, home)
      const label = path.at(-1) ?? 'the home'
      if (path.length > 0) walk.opened.push(label)
      // The frame around the pages is looked at with the home.
      const part = path.length === 0 ? 'html' : screen.isDialog ? '[role="dialog"]' : 'main'
      const faults = [...(await seriousFaults(page, part)), ...(screen.text.match(brokenText)?.slice(0, 1) ?? [])]
      walk.faults.push(...faults.map((fault) => `${label}, ${size.width} wide: ${fault}`))
      if (size === sizes[0] && small.length > 0) {
        const { rows } = await page.evaluate(readScreen)
        await lookOn(page, small, walk, label)
        await page.setViewportSize(size)
        // a menu that a small monitor hides comes back
        await settled(page, (screen) => screen.rows.length === rows.length)
      }
      screen = await page.evaluate(readScreen)
      walk.texts.push(screen.text)
      for (const entry of screen.entries) {
        if (!known.has(entry)) paths.push([...path, entry])
        known.add(entry)
      }
    }
    await goHome(page, screen, home)
  }
  return walk
}
