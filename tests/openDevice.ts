import { once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { localLink } from '../core/database/localLink.ts'
import type { ShopStore } from '../core/database/ShopStore.ts'
import type { Ports } from '../core/shop/ports.ts'
import { ShopController } from '../core/shop/ShopController.ts'
import { lanOff } from '../core/sync/lanClient.ts'

/** A device of the shop as its page sees it, without the screen. */
export async function openDevice(store: ShopStore, serverUrl: string, send = fetch): Promise<ShopController> {
  const ports = {
    notice: () => {},
    warn: () => {},
    feedback: () => {},
    lan: lanOff,
    fetch: send,
  } as Partial<Ports> as Ports
  const shop = new ShopController(localLink(store), ports)
  await shop.readPreferences()
  await shop.readLists().all
  if (!shop.prefs.serverUrl) await shop.prefs.set({ server_url: serverUrl })
  return shop
}

/** Lets a server answer at a free port of this computer. */
export async function listen(answer: RequestListener): Promise<{ address: string; close(): void }> {
  const http = createServer(answer)
  await once(http.listen(0, '127.0.0.1'), 'listening')
  const close = () => {
    http.closeAllConnections()
    http.close()
  }
  return { address: `http://127.0.0.1:${(http.address() as AddressInfo).port}/api/`, close }
}
