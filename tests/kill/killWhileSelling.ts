import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { sumOf } from '#core/formats/sumOf.ts'
import { businessTypes } from '#core/kinds.ts'
import { serveTestPage } from '../serveTestPage.ts'
import { patient, startBrowser } from './startBrowser.ts'

interface Found {
  sales: number
  faults: string[]
}

/**
 * Kills the browser while a shop of every kind is selling in it, as often as asked, and looks at their data after each
 * time. Gives the number of sales at the end, and whatever did not agree.
 */
export async function killWhileSelling(rounds: number): Promise<Found> {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-kill-'))
  const server = await serveTestPage('tests/kill/index.html', folder)
  /** for each kind, the sales that its page had been told are stored */
  let stored = businessTypes.map(() => 0)
  try {
    for (let round = 0; ; round++) {
      const { openPage, kill } = startBrowser(join(folder, 'browser'))
      try {
        const pages = await Promise.all(businessTypes.map((kind) => openPage(server.page.replace('//', `//${kind}.`))))
        const found = await look(pages, stored)
        if (round === rounds || found.faults.length > 0) return found
        stored = await sellForAWhile(pages, stored)
      } finally {
        await kill()
      }
    }
  } finally {
    server.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 })
  }
}

async function look(pages: Page[], stored: number[]): Promise<Found> {
  const found = await Promise.all(pages.map((page) => page.evaluate<Found>('findFaults()')))
  const lost = businessTypes.filter((_, at) => found[at].sales < stored[at])
  return {
    sales: sumOf(found, ({ sales }) => sales),
    faults: [...found.flatMap(({ faults }) => faults), ...lost.map((kind) => `${kind}: stored sales are gone`)],
  }
}

/** Leaves all pages selling, and gives how far each has come. */
async function sellForAWhile(pages: Page[], stored: number[]): Promise<number[]> {
  const begun = pages.map((page, at) =>
    Promise.race([page.evaluate('sell()'), page.waitForFunction(`Number(document.title) > ${stored[at]}`, 0, patient)]),
  )
  await Promise.all(begun)
  await setTimeout(50 + Math.random() * 250)
  return Promise.all(pages.map(async (page) => Number(await page.title())))
}
