import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { type BrowserContext, chromium } from 'playwright-core'
import { findBrowser } from '#app/findBrowser.ts'
import { keepCompiledCode } from '#app/openWindow.ts'
import type { BusinessType } from '#core/kinds.ts'
import { serveTestPage } from '../serveTestPage.ts'
import { writeShop } from './fiveYearShop.ts'
import type { KindBench } from './KindBench.ts'

export const benchOf = async (kind: BusinessType): Promise<KindBench> => (await import(`./kinds/${kind}.ts`)).bench

/** A browser profile that holds a kind's five years. It belongs to the address of its server. */
export interface FilledShop {
  file: string
  server: Awaited<ReturnType<typeof serveTestPage>>
  inBrowser(work: (browser: BrowserContext) => Promise<void>): Promise<void>
}

/** The database is written by a process of its own, so that several shops can be filled at once. */
export async function fillShop(kind: BusinessType, folder: string): Promise<FilledShop> {
  await promisify(execFile)(process.execPath, [import.meta.filename, kind, folder])
  const server = await serveTestPage('tests/bench/index.html', folder)
  const inBrowser: FilledShop['inBrowser'] = async (work) => {
    const browser = await chromium.launchPersistentContext(join(folder, 'browser'), {
      executablePath: findBrowser(),
      viewport: { width: 1366, height: 800 },
      args: keepCompiledCode,
      // the window of the desktop program has none
      serviceWorkers: 'block',
    })
    await work(browser).finally(() => browser.close())
  }
  await inBrowser(async (browser) => {
    const [page] = browser.pages()
    await page.goto(server.page)
    const problem = await page.evaluate(`fill('/files/shop.db')`)
    if (problem) throw new Error(String(problem))
  }).catch((error) => {
    server.close()
    throw error
  })
  return { file: join(folder, 'shop.db'), server, inBrowser }
}

if (import.meta.main) {
  const [kind, folder] = process.argv.slice(2) as [BusinessType, string]
  writeShop(folder, kind, (await benchOf(kind)).fill)
}
