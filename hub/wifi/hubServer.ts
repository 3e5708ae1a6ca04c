/*
 * Puts a hub on the network, with an HTTP server for requests and a UDP socket that answers
 * searches. `createHub` gives LanHub the functions that open its store and start listening; the
 * listener that `listen` returns closes both sockets again. Each request runs through `handle`,
 * where the order counts: origin, path and token are checked before the body is read and
 * `answerHub` is called.
 */
import { once } from 'node:events'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { isDamage } from '#core/database/files/storageProblem.ts'
import { errorText } from '#core/formats/texts.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { answerApi, anyOrigin } from '../api/answerApi.ts'
import { queryOf, readApiRequest, tokenOf } from '../api/apiRequest.ts'
import { patientServer } from '../api/patientServer.ts'
import { HubStore } from '../store/HubStore.ts'
import { answerSearches } from './discovery.ts'
import { answerHub, checkCaller, isOpenAction, pingInfo } from './hubApi.ts'
import { type HubListener, LanHub } from './LanHub.ts'
import { localIps, type WifiSettings } from './wifiSettings.ts'

/** A Main device on the real network, with its data in `folder`. It runs once it is started. */
export const createHub = (folder: string, settings: WifiSettings, now = Date.now): LanHub =>
  new LanHub({
    openStore: () => new HubStore(join(folder, 'lan_hub.sqlite'), { now }),
    listen: (hub) => listen(hub, settings),
    now,
  })

async function listen(hub: LanHub, settings: WifiSettings): Promise<HubListener> {
  const { port, listenAddress } = settings
  const server = patientServer((request, response) => void handle(hub, request, response))
  try {
    // `once` rejects when 'error' comes before 'listening', which is how a taken port ends up in
    // the catch. The lasting error handler below takes over afterwards; without one, a later
    // 'error' event would be thrown.
    await once(server.listen(port, listenAddress ?? '0.0.0.0'), 'listening')
  } catch (error) {
    throw new ApiError(0, 'port', `Port ${port} istemal mein hai. ${errorText(error)}`)
  }
  server.on('error', (error) => console.error(`LAN hub: ${error.message}`))
  // The ping is built anew for each search, so a changed name or port shows at once.
  const stopAnswering = await answerSearches(settings, () => pingInfo(hub))
  return {
    host: listenAddress ?? '127.0.0.1',
    port: (server.address() as AddressInfo).port,
    // Without a fixed address the list is read at each call, so it follows changes of the network.
    ips: () => (listenAddress ? [listenAddress] : localIps().map(({ address }) => address)),
    async close() {
      const closed = new Promise((resolve) => server.close(resolve))
      // `server.close` waits for open connections, and a device in a long `wait` would hold it up,
      // so they are cut.
      server.closeAllConnections()
      await Promise.all([closed, stopAnswering()])
    },
  }
}

/** A web page that is open on the Wi-Fi may not guess PINs; the shop's own page stands on its own computer. */
const isForeignPage = (origin?: string) =>
  origin !== undefined && !['localhost', '127.0.0.1', '[::1]'].includes(URL.parse(origin)?.hostname ?? '')

async function handle(hub: LanHub, request: IncomingMessage, response: ServerResponse): Promise<void> {
  if (request.method === 'OPTIONS') return void response.writeHead(204, anyOrigin).end()
  await answerApi(request, response, { headers: anyOrigin, compressed: false }, async () => {
    const [path] = (request.url ?? '').split('?')
    if (path === '/') return pingInfo(hub)
    // A request without an Origin header passes, while an origin that cannot be parsed, such as
    // 'null', counts as foreign.
    if (isForeignPage(request.headers.origin)) throw new ApiError(403, 'foreign_page', 'Not allowed.')
    if (!path.startsWith('/api')) throw new ApiError(404, 'not_found', 'Not found.')
    const [address, ownAddress] = [request.socket.remoteAddress, request.socket.localAddress].map((ip = '') =>
      ip.replace(/^::ffff:/, ''),
    )
    const isOpen = isOpenAction(queryOf(request).get('action') ?? '')
    if (!isOpen) checkCaller(hub, tokenOf(request), address)
    const read = await readApiRequest(request, isOpen ? 'open' : 'signedIn')
    return answerHub(hub, read, address, ownAddress).catch((error) => {
      if (error instanceof ApiError) throw error
      console.error('LAN hub error', error)
      // The new beginning is not awaited: this request still gets its 500, and a failure of the
      // restart is just logged.
      if (isDamage(error)) hub.beginAnew().catch((failure) => console.error('LAN hub error', failure))
      throw new ApiError(500, 'server', `Main device error: ${errorText(error)}`)
    })
  })
}
