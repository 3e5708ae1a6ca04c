import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createInterface } from 'node:readline'
import type { Readable } from 'node:stream'
import { chromium, type Page } from 'playwright-core'
import { findBrowser } from '#app/findBrowser.ts'

/** Pages in the background draw no frames, by which Playwright would look. */
export const patient = { polling: 50, timeout: 120_000 }

/** A browser that can be killed. Its pages are ready once they have their function `ready`. */
export function startBrowser(profile: string, ready = 'findFaults') {
  // a first page of its own, caught in its start, could keep who connects waiting forever
  const args = ['--headless=new', '--no-startup-window', '--remote-debugging-port=0', `--user-data-dir=${profile}`]
  if (process.getuid?.() === 0) args.push('--no-sandbox')
  // With a process group of its own all of it can go at once, as when the power fails.
  const browser = spawn(findBrowser()!, args, { detached: true, stdio: ['ignore', 'ignore', 'pipe'] })
  const context = connect(browser.stderr)
  return {
    async openPage(address: string): Promise<Page> {
      const page = await (await context).newPage()
      await page.goto(address, { timeout: patient.timeout })
      await page.waitForFunction(`typeof ${ready} === 'function'`, 0, patient)
      return page
    },
    async kill(): Promise<void> {
      process.kill(-browser.pid!, 'SIGKILL')
      await once(browser, 'exit')
    },
  }
}

/** The browser says where it listens, among other things. */
async function connect(said: Readable) {
  for await (const line of createInterface(said)) {
    const address = line.match(/ws:\S+/)?.[0]
    if (!address) continue
    said.resume()
    return (await chromium.connectOverCDP(address, { timeout: patient.timeout })).contexts()[0]
  }
  throw new Error('The browser did not start.')
}
