import type { ShopController } from '../../shop/ShopController.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import { fetchStoreInfo } from '../client/storeInfo.ts'
import { fullPush } from '../push/fullPush.ts'
import { pushPending } from '../push/pushPending.ts'
import { ownServerStaleKey, restoredKey, seededKey, uploadAskedKey, uploadProgressKey } from '../syncKeys.ts'
import { setSync } from './syncStatus.ts'
import type { SyncTarget } from './syncTarget.ts'

/**
 * Makes sure that this device and the target have what the other had before their first contact, and that a restored backup
 * takes the place of what is there. Gives whether there was nothing of that to do.
 */
export async function reconcileWithTarget(shop: ShopController, target: SyncTarget): Promise<boolean> {
  const { prefs, db } = shop
  const { syncUser, name } = target
  const reasons = [restoredKey, uploadAskedKey, ...(target.isOwnServer ? [ownServerStaleKey] : [])]
  const replaces = reasons.some((key) => prefs.flag(key))
  const wasInterrupted = prefs.text(uploadProgressKey(syncUser)) !== ''
  const isSeeded = prefs.flag(seededKey(syncUser))
  if (isSeeded && !replaces && !wasInterrupted) return true
  setSync(shop, { busy: true, text: `Connecting to ${name}...` })
  if (!isSeeded && !wasInterrupted) await db.resetCursors(syncUser)
  if ((replaces || !isServedByMainDevice(shop, syncUser)) && (await db.countData()) > 0) {
    await upload(shop, target, replaces, wasInterrupted)
  }
  const done = Object.fromEntries([...reasons, uploadProgressKey(syncUser)].map((key) => [key, undefined]))
  await prefs.set({ ...done, [seededKey(syncUser)]: wasInterrupted ? undefined : true })
  // While an upload lay still, this device may have exchanged changes elsewhere: it looks once more for what is missing.
  if (wasInterrupted) await reconcileWithTarget(shop, target)
  return false
}

async function upload(
  shop: ShopController,
  target: SyncTarget,
  replaces: boolean,
  wasInterrupted: boolean,
): Promise<void> {
  const { prefs, db } = shop
  const { syncUser, ask, isOwnServer } = target
  // An old server cannot be asked. It has been in use.
  const there = await fetchStoreInfo(ask)
  const emptyRev = there?.isEmpty ? there.rev : undefined
  // Nobody else uses the own computer's server: what is only there was deleted here.
  const replacement = isOwnServer && prefs.flag(ownServerStaleKey) ? 'renew' : 'replace'
  if (replaces) await pushBefore(db, ask)
  setSync(shop, { text: uploadText(shop) })
  const kind = replaces ? replacement : emptyRev === undefined ? 'missing' : 'first'
  const rev = await fullPush(db, ask, syncUser, kind, wasInterrupted ? undefined : emptyRev)
  if (rev !== undefined) await db.skipTo(syncUser, rev)
}

/** What the target did not take before goes first, under its old keys: it may have arrived all the same. */
async function pushBefore(db: ShopController['db'], ask: ApiClient): Promise<void> {
  const { reached, error } = await pushPending(db, ask)
  if (!reached) throw new ApiError(0, 'network', error || 'Upload failed')
}

/** The internet server gets from the Main device what this one gave to it. From here it would count twice. */
const isServedByMainDevice = ({ account, ports, prefs }: ShopController, syncUser: string) =>
  syncUser === account.currentUid && ports.lan.role !== 'off' && prefs.keys(seededKey(`${syncUser}@lan_`)).length > 0

function uploadText({ prefs }: ShopController): string {
  if (prefs.flag(uploadAskedKey)) return 'Uploading all data to the server...'
  if (prefs.flag(restoredKey)) return 'Uploading restored data...'
  return 'Uploading your data to the server (one time)...'
}
