import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, test } from 'vitest'
import { findBrowser } from '../app/findBrowser.ts'
import { pageFolder, pageServer } from '../server/pageServer.ts'
import { listen } from './openDevice.ts'

test('a page that was open once opens without its server, in its last version and with all that it loads later', async () => {
  const files = JSON.parse(readFileSync(join(pageFolder, 'files.json'), 'utf8'))
  const serve = pageServer(pageFolder, { remote: true })
  const server = await listen((request, response) => {
    if (request.url === '/files.json') response.end(JSON.stringify(files))
    else void serve(request, response)
  })
  const browser = await chromium.launch({ executablePath: findBrowser() })
  const page = await browser.newPage()
  await page.goto(new URL('/', server.address).href)
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  files.version = 'next'
  await page.reload()
  await expect.poll(() => page.evaluate(() => caches.keys())).toEqual(['Tallivo next'])
  server.close()
  await page.reload()
  await page.getByRole('button', { name: 'Login Karein' }).waitFor()
  expect(await page.evaluate(async () => (await fetch('/sounds/beep.mp3')).ok)).toBe(true)
  await browser.close()
})
