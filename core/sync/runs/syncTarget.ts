import type { ShopController } from '../../shop/ShopController.ts'
import { apiBaseUrl } from '../client/apiBaseUrl.ts'
import { type ApiClient, apiClient } from '../client/apiClient.ts'
import type { LanEndpoint } from '../lanClient.ts'
import type { ServerMemory } from '../pull/fetchChanges.ts'
import { ownServerBehindKey, storeKey } from '../syncKeys.ts'

/** Where the changes of a run go, and whence others' come. */
export interface SyncTarget {
  kind: 'cloud' | 'wifi'
  /** as the status calls it */
  name: string
  /** the account at this target: what is remembered of it stands under this name */
  syncUser: string
  ask: ApiClient
  memory: ServerMemory
  /** the desktop program's own, which no other device uses */
  isOwnServer: boolean
}

const memories = new WeakMap<ShopController, Map<string, ServerMemory>>()

function memoryOf(shop: ShopController, address: string): ServerMemory {
  const known = memories.get(shop) ?? new Map<string, ServerMemory>()
  memories.set(shop, known)
  const memory = known.get(address) ?? {}
  known.set(address, memory)
  return memory
}

/** The shop's Main device when it can be reached, else the internet server; none when this device may use neither. */
export async function chooseSyncTarget(shop: ShopController, accountId: string): Promise<SyncTarget | undefined> {
  const { lan } = shop.ports
  const endpoint = await lan.resolveEndpoint().catch((error) => console.warn(`LAN target: ${error}`))
  const isOwnServer = shop.account.isOnOwnServer
  if (endpoint) {
    // The Main device itself passes everything on to its own computer's server, another one does not.
    if (!isOwnServer || !endpoint.isThisDevice) await leaveOwnServerBehind(shop)
    return mainDevice(shop, accountId, endpoint)
  }
  // What a joined device sent to its own computer would never reach the others.
  if (!shop.account.hasEmailLogin || (isOwnServer && lan.role === 'client')) return undefined
  if (!isOwnServer) await leaveOwnServerBehind(shop)
  return {
    kind: 'cloud',
    name: isOwnServer ? 'this computer' : 'internet server',
    syncUser: accountId,
    ask: askSame(shop, accountId, shop.server),
    memory: memoryOf(shop, apiBaseUrl(shop.prefs.serverUrl)),
    isOwnServer,
  }
}

function mainDevice(shop: ShopController, accountId: string, { baseUrl, token, hubId }: LanEndpoint): SyncTarget {
  const syncUser = `${accountId}@lan_${hubId}`
  const address = () => baseUrl
  const ask = apiClient(address, async () => token, shop.ports.fetch)
  return {
    kind: 'wifi',
    name: 'Main device',
    syncUser,
    ask: askSame(shop, syncUser, ask),
    memory: memoryOf(shop, baseUrl),
    isOwnServer: false,
  }
}

/** Names the store that this device has met, so that another one in its place refuses. */
function askSame({ prefs }: ShopController, syncUser: string, ask: ApiClient): ApiClient {
  const key = storeKey(syncUser)
  return async (action, options = {}) => {
    const store = prefs.text(key) || undefined
    const answer = await ask(action, { ...options, body: options.body && { ...options.body, store } })
    if (!store && typeof answer.store === 'string') await prefs.set({ [key]: answer.store })
    return answer
  }
}

async function leaveOwnServerBehind({ prefs }: ShopController): Promise<void> {
  if (!prefs.flag(ownServerBehindKey)) await prefs.set({ [ownServerBehindKey]: true })
}
