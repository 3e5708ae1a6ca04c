import { shopTables } from '../database/schema.ts'
import type { Tx } from '../database/Tx.ts'
import { keepBillSequence } from '../sales/billNumber.ts'
import { outboxFigures } from '../sync/push/syncPush.ts'
import { countData } from '../sync/push/syncUpload.ts'
import {
  isUploadProgress,
  markPrefix,
  metKey,
  ownServerBehindKey,
  restoredKey,
  uploadAskedKey,
} from '../sync/syncKeys.ts'

/** Empties this device of the shop's data, and forgets how far it had been exchanged with any server. */
export function emptyShop(tx: Tx): void {
  keepBillSequence(tx)
  for (const table of shopTables) tx.clear(table)
  forgetMarks(tx)
  for (const key of [restoredKey, uploadAskedKey, ownServerBehindKey]) tx.setPreference(key, undefined)
}

/** The next pull reads everything again; without a sync user from every target. */
export function forgetMarks(tx: Tx, syncUser = ''): void {
  const prefix = syncUser ? `${markPrefix}${syncUser}_` : markPrefix
  const keys = tx.query<{ key: string }>(
    'SELECT key FROM prefs.preferences WHERE substr(key, 1, ?) = ?',
    prefix.length,
    prefix,
  )
  for (const { key } of keys) tx.setPreference(key, undefined)
}

/**
 * The internet server is another one now, or has lost what it had. This device and every target meet as if for the first
 * time: what only that server held may be missing on the Main device too.
 */
export function forgetTargets(tx: Tx): void {
  forgetMarks(tx)
  for (const { key } of tx.query("SELECT key FROM prefs.preferences WHERE key GLOB 'srv_boot_*'"))
    tx.setPreference(String(key), false)
}

/** How much of an account's data is on this device alone: all of it until the server in use has got everything once. */
export function countOnlyHere(tx: Tx, accountId: string): number {
  const { pending } = outboxFigures(tx)
  const keys = tx.query("SELECT key FROM prefs.preferences WHERE key GLOB 'srv_*'").map((row) => String(row.key))
  const hasMet = keys.some((key) => key.startsWith(metKey(accountId)) && tx.getPreference(key) === true)
  const hasUploaded = hasMet && !tx.getPreference(restoredKey) && !keys.some(isUploadProgress)
  return hasUploaded ? pending : Math.max(pending, countData(tx))
}

/**
 * Makes the device's data that of an account. What another account left here goes, together with the shop's name on
 * bills; while some of it was never sent, only when `discard` says so: else the answer is the number of those changes.
 */
export function claimShop(tx: Tx, accountId: string, discard: boolean): number {
  const owner = tx.getPreference('data_owner')
  if (owner === accountId) return 0
  if (owner !== undefined) {
    const unsent = countOnlyHere(tx, String(owner))
    if (unsent > 0 && !discard) return unsent
    emptyShop(tx)
    for (const key of ['business_name', 'business_address', 'business_phone', 'last_sync_time'])
      tx.setPreference(key, undefined)
  }
  tx.setPreference('data_owner', accountId)
  return 0
}
