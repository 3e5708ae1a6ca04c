import type { Browser } from 'puppeteer-core'

/**
 * Lets the browser load no document but our own, in whatever window or frame. A foreign page that was to open in a
 * window goes to `openOutside` instead.
 */
export async function keepOutForeignPages(
  browser: Browser,
  origin: string,
  openOutside: (address: string) => unknown,
): Promise<void> {
  const session = await browser.target().createCDPSession()
  const fillsWindow = (frameId = '') =>
    session.send('Target.getTargetInfo', { targetId: frameId }).then(
      ({ targetInfo }) => targetInfo.type === 'page',
      () => false,
    )

  session.on('Fetch.requestPaused', async ({ requestId, request, frameId }) => {
    if (URL.parse(request.url)?.origin === origin) {
      // the window may have been closed in the meantime
      await session.send('Fetch.continueRequest', { requestId }).catch(() => {})
      return
    }
    if (await fillsWindow(frameId)) openOutside(request.url)
    await session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(() => {})
  })
  await session.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] })
}
