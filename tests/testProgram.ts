import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll } from 'vitest'
import { type OpenProgram, openProgram } from './openProgram.ts'

/**
 * The program in a temporary folder. Both are gone after the last test of the file; with `onTestFinished` as `atTheEnd`,
 * after the running test.
 */
export function testProgram(atTheEnd: (cleanUp: () => Promise<void>) => void = afterAll) {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-'))
  let running: OpenProgram | undefined
  let computers = 1
  const dataFolder = () => join(folder, `computer${computers}`)

  async function start(port?: number, whileOff?: () => void): Promise<Page> {
    await running?.close()
    running = undefined
    whileOff?.()
    running = await openProgram(dataFolder(), port)
    return running.page
  }

  atTheEnd(async () => {
    await running?.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  })

  return {
    /** also for the files that a test downloads or uploads */
    folder,
    get home() {
      return join(dataFolder(), 'home')
    },
    get page() {
      return running!.page
    },
    get port() {
      return running!.port
    },
    printed: () => running!.printed(),
    /** Starts the program; the second time it is a restart, and something may happen in between. */
    start: (whileOff?: () => void) => start(running?.port, whileOff),
    /** Ends the program and starts one that has no data yet. */
    startOnNewComputer() {
      computers++
      return start()
    },
  }
}
