import { resetTargets } from '../../account/ownership.ts'
import { parseMap } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import type { Prefs } from '../../shop/Prefs.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { readPosition } from '../position.ts'
import { mainDeviceKey, positionKey, recoveryKey, seededKey, seenKey, uploadProgressKey } from '../syncKeys.ts'
import type { SyncTarget } from './syncTarget.ts'

/*
 * A device can vouch for the stock and balances of the one target that it has last exchanged changes with. When that
 * target is put back to an older copy, the device sends all its data; to any other target it sends what is missing there.
 */

/** The target has refused this device's position. Everything is compared anew, with every target. */
export function noteRollback(tx: Tx, syncUser: string): void {
  const read = (key: string) => parseMap(tx.getPreference(key) ?? '{}')
  const seen = read(seenKey)
  const last = readPosition(read(positionKey(syncUser)))
  // A recovery that was under way begins again.
  const recovery = seen.syncUser === syncUser ? { syncUser, seen: seen.position, last } : read(recoveryKey)
  resetTargets(tx)
  tx.setPreference(positionKey(syncUser), undefined)
  if (recovery.syncUser === syncUser) tx.setPreference(recoveryKey, JSON.stringify(recovery))
}

/** The target was replaced, or has lost some records: everything is compared anew. What it had been read up to stays true. */
export function noteReplacement(tx: Tx): void {
  const seen = tx.getPreference(seenKey)
  resetTargets(tx)
  tx.setPreference(seenKey, seen)
}

const syncUserIn = (prefs: Prefs, key: string) => parseMap(prefs.text(key, '{}')).syncUser

export const isRecovering = (prefs: Prefs, syncUser: string): boolean => syncUserIn(prefs, recoveryKey) === syncUser

export const vouchesFor = (prefs: Prefs, syncUser: string): boolean =>
  syncUserIn(prefs, seenKey) === syncUser || isRecovering(prefs, syncUser)

/**
 * Which Main device a target belongs to: the own one and the own computer's server have everything from each other. None for an
 * internet server.
 */
const placeOf = ({ syncUser, isOwnServer, isOwnHub }: SyncTarget): string | undefined => {
  if (isOwnServer || isOwnHub) return 'own'
  return syncUser.includes('@lan_') ? syncUser : undefined
}

/** Whether this device comes from another Main device, which may have what this one lacks. */
export function comesFromAnother({ prefs, account }: ShopController, target: SyncTarget): boolean {
  const [known, place] = [prefs.text(mainDeviceKey), placeOf(target)]
  if (!place) return false
  if (known) return known !== place
  // The last release did not note it.
  const before = prefs.keys(seededKey(`${account.currentUid}@lan_`)).filter((key) => prefs.flag(key))
  return before.some((key) => key !== seededKey(target.syncUser))
}

export const asMainDevice = (target: SyncTarget) => {
  const place = placeOf(target)
  return place ? { [mainDeviceKey]: place } : {}
}

/** This target has answered: from now on the device's figures may hold changes that another one never had. */
export async function stopVouchingForOthers(prefs: Prefs, syncUser: string): Promise<void> {
  const seenAt = String(syncUserIn(prefs, seenKey) ?? '')
  if (seenAt && seenAt !== syncUser) await prefs.set({ [seenKey]: undefined })
  const recovering = syncUserIn(prefs, recoveryKey)
  if (recovering && recovering !== syncUser)
    await prefs.set({ [recoveryKey]: undefined, [uploadProgressKey(String(recovering))]: undefined })
}
