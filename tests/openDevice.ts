import { once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { localLink } from '#core/database/localLink.ts'
import type { ShopStore } from '#core/database/ShopStore.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { lanOff } from '#core/sync/testLan.ts'

const running = new Set<ShopController>()

/** A device of the shop as its page sees it, without the screen. */
export async function openDevice(store: ShopStore, serverUrl: string, send = fetch): Promise<ShopController> {
  const ports = {
    notice: () => {},
    warn: () => {},
    feedback: () => {},
    lan: lanOff,
    fetch: send,
  } as Partial<Ports> as Ports
  const link = localLink(store)
  const run: typeof link.run = (operation, args) =>
    running.has(shop) ? link.run(operation, args) : new Promise(() => {})
  const shop: ShopController = new ShopController({ ...link, run }, ports)
  running.add(shop)
  await shop.readPreferences()
  await shop.readLists().all
  if (!shop.prefs.serverUrl) await shop.prefs.set({ server_url: serverUrl })
  return shop
}

/** Like closing their pages: background work under way never reaches the files again, so these can be removed. */
export function closeDevices(): void {
  for (const shop of running) shop.end()
  running.clear()
}

/** Lets a server answer at a free port of this computer. */
export async function listen(answer: RequestListener): Promise<{ address: string; close(): void }> {
  const http = createServer(answer)
  // A busy computer would let a line end in the very moment in which the next request goes out on it.
  http.keepAliveTimeout = 0
  await once(http.listen(0, '127.0.0.1'), 'listening')
  const close = () => {
    http.closeAllConnections()
    http.close()
  }
  return { address: `http://127.0.0.1:${(http.address() as AddressInfo).port}/api/`, close }
}
