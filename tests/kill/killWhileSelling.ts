import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import type { Readable } from 'node:stream'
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
  const args = ['--headless=new', '--remote-debugging-port=0', `--user-data-dir=${profile}`]
  if (process.getuid?.() === 0) args.push('--no-sandbox')
  // With a process group of its own all of it can go at once, as when the power fails.
  const browser = spawn(findBrowser()!, args, { detached: true, stdio: ['ignore', 'ignore', 'pipe'] })
  const { page } = await connect(browser.stderr)
  await page.goto(address)
  await page.waitForFunction(`typeof findFaults === 'function'`)
  return { page, kill: () => process.kill(-browser.pid!, 'SIGKILL') }
}

/** The browser says where it listens, among other things. */
async function connect(said: Readable) {
  for await (const line of createInterface(said)) {
    const address = line.match(/ws:\S+/)?.[0]
    if (!address) continue
    said.resume()
    const [context] = (await chromium.connectOverCDP(address)).contexts()
    return { page: context.pages()[0] ?? (await context.newPage()) }
  }
  throw new Error('The browser did not start.')
}
