import type { Browser, CDPSession } from 'puppeteer-core'

/** What a frame's sandbox may allow. It then has no origin, so no storage, and cannot lead the window elsewhere. */
const harmless = ['allow-scripts', 'allow-forms']

/** Whether the frame is an element of the window's page with such a sandbox. */
async function isSandboxed(window: CDPSession, frameId: string): Promise<boolean> {
  const { backendNodeId } = await window.send('DOM.getFrameOwner', { frameId })
  const { attributes = [] } = (await window.send('DOM.describeNode', { backendNodeId })).node
  // names and values stand in turn
  const at = attributes.findIndex((name, place) => place % 2 === 0 && name === 'sandbox')
  return at >= 0 && attributes[at + 1].split(/\s+/).every((allowed) => allowed === '' || harmless.includes(allowed))
}

/**
 * Lets the browser load no document but our own, in whatever window or frame, except in a sandboxed frame of our page.
 * A foreign page that one of ours was to open in a window goes to `openOutside` instead, and one that comes from outside to
 * `takeBack`.
 */
export async function keepOutForeignPages(
  browser: Browser,
  origin: string,
  openOutside: (address: string) => unknown,
  takeBack: (address: string) => unknown,
): Promise<void> {
  const session = await browser.target().createCDPSession()
  const window = await (await browser.pages())[0].createCDPSession()
  /** None for a frame within a page. */
  const windowOf = (frameId: string) =>
    session.send('Target.getTargetInfo', { targetId: frameId }).then(
      ({ targetInfo }) => (targetInfo.type === 'page' ? targetInfo : undefined),
      () => undefined,
    )

  async function admits(address: string, frameId: string): Promise<boolean> {
    if (URL.parse(address)?.origin === origin) return true
    // a window that is on its way elsewhere answers no question about its frames
    const asking = await windowOf(frameId)
    if (!asking) return isSandboxed(window, frameId).catch(() => false)
    if (asking.openerId || URL.parse(asking.url)?.origin === origin) openOutside(address)
    else {
      takeBack(address)
      await session.send('Target.closeTarget', { targetId: frameId }).catch(() => {})
    }
    return false
  }

  session.on('Fetch.requestPaused', async ({ requestId, request, frameId }) => {
    const answer = (await admits(request.url, frameId))
      ? session.send('Fetch.continueRequest', { requestId })
      : session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    // the window may have been closed in the meantime
    await answer.catch(() => {})
  })
  await session.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] })
}
