/*
 * Lets the three programs share one machine, told apart by ports instead of addresses. Two ports
 * are chosen up front: the Main device starts on the first, and moveMainDevice drops that from the
 * list, so the next launch uses the second. The other computers send their search datagrams to a
 * relay, which passes them to the Main device and its answers back.
 */
import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import type { TestNetwork } from './Computer.ts'

const host = '127.0.0.1'

export async function freePort(): Promise<number> {
  const server = createServer().listen(0, host)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  server.close()
  return port
}

/**
 * All computers on this one's loopback, with invisible windows. The Main device's "address" is its port, and search
 * datagrams reach it through a relay that can drop them.
 */
export async function loopbackNetwork(): Promise<TestNetwork & { close(): void }> {
  const ports = await Promise.all([freePort(), freePort()])
  // Fixed here, so the search port stays the same when the list is shifted.
  const [searchPort] = ports
  const searchers = new Set<number>()
  let dropsDatagrams = false
  const relay = createSocket('udp4').on('message', (message, { port }) => {
    if (dropsDatagrams) return
    if (port !== searchPort) searchers.add(port)
    // An answer does not tell the relay whom it is for, so it goes to the searchers seen so far.
    for (const to of port === searchPort ? searchers : [searchPort]) relay.send(message, to, host)
  })
  await once(relay.bind(0, host), 'listening')
  return {
    serverHost: host,
    launch: (name, command) => ({
      command,
      env: {
        DISPLAY: process.env.DISPLAY || 'none',
        TALLIVO_BROWSER_OPTIONS: '--headless',
        TALLIVO_WIFI_PORT: String(ports[0]),
        TALLIVO_WIFI_SEARCH_PORT: String(name === 'main' ? searchPort : relay.address().port),
      },
    }),
    reach: async (_, port) => `${host}:${port}`,
    blockDatagrams(isBlocked) {
      dropsDatagrams = isBlocked
    },
    moveMainDevice: () => void ports.shift(),
    close: () => void relay.close(),
  }
}
