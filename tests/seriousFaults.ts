import { createRequire } from 'node:module'
import type { Page } from 'playwright-core'

/** What axe finds seriously wrong with the accessibility of the page as it is now. */
export async function seriousFaults(page: Page): Promise<string[]> {
  await page.addScriptTag({ path: createRequire(import.meta.url).resolve('axe-core/axe.min.js') })
  return page.evaluate(async () => {
    // colours are measured wrongly while a page is fading in
    const ending = document.getAnimations().filter((one) => one.effect?.getComputedTiming().endTime !== Infinity)
    await Promise.allSettled(ending.map((one) => one.finished))
    const { violations }: import('axe-core').AxeResults = await Object(window).axe.run()
    const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')
    return serious.map(({ id, nodes }) => `${id}: ${nodes[0].html}`)
  })
}
