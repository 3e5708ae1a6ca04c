import type { Fields } from '../database/documents/collections.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { ApiError } from '../sync/client/ApiError.ts'
import { FeatureSwitches } from './FeatureSwitches.ts'

const cacheKey = (accountId: string) => `cc_feat_${accountId}`
const reportEvery = 15 * 60_000

/** The switches as they were last time, so that the menus look the same without a connection. */
export function loadFeatures(shop: ShopController): void {
  const accountId = shop.account.currentUid
  shop.features = new FeatureSwitches(accountId ? shop.prefs.text(cacheKey(accountId)) : '')
  shop.changed()
}

interface Refresh {
  isRunning: boolean
  reportedAt: number
}
const refreshes = new WeakMap<ShopController, Refresh>()

/** Fetches the account's switches, and tells the server from time to time which pages are used. */
export async function refreshFeatures(shop: ShopController): Promise<void> {
  const refresh = refreshes.get(shop) ?? { isRunning: false, reportedAt: Date.now() }
  refreshes.set(shop, refresh)
  const accountId = shop.account.currentUid
  if (!accountId || !shop.account.hasEmailLogin || refresh.isRunning) return
  refresh.isRunning = true
  try {
    const answer = await askForSwitches(shop)
    if (!answer || shop.account.currentUid !== accountId) return
    const next = shop.features.after(answer)
    if (next !== shop.features) {
      shop.features = next
      shop.changed()
      if (shop.prefs.text(cacheKey(accountId)) !== next.installed)
        await shop.prefs.set({ [cacheKey(accountId)]: next.installed })
    }
    if (Date.now() - refresh.reportedAt >= reportEvery) {
      refresh.reportedAt = Date.now()
      await reportUse(shop)
    }
  } finally {
    refresh.isRunning = false
  }
}

/** None when nobody answered. A server without switches has everything on. */
async function askForSwitches({ server }: ShopController): Promise<Fields | undefined> {
  try {
    return await server('features')
  } catch (error) {
    return error instanceof ApiError && error.isUnknownAction ? {} : undefined
  }
}

async function reportUse({ server, features }: ShopController): Promise<void> {
  const keys = features.takeUsed()
  if (keys.length === 0) return
  try {
    await server('usage', { body: { k: keys } })
  } catch (error) {
    if (!(error instanceof ApiError && error.isUnknownAction)) for (const key of keys) features.noteUse(key)
  }
}
