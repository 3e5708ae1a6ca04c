import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { followLink } from './openOutside.ts'
import { comeForwardPath } from './runningInstance.ts'

type Handler = (request: IncomingMessage, response: ServerResponse) => Promise<void>

interface HostOptions {
  port: number
  page: Handler
  /** the shop's own server, under `/api/` */
  api: Handler
  /** what a later start of the program has to know to bring this one forward */
  secret: string
  comeForward: () => Promise<void>
}

export interface Host {
  /** without a closing "/"; it is the origin to which the shop's data in the browser belongs */
  address: string
  close(): void
}

/** of a computer without IPv6 */
const noSuchAddress = ['EADDRNOTAVAIL', 'EAFNOSUPPORT']

/** Serves the page and the shop's own server to this computer only. Rejects when the port is taken. */
export async function startHost({ port: wanted, page, api, secret, comeForward }: HostOptions): Promise<Host> {
  const answer: Handler = async (request, response) => {
    const path = request.url ?? '/'
    const outside = followLink(path)
    if (outside) response.writeHead(302, { Location: outside }).end()
    else if (path === comeForwardPath) {
      const allowed = request.headers.authorization === secret
      if (allowed && request.method === 'POST') await comeForward()
      response.writeHead(allowed ? 204 : 403).end()
    } else if (path.startsWith('/api/')) {
      await api(request, response)
    } else {
      await page(request, response)
    }
  }
  const listen = (address: string, port: number) =>
    new Promise<Server>((resolve, reject) => {
      const server = createServer((request, response) => {
        answer(request, response).catch((error) => {
          console.error(error)
          if (!response.headersSent) response.writeHead(500)
          response.end()
        })
      })
      server.once('error', reject).listen(port, address, () => resolve(server))
    })
  const servers = [await listen('127.0.0.1', wanted)]
  const { port } = servers[0].address() as AddressInfo
  const close = () => {
    for (const server of servers) {
      server.close()
      server.closeAllConnections()
    }
  }
  // A browser may ask for "localhost" here first, and another program must not answer it.
  await listen('::1', port).then(
    (server) => servers.push(server),
    (error) => {
      if (noSuchAddress.includes(error.code)) return
      close()
      throw error
    },
  )
  return { address: `http://localhost:${port}`, close }
}
