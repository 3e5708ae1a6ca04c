import {
  flag,
  list,
  looseDecimal,
  looseText,
  mapOf,
  oneOf,
  strictFlag,
  text,
  type ValuesOf,
} from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import { shopProfiles } from '#core/shop/shopProfile.ts'
import {
  currentUser,
  ownerId,
  requireOwner,
  requireUser,
  romanUrduTexts,
  type Staff,
  type StaffMember,
  type StaffSource,
  staffReader,
} from '#editions/shared/staff/staff.ts'
import { agencyRecords } from './record.ts'
import { type AgencyRight, holdsRight } from './rights.ts'
import { agencySettings } from './settings.ts'

const userFields = {
  name: looseText(),
  email: looseText(),
  role: oneOf('Agent', 'Admin', 'Branch Manager', 'Accountant', 'Ticketing'),
  branch: looseText(),
  /** a digest, as is `tfa_rc`, the recovery code */
  pass: text(),
  banned: flag(),
  perms: mapOf(list<boolean>(strictFlag())),
  tfa_on: flag(),
  tfa_secret: text(),
  tfa_rc: text(),
  credit_limit: looseDecimal(),
  balance: looseDecimal(),
}

export type UserValues = ValuesOf<typeof userFields>

export const staffUsers = agencyRecords('jd_cfg', 'usr_', userFields, { onRestore: 'keep' })

export interface AgencyUser extends StaffMember, UserValues {}

export const isAdmin = ({ role }: AgencyUser): boolean => role === 'Admin'

export const agencyStaff: Staff<AgencyUser, AgencyRight> = {
  owner(read) {
    const settings = read.settings(agencySettings)
    const account = read.settings(shopProfiles)
    return {
      id: ownerId,
      active: true,
      name: settings.admin_name.trim() || account.ownerName.trim() || 'Admin',
      email: settings.admin_email || account.email.trim().toLowerCase(),
      role: 'Admin',
      branch: settings.admin_branch,
      pass: settings.admin_pass,
      banned: false,
      perms: {},
      tfa_on: settings.admin_tfa_on,
      tfa_secret: settings.admin_tfa_secret,
      tfa_rc: settings.admin_tfa_rc,
      credit_limit: settings.admin_credit_limit,
      balance: settings.admin_balance,
    }
  },
  users: (read) =>
    read.all(staffUsers).map(({ uid, updatedAt: _, ...user }) => ({ ...user, id: uid, active: !user.banned })),
  isOwner: isAdmin,
  can: holdsRight,
}

export const agencyOwnerUser = (source: StaffSource): AgencyUser => agencyStaff.owner(staffReader(source))

export const agencyStaffUsers = (source: StaffSource): readonly AgencyUser[] => agencyStaff.users(staffReader(source))

/** The owner, then the staff. */
export const allAgencyUsers = (source: StaffSource): AgencyUser[] => [
  agencyOwnerUser(source),
  ...agencyStaffUsers(source),
]

/** Who is at work on this device; nobody while a login is due. */
export const currentAgencyUser = (source: StaffSource): AgencyUser | undefined => currentUser(source, agencyStaff)

/** Whether the user at work has any of these rights. */
export function hasAgencyRight(source: StaffSource, ...rights: AgencyRight[]): boolean {
  const user = currentAgencyUser(source)
  return user !== undefined && rights.some((right) => holdsRight(user, right))
}

// The three checks below refuse, in an operation and on the page. They answer the user at work.

export const requireAgencyUser = (source: StaffSource): AgencyUser => requireUser(source, agencyStaff)

export const requireAdmin = (source: StaffSource): AgencyUser => requireOwner(source, agencyStaff)

/** Any one of the rights is enough. */
export function requireAgencyRight(source: StaffSource, ...rights: AgencyRight[]): AgencyUser {
  const user = requireAgencyUser(source)
  return rights.some((right) => holdsRight(user, right)) ? user : refuse(romanUrduTexts.noRight)
}
