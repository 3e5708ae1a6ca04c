/*
 * Defines who can log in to the agency and what each person may do. Logins come from stored
 * records, while the owner is assembled from the profile, and both take the shape of AgencyUser,
 * so the same checks serve them. can is the centre: canSeeProfit and the staff definition build on
 * it. agencyStaff bundles readers, checks and refusal texts for the shared staff code.
 */
import { alphabetical, docFamily } from '#core/database/documents/docFamily.ts'
import { looseText, mapOf, oneOf, strictFlag, text } from '#core/database/field.ts'
import type { Say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopProfiles } from '#core/shop/shopProfile.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { currentUser, ownerId, type Staff, type StaffMember } from '#editions/shared/staff/staff.ts'
import { type AgencyProfile, agencyProfile, languageOf, mdUsername } from '../settings/profile.ts'

const fields = {
  name: looseText(),
  username: looseText(),
  /** a digest */
  pass: text(),
  role: oneOf('staff', 'manager', 'md'),
  perms: mapOf(strictFlag()),
  active: strictFlag(true),
}

/** The staff logins. The MD has none: his name and password are in the profile. */
export const agencyUsers = docFamily('zv_cfg', 'user_', fields, { order: alphabetical('name'), onRestore: 'keep' })

type ZvRole = 'md' | 'manager' | 'staff'

export interface AgencyUser extends StaffMember {
  username: string
  pass: string
  role: ZvRole
  perms: Record<string, boolean>
}

export const roleLabels: Record<ZvRole, string> = { md: 'MD / Admin', manager: 'Manager', staff: 'Staff' }

/**
 * Each pair holds the English text first, in the order say takes them. The keys feed the type
 * Right, allRights and the permission list, so a right added here reaches them all. By default
 * managers would get it and staff would not.
 */
const rightLabels = {
  profit: ['View profit', 'Profit dekhna'],
  tickets: ['Create new ticket', 'Naya ticket banana'],
  edit: ['Edit ticket / entry', 'Ticket / entry edit karna'],
  delete: ['Delete', 'Delete karna'],
  refund: ['Refund / Void / Reissue', 'Refund / Void / Reissue karna'],
  payments: ['Payments (receive / pay)', 'Payments (receive / pay)'],
  expenses: ['Add expenses', 'Kharcha likhna'],
  parties: ['Parties / Buy (items)', 'Parties / Buy (items)'],
  reports: ['View reports', 'Reports dekhna'],
  log: ['View activity log', 'Activity log dekhna'],
} as const

export type Right = keyof typeof rightLabels

/**
 * Object.keys yields plain strings, hence the cast. The order above is kept, and with it the order
 * of the permission list.
 */
export const allRights = Object.keys(rightLabels) as Right[]

export const agencyPermissionList = (say: Say) =>
  allRights.map((key) => ({ key, label: say(rightLabels[key][0], rightLabels[key][1]) }))

/**
 * Managers start with nine of the ten rights, all but delete, and staff with four.
 */
const usualRights: Record<'manager' | 'staff', readonly Right[]> = {
  manager: allRights.filter((right) => right !== 'delete'),
  staff: ['tickets', 'payments', 'expenses', 'parties'],
}

/**
 * Writes every key, including the false ones, because can treats a missing key differently from a
 * refused one. For a manager, `{ tickets: true }` still allows refunds, `{ refund: false }` does
 * not, and an empty map allows nothing.
 */
export const defaultPermissions = (role: 'manager' | 'staff'): Record<string, boolean> =>
  Object.fromEntries(allRights.map((right) => [right, usualRights[role].includes(right)]))

/**
 * Goes by the role and not the id, so it holds for the owner and for a stored login with the role
 * `md`.
 */
export const isMd = ({ role }: AgencyUser): boolean => role === 'md'

/** Nobody can be given the right `md`. A manager whose rights were stored without the key for refunds has that right. */
export const can = (user: AgencyUser, right: Right | 'md'): boolean =>
  isMd(user) ||
  (user.perms[right] ?? (right === 'refund' && user.role === 'manager' && Object.keys(user.perms).length > 0))

/**
 * While hideProfit is off, the profit right has no effect and everybody sees profit. Once it is
 * on, an MD or a user with that right still does.
 */
export const canSeeProfit = (user: AgencyUser, profile: AgencyProfile): boolean =>
  !profile.hideProfit || can(user, 'profit')

/** Whether the user at work sees costs and profit. */
export function seesProfit(shop: ShopController): boolean {
  // With nobody logged in the answer is false, whatever the profile says.
  const user = currentUser(shop, agencyStaff)
  return !!user && canSeeProfit(user, settingsOf(shop, agencyProfile))
}

export const leastPasswordLength = 4

export const mdPasswordReminder = (say: Say): string =>
  say(
    'Remember: also set the MD password in "My Account", otherwise the MD cannot log in on the login screen.',
    'Yaad rahe: MD ka password bhi "Mera Account" se set karein, warna login screen par MD andar nahi aa sake ga.',
  )

export const agencyStaff: Staff<AgencyUser, Right> = {
  owner(read) {
    const profile = read.settings(agencyProfile)
    // Trimmed before each fallback, so a name of nothing but spaces counts as missing. The last
    // resort is the role's label.
    const name = profile.adminName.trim() || read.settings(shopProfiles).ownerName.trim() || roleLabels.md
    // perms can stay empty, because can answers by role before it looks at them.
    return { id: ownerId, name, username: mdUsername(profile), pass: '', role: 'md', perms: {}, active: true }
  },
  // Renames uid to id, as the shared staff type expects, and drops updatedAt. Logins that are not
  // active are kept in the list with their flag.
  users: (read) => read.all(agencyUsers).map(({ uid, updatedAt: _, ...user }) => ({ ...user, id: uid })),
  isOwner: isMd,
  can,
  texts(read) {
    // The language comes from the profile being read, so these texts do not depend on the flag the
    // shell sets.
    const say = languageOf(read.settings(agencyProfile))
    return {
      signedOut: say('Please log in first', 'Pehle login karein'),
      noRight: say('You do not have permission for this', 'Aap ko is ki ijazat nahi'),
      ownerOnly: say('Only MD / Admin can do this', 'Yeh kaam sirf MD / Admin kar sakta hai'),
    }
  },
}
