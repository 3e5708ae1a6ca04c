import { mkdtempSync, readdirSync, renameSync, rmSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { findBrowser } from '#app/findBrowser.ts'
import { openWindow } from '#app/openWindow.ts'
import type { BusinessType } from '#core/kinds.ts'
import type { ProgramOperations } from '#core/sync/HostOperations.ts'
import { preparePage } from '#tools/preparePage.ts'
import { bareSqlite } from './bareSqlite.ts'
import { benchOf, type FilledShop, fillShop } from './fillShop.ts'
import type { ShopFiller } from './fiveYearShop.ts'
import { holdBack } from './holdBack.ts'
import type { KindBench } from './KindBench.ts'
import { addBillAddOns } from './kinds/general.ts'
import { measureKind } from './measureKind.ts'
import { measureMemory } from './measureMemory.ts'
import { measureSync } from './measureSync.ts'

// Fills a shop with five years of work in a real browser and prints how long its user waits, beside what SQLite alone
// needs for the same rows. The limits are for a quiet machine.
//
//   npm run bench                      the general store, its papers, and sync
//   npm run bench -- <kind>            the general store and that kind; with --alone only that kind
//   npm run bench -- all               every kind
//   npm run bench -- sync              only sync
//   npm run bench -- slow [<kind>]     the general store or that kind as on an old computer, where the system can
//   npm run bench -- memory            what 1,000 sales with printed receipts leave in the window's memory

function print(what: string, took: number, limit?: number, beside = '', unit = 'ms'): void {
  const figure = (value: number) => `${value < 10 ? value.toFixed(1) : Math.round(value).toLocaleString('en')} ${unit}`
  const allowed = limit === undefined ? '' : `${took > limit ? 'OVER' : 'at most'} ${figure(limit)}`
  console.log([what.padEnd(50), figure(took).padStart(10), allowed.padEnd(18), beside].join('  '))
}

async function printKind(bench: KindBench, measure: ReturnType<typeof measureKind>, file: string): Promise<void> {
  const { limits = { ready: 1_500, loaded: 4_000, heap: 300 }, menu, report } = bench
  const bare = bareSqlite(file)
  const start = await measure.start()
  print('page opened → the main job can be done', start.ready, limits.ready)
  print('page opened → everything loaded', start.loaded, limits.loaded, `bare SQLite ${Math.round(bare.readAll)} ms`)
  print('heap with everything loaded', start.heap, limits.heap, '', 'MB')
  print('save pressed → stored and shown', await measure.save(), 50, `a bare sale ${bare.sale.toFixed(1)} ms`)
  print('a letter typed in the search → results', await measure.letter(), 16)
  const times = await measure.fromHome(Object.values(menu))
  for (const [at, label] of Object.keys(menu).entries()) print(`"${label}" pressed → its page`, times[at], 200)
  const reports = { ...(report && { 'a report': report }), ...bench.reports }
  const overAllTime = Object.entries(reports).map(
    ([name, press]) => [`${name} over all time`, { ...press, limit: 1_000 }] as const,
  )
  for (const works of [overAllTime, Object.entries(bench.jobs ?? {})]) {
    const waits = works.length > 0 ? await measure.reports(works.map(([, press]) => press)) : []
    for (const [at, { took, blocked }] of waits.entries()) {
      const [name, { limit }] = works[at]
      print(name, took, limit, `longest page task ${blocked ? Math.round(blocked) : 'under 50'} ms`)
    }
  }
}

async function printPapers(page: Page): Promise<void> {
  print('receipt picture for the printer', await page.evaluate<number>('receiptPicture()'), 150)
  print('2,000-row report as PDF', await page.evaluate<number>('reportPdf()'), 1_000)
}

/** An old shop computer: all of the browser together gets so much of one core. */
const oldComputer = 0.7

/** The usual limits stand beside the figures to compare with: only that of the first bill is meant for such a computer. */
async function benchSlow(kind: BusinessType, folder: string): Promise<void> {
  const held = holdBack(oldComputer, folder)
  if (!held) {
    console.error('Only Linux can hold a browser back, and only for root.')
    process.exitCode = 1
    return
  }
  const bench = await benchOf(kind)
  const shop = await fillShop(kind, join(folder, kind))
  process.env.TALLIVO_BROWSER = held.browser
  console.log(`\n${kind}, its browser held to ${oldComputer * 100} % of one core: ${bench.shop}`)
  try {
    await shop.inBrowser(async (browser) => {
      const measure = measureKind(browser, shop.server.program, bench)
      const start = await measure.start()
      print('page opened → the first scan is possible', start.ready, bench.limits?.ready ?? 1_500)
      print('the first bill of the day → its change is shown', await measure.firstSave(), 1_000)
      if (bench.scan) print('a scan → on the bill', await measure.scan(bench.scan), 50)
      print('save pressed → stored and shown', await measure.save(), 50)
      print('a letter typed in the search → results', await measure.letter(), 16)
    })
  } finally {
    shop.server.close()
    await held.release()
  }
}

/** In the program's own window: what a browser is told to watch takes memory as well. */
async function benchMemory(folder: string): Promise<void> {
  const shop = await fillShop('general', folder)
  renameSync(join(folder, 'browser'), join(folder, 'window'))
  const window = await openWindow({
    browsers: [findBrowser()!],
    folder,
    origin: new URL(shop.server.program).origin,
    operations: { hubInfo: async () => null } as Partial<ProgramOperations> as ProgramOperations,
    openOutside: () => {},
    browserOptions: ['--headless'],
  })
  try {
    await window.page.reload()
    const [first, last] = await measureMemory(window.page, (await benchOf('general')).scan!, [100, 1_000])
    console.log('\ngeneral: 1,000 sales with printed receipts')
    print('memory after 100 sales', first, undefined, '', 'MB')
    print('added until the last one', last - first, 50, '', 'MB')
  } finally {
    await window.close()
    shop.server.close()
  }
}

async function benchKind(kind: BusinessType, shop: FilledShop, withPapers: boolean): Promise<void> {
  const bench = await benchOf(kind)
  console.log(`\n${kind}: ${bench.shop}`)
  await shop.inBrowser(async (browser) => {
    await printKind(bench, measureKind(browser, shop.server.program, bench), shop.file)
    if (!withPapers) return
    const [page] = browser.pages()
    await page.goto(shop.server.page)
    await printPapers(page)
  })
}

/** Filling takes longer than measuring, so the shops are filled side by side first. A failure ends only its own kind. */
async function benchKinds(kinds: BusinessType[], folder: string, withPapers = false): Promise<void> {
  const failed = (kind: BusinessType) => (error: unknown) => {
    console.error(`${kind} failed:`, error)
    process.exitCode = 1
  }
  const shops = new Map<BusinessType, FilledShop>()
  const waiting = [...kinds]
  const fillWaiting = async () => {
    for (let kind = waiting.shift(); kind; kind = waiting.shift())
      await fillShop(kind, join(folder, kind)).then((shop) => shops.set(kind, shop), failed(kind))
  }
  await Promise.all(Array.from({ length: Math.ceil(availableParallelism() / 2) }, fillWaiting))
  for (const kind of kinds) {
    const shop = shops.get(kind)
    if (shop) await benchKind(kind, shop, withPapers).catch(failed(kind)).finally(shop.server.close)
  }
}

async function benchSync(folder: string): Promise<void> {
  const yearOfBills = (shop: ShopFiller) => shop.addTables({ products: 20_000, bills: 40_000, customers: 3_000 })
  const documents = (shop: ShopFiller) => {
    shop.addTables({ products: 50, bills: 0, customers: 0 })
    addBillAddOns(shop, 200_000)
  }
  console.log('\nsync')
  for (const [what, fill, limit] of [
    ['200,000 documents', documents, 30_000],
    ['a year of bills', yearOfBills, undefined],
  ] as const) {
    const { upload, download } = await measureSync(join(folder, what), fill)
    for (const [target, { took, processor, sale }] of Object.entries({
      'an empty server': upload,
      'a second device': download,
    })) {
      print(`${what} → ${target}`, took, limit, `processor ${Math.round(processor).toLocaleString('en')} ms`)
      print('a sale meanwhile', sale, 50)
    }
  }
}

const options = process.argv.slice(2)
const [wanted, slowKind = 'general'] = options.filter((option) => !option.startsWith('--'))
const known = readdirSync(join(import.meta.dirname, 'kinds')).map((name) => name.replace(/\.ts$/, ''))
const others = ['all', 'sync', 'slow', 'memory']
const unknown = wanted && ![...known, ...others].includes(wanted) ? wanted : known.includes(slowKind) ? '' : slowKind
if (unknown) {
  console.error(`There is no benchmark for "${unknown}". There are: ${[...known, ...others].join(', ')}.`)
  process.exit(1)
}
if (wanted !== 'sync' && !process.env.TALLIVO_PAGE && !preparePage()) process.exit(1)
const folder = mkdtempSync(join(tmpdir(), 'tallivo-bench-'))
try {
  if (!wanted) await benchKinds(['general'], folder, true)
  if (!wanted || wanted === 'sync') await benchSync(folder)
  else if (wanted === 'slow') await benchSlow(slowKind as BusinessType, folder)
  else if (wanted === 'memory') await benchMemory(folder)
  else {
    const kinds = new Set([
      ...(options.includes('--alone') ? [] : ['general']),
      ...(wanted === 'all' ? known : [wanted]),
    ])
    await benchKinds([...kinds] as BusinessType[], folder)
  }
} finally {
  rmSync(folder, { recursive: true, force: true })
}
