import type { ShopController } from '../../shop/ShopController.ts'
import { ApiError } from '../client/ApiError.ts'
import { apiBaseUrl } from '../client/apiBaseUrl.ts'
import { apiClient } from '../client/apiClient.ts'
import { uploadAskedKey } from '../syncKeys.ts'
import type { SyncOptions } from './SyncRuns.ts'
import { clockTime, setSync } from './syncStatus.ts'

/** Asks for an exchange with the other devices; done when it has ended, whatever came of it. */
export const requestSync = (shop: ShopController, options?: SyncOptions): Promise<void> => shop.runs.request(options)

/** What the user presses: sends and fetches at once. Unlike a background run, it shows even when nothing waits. */
export function syncNow(shop: ShopController): Promise<void> {
  setSync(shop, { busy: true })
  return requestSync(shop, { pull: true })
}

/** None when a server answers at the address, the one in use or one that was just typed; else why not. */
export async function testServerConnection(
  shop: ShopController,
  address = shop.prefs.serverUrl,
): Promise<string | undefined> {
  const ask = apiClient(
    () => apiBaseUrl(address),
    async () => undefined,
    shop.ports.fetch,
  )
  try {
    await ask('ping', { login: false })
    return undefined
  } catch (error) {
    return error instanceof ApiError ? error.message : String(error)
  }
}

/**
 * Works with another internet server from now on. The shop's data stays; the user signs in or up there, unless this
 * device knows a login from an earlier time.
 */
export async function setServerUrl(shop: ShopController, address: string): Promise<void> {
  await shop.runs.exclusive(async () => {
    await shop.prefs.set({ server_url: address.trim() })
    await shop.db.resetTargets()
    setSync(shop, { isSynced: false, firstRunDone: false })
  })
  void requestSync(shop, { pull: true })
}

/** Sends everything this device holds and the target lacks; false when that has to wait. */
export async function uploadAllData(shop: ShopController): Promise<boolean> {
  const accountId = shop.account.currentUid
  if (!accountId) return false
  await shop.runs.exclusive(() => shop.db.askForUpload())
  setSync(shop, { busy: true, text: 'Uploading all data to the server...' })
  await requestSync(shop)
  const isDone = !shop.prefs.flag(uploadAskedKey)
  if (isDone) setSync(shop, { text: `All data uploaded (${clockTime()})` })
  return isDone
}
