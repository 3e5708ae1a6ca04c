import { resetTargets } from '../../account/ownership.ts'
import { parseMap } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import type { Prefs } from '../../shop/Prefs.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { type Recovery, readPosition } from '../position.ts'
import {
  leftKey,
  mainDeviceKey,
  positionKey,
  recoveryKey,
  seenKey,
  severalMains,
  uploadProgressKey,
} from '../syncKeys.ts'
import type { SyncTarget } from './syncTarget.ts'

/*
 * A device can vouch for the stock and balances of the one target that it has last exchanged changes with. When that
 * target is put back to an older copy, or another Main device takes its place, the device sends all its data; to any other
 * target it sends only what is missing.
 */

/** The target has refused this device's position. Everything is compared anew, with every target. */
export function noteRollback(tx: Tx, syncUser: string): void {
  const read = (key: string) => parseMap(tx.getPreference(key) ?? '{}')
  const seen = read(seenKey)
  const last = readPosition(read(positionKey(syncUser)))
  // A recovery that was under way begins again.
  const recovery = seen.syncUser === syncUser ? { syncUser, seen: seen.position, last } : read(recoveryKey)
  resetTargets(tx)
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

const isMainDevice = (syncUser: string) => syncUser.includes('@lan_')

/** What was sold with the own computer's server alone lies only there, as at another Main device. */
export async function noteMainDevice(prefs: Prefs, { syncUser, isOwnServer }: SyncTarget): Promise<void> {
  const known = prefs.text(mainDeviceKey)
  if (!(isMainDevice(syncUser) || isOwnServer) || known === syncUser || known === severalMains) return
  await prefs.set({ [mainDeviceKey]: known ? severalMains : syncUser })
}

/**
 * Where this device stood when it comes to a Main device from another one, or after work with its own server alone. Ask before
 * the target answers.
 */
export function positionElsewhere(
  { prefs, account }: ShopController,
  { syncUser, isOwnHub }: SyncTarget,
): Recovery | undefined {
  const from = String(syncUserIn(prefs, seenKey))
  const wasAlone = account.isOnOwnServer && from === account.currentUid
  const before = wasAlone ? String(syncUserIn(prefs, leftKey)) : from
  // What a Main device gives to its own computer's server, it gets back from there.
  const isSame = before === syncUser && (isOwnHub || !wasAlone)
  if (isSame || ![before, syncUser].every(isMainDevice)) return undefined
  const lastAt = (user: string) => readPosition(parseMap(prefs.text(positionKey(user), '{}')))
  const seen = readPosition(parseMap(prefs.text(seenKey, '{}')).position)
  const [last, left] = [lastAt(from), lastAt(before)]
  if (!seen || !last || !left) return undefined
  const reached = wasAlone ? { ...last, includes: [left, ...(left.includes ?? [])] } : last
  // One with an internet server took nothing but missing records. The last release names it also for its own computer's.
  const here = left.includes && left.upstream ? undefined : lastAt(syncUser)
  return { seen, last: reached, isOwnHub, here }
}

/** This target has answered: from now on the device's figures may hold changes that another one never had. */
export async function stopVouchingForOthers(prefs: Prefs, syncUser: string): Promise<void> {
  const seenAt = String(syncUserIn(prefs, seenKey) ?? '')
  if (seenAt && seenAt !== syncUser)
    await prefs.set({ [seenKey]: undefined, ...(isMainDevice(seenAt) && { [leftKey]: prefs.text(seenKey) }) })
  const recovering = syncUserIn(prefs, recoveryKey)
  if (recovering && recovering !== syncUser)
    await prefs.set({ [recoveryKey]: undefined, [uploadProgressKey(String(recovering))]: undefined })
}
