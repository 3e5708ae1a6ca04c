import type { ShopController } from '../../shop/ShopController.ts'
import { ApiError } from '../client/ApiError.ts'
import { fetchStoreInfo, type StoreInfo } from '../client/storeInfo.ts'
import { fullPush } from '../push/fullPush.ts'
import { pushPending } from '../push/pushPending.ts'
import type { UploadKind } from '../push/syncUpload.ts'
import {
  isUploadProgress,
  joinsStoresKey,
  mainDeviceKey,
  ownServerStaleKey,
  restoredKey,
  seededKey,
  targetStatePrefix,
  uploadAskedKey,
  uploadProgressKey,
} from '../syncKeys.ts'
import { asMainDevice, comesFromAnother } from './mainDevice.ts'
import { setSync } from './syncStatus.ts'
import type { SyncTarget } from './syncTarget.ts'

/**
 * Does the uploads that have to come before the usual exchange: at the first contact with a target, after work with another
 * Main device, after a restore, when the target was put back to an older copy, and when the user has asked for one. Returns
 * whether none was due.
 */
export async function reconcileWithTarget(shop: ShopController, target: SyncTarget): Promise<boolean> {
  const { prefs, db } = shop
  const { syncUser, name } = target
  await forgetMainDevices(shop, target)
  const reasons = [restoredKey, uploadAskedKey, ...(target.isOwnServer ? [ownServerStaleKey] : [])]
  const isAsked = reasons.some((key) => prefs.flag(key))
  const isElsewhere = comesFromAnother(shop, target)
  if (isElsewhere) await prefs.set({ [joinsStoresKey]: true })
  const wasInterrupted = prefs.text(uploadProgressKey(syncUser)) !== ''
  const isSeeded = prefs.flag(seededKey(syncUser)) && !isElsewhere
  if (isSeeded && !isAsked && !wasInterrupted) {
    if (!prefs.text(mainDeviceKey)) await prefs.set(asMainDevice(target))
    return true
  }
  setSync(shop, { busy: true, text: `Connecting to ${name}...` })
  if (!isSeeded && !wasInterrupted) await db.resetCursors(syncUser)
  if ((isAsked || !isServedByMainDevice(shop, syncUser)) && (await db.countData()) > 0) {
    await upload(shop, target, wasInterrupted)
  }
  // What was begun elsewhere would go on with what this device has got since, and bring back what others have deleted.
  const begun = prefs.keys(targetStatePrefix).filter(isUploadProgress)
  const done = Object.fromEntries([...reasons, ...begun].map((key) => [key, undefined]))
  await prefs.set({ ...done, ...asMainDevice(target), [seededKey(syncUser)]: wasInterrupted ? undefined : true })
  // During the interruption this device may have got changes from elsewhere, so it looks again for what is missing.
  if (wasInterrupted) await reconcileWithTarget(shop, target)
  return false
}

/**
 * A device that has left the Main device no longer relies on it to pass things on. It treats the internet server as new,
 * and so uploads what is missing there.
 */
async function forgetMainDevices({ ports, prefs }: ShopController, { syncUser }: SyncTarget): Promise<void> {
  const mainDevices = prefs.keys(seededKey(`${syncUser}@lan_`))
  if (ports.lan.role !== 'off' || mainDevices.length === 0) return
  await prefs.set(Object.fromEntries([...mainDevices, seededKey(syncUser)].map((key) => [key, undefined])))
}

/** What a target gets of this device's data. */
function uploadKind({ prefs }: ShopController, { isOwnServer }: SyncTarget, there: StoreInfo | undefined): UploadKind {
  // Nobody else uses the own computer's server: what is only there was deleted here.
  if (isOwnServer && prefs.flag(ownServerStaleKey)) return 'renew'
  // Others may be at work there meanwhile: what the target has is left alone.
  if (prefs.flag(uploadAskedKey)) return 'missing'
  if (prefs.flag(restoredKey)) return 'restore'
  // A server too old to answer has been in use, so it does not count as empty.
  return there?.isEmpty ? 'first' : 'missing'
}

async function upload(shop: ShopController, target: SyncTarget, wasInterrupted: boolean): Promise<void> {
  const { db, prefs } = shop
  const { syncUser, ask } = target
  const there = await fetchStoreInfo(ask)
  const kind = uploadKind(shop, target, there)
  if (kind === 'restore') await db.dropChangesUnknownTo(there?.name ?? '')
  else if (kind === 'renew' || prefs.flag(uploadAskedKey)) await pushBefore(db, target)
  setSync(shop, { text: uploadText(shop) })
  const emptyRev = there?.isEmpty && !wasInterrupted ? there.rev : undefined
  const rev = await fullPush(db, ask, syncUser, kind, emptyRev)
  if (rev !== undefined) await db.skipTo(syncUser, rev)
}

/** What the target did not take before goes first, under its old keys: it may have arrived all the same. */
async function pushBefore(db: ShopController['db'], { ask, syncUser }: SyncTarget): Promise<void> {
  const { reached, error } = await pushPending(db, ask, syncUser)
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
