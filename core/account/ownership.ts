import { shopTables } from '../database/schema.ts'
import type { Tx } from '../database/Tx.ts'
import { keepBillSequence } from '../sales/billNumber.ts'
import { outboxFigures } from '../sync/push/syncPush.ts'
import { countData } from '../sync/push/syncUpload.ts'
import {
  firstPullDueKey,
  isUploadProgress,
  joinsStoresKey,
  mainDeviceKey,
  ownServerStaleKey,
  positionKey,
  restoredKey,
  seededKey,
  seriesKey,
  targetStatePrefix,
  uploadAskedKey,
} from '../sync/syncKeys.ts'
import { staffSessionKey } from './staffSession.ts'

/** Empties this device of the shop's data, and forgets how far it had been exchanged with any server. */
export function emptyShop(tx: Tx): void {
  keepBillSequence(tx)
  for (const table of shopTables) tx.clear(table)
  for (const table of ['removals', 'counted_sums', 'marks']) tx.query(`DELETE FROM ${table}`)
  resetCursors(tx)
  for (const key of [restoredKey, uploadAskedKey, ownServerStaleKey, mainDeviceKey, joinsStoresKey, staffSessionKey])
    tx.setPreference(key, undefined)
  tx.setPreference(firstPullDueKey, true)
}

/**
 * For a device that no longer knows how far it had counted its changes and bills, or is not the only one that does. Under its
 * old name the next changes would pass for older ones, and the next bills would have numbers that are on paper already.
 */
export function becomeNewDevice(tx: Tx): void {
  const old = tx.getPreference('install_id')
  // What waits keeps its key: it may have arrived already. So it counts as tried, and no later change joins it.
  if (typeof old === 'string')
    tx.query(
      `UPDATE pending_sync SET attempts = attempts + 1,
         payload = json_insert(iif(json_valid(payload), payload, '{}'), '$.origin', ?)`,
      old,
    )
  for (const key of ['install_id', 'bill_device_code', 'bill_sequence']) tx.setPreference(key, undefined)
}

/**
 * Says on which computer this is, by marks of its parts. Where none of them is as before, the shop's files were copied, and
 * the first computer may still be selling. Tells whether they were. Only one of the two can be the Main device.
 */
export function settleOn(tx: Tx, computer: string): boolean {
  const known = tx.getPreference('computer')
  if (computer === '' || computer === known) return false
  tx.setPreference('computer', computer)
  const parts = computer.split(' ')
  if (typeof known !== 'string' || known.split(' ').some((part) => parts.includes(part))) return false
  becomeNewDevice(tx)
  if (tx.getPreference('lan_role') === 'hub') tx.setPreference('lan_role', 'off')
  return true
}

/**
 * The next pull reads everything again; without a sync user from every target. The device's positions stay: by them it hears
 * that a target was put back. So do its series, else each sign-in would give the records new totals.
 */
export function resetCursors(tx: Tx, syncUser = ''): void {
  const prefix = syncUser ? `${targetStatePrefix}${syncUser}_` : targetStatePrefix
  const keys = tx.query<{ key: string }>(
    'SELECT key FROM prefs.preferences WHERE substr(key, 1, ?) = ? AND key NOT GLOB ? AND key NOT GLOB ?',
    prefix.length,
    prefix,
    positionKey('*'),
    seriesKey('*'),
  )
  for (const { key } of keys) tx.setPreference(key, undefined)
}

/**
 * The internet server is another one now, or has lost what it had. Every target is treated as new again,
 * because what only that server held may be missing on the Main device too.
 */
export function resetTargets(tx: Tx): void {
  resetCursors(tx)
  for (const { key } of tx.query("SELECT key FROM prefs.preferences WHERE key GLOB 'srv_boot_*'"))
    tx.setPreference(String(key), false)
}

/** How much of an account's data is on this device alone: all of it until the server in use has got everything once. */
export function countOnlyHere(tx: Tx, accountId: string): number {
  const { pending } = outboxFigures(tx)
  const keys = tx.query("SELECT key FROM prefs.preferences WHERE key GLOB 'srv_*'").map((row) => String(row.key))
  const isSeeded = keys.some((key) => key.startsWith(seededKey(accountId)) && tx.getPreference(key) === true)
  const hasUploaded = isSeeded && !tx.getPreference(restoredKey) && !keys.some(isUploadProgress)
  return hasUploaded ? pending : Math.max(pending, countData(tx))
}

/**
 * Makes the device's data that of an account. What another account left here goes, together with the name and currency
 * of its bills; while some of it was never sent, only when `discard` says so: else the answer is the number of those
 * changes.
 */
export function claimShop(tx: Tx, accountId: string, discard: boolean): number {
  const owner = tx.getPreference('data_owner')
  if (owner === accountId) return 0
  if (owner !== undefined) {
    const unsent = countOnlyHere(tx, String(owner))
    if (unsent > 0 && !discard) return unsent
    emptyShop(tx)
    const itsOwn = ['business_name', 'business_address', 'business_phone', 'currency_symbol', 'last_sync_time']
    for (const key of itsOwn) tx.setPreference(key, undefined)
  }
  tx.setPreference('data_owner', accountId)
  tx.setPreference(firstPullDueKey, true)
  return 0
}
