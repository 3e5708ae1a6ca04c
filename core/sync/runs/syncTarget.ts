import { parseMap } from '../../database/field.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { apiBaseUrl } from '../client/apiBaseUrl.ts'
import { type ApiClient, apiClient } from '../client/apiClient.ts'
import type { LanEndpoint } from '../lanClient.ts'
import { readPosition } from '../position.ts'
import type { ServerState } from '../pull/fetchChanges.ts'
import { ownServerStaleKey, positionKey, storeKey } from '../syncKeys.ts'
import { compareClocks } from './compareClocks.ts'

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
  /** this device is the Main device */
  isOwnHub?: boolean
  /** how a Main device knows this one */
  token?: string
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
  // What a joined device sent to its own computer would never reach the others.
  const mayUseServer = shop.account.hasEmailLogin && !(isOwnServer && (lan.role === 'client' || lan.wasRemoved))
  const server = mayUseServer ? internetServer(shop, accountId) : undefined
  if (endpoint) {
    // The Main device itself passes everything on to its own computer's server, another one does not.
    if (!isOwnServer || !endpoint.isThisDevice) await markOwnServerStale(shop)
    return mainDevice(shop, accountId, endpoint)
  }
  if (server && !isOwnServer) await markOwnServerStale(shop)
  return server
}

function internetServer(shop: ShopController, accountId: string): SyncTarget {
  const isOwnServer = shop.account.isOnOwnServer
  const name = isOwnServer ? 'this computer' : 'internet server'
  return {
    kind: 'cloud',
    name,
    syncUser: accountId,
    ask: withStoreState(shop, accountId, name, shop.server),
    serverState: serverStateOf(shop, apiBaseUrl(shop.prefs.serverUrl)),
    isOwnServer,
  }
}

function mainDevice(shop: ShopController, accountId: string, endpoint: LanEndpoint): SyncTarget {
  const { baseUrl, token, hubId, lost, isThisDevice } = endpoint
  const syncUser = `${accountId}@lan_${hubId}`
  const address = () => baseUrl
  const ask = apiClient(address, async () => token, abortedBy(lost, shop.ports.fetch))
  const name = 'Main device'
  return {
    kind: 'wifi',
    name,
    syncUser,
    ask: withStoreState(shop, syncUser, name, ask),
    serverState: serverStateOf(shop, baseUrl),
    isOwnServer: false,
    isOwnHub: isThisDevice,
    token,
  }
}

function abortedBy(signal: AbortSignal | undefined, send = fetch): typeof fetch {
  if (!signal) return send
  return (url, init) => send(url, { ...init, signal: init?.signal ? AbortSignal.any([init.signal, signal]) : signal })
}

/**
 * Sends the store's name and last position with every request, so that a store that was replaced or put back refuses it.
 * A Main device is also told this device's position at the internet server.
 */
function withStoreState(shop: ShopController, syncUser: string, name: string, ask: ApiClient): ApiClient {
  const { prefs, account } = shop
  const positionAt = (user = '') => readPosition(parseMap(prefs.text(positionKey(user), '{}')))
  return async (action, options = {}) => {
    const store = prefs.text(storeKey(syncUser)) || undefined
    const cloudPosition = syncUser === account.currentUid ? undefined : positionAt(account.currentUid)
    const body = options.body && { ...options.body, store, position: positionAt(syncUser), cloudPosition }
    const sentAt = Date.now()
    const answer = await ask(action, { ...options, body })
    compareClocks(shop, name, sentAt, answer.time)
    // One that this device has just filled anew has a new name.
    if ((!store || (body && 'fresh' in body && body.fresh)) && typeof answer.store === 'string')
      await prefs.set({ [storeKey(syncUser)]: answer.store })
    const position = JSON.stringify(readPosition(answer.position))
    if (position && position !== prefs.text(positionKey(syncUser)))
      await prefs.set({ [positionKey(syncUser)]: position })
    return answer
  }
}

async function markOwnServerStale({ prefs }: ShopController): Promise<void> {
  if (!prefs.flag(ownServerStaleKey)) await prefs.set({ [ownServerStaleKey]: true })
}
