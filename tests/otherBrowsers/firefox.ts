/*
 * Starts Firefox through Puppeteer and wraps its one page as an `OtherBrowser`, with the same
 * patience as the other page tests.
 */
import { launch } from 'puppeteer-core'
import { patience } from '../openProgram.ts'
import { pathOf } from './needed.ts'
import type { OtherBrowser } from './OtherBrowser.ts'

/** Firefox without a window. */
export async function openFirefox(): Promise<OtherBrowser> {
  const browser = await launch({
    browser: 'firefox',
    executablePath: pathOf('firefox-esr'),
    timeout: patience,
    protocolTimeout: patience,
  })
  const [page = await browser.newPage()] = await browser.pages()
  page.setDefaultTimeout(patience)
  await page.setViewport({ width: 1366, height: 800 })
  return {
    open: async (address) => void (await page.goto(address)),
    goBack: () => page.goBack(),
    // The wrapper lets a script use `return` and `await`; `evaluate` waits for the promise and
    // hands back its result.
    run: (script) => page.evaluate(`(async () => { ${script} })()`),
    click: (x, y) => page.mouse.click(x, y),
    type: (text) => page.keyboard.type(text),
    close: () => browser.close(),
  }
}
