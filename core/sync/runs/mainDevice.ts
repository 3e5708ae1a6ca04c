import type { ShopController } from '../../shop/ShopController.ts'
import { mainDeviceKey } from '../syncKeys.ts'
import type { SyncTarget } from './syncTarget.ts'

/**
 * Which Main device a target belongs to: the own one and the own computer's server have everything from each other. None for an
 * internet server.
 */
const placeOf = ({ syncUser, isOwnServer, isOwnHub }: SyncTarget): string | undefined => {
  if (isOwnServer || isOwnHub) return 'own'
  return syncUser.includes('@lan_') ? syncUser : undefined
}

/** Whether this device comes from another Main device, which may have what this one lacks. */
export function comesFromAnother({ prefs }: ShopController, target: SyncTarget): boolean {
  const [known, place] = [prefs.text(mainDeviceKey), placeOf(target)]
  return known !== '' && place !== undefined && known !== place
}

export const asMainDevice = (target: SyncTarget) => {
  const place = placeOf(target)
  return place ? { [mainDeviceKey]: place } : {}
}
