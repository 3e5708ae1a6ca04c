import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import type { Readable } from 'node:stream'
import { setTimeout } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'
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
  /** bills that the page had been told are stored */
  let stored = 0
  const look = async (page: Page) => {
    const found = (await page.evaluate('findFaults()')) as { sales: number; faults: string[] }
    if (found.sales < stored) found.faults.push(`${stored - found.sales} stored bills are gone`)
    return found
  }
  try {
    for (let round = 0; round < rounds; round++) {
      const { page, kill } = await open()
      const found = await look(page)
      if (found.faults.length > 0) return found
      page.evaluate('sell()').catch(() => undefined)
      await page.waitForFunction('Number(document.title) > 0')
      await setTimeout(50 + Math.random() * 250)
      stored = Number(await page.title())
      kill()
    }
    const { page, kill } = await open()
    const found = await look(page)
    kill()
    return found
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
