import { ownerId, staffSessionKey } from '#core/account/staffSession.ts'
import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import { Tx } from '#core/database/Tx.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { firstPullDueKey } from '#core/sync/syncKeys.ts'
import { settingsOf, storedSettings } from '../settings/settingsDocument.ts'

export { closeSession, ownerId } from '#core/account/staffSession.ts'

export interface StaffMember {
  id: string
  name: string
  /** only an active user can be signed in */
  active: boolean
}

/** Reads the same documents on the page and inside an operation, so that both judge a user by the same rules. */
interface StaffReader {
  /** a single document, with its defaults while none is stored */
  settings<V>(family: DocFamily<V>): Doc<V>
  all<V>(family: DocFamily<V>): readonly Doc<V>[]
}

/** How a kind keeps its staff. */
export interface Staff<User extends StaffMember, Right> {
  /** the owner as a user, with the id `ownerId` */
  owner(read: StaffReader): User
  /** the stored users, also those that are switched off; while there is one, everybody must log in */
  users(read: StaffReader): readonly User[]
  /** whether the user has the owner's powers: the owner, and in some kinds a role */
  isOwner(user: User): boolean
  /** asked only for users who are not owners */
  can(user: User, right: Right): boolean
  /** what a refused user is told, where the usual Roman Urdu does not do */
  texts?(read: StaffReader): StaffTexts
}

export const romanUrduTexts = {
  signedOut: 'Pehle login karein',
  noRight: 'Aap ko is ki ijazat nahi',
  ownerOnly: 'Yeh kaam sirf Admin kar sakta hai',
}

type StaffTexts = typeof romanUrduTexts

/** The shop on the page, or the transaction of an operation. */
export type StaffSource = ShopController | Tx

export const staffReader = (source: StaffSource): StaffReader =>
  source instanceof Tx
    ? { settings: (family) => storedSettings(source, family), all: (family) => liveDocs(source, family) }
    : { settings: (family) => settingsOf(source, family), all: (family) => source.docs.of(family).rows }

const preference = (source: StaffSource, key: string) =>
  source instanceof Tx ? source.getPreference(key) : source.prefs.get(key)

/** A shop without staff cannot be told from one whose staff has not reached this device yet. */
export const isStaffUnknown = <User extends StaffMember, Right>(source: StaffSource, staff: Staff<User, Right>) =>
  preference(source, firstPullDueKey) === true && staff.users(staffReader(source)).length === 0

/**
 * Who is at work on this device; nobody while a login is needed. A user who was switched off or deleted is out, even when
 * he was the last one: only a device on which nobody has ever signed in works as the owner of a shop without staff.
 */
export function currentUser<User extends StaffMember, Right>(
  source: StaffSource,
  staff: Staff<User, Right>,
): User | undefined {
  const read = staffReader(source)
  const id = preference(source, staffSessionKey) || ''
  if (id === ownerId) return staff.owner(read)
  const users = staff.users(read)
  if (id === '') return users.length === 0 && !isStaffUnknown(source, staff) ? staff.owner(read) : undefined
  return users.find((user) => user.id === id && user.active)
}

export const hasRight = <User extends StaffMember, Right>(
  staff: Staff<User, Right>,
  user: User | undefined,
  right: Right,
): boolean => user !== undefined && (staff.isOwner(user) || staff.can(user, right))

const textsOf = <User extends StaffMember, Right>(source: StaffSource, staff: Staff<User, Right>) =>
  staff.texts?.(staffReader(source)) ?? romanUrduTexts

// The three checks below refuse: an operation is undone, and on the page the press ends with an error notice.

export function requireUser<User extends StaffMember, Right>(source: StaffSource, staff: Staff<User, Right>): User {
  return currentUser(source, staff) ?? refuse(textsOf(source, staff).signedOut)
}

export function requireRight<User extends StaffMember, Right>(
  source: StaffSource,
  staff: Staff<User, Right>,
  right: Right,
): User {
  const user = requireUser(source, staff)
  return hasRight(staff, user, right) ? user : refuse(textsOf(source, staff).noRight)
}

export function requireOwner<User extends StaffMember, Right>(source: StaffSource, staff: Staff<User, Right>): User {
  const user = requireUser(source, staff)
  return staff.isOwner(user) ? user : refuse(textsOf(source, staff).ownerOnly)
}

/**
 * Signs a user in on this device, after the page has checked his password. Also call it with the owner before he stores
 * the first staff user, or he would be sent to the login screen.
 */
export function openSession<User extends StaffMember, Right>(tx: Tx, staff: Staff<User, Right>, id: string): User {
  tx.setPreference(staffSessionKey, id)
  return requireUser(tx, staff)
}
