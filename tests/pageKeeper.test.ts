import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, test } from 'vitest'
import { findBrowser } from '#app/findBrowser.ts'
import { pageFolder, pageServer } from '#server/pageServer.ts'
import { listen } from './openDevice.ts'
import { patience } from './openProgram.ts'

test('a page that was open once opens without its server, in its last version and with all that it loads later', async () => {
  const files = JSON.parse(readFileSync(join(pageFolder, 'files.json'), 'utf8'))
  const serve = pageServer(pageFolder, { remote: true })
  let checks = 0
  const server = await listen((request, response) => {
    if (request.url !== '/files.json') return void serve(request, response)
    checks++
    response.end(JSON.stringify(files))
  })
  const browser = await chromium.launch({ executablePath: findBrowser() })
  const page = await browser.newPage()
  page.setDefaultTimeout(patience)
  await page.goto(new URL('/', server.address).href)
  // the first keeps the page, and the second finds that it is kept: from then on nothing is being fetched
  await expect.poll(() => checks).toBe(2)
  files.version = 'next'
  await page.reload()
  await expect.poll(() => page.evaluate(() => caches.keys())).toEqual(['Tallivo next'])
  server.close()
  await page.reload()
  await page.getByRole('button', { name: 'Login Karein' }).waitFor()
  expect(await page.evaluate(async () => (await fetch('/sounds/beep.mp3')).ok)).toBe(true)
  await browser.close()
})
