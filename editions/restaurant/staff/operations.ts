/*
 * Holds the operations that write staff users and open or close a session. Adding, changing and
 * deleting each begin by requiring an owner and end with `requireOwnerPin`, which has to come last
 * because it judges the staff as the write leaves it.
 */
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { closeSession, openSession, requireOwner } from '#editions/shared/staff/staff.ts'
import { requireOwnerPin, restaurantStaff, type StoredUser, staffUsers } from './staffUser.ts'

const userGone = 'Yeh user delete ho chuka hai'

function addStaffUser(tx: Tx, uid: string, user: Partial<StoredUser>): void {
  // With the first user the login begins, and the owner stays signed in.
  openSession(tx, restaurantStaff, requireOwner(tx, restaurantStaff).id)
  createDoc(tx, staffUsers, user, uid)
  requireOwnerPin(tx)
}

/** `changes.permissions` names only the permissions that change. */
function changeStaffUser(tx: Tx, uid: string, changes: Partial<StoredUser>): void {
  openSession(tx, restaurantStaff, requireOwner(tx, restaurantStaff).id)
  // The user may have been deleted while the form was open.
  const stored = liveDoc(tx, staffUsers, uid) ?? refuse(userGone)
  // The map is rebuilt whole: `{ discount: true }` over a stored `{ menu: true }` writes both.
  changeDoc(tx, staffUsers, uid, { ...changes, permissions: { ...stored.permissions, ...changes.permissions } })
  requireOwnerPin(tx)
}

function deleteStaffUser(tx: Tx, uid: string): void {
  if (requireOwner(tx, restaurantStaff).id === uid) refuse(ownUserStays)
  removeDoc(tx, staffUsers, uid)
  // Deleting the owner-role user with the only owner PIN is refused while other users remain.
  // Deleting the last user passes, as nobody has to log in then.
  requireOwnerPin(tx)
}

export const ownUserStays = 'Jo user abhi login hai usay delete nahi kar sakte'

/** The page has checked the PIN. */
const logIn = (tx: Tx, id: string): void => void openSession(tx, restaurantStaff, id)

export const staffOperations = {
  writes: { addStaffUser, changeStaffUser, deleteStaffUser, logIn, logOut: closeSession },
}
