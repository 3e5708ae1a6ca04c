import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, it } from 'vitest'
import { findBrowser } from '#app/findBrowser.ts'
import { patience } from '../openProgram.ts'
import { serveTestPage } from '../serveTestPage.ts'

it('tells in words that the storage is full, keeps every sale whole, and goes on when there is room', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-full-'))
  const server = await serveTestPage('tests/kill/index.html', folder)
  const browser = await chromium.launchPersistentContext(join(folder, 'browser'), { executablePath: findBrowser() })
  browser.setDefaultTimeout(patience)
  try {
    const page = browser.pages()[0]
    await page.goto(server.page)
    await page.waitForFunction(`typeof findFaults === 'function'`)
    await page.evaluate('findFaults()')
    const devtools = await browser.newCDPSession(page)
    const { origin } = new URL(server.page)
    await devtools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 200_000 })
    await expect(page.evaluate('sell()')).rejects.toThrow('storage bhar gayi hai')
    const full = (await page.evaluate('findFaults()')) as { sales: number; faults: string[] }
    expect(full.faults).toEqual([])
    await devtools.send('Storage.overrideQuotaForOrigin', { origin })
    page.evaluate('sell()').catch(() => undefined)
    await page.waitForFunction((sales) => Number(document.title) > sales + 3, full.sales)
  } finally {
    await browser.close()
    server.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 })
  }
})
