import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { allData } from '#web/data.ts'
import { serveTestPage } from '../serveTestPage.ts'
import { startBrowser } from './startBrowser.ts'

/** Shops whose sums are counted anew; the store is marked as one of an early version, whose tables are all made anew. */
const shops = [
  { kind: 'medical', version: 6 },
  { kind: 'general', version: 4 },
]

/** Every row of every table. */
function contentOf(folder: string, file: string): Record<string, unknown[]> {
  const database = nodeFiles(folder).open(file)
  const tables = database.all<{ name: string }>("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name")
  const rows = tables.map(({ name }) => [name, database.all(`SELECT * FROM \`${name}\``)])
  database.close()
  return Object.fromEntries(rows)
}

test('an update that is killed at any moment leaves a shop with everything in it, once, and it goes on selling', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-upgrade-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 }))
  const updated = shops.map(({ kind, version }) => {
    const old = gunzipSync(readFileSync(join(import.meta.dirname, `../lastRelease/${kind}.db.gz`)))
    const files = nodeFiles(join(folder, kind))
    writeFileSync(join(folder, kind, 'shop.db'), old)
    const database = files.open('shop.db')
    database.exec(`PRAGMA user_version = ${version}; UPDATE tally_rules SET rules = ''`)
    database.close()
    writeFileSync(join(folder, `${kind}.db`), files.read('shop.db'))
    const store = new ShopStore(files, allData)
    // as the browser does to show what it has: whatever waits in a backup counts as sent
    store.exportFile()
    store.close()
    return contentOf(join(folder, kind), 'shop.db')
  })
  const server = await serveTestPage('tests/kill/upgrade.html', folder)
  onTestFinished(() => void server.close())

  async function inBrowser<T>(work: (page: Page, at: number) => Promise<T>): Promise<T[]> {
    const { openPage, kill } = startBrowser(join(folder, 'browser'), 'openShop')
    try {
      const addresses = shops.map(({ kind }) => server.page.replace('//', `//${kind}.`))
      return await Promise.all(addresses.map(async (address, at) => work(await openPage(address), at)))
    } finally {
      await kill()
    }
  }
  await inBrowser((page) => page.evaluate('putShop()'))
  const stopped: unknown[] = []
  for (const writes of [5, 40, 70, 100])
    stopped.push(...(await inBrowser((page) => page.evaluate(`openShop(${writes})`))).filter((found) => !found))
  expect(stopped.length).toBeGreaterThan(4)
  const sales = await inBrowser(async (page, at) => {
    const found = await page.evaluate<number[]>('openShop(Infinity)')
    writeFileSync(join(folder, `found${at}.db`), new Uint8Array(found))
    return page.evaluate<number>('sell()')
  })
  for (const [at, content] of updated.entries()) expect(contentOf(folder, `found${at}.db`)).toMatchObject(content)
  expect(sales).toEqual([3, 3])
})
