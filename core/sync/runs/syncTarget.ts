import type { ShopController } from '../../shop/ShopController.ts'
import { apiBaseUrl } from '../client/apiBaseUrl.ts'
import { type ApiClient, apiClient } from '../client/apiClient.ts'
import type { LanEndpoint } from '../lanClient.ts'
import type { ServerState } from '../pull/fetchChanges.ts'
import { ownServerStaleKey, storeKey } from '../syncKeys.ts'

/** The server or Main device that a run exchanges changes with. */
export interface SyncTarget {
  kind: 'cloud' | 'wifi'
  /** as the status calls it */
  name: string
  /** the account at this target: what is remembered of it stands under this name */
  syncUser: string
  ask: ApiClient
  serverState: ServerState
  /** the desktop program's own, which no other device uses */
  isOwnServer: boolean
}

const serverStates = new WeakMap<ShopController, Map<string, ServerState>>()

function serverStateOf(shop: ShopController, address: string): ServerState {
  const known = serverStates.get(shop) ?? new Map<string, ServerState>()
  serverStates.set(shop, known)
  const serverState = known.get(address) ?? {}
  known.set(address, serverState)
  return serverState
}

/** The shop's Main device when it can be reached, else the internet server; none when this device may use neither. */
export async function chooseSyncTarget(shop: ShopController, accountId: string): Promise<SyncTarget | undefined> {
  const { lan } = shop.ports
  const endpoint = await lan.resolveEndpoint().catch((error) => console.warn(`LAN target: ${error}`))
  const isOwnServer = shop.account.isOnOwnServer
  if (endpoint) {
    // The Main device itself passes everything on to its own computer's server, another one does not.
    if (!isOwnServer || !endpoint.isThisDevice) await markOwnServerStale(shop)
    return mainDevice(shop, accountId, endpoint)
  }
  // What a joined device sent to its own computer would never reach the others.
  if (!shop.account.hasEmailLogin || (isOwnServer && (lan.role === 'client' || lan.wasRemoved))) return undefined
  if (!isOwnServer) await markOwnServerStale(shop)
  return {
    kind: 'cloud',
    name: isOwnServer ? 'this computer' : 'internet server',
    syncUser: accountId,
    ask: withStoreName(shop, accountId, shop.server),
    serverState: serverStateOf(shop, apiBaseUrl(shop.prefs.serverUrl)),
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
    ask: withStoreName(shop, syncUser, ask),
    serverState: serverStateOf(shop, baseUrl),
    isOwnServer: false,
  }
}

/** Sends the name of the store that this device knows with every request, so that a replaced store refuses it. */
function withStoreName({ prefs }: ShopController, syncUser: string, ask: ApiClient): ApiClient {
  const key = storeKey(syncUser)
  return async (action, options = {}) => {
    const store = prefs.text(key) || undefined
    const answer = await ask(action, { ...options, body: options.body && { ...options.body, store } })
    if (!store && typeof answer.store === 'string') await prefs.set({ [key]: answer.store })
    return answer
  }
}

async function markOwnServerStale({ prefs }: ShopController): Promise<void> {
  if (!prefs.flag(ownServerStaleKey)) await prefs.set({ [ownServerStaleKey]: true })
}
