import { clearCart } from '../sales/cart/cart.ts'
import { autoBackup } from '../shop/backup/backup.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { runSync } from '../sync/runs/runSync.ts'
import { setSync } from '../sync/runs/syncStatus.ts'
import { FeatureSwitches } from './FeatureSwitches.ts'

/**
 * Sends the pending changes and signs out. Changes that could not be sent keep the user signed in, and their number is the
 * answer, until `force` throws them away.
 */
export async function signOutAndFlush(shop: ShopController, force: boolean): Promise<number> {
  return shop.runs.exclusive(async () => {
    const accountId = shop.account.currentUid
    if (accountId) {
      setSync(shop, { busy: true, text: 'Uploading pending changes before sign out...' })
      await runSync(shop, false)
      const unsent = await countUnsent(shop, accountId)
      if (unsent > 0 && !force) {
        setSync(shop, { text: `Offline: ${unsent} change(s) not uploaded yet`, isSynced: false, busy: false })
        return unsent
      }
    }
    await autoBackup(shop)
    await shop.account.signOut()
    // the next account's shop begins in the usual view
    await shop.prefs.set({ pc_view_v1: undefined })
    await shop.ports.lan.stopLanSync()
    await shop.db.emptyShop()
    clearCart(shop, { salesman: '' })
    shop.features = new FeatureSwitches()
    const nothing = { pending: 0, failed: 0, lastFailure: '', isCutOff: false }
    setSync(shop, { ...nothing, firstRunDone: false, isSynced: false, busy: false, text: 'Signed out' })
    return 0
  })
}

async function countUnsent(shop: ShopController, accountId: string): Promise<number> {
  // Changes that other devices sent to this Main device would be lost when it stops.
  const onMainDevice = await shop.ports.lan.flushHub()
  return onMainDevice + (await shop.db.countOnlyHere(accountId))
}
