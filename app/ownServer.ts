import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import type { Browser } from 'puppeteer-core'
import { errorText } from '#core/formats/texts.ts'
import { openServer } from '#server/api.ts'
import { operate } from '#server/operatorCommands.ts'
import { newSecret, sha256 } from '#server/secrets.ts'

/** Known to this process and its window only, so no other program on the computer can pose as the window. */
const windowSecret = newSecret()
const windowHeader = 'x-tallivo-window'

const isFromOwnWindow = ({ headers }: IncomingMessage) => sha256(String(headers[windowHeader])) === sha256(windowSecret)

/** Makes the browser add the window's secret to password resets at our own address. The page never sees it. */
export async function identifyWindow(browser: Browser, origin: string): Promise<void> {
  const session = await browser.target().createCDPSession()
  session.on('Fetch.requestPaused', ({ requestId, request }) => {
    const all = { ...request.headers, [windowHeader]: windowSecret }
    const headers = Object.entries(all).map(([name, value]) => ({ name, value }))
    // the window may have been closed in the meantime
    session.send('Fetch.continueRequest', { requestId, headers }).catch(() => {})
  })
  await session.send('Fetch.enable', { patterns: [{ urlPattern: `${origin}/api/*_password` }] })
}

const serverFolder = (userFolder: string) => join(userFolder, 'server')

/** What a shopkeeper can do about a forgotten password without a window. Returns the exit code. */
export const runAccountCommand = (folder: string, command: string, words: string[]) =>
  operate(serverFolder(folder), command, words)

/** Other web sites open in a browser of this computer can send requests here too; the headers give them away. */
function isFromOurPage({ headers, socket }: IncomingMessage): boolean {
  const ourHosts = [`localhost:${socket.localPort}`, `127.0.0.1:${socket.localPort}`]
  if (!headers.host || !ourHosts.includes(headers.host)) return false
  return headers.origin === undefined || headers.origin === `http://${headers.host}`
}

/** The server that every shop has from its first minute, on its own computer and for its own page only. */
export function ownServer(folder: string) {
  let server: ReturnType<typeof openServer> | undefined
  /** Tried again with every request: on a full disk the shop opens and sells without it, and syncs when there is room. */
  function openedServer() {
    try {
      server ??= openServer({ folder: serverFolder(folder), onThisComputer: true, isFromOwnWindow })
    } catch (error) {
      console.error(`The shop's own server can't open its files: ${errorText(error)}`)
    }
    return server
  }
  openedServer()
  const handle = async (request: IncomingMessage, response: ServerResponse) => {
    if (!isFromOurPage(request)) response.writeHead(403).end()
    else if (openedServer()) await server!.handle(request, response)
    else response.writeHead(503).end()
  }
  return { handle, close: () => server?.close() }
}
