import { chromium } from 'playwright-core'
import { expect, test } from 'vitest'
import { findBrowser } from '../app/findBrowser.ts'
import { pageFolder, pageServer } from '../server/pageServer.ts'
import { listen } from './openDevice.ts'

test('a page that was open once opens without its server, with all that it loads later', async () => {
  const server = await listen(pageServer(pageFolder, { remote: true }))
  const browser = await chromium.launch({ executablePath: findBrowser() })
  const page = await browser.newPage()
  await page.goto(new URL('/', server.address).href)
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  server.close()
  await page.reload()
  await page.getByRole('button', { name: 'Login Karein' }).waitFor()
  expect(await page.evaluate(async () => (await fetch('/sounds/beep.mp3')).ok)).toBe(true)
  await browser.close()
})
