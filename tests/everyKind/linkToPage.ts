import type { Page } from 'playwright-core'
import type { DatabaseLink } from '#core/database/DatabaseLink.ts'
import { workerLink } from '#core/database/workerLink.ts'
import { allData } from '#web/data.ts'

/** Runs in the page before the program: its first worker is the database. */
export function noteDatabaseWorker(): void {
  window.Worker = class extends Worker {
    constructor(...args: ConstructorParameters<typeof Worker>) {
      super(...args)
      Object(window).database ??= this
    }
  }
}

/** Runs in the page. The program counts its own requests upwards, so these count downwards. */
function askDatabase(request: { id: number }): Promise<object> {
  const worker: Worker = Object(window).database
  return new Promise((resolve) => {
    worker.addEventListener('message', ({ data }) => data.id === -request.id && resolve({ ...data, id: request.id }))
    worker.postMessage({ ...request, id: -request.id })
  })
}

/** Reaches the database of the running program. The page hears nothing of it, and shows the changes after a reload. */
export function linkToPage(page: Page): DatabaseLink {
  const port = new EventTarget()
  const postMessage = async (request: { id: number }) =>
    port.dispatchEvent(new MessageEvent('message', { data: await page.evaluate(askDatabase, request) }))
  return workerLink(Object.assign(port, { postMessage }), allData)
}
