import type { ShopController } from '../../shop/ShopController.ts'
import { ApiError } from '../client/ApiError.ts'
import type { ApiClient } from '../client/apiClient.ts'
import { fetchStoreInfo } from '../client/storeInfo.ts'
import { fullPush } from '../push/fullPush.ts'
import { pushPending } from '../push/pushPending.ts'
import type { UploadKind } from '../push/syncUpload.ts'
import {
  ownServerStaleKey,
  positionKey,
  recoveryKey,
  restoredKey,
  seededKey,
  uploadAskedKey,
  uploadProgressKey,
} from '../syncKeys.ts'
import { isRecovering, positionElsewhere } from './rollback.ts'
import { setSync } from './syncStatus.ts'
import type { SyncTarget } from './syncTarget.ts'

/**
 * Does the uploads that have to come before the usual exchange: at the first contact with a target, after a restore, when
 * the target was put back to an older copy, and when the user has asked for one. Returns whether none was due.
 */
export async function reconcileWithTarget(shop: ShopController, target: SyncTarget): Promise<boolean> {
  const { prefs, db } = shop
  const { syncUser, name } = target
  const hasRecovered = await recover(shop, target)
  await forgetMainDevices(shop, target)
  const reasons = [restoredKey, uploadAskedKey, recoveryKey, ...(target.isOwnServer ? [ownServerStaleKey] : [])]
  const requested = requestedUpload(shop, target)
  const wasInterrupted = prefs.text(uploadProgressKey(syncUser)) !== ''
  const isSeeded = prefs.flag(seededKey(syncUser))
  if (isSeeded && !requested && !wasInterrupted) return !hasRecovered
  setSync(shop, { busy: true, text: `Connecting to ${name}...` })
  // By its position there a Main device knows its old store, also when this breaks off.
  const renewsOwnHub = target.isOwnHub && requested === 'renew'
  if (!isSeeded && !wasInterrupted && !renewsOwnHub) await db.resetCursors(syncUser)
  if ((requested || !isServedByMainDevice(shop, syncUser)) && (await db.countData()) > 0) {
    await upload(shop, target, requested, wasInterrupted)
  }
  const done = Object.fromEntries([...reasons, uploadProgressKey(syncUser)].map((key) => [key, undefined]))
  await prefs.set({ ...done, [seededKey(syncUser)]: wasInterrupted ? undefined : true })
  // During the interruption this device may have got changes from elsewhere, so it looks again for what is missing.
  if (wasInterrupted) await reconcileWithTarget(shop, target)
  return false
}

async function recover(shop: ShopController, { syncUser, ask }: SyncTarget): Promise<boolean> {
  if (!isRecovering(shop.prefs, syncUser)) return false
  setSync(shop, { busy: true, text: 'Server ka data purana hai, dobara bheja ja raha hai...' })
  await fullPush(shop.db, ask, syncUser, 'recover')
  await shop.prefs.set({ [recoveryKey]: undefined, [seededKey(syncUser)]: true })
  return true
}

/**
 * A device that has left the Main device no longer relies on it to pass things on. It treats the internet server as new,
 * and so uploads what is missing there.
 */
async function forgetMainDevices({ ports, prefs }: ShopController, { syncUser, ask }: SyncTarget): Promise<void> {
  const mainDevices = prefs.keys(seededKey(`${syncUser}@lan_`))
  if (ports.lan.role !== 'off' || mainDevices.length === 0) return
  // A rollback can only be noticed while this device still has its position.
  await fetchStoreInfo(ask)
  await prefs.set(Object.fromEntries([...mainDevices, seededKey(syncUser)].map((key) => [key, undefined])))
}

function requestedUpload(
  shop: ShopController,
  { isOwnServer, isOwnHub, syncUser }: SyncTarget,
): UploadKind | undefined {
  const { prefs } = shop
  // Another Main device was in use meanwhile, and this one's old store knows nothing of it. A store that this device has
  // never read holds what others have just brought.
  const wasHere = prefs.text(positionKey(syncUser)) !== ''
  if (isOwnHub && wasHere && positionElsewhere(shop, syncUser)) return 'renew'
  // Nobody else uses the own computer's server: what is only there was deleted here.
  if (isOwnServer && prefs.flag(ownServerStaleKey)) return 'renew'
  // Others may be at work there meanwhile: what the target has is left alone.
  if (prefs.flag(uploadAskedKey)) return 'missing'
  return prefs.flag(restoredKey) ? 'restore' : undefined
}

async function upload(
  shop: ShopController,
  { syncUser, ask, isOwnHub }: SyncTarget,
  requested: UploadKind | undefined,
  wasInterrupted: boolean,
): Promise<void> {
  const { db } = shop
  const elsewhere = positionElsewhere(shop, syncUser)
  // A server too old to answer has been in use, so it does not count as empty.
  const there = await fetchStoreInfo(ask)
  const emptyRev = there?.isEmpty ? there.rev : undefined
  if (requested === 'restore') await db.dropChangesUnknownTo(there?.name ?? '')
  else if (requested && !(isOwnHub && requested === 'renew')) await pushBefore(db, ask)
  setSync(shop, { text: uploadText(shop) })
  if (elsewhere) await shop.prefs.set({ [recoveryKey]: JSON.stringify({ syncUser, ...elsewhere }) })
  // A Main device that takes the place of another one began with the data of a device that may have seen less than this one.
  const kind = requested ?? (emptyRev !== undefined ? 'first' : elsewhere && !there?.hasServer ? 'recover' : 'missing')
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
