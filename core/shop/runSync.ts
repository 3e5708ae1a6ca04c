/*
 * Carries out one sync of this device with a chosen target. `runSync` settles which account the
 * data belongs to, picks the target and passes it to `exchange`, which first lets `meet` do a full
 * upload where one is due, then pushes the outbox, then pulls. Progress and results reach the user
 * through `setSync`, and errors thrown on the way end in `reportFailure`. Stored keys for
 * restored, requested and unfinished uploads carry the state from one run to the next.
 */
import { ApiError } from '../sync/ApiError.ts'
import type { ApiClient } from '../sync/apiClient.ts'
import { collections, type SyncRequest } from '../sync/protocol.ts'
import { pullChanges } from '../sync/pullChanges.ts'
import { type PushResult, pushOutbox, serverUpdateNeeded } from '../sync/pushOutbox.ts'
import {
  isUploadProgress,
  metKey,
  ownServerBehindKey,
  restoredKey,
  uploadAskedKey,
  uploadProgressKey,
} from '../sync/syncKeys.ts'
import { uploadEverything } from '../sync/uploadEverything.ts'
import { fillHeader } from './fillHeader.ts'
import type { ShopController } from './ShopController.ts'
import { clockTime, type SyncStatus, setSync } from './syncStatus.ts'
import { chooseSyncTarget, type SyncTarget } from './syncTarget.ts'

/**
 * One exchange with the target: sends what waits, and with `pull` fetches what others changed. Gives whether it got
 * through; the status tells the user why not.
 */
export async function runSync(shop: ShopController, pull: boolean): Promise<boolean> {
  // Without a verified account there is nothing to do, which counts as success. This returns
  // before the `try`, so the status is left as it was.
  const accountId = shop.account.currentUid
  if (!accountId || !shop.account.isVerified) return true
  // Declared outside the `try` so that the `catch` can see which target failed; still undefined
  // when choosing one threw.
  let target: SyncTarget | undefined
  try {
    // A device already marked as this account's skips the claim. Any count above zero stops the
    // run before a target is chosen, so nothing is sent under the wrong account.
    const left = shop.prefs.text('data_owner') === accountId ? 0 : await shop.db.claimShop(accountId, false)
    if (left > 0) throw new Error(`Is device par kisi aur account ke ${left} change(s) hain. Dobara login karein.`)
    target = await chooseSyncTarget(shop, accountId)
    // The `await` matters: without it a rejection would pass by the `catch`, and `finally` would
    // clear `busy` while the exchange still runs.
    return target ? await exchange(shop, target, pull) : await reportNoTarget(shop)
  } catch (error) {
    return await reportFailure(shop, target, error)
  } finally {
    await fillHeader(shop)
    setSync(shop, { busy: false, firstRunDone: true })
  }
}

async function exchange(shop: ShopController, target: SyncTarget, pull: boolean): Promise<boolean> {
  const { db } = shop
  const { ask, syncUser, name, kind, memory } = target
  const { pending } = await db.outboxFigures()
  // Shows `busy` only when something waits, so a run with an empty outbox does not flicker.
  // Spreading `false` adds nothing.
  setSync(shop, { target: kind, ...(pending > 0 && { busy: true }) })
  // Comes before the push and the pull, since it may upload everything and move the point from
  // which the pull goes on. When it gives false, the pull below happens even if `pull` is false.
  const hasMet = await meet(shop, target)
  const sent = await pushOutbox(db, ask)
  let problem: unknown
  if (pull || !hasMet) {
    const coming = () => setSync(shop, { busy: true, text: `Downloading changes from ${name}...` })
    if (!shop.sync.firstRunDone) coming()
    // A failed pull is kept as a value instead of thrown, so that the result of the push is still
    // reported.
    problem = await pullChanges(db, ask, syncUser, memory, coming).catch((error) => error)
    // This one has to reach `reportFailure`, which takes the device out of the Wi-Fi sync.
    if (problem instanceof ApiError && problem.error === 'not_paired') throw problem
    if (!problem && memory.lacksRecords) problem = new Error(serverUpdateNeeded)
    if (problem) console.warn(`pull failed: ${problem}`)
  }
  // Read again, because the push has changed what waits.
  const figures = await db.outboxFigures()
  const isSynced = figures.pending === 0 && sent.reached && !problem
  const text = resultText(figures, sent, problem, name)
  setSync(shop, { ...figures, isSynced, text })
  const synced = `${name} synced: ${clockTime()}`
  // The same text is not stored twice.
  if (isSynced && shop.prefs.text('last_sync_time') !== synced) await shop.prefs.set({ last_sync_time: synced })
  return !problem
}

type Figures = Pick<SyncStatus, 'pending' | 'failed' | 'lastFailure'>

/**
 * The order decides which message wins: with 2 failed and 3 pending changes the user reads of the
 * 2 rejected ones, even when the target was out of reach.
 */
function resultText(figures: Figures, sent: PushResult, problem: unknown, target: string): string {
  const { pending, failed, lastFailure } = figures
  if (failed > 0) return `Sync error: ${failed} change(s) rejected - ${lastFailure || 'will retry'}`
  if (pending > 0 && !sent.reached) {
    return `Offline: ${pending} change(s) waiting for ${target}${sent.error && ` (${sent.error})`}`
  }
  if (pending > 0 && sent.error === serverUpdateNeeded) return `${pending} change(s): ${sent.error}`
  if (problem) return failureText(problem)
  if (pending > 0) return `${pending} change(s) uploading...`
  return `All data synced with ${target} (${clockTime()})`
}

/**
 * Code 0 stands for a server that was not reached, as in the error that `pushBefore` throws.
 */
function failureText(error: unknown): string {
  if (error instanceof ApiError && error.code === 0) return `Offline: server se rabta nahi (${clockTime()})`
  return `Sync failed: ${error instanceof Error ? error.message : error}`
}

async function reportNoTarget(shop: ShopController): Promise<boolean> {
  const figures = await shop.db.outboxFigures()
  const kept = figures.pending > 0 ? ` (${figures.pending} change(s) mehfooz, baad mein jayenge)` : ''
  const text = `WiFi: Main device nahi mila - same WiFi check karein${kept}`
  setSync(shop, { ...figures, text, isSynced: false })
  return false
}

async function reportFailure(shop: ShopController, target: SyncTarget | undefined, error: unknown): Promise<boolean> {
  if (!(error instanceof ApiError)) console.error('Sync failed', error)
  // Only a Main device can remove this one; the same error from another kind of target is shown as
  // a plain failure.
  const wasRemoved = error instanceof ApiError && error.error === 'not_paired' && target?.kind === 'wifi'
  if (wasRemoved) await shop.doors.lan.leaveMainDevice()
  const text = wasRemoved
    ? 'Main device ne is device ko hata diya - Settings > WiFi Sync se dobara jorein'
    : failureText(error)
  // If the outbox cannot be read either, the figures are left out and the message still appears.
  setSync(shop, { text, isSynced: false, ...(await shop.db.outboxFigures().catch(() => undefined)) })
  return false
}

/**
 * Makes sure that this device and the target have what the other had before they first met, and that a restored backup
 * takes the place of what is there. Gives whether there was nothing of that to do.
 */
async function meet(shop: ShopController, { syncUser, ask, name, isBehind }: SyncTarget): Promise<boolean> {
  const { prefs, db } = shop
  // Each of these three makes this device's data take the place of what the target holds, even if
  // the two have met.
  const replaces = prefs.flag(restoredKey) || prefs.flag(uploadAskedKey) || isBehind
  // Progress that is still stored belongs to an upload to this target that did not finish.
  const brokeOff = prefs.text(uploadProgressKey(syncUser)) !== ''
  const hasMet = prefs.flag(metKey(syncUser))
  if (hasMet && !replaces && !brokeOff) return true
  setSync(shop, { busy: true, text: `Connecting to ${name}...` })
  // A first meeting starts without old marks; an upload that broke off keeps them to go on from.
  if (!hasMet && !brokeOff) await db.forgetMarks(syncUser)
  if ((replaces || !isServedByMainDevice(shop, syncUser)) && (await db.countData()) > 0) {
    // The target is asked whether it is empty only at a plain first meeting; the other cases are
    // settled without it.
    const emptyRev = replaces || brokeOff ? undefined : await revisionOfEmpty(ask)
    // The first match counts: `isBehind` gives `renew` even though it also sets `replaces`. An
    // empty target at revision 0 gives `first`, because the test is for undefined and not for a
    // falsy number.
    const kind = isBehind ? 'renew' : replaces ? 'replace' : emptyRev === undefined ? 'missing' : 'first'
    if (replaces) await pushBefore(db, ask)
    setSync(shop, { text: uploadText(shop) })
    const rev = await uploadEverything(db, ask, syncUser, kind, emptyRev)
    if (rev !== undefined) await db.skipTo(syncUser, rev)
  }
  // Reached only when nothing above threw, so after a failed upload the flags stay and the next
  // run tries again.
  const done = [restoredKey, uploadAskedKey, ...(isBehind ? [ownServerBehindKey] : [])]
  await prefs.set({ [metKey(syncUser)]: true, ...Object.fromEntries(done.map((key) => [key, undefined])) })
  return false
}

/** Whether everything this device holds has reached a target, but for what waits in the outbox. */
export const hasUploaded = ({ prefs }: ShopController, accountId: string): boolean =>
  !prefs.flag(restoredKey) &&
  !prefs.keys('srv_').some(isUploadProgress) &&
  prefs.keys(metKey(accountId)).some((key) => prefs.flag(key))

/** What the target did not take before goes first, under its old keys: it may have arrived all the same. */
async function pushBefore(db: ShopController['db'], ask: ApiClient): Promise<void> {
  // `pushOutbox` reports an unreached target in its result; throwing here keeps the full upload
  // from starting.
  const { reached, error } = await pushOutbox(db, ask)
  if (!reached) throw new ApiError(0, 'network', error || 'Upload failed')
}

/** The internet server gets from the Main device what this one gave to it. From here it would count twice. */
const isServedByMainDevice = ({ account, doors, prefs }: ShopController, syncUser: string) =>
  syncUser === account.currentUid && doors.lan.role !== 'off' && prefs.keys(metKey(`${syncUser}@lan_`)).length > 0

/**
 * A requested upload is named first when a restored backup waits as well.
 */
function uploadText({ prefs }: ShopController): string {
  if (prefs.flag(uploadAskedKey)) return 'Uploading all data to the server...'
  if (prefs.flag(restoredKey)) return 'Uploading restored data...'
  return 'Uploading your data to the server (one time)...'
}

/** The revision of a target that holds nothing; none when it holds something. */
async function revisionOfEmpty(ask: ApiClient): Promise<number | undefined> {
  // Zero for each collection asks from the very beginning, and one record is enough to show that
  // the target is not empty.
  const cursors = Object.fromEntries(collections.map((col) => [col, 0]))
  try {
    const { cols, rev } = await ask('sync', { body: { rev: 0, cursors, limit: 1 } satisfies SyncRequest })
    return Object.keys(cols ?? {}).length === 0 ? Number(rev) : undefined
  } catch (error) {
    // An old server cannot be asked. It has been in use.
    if (error instanceof ApiError && error.isUnknownAction) return undefined
    // A lost connection must not pass for a target that holds something, so it ends the run.
    throw error
  }
}
