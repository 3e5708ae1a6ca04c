import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { build } from 'vite'
import { findBrowser } from '../../app/findBrowser.ts'
import { pageServer } from '../../server/pageServer.ts'

const root = join(import.meta.dirname, '../..')

/**
 * Kills the browser in the middle of selling, as often as asked, and looks at the shop's data after each time.
 * Gives the number of bills at the end, and whatever did not agree.
 */
export async function killWhileSelling(rounds: number): Promise<{ sales: number; faults: string[] }> {
  const profile = mkdtempSync(join(tmpdir(), 'tallivo-kill-'))
  await build({
    root,
    configFile: false,
    logLevel: 'error',
    worker: { format: 'es' },
    build: {
      outDir: join(profile, 'page'),
      target: 'es2023',
      rolldownOptions: { input: join(root, 'tests/kill/index.html') },
    },
  })
  const server = createServer(pageServer(join(profile, 'page')))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const address = `http://localhost:${(server.address() as AddressInfo).port}/tests/kill/index.html`
  const open = () => openPage(join(profile, 'browser'), address)
  try {
    for (let round = 0; round < rounds; round++) {
      const { page, kill } = await open()
      const { faults } = (await page.evaluate('findFaults()')) as { faults: string[] }
      if (faults.length > 0) return { sales: round, faults }
      page.evaluate('sell()').catch(() => undefined)
      await page.waitForFunction(`document.title > ''`)
      await setTimeout(50 + Math.random() * 250)
      kill()
    }
    const { page, kill } = await open()
    const result = await page.evaluate('findFaults()')
    kill()
    return result as { sales: number; faults: string[] }
  } finally {
    server.close()
    rmSync(profile, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 })
  }
}

async function openPage(profile: string, address: string) {
  const browser = await chromium.launchPersistentContext(profile, { executablePath: findBrowser(), headless: true })
  const page = browser.pages()[0]
  await page.goto(address)
  await page.waitForFunction(`typeof findFaults === 'function'`)
  return { page, kill: () => killBrowser(profile) }
}

/** All its processes at once, as when the power goes. */
function killBrowser(profile: string): void {
  const processes = execFileSync('ps', ['-eo', 'pid,args'], { encoding: 'utf8' }).split('\n')
  for (const line of processes.filter((line) => line.includes(profile))) {
    try {
      process.kill(Number(line.trim().split(' ')[0]), 'SIGKILL')
    } catch {
      // It went with its parent.
    }
  }
}
