import { formatDate } from '../../formats/dates.ts'
import { refreshCartProducts } from '../../sales/held/holdAndResume.ts'
import { runSync } from '../../sync/runs/runSync.ts'
import { ownServerStaleKey } from '../../sync/syncKeys.ts'
import type { ShopController } from '../ShopController.ts'
import { runBackup } from './runBackup.ts'

/** The whole database as a file to keep. */
export async function exportBackup(shop: ShopController): Promise<{ name: string; bytes: Uint8Array }> {
  return { name: `quorvane_backup_${formatDate(Date.now(), 'yyyyMMdd_HHmm')}.db`, bytes: await shop.link.exportFile() }
}

/**
 * Puts a chosen backup in the place of the shop's data, or gives the reason why not; then nothing has changed. No sync
 * run sees the data while it is exchanged.
 */
export async function restoreDatabase(shop: ShopController, bytes: Uint8Array): Promise<string | undefined> {
  const problem = await shop.runs.exclusive(async () => {
    // Bills made since the backup keep their effect only when the target has them. A damaged shop cannot send them.
    await sendWaiting(shop).catch(console.warn)
    const refused = await shop.link.restoreFile(bytes)
    if (refused) return refused
    await shop.readPreferences()
    await shop.readLists().all
    refreshCartProducts(shop)
    return undefined
  })
  if (!problem) shop.queued.emit()
  return problem
}

async function sendWaiting(shop: ShopController): Promise<void> {
  // This computer's own server has not heard of what was exchanged elsewhere, and would take the backup as it is.
  const isServerBehind = shop.account.isOnOwnServer && shop.prefs.flag(ownServerStaleKey)
  if (isServerBehind || (await shop.db.outboxFigures()).pending > 0) await runSync(shop, false)
}

/**
 * Copies the database into the backup folders, unless the user has switched that off or the last copy is younger than `pause`
 * milliseconds.
 */
export async function autoBackup(shop: ShopController, pause = 0): Promise<boolean> {
  if (!shop.prefs.flag('cloud_sync_enabled', true) || !shop.ports.backups || !shop.account.currentUid) return false
  return runBackup(shop.ports.backups, Date.now(), pause)
}
