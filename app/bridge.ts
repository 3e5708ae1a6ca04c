import type { CDPSession, Page } from 'puppeteer-core'
import { errorText } from '#core/formats/texts.ts'
import type { ProgramOperations } from '#core/sync/HostOperations.ts'
import { pageSide } from './pageSide.ts'

type Operations = ProgramOperations & { openOutside(address: string): Promise<unknown> }

interface Call {
  id: number
  name: keyof Operations
  args: (string | number)[]
}

/** Runs what the page asked for; what comes back is the answer or the text of the failure. */
async function perform(operations: Operations, { name, args }: Call): Promise<{ value?: unknown; failure?: string }> {
  try {
    if (!Object.hasOwn(operations, name)) throw new Error(`No operation ${name}`)
    return { value: await (operations[name] as (...args: unknown[]) => unknown)(...args) }
  } catch (error) {
    return { failure: errorText(error) }
  }
}

/**
 * Gives the page `posLan`. The calls come over the browser's pipe, so nothing else on this computer or the network can
 * make one; and of all documents in the window only our own page's main frame may call.
 */
export async function bridge(page: Page, origin: string, operations: Operations): Promise<void> {
  const session: CDPSession = await page.createCDPSession()
  const { frameTree } = await session.send('Page.getFrameTree')
  const ourContexts = new Set<number>()

  session.on('Runtime.executionContextCreated', ({ context }) => {
    const { isDefault, frameId } = context.auxData
    if (isDefault && frameId === frameTree.frame.id && context.origin === origin) ourContexts.add(context.id)
  })
  session.on('Runtime.executionContextDestroyed', ({ executionContextId }) => ourContexts.delete(executionContextId))
  session.on('Runtime.executionContextsCleared', () => ourContexts.clear())
  session.on('Runtime.bindingCalled', async ({ executionContextId, payload }) => {
    if (!ourContexts.has(executionContextId)) return
    const call: Call = JSON.parse(payload)
    const { value = null, failure = null } = await perform(operations, call)
    const answer = `answerTallivo(${[call.id, failure, value].map((part) => JSON.stringify(part)).join()})`
    // the page may have been reloaded in the meantime
    await session.send('Runtime.evaluate', { expression: answer, contextId: executionContextId }).catch(() => {})
  })

  await session.send('Page.enable')
  await session.send('Runtime.enable')
  await session.send('Runtime.addBinding', { name: 'callTallivo' })
  const source = `(${pageSide})(${JSON.stringify(origin)})`
  await session.send('Page.addScriptToEvaluateOnNewDocument', { source })
}
