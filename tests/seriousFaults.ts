import { createRequire } from 'node:module'
import type { Page } from 'playwright-core'

/**
 * What axe finds seriously wrong with the accessibility of the page as it is now, or of one part of it. A notice that
 * comes while it looks is measured half faded in, so a fault is only what the next look finds, too.
 */
export async function seriousFaults(page: Page, part = 'html'): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window)))
    await page.addScriptTag({ path: createRequire(import.meta.url).resolve('axe-core/axe.min.js') })
  const found = await look(page, part)
  return found.length > 0 ? look(page, part) : found
}

function look(page: Page, part: string): Promise<string[]> {
  return page.evaluate(async (part) => {
    // colours are measured wrongly while a page is fading in
    const ending = document.getAnimations().filter((one) => one.effect?.getComputedTiming().endTime !== Infinity)
    await Promise.allSettled(ending.map((one) => one.finished))
    // Leaves out what is slow and can find nothing serious.
    const options = {
      resultTypes: ['violations'],
      selectors: false,
      preload: false,
      rules: { region: { enabled: false } },
    }
    const { violations }: import('axe-core').AxeResults = await Object(window).axe.run(part, options)
    const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')
    return serious.map(({ id, nodes }) => `${id}: ${nodes[0].html}`)
  }, part)
}
