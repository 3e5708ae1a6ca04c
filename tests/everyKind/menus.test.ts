/*
 * Walks through every menu of each business kind in a real browser, first with an empty shop and
 * then with sample data. `watch` collects errors and requested files during the walks, and
 * `foreignScreens` looks those files up in the build's `modules.json` to find screens of other
 * kinds. The sample data goes straight to the database worker, so the page is reloaded before the
 * second walk. The last checks make sure that the walks really saw menus and data.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { type BusinessType, businessTypes, kinds } from '#core/kinds.ts'
import { pageFolder } from '#server/pageServer.ts'
import { signUp } from '../openProgram.ts'
import { testProgram } from '../testProgram.ts'
import { linkToPage, noteDatabaseWorker } from './linkToPage.ts'
import { sampleShops, shopBehind } from './sampleShops.ts'
import { regular } from './shops/SampleShop.ts'
import { smallMonitors, walkMenus, windows } from './walkMenus.ts'

/** The kinds that may load the screens of a folder. Those of all other folders are everybody's. */
const owners: Record<string, BusinessType[]> = {
  ...Object.fromEntries(businessTypes.map((kind) => [`editions/${kind}/`, [kind]])),
  'editions/pharmacy/': ['medical'],
  'editions/printShop/': ['inkvora'],
  'editions/restaurant/': ['dinaro'],
  'editions/ticketAgency/': ['airvane'],
  'editions/tourOperator/': ['caravo'],
  'editions/wallet/': ['easypaisa'],
  'editions/shopTemplate/': ['autoparts', 'hardware', 'medical'],
  'editions/generalStore/garments/': ['garments'],
}

/** The components and style sheets of other kinds in the files that the page has asked for. */
function foreignScreens(kind: BusinessType, requested: string[]): string[] {
  // Requests that are not scripts of the build, such as images, have no entry and count as no
  // modules.
  const modules: Record<string, string[]> = JSON.parse(readFileSync(join(pageFolder, 'modules.json'), 'utf8'))
  const screens = new Set(requested.flatMap((file) => modules[file] ?? []).filter((name) => /\.(tsx|css)$/.test(name)))
  // An empty set would make the check below pass without having looked at anything.
  if (screens.size === 0) throw new Error('No screen is known by the file that it came in.')
  // For `hardware`, `editions/pharmacy/` is foreign but `editions/shopTemplate/` is not, as its
  // owners include `hardware`. A folder missing from `owners` is foreign to nobody.
  const foreign = Object.keys(owners).filter((folder) => !owners[folder].includes(kind))
  return [...screens].filter((name) => foreign.some((folder) => name.startsWith(folder)))
}

/** Notes errors and requests. One to an outside address is an error, and is not sent. */
async function watch(page: Page) {
  const seen = { errors: [] as string[], requested: [] as string[] }
  page.on('pageerror', (error) => seen.errors.push(error.stack ?? error.message))
  page.on('console', (message) => {
    if (message.type() === 'error') seen.errors.push(`${message.text()} (${message.location().url})`)
  })
  // Drops the leading slash, so the path matches the file names in `modules.json`.
  page.on('request', (request) => seen.requested.push(new URL(request.url()).pathname.slice(1)))
  // The host must be followed by a colon or slash, so a longer name that merely begins with
  // `localhost` counts as outside.
  await page.context().route(/^https?:\/\/(?!(localhost|127\.0\.0\.1)[:/])/, (route) => {
    seen.errors.push(`An outside address was asked for: ${route.request().url()}`)
    return route.abort()
  })
  // The listeners go on filling this object, so it is read after the walks.
  return seen
}

async function fillAndRestart(page: Page, kind: BusinessType): Promise<void> {
  const shop = await shopBehind(linkToPage(page))
  await sampleShops[kind].fill(shop)
  for (const key of ['sale1', 'sale2']) await sampleShops[kind].sell(shop, key)
  await page.reload()
  // The reload empties the performance entries, so this one can only come from the new page, after
  // it has read the data.
  await page.waitForFunction(() => performance.getEntriesByName('all lists read').length > 0)
}

test.concurrent.for(businessTypes)(
  '%s: every menu entry opens, empty and with data, and only its own screens load',
  { timeout: 900_000 },
  async (kind, { expect, onTestFinished }) => {
    // These tests run side by side, so they use the `expect` and `onTestFinished` of their own
    // context, not the global ones.
    const page = await testProgram(onTestFinished).start()
    const seen = await watch(page)
    await page.emulateMedia({ reducedMotion: 'reduce' })
    // An init script takes effect at the next load. It has to be added before the reload, or the
    // database worker would start unnoticed and `linkToPage` could not reach it.
    await page.addInitScript(noteDatabaseWorker)
    await page.reload()
    await signUp(page, kinds[kind].card.name ?? kinds[kind].shortName, page.locator('[data-command]').first())

    // Between them the two walks see the pages in both layouts.
    const empty = await walkMenus(page, [windows.phone, windows.wide])
    await fillAndRestart(page, kind)
    const filled = await walkMenus(page, [windows.wide, windows.phone], smallMonitors)

    // Soft checks let the test go on, so one run reports every kind of fault.
    expect.soft(seen.errors).toEqual([])
    expect.soft(empty.faults, 'empty').toEqual([])
    expect.soft(filled.faults, 'with data').toEqual([])
    expect.soft(foreignScreens(kind, seen.requested), 'screens of other kinds').toEqual([])
    // A walk that finds no menus, or none of the data, proves nothing.
    expect(Math.min(empty.opened.length, filled.opened.length)).toBeGreaterThan(10)
    expect(filled.texts.some((text) => text.includes(regular))).toBe(true)
    expect(filled.amounts).toBeGreaterThan(100)
    expect(filled.buttons).toBeGreaterThan(5)
  },
)
