import { alphabetical, type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { looseText, mapOf, oneOf, strictFlag } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { shopProfiles } from '#core/shop/shopProfile.ts'
import {
  currentUser,
  hasRight,
  ownerId,
  requireRight,
  requireUser,
  romanUrduTexts,
  type Staff,
  type StaffSource,
  staffReader,
} from '#editions/shared/staff/staff.ts'
import { type RestaurantSettings, restaurantSettingsOf } from '../settings/settings.ts'

export const staffRoles = {
  owner: { label: 'Owner', icon: 'owner', tone: 'violet' },
  cashier: { label: 'Cashier', icon: 'sale', tone: 'blue' },
  kitchen: { label: 'Kitchen', icon: 'kitchen', tone: 'orange' },
  rider: { label: 'Rider', icon: 'rider', tone: 'green' },
} as const

export type StaffRole = keyof typeof staffRoles

export const staffPermissions = [
  { key: 'delete_item', label: 'Item delete' },
  { key: 'cancel_order', label: 'Order cancel' },
  { key: 'discount', label: 'Discount dena' },
  { key: 'reprint', label: 'Bill dobara print' },
  { key: 'qr_orders', label: 'QR table orders' },
  { key: 'menu', label: 'Menu badalna' },
  { key: 'tables', label: 'Tables badalna' },
  { key: 'inventory', label: 'Inventory / Purchasing' },
  { key: 'expenses', label: 'Expenses' },
  { key: 'reports', label: 'Reports / Dashboard' },
  { key: 'riders', label: 'Riders' },
] as const

export type Permission = (typeof staffPermissions)[number]['key']

export const defaultPermissions = (role: StaffRole): Record<string, boolean> => {
  if (role === 'owner') return Object.fromEntries(staffPermissions.map(({ key }) => [key, true]))
  return role === 'cashier' ? { reprint: true, qr_orders: true, riders: true } : {}
}

export const staffUsers = docFamily(
  'qd_cfg',
  'user_',
  {
    name: looseText(),
    phone: looseText(),
    // A role that this version does not know reads as the one that may do least.
    role: oneOf('rider', 'kitchen', 'cashier', 'owner'),
    /** a salted digest */
    pin: looseText(),
    permissions: mapOf(strictFlag()),
    active: strictFlag(true),
    station: looseText(),
  },
  { tag: 'user', order: alphabetical('name'), onRestore: 'keep' },
)

export type StoredUser = DocOf<typeof staffUsers>
export type StaffUser = StoredUser & { id: string }

export const restaurantStaff: Staff<StaffUser, Permission> = {
  owner: (read) => ({
    ...staffUsers.make({ role: 'owner' }, ownerId),
    id: ownerId,
    name: read.settings(shopProfiles).ownerName || 'Admin',
  }),
  users: (read) => read.all(staffUsers).flatMap((user) => (user.active ? [{ ...user, id: user.uid }] : [])),
  isOwner: ({ role }) => role === 'owner',
  can: ({ permissions }, key) => permissions[key] === true,
}

/** Nobody while the login is shown. */
export const currentStaffUser = (source: StaffSource) => currentUser(source, restaurantStaff)

export const hasStaffPermission = (user: StaffUser | undefined, key: Permission): boolean =>
  hasRight(restaurantStaff, user, key)

/** The user at work, who must have one of these roles or be an owner. */
export function requireRole(tx: Tx, ...roles: StaffRole[]): StaffUser {
  const user = requireUser(tx, restaurantStaff)
  return user.role === 'owner' || roles.includes(user.role) ? user : refuse(romanUrduTexts.noRight)
}

/** The user at work, who must be an owner or a cashier, and have the permission unless the Admin PIN was given. */
export function staffAtCounter(tx: Tx, permission?: Permission, hasAdminPin = false): StaffUser {
  const user = requireRole(tx, 'cashier')
  return permission && !hasAdminPin ? requireRight(tx, restaurantStaff, permission) : user
}

/** Kitchen staff and riders have a single screen of their own, and none of the sections. */
export function sectionVisibleFor(key: string, user: StaffUser, settings: RestaurantSettings): boolean {
  if (user.role === 'kitchen' || user.role === 'rider') return false
  const may = (permission: Permission) => hasStaffPermission(user, permission)
  const visible: Record<string, boolean> = {
    dash: may('reports'),
    pos: true,
    billing: true,
    kds: settings.kitchen,
    qr: settings.qrOrders && may('qr_orders'),
    menu: may('menu'),
    tables: true,
    inventory: settings.inventory && may('inventory'),
    purchasing: settings.purchasing && may('inventory'),
    expenses: may('expenses'),
    reports: may('reports'),
    riders: settings.riders && may('riders'),
  }
  return visible[key] ?? user.role === 'owner'
}

export const isPin = (text: string): boolean => /^\d{4,6}$/.test(text)

/** The digests that stand for the owner: the Admin PIN, and the PINs of active users with the owner's role. */
export function adminDigests(source: StaffSource): string[] {
  const owners = restaurantStaff.users(staffReader(source)).filter(restaurantStaff.isOwner)
  return [restaurantSettingsOf(source).adminPin, ...owners.map(({ pin }) => pin)].filter(Boolean)
}

/** Call it after a change of staff or of the Admin PIN: who logs in is asked for a PIN, and the owner needs one of his own. */
export function requireOwnerPin(tx: Tx): void {
  if (liveDocs(tx, staffUsers).length > 0 && adminDigests(tx).length === 0) refuse(ownerPinFirst)
}

export const ownerPinFirst = 'Pehle apna Admin PIN rakhein'
