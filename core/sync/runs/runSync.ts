import { say } from '../../formats/say.ts'
import { errorText } from '../../formats/texts.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { fillReceiptHeader } from '../../shop/shopProfile.ts'
import { ApiError } from '../client/ApiError.ts'
import type { LanClient } from '../lanClient.ts'
import { rolledBack } from '../position.ts'
import { otherStore } from '../protocol.ts'
import { pullChanges } from '../pull/pullChanges.ts'
import { type PushResult, pushPending, serverUpdateNeeded } from '../push/pushPending.ts'
import { firstPullDueKey, joinsStoresKey, ofBackups, positionKey, seriesKey, uploadAskedKey } from '../syncKeys.ts'
import { reconcileWithTarget } from './reconcileWithTarget.ts'
import { clockTime, type SyncStatus, setSync } from './syncStatus.ts'
import { chooseSyncTarget, type SyncTarget } from './syncTarget.ts'

/**
 * One exchange with the target: sends what waits, and with `pull` fetches what others changed. Gives whether it got
 * through; the status tells the user why not.
 */
export async function runSync(shop: ShopController, pull: boolean): Promise<boolean> {
  const accountId = shop.account.currentUid
  if (!accountId || !shop.account.isVerified) {
    setSync(shop, { busy: false })
    return true
  }
  let target: SyncTarget | undefined
  try {
    const left = shop.prefs.text('data_owner') === accountId ? 0 : await shop.db.claimShop(accountId, false)
    if (left > 0) throw new Error(`Is device par kisi aur account ke ${left} change(s) hain. Dobara login karein.`)
    target = await chooseSyncTarget(shop, accountId)
    return target ? await exchangeOrStartOver(shop, target, pull) : await reportNoTarget(shop)
  } catch (error) {
    return await reportFailure(shop, target, error)
  } finally {
    setSync(shop, { busy: false, firstRunDone: true })
    await fillReceiptHeader(shop)
  }
}

const doneElsewhere = () =>
  say(
    'this was done at another counter before, so it counts only once. If you paid or received money too, check the account.',
    'ye kaam doosre counter par pehle ho chuka tha, is liye aik hi dafa gina gaya. Agar aap ne bhi paise diye ya liye hain to hisaab dekh lein.',
  )

/** A target that was replaced or put back to an older copy is treated as new, in the same run. */
async function exchangeOrStartOver(shop: ShopController, target: SyncTarget, pull: boolean): Promise<boolean> {
  try {
    return await exchange(shop, target, pull)
  } catch (error) {
    const isPutBack = error instanceof ApiError && error.error === rolledBack
    if (!isPutBack && !(error instanceof ApiError && error.error === otherStore)) throw error
    await shop.prefs.set({ [joinsStoresKey]: true })
    await shop.db.resetTargets()
    if (isPutBack)
      await shop.prefs.set({
        [positionKey(target.syncUser)]: undefined,
        [seriesKey(target.syncUser)]: undefined,
        [seriesKey(ofBackups)]: undefined,
      })
    return exchange(shop, target, true)
  }
}

async function exchange(shop: ShopController, target: SyncTarget, pull: boolean): Promise<boolean> {
  const { db } = shop
  const { ask, syncUser, name, kind, serverState } = target
  const { pending } = await db.outboxFigures()
  setSync(shop, { target: kind, ...(pending > 0 && { busy: true }) })
  const isSeeded = await reconcileWithTarget(shop, target)
  let sent = await pushPending(db, ask, syncUser)
  let problem: unknown
  let isCutOff = false
  if (pull || !isSeeded) {
    const coming = () => {
      setSync(shop, { busy: true, text: `Downloading changes from ${name}...` })
      // A new device sells while photos are still on their way, and its receipts carry the shop's name.
      void fillReceiptHeader(shop)
    }
    if (!shop.sync.firstRunDone) coming()
    problem = await pullChanges(db, ask, syncUser, serverState, coming).catch((error) => error)
    if (problem instanceof ApiError && problem.endsRun) throw problem
    isCutOff = !!problem
    if (!problem && shop.prefs.get(firstPullDueKey)) {
      await shop.prefs.set({ [firstPullDueKey]: false })
      // At once: from now on it may lose its connection and make papers.
      await db.joinTills()
      sent = await pushPending(db, ask, syncUser)
    }
    for (const deed of await db.deedsToTell()) shop.ports.warn(`${deed}: ${doneElsewhere()}`)
    if (!problem && serverState.lacksRecords) problem = new Error(serverUpdateNeeded)
    if (problem) console.warn(`pull failed: ${problem}`)
  }
  const figures = await db.outboxFigures()
  const isSynced = figures.pending === 0 && sent.reached && !problem
  const text = resultText(figures, sent, problem, name)
  setSync(shop, { ...figures, isSynced, isCutOff: isCutOff || !sent.reached, text })
  const synced = `${name} synced: ${clockTime()}`
  if (isSynced && shop.prefs.text('last_sync_time') !== synced) await shop.prefs.set({ last_sync_time: synced })
  return !problem
}

type Figures = Pick<SyncStatus, 'pending' | 'failed' | 'lastFailure'>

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

const isUnanswered = (error: unknown) => error instanceof ApiError && error.code === 0

function failureText(error: unknown): string {
  if (isUnanswered(error)) return `Offline: server se rabta nahi (${clockTime()})`
  return `Sync failed: ${errorText(error)}`
}

const removedText = 'Main device ne is device ko hata diya - Settings > WiFi Sync se dobara jorein'
const forgottenText =
  'Main device is device ko nahi pehchanta - Settings > WiFi Sync mein us ki screen ka PIN likh kar dobara jorein'

function missingText({ wasRemoved, isForgotten }: LanClient): string {
  if (wasRemoved) return removedText
  return isForgotten ? forgottenText : 'WiFi: Main device nahi mila - same WiFi check karein'
}

async function reportNoTarget(shop: ShopController): Promise<boolean> {
  const figures = await shop.db.outboxFigures()
  const kept = figures.pending > 0 ? ` (${figures.pending} change(s) mehfooz, baad mein jayenge)` : ''
  setSync(shop, { ...figures, text: missingText(shop.ports.lan) + kept, isSynced: false, isCutOff: true })
  return false
}

async function reportFailure(shop: ShopController, target: SyncTarget | undefined, error: unknown): Promise<boolean> {
  if (!(error instanceof ApiError)) console.error('Sync failed', error)
  const isRefused = error instanceof ApiError && error.error === 'not_paired' && target?.kind === 'wifi'
  const wasRemoved = isRefused && (await shop.ports.lan.leaveMainDevice(target.token))
  if (wasRemoved) shop.ports.warn(removedText)
  const isUploadQueued = isUnanswered(error) && shop.prefs.flag(uploadAskedKey)
  const reason = isUploadQueued ? 'Upload queued - will finish when online' : failureText(error)
  const text = wasRemoved ? removedText : reason
  setSync(shop, { text, isSynced: false, isCutOff: true, ...(await shop.db.outboxFigures().catch(() => undefined)) })
  return false
}
