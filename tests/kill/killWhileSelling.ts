import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { findBrowser } from '../../app/findBrowser.ts'
import { serveTestPage } from '../serveTestPage.ts'

/**
 * Kills the browser in the middle of selling, as often as asked, and looks at the shop's data after each time.
 * Gives the number of bills at the end, and whatever did not agree.
 */
export async function killWhileSelling(rounds: number): Promise<{ sales: number; faults: string[] }> {
  const profile = mkdtempSync(join(tmpdir(), 'tallivo-kill-'))
  const server = await serveTestPage('tests/kill/index.html', profile)
  const open = () => openPage(join(profile, 'browser'), server.page)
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
