import type { DataMap } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import { ownerLoginKeys } from '../kinds.ts'

/** The preference that names the staff member at work on this device, in kinds that have staff logins. */
export const staffSessionKey = 'staff_user'

/** The id of the owner, who has no stored user record. */
export const ownerId = 'owner'

/** The session after a logout. It names no user, so the device stays at the login whatever becomes of the staff. */
const loggedOut = 'nobody'

export const closeSession = (tx: Tx): void => tx.setPreference(staffSessionKey, loggedOut)

/**
 * Call it before a pulled document is stored. Once another device has changed the password or PIN of the user at work, he is
 * asked for the new one: the old one may have become known. A change that is made here ends nothing.
 */
export function endSessionOfChangedLogin(tx: Tx, collection: string, uid: string, pulled: DataMap): void {
  const user = tx.getPreference(staffSessionKey)
  if (uid !== (user === ownerId ? 'set_main' : user)) return
  const keys = user === ownerId ? ownerLoginKeys(collection).slice(0, 1) : ['pin', 'pass']
  const stored = tx.getDoc(collection, uid)?.data
  if (keys.some((key) => pulled[key] && pulled[key] !== stored?.[key])) closeSession(tx)
}
