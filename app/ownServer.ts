import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { openServer } from '../server/api.ts'

/** Other web sites open in a browser of this computer can send requests here too; they name where they come from. */
function isFromOurPage({ headers, socket }: IncomingMessage): boolean {
  const ourHosts = [`localhost:${socket.localPort}`, `127.0.0.1:${socket.localPort}`]
  if (!headers.host || !ourHosts.includes(headers.host)) return false
  return headers.origin === undefined || headers.origin === `http://${headers.host}`
}

/** The server that every shop has from its first minute, on its own computer and for its own page only. */
export function ownServer(folder: string) {
  const server = openServer({ folder: join(folder, 'server'), onThisComputer: true })
  const handle = async (request: IncomingMessage, response: ServerResponse) => {
    if (isFromOurPage(request)) await server.handle(request, response)
    else response.writeHead(403).end()
  }
  return { handle, close: () => server.close() }
}
