import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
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

/** Serves the page and the shop's own server to this computer only. Rejects when the port is taken. */
export async function startHost({ port: wanted, page, api, secret, comeForward }: HostOptions): Promise<Host> {
  const answer: Handler = async (request, response) => {
    const path = request.url ?? '/'
    if (path === comeForwardPath) {
      const allowed = request.headers.authorization === secret
      if (allowed && request.method === 'POST') await comeForward()
      response.writeHead(allowed ? 204 : 403).end()
    } else if (path.startsWith('/api/')) {
      await api(request, response)
    } else {
      await page(request, response)
    }
  }
  const server = createServer((request, response) => {
    answer(request, response).catch((error) => {
      console.error(error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    })
  })
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(wanted, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  return {
    address: `http://localhost:${port}`,
    close: () => {
      server.close()
      server.closeAllConnections()
    },
  }
}
