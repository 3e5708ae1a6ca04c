import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, it } from 'vitest'
import { findBrowser } from '#app/findBrowser.ts'
import { patience } from '../openProgram.ts'
import { serveTestPage } from '../serveTestPage.ts'

/** As when a virus scanner looks into one of the files just then. */
const failOnce = `
  const create = FileSystemFileHandle.prototype.createSyncAccessHandle
  let calls = 0
  FileSystemFileHandle.prototype.createSyncAccessHandle = function () {
    if (++calls === 3) throw new DOMException('held', 'NoModificationAllowedError')
    return create.call(this)
  };`

/** What Chromium says when its folder lies on a full disk. */
const fullDisk = `
  navigator.storage.getDirectory = () => Promise.reject(new DOMException('', 'InvalidStateError'));`

it('a file that cannot be opened for a moment costs the shop nothing, and a full disk is called so', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-held-'))
  const server = await serveTestPage('tests/kill/index.html', folder)
  const browser = await chromium.launchPersistentContext(join(folder, 'browser'), { executablePath: findBrowser() })
  browser.setDefaultTimeout(patience)
  const open = async () => {
    const page = await browser.newPage()
    await page.goto(server.page)
    await page.waitForFunction(`typeof findFaults === 'function'`)
    return page
  }
  /** Puts a script in front of the database worker's. */
  const change = (script: string) =>
    browser.route(/worker.*\.js$/, async (route) => {
      const answer = await route.fetch()
      await route.fulfill({ response: answer, body: script + (await answer.text()) })
    })
  try {
    const first = await open()
    first.evaluate('sell()').catch(() => undefined)
    await first.waitForFunction(() => Number(document.title) > 3)
    await first.close()

    await change(failOnce)
    const second = await open()
    await expect(second.evaluate('findFaults()')).rejects.toThrow('Browser is page ko data rakhne nahi de raha')
    const { sales, faults } = (await second.evaluate('findFaults()')) as { sales: number; faults: string[] }
    expect(faults).toEqual([])
    expect(sales).toBeGreaterThan(3)
    await second.close()

    await browser.unroute(/worker.*\.js$/)
    await change(fullDisk)
    const third = await open()
    await expect(third.evaluate('findFaults()')).rejects.toThrow('Computer ki storage bhar gayi hai')
  } finally {
    await browser.close()
    server.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 })
  }
})
