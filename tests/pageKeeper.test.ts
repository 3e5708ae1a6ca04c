/*
 * Opens the built page in Chromium through a server whose answers the test can change, and checks
 * what the page can still do from its cache. The server first fails during a build, then announces
 * a new version, and at last is closed.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, test } from 'vitest'
import { findBrowser } from '#app/findBrowser.ts'
import { pageFolder, pageServer } from '#server/pageServer.ts'
import { listen } from './openDevice.ts'
import { patience } from './openProgram.ts'

test('a page that was open once opens without its server, soon with what it needs and later with all of its last version', async () => {
  const files = JSON.parse(readFileSync(join(pageFolder, 'files.json'), 'utf8'))
  files.files = files.files.filter((name: string) => !name.endsWith('.png'))
  const serve = pageServer(pageFolder, { remote: true })
  let isBeingBuilt = false
  const server = await listen((request, response) => {
    // Every request fails here, files.json too, so a reload that succeeds was answered from the
    // cache.
    if (isBeingBuilt) response.writeHead(404).end()
    else if (request.url === '/files.json') response.end(JSON.stringify(files))
    else void serve(request, response)
  })
  const browser = await chromium.launch({ executablePath: findBrowser() })
  const page = await browser.newPage()
  page.setDefaultTimeout(patience)
  const opens = async () => {
    await page.reload()
    await page.getByRole('button', { name: 'Login Karein' }).waitFor()
  }
  await page.goto(new URL('/', server.address).href)
  await expect.poll(() => page.evaluate(async () => (await caches.match('index.html')) !== undefined)).toBe(true)
  isBeingBuilt = true
  await opens()
  isBeingBuilt = false
  // The handler writes out `files` at each request, so this alone announces a new version.
  files.version = 'next'
  await opens()
  // The list must hold one name, so the cache of the earlier version has to be gone.
  await expect.poll(() => page.evaluate(() => caches.keys()), { timeout: 2 * patience }).toEqual(['Tallivo next'])
  server.close()
  await opens()
  // The login screen opened without this sound, so its presence shows that the remaining files
  // were kept too.
  expect(await page.evaluate(async () => (await fetch('/sounds/beep.mp3')).ok)).toBe(true)
  await browser.close()
})
