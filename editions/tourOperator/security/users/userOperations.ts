/*
 * Adds, changes and deletes the agency's users and switches their two-step login, each operation
 * inside the transaction it is given. An operation names the right it needs when it opens its
 * batch, makes its checks, and then puts its writes and activity entries into that same batch. The
 * owner is a user without a staff record, so `storeUser` chooses where changed values go. Names
 * and e-mails pass through `checkedIdentity`, which normalises them before comparing.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { shopProfiles } from '#core/shop/shopProfile.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { openSession, ownerId, romanUrduTexts } from '#editions/shared/staff/staff.ts'
import {
  type AgencyUser,
  agencyStaff,
  allAgencyUsers,
  hasAgencyRight,
  requireAgencyUser,
  staffUsers,
  type UserValues,
} from '../../access/agencyUser.ts'
import { recordIsGone } from '../../access/record.ts'
import type { RightsMap } from '../../access/rights.ts'
import { agencySettings } from '../../access/settings.ts'
import {
  addActivity,
  type Batch,
  deleteWithActivity,
  openBatch,
  saveWithActivity,
  writeSettings,
} from '../../posting/batch.ts'

/**
 * Rights and two-step values are kept out of the type because they have operations of their own.
 */
export type UserChanges = Partial<Omit<UserValues, 'perms' | `tfa_${string}`>>

/**
 * Shared by the single and the common reset, so that both write the same three fields.
 */
export const twoStepOff = { tfa_on: false, tfa_secret: '', tfa_rc: '' }

/** A staff user's values go into his record, the owner's into the `admin_` keys of the settings. */
export function storeUser(batch: Batch, user: AgencyUser, values: Partial<UserValues>): void {
  // For the owner `{ tfa_on: false }` becomes `{ admin_tfa_on: false }`. The activity of a staff
  // user shows the new e-mail if there is one among the values, else the present one.
  if (user.id === ownerId)
    writeSettings(batch, Object.fromEntries(Object.entries(values).map(([key, value]) => [`admin_${key}`, value])))
  else saveWithActivity(batch, staffUsers, values, user.id, 'user_update', values.email ?? user.email)
}

/**
 * Searches the owner too. Callers can rely on having a user, since a missing one is refused here.
 */
const requireUserOf = (tx: Tx, id: string) => allAgencyUsers(tx).find((user) => user.id === id) ?? refuse(recordIsGone)

type Identity = Pick<UserValues, 'name' | 'email'>

/**
 * Expects trimmed values: a name made of spaces would pass, so both the form and `checkedIdentity`
 * trim first.
 */
export const identityProblem = ({ name, email }: Identity): string | undefined =>
  name === '' || !email.includes('@') ? 'Name aur sahi email zaroori hain.' : undefined

/** As it is stored. The account's e-mail is the owner's too, also after he has given himself another. */
function checkedIdentity(tx: Tx, id: string, typed: Identity): Identity {
  const identity = { name: typed.name.trim(), email: typed.email.trim().toLowerCase() }
  // The user's own address is left out, or saving his name alone would be refused as a duplicate.
  const taken = allAgencyUsers(tx).flatMap((user) => (user.id === id ? [] : [user.email]))
  if (id !== ownerId) taken.push(storedSettings(tx, shopProfiles).email.trim().toLowerCase())
  const problem = identityProblem(identity) ?? (taken.includes(identity.email) && 'Yeh email pehle se maujood hai.')
  return problem ? refuse(problem) : identity
}

function addStaffUser(
  tx: Tx,
  newId: string,
  { role, pass, ...typed }: Identity & Pick<UserValues, 'role' | 'pass'>,
): void {
  const batch = openBatch(tx, 'users:c')
  // He could log in as the new Admin, and so have every right that he was not given.
  if (role === 'Admin' && !hasAgencyRight(tx, 'users:e')) refuse(romanUrduTexts.ownerOnly)
  const identity = checkedIdentity(tx, newId, typed)
  // From the first staff user on, a device on which nobody has logged in asks for a login.
  openSession(tx, agencyStaff, requireAgencyUser(tx).id)
  // `{ newId }` marks a record to be created, where the updates pass the bare id.
  saveWithActivity(batch, staffUsers, { ...identity, role, pass, branch: '' }, { newId }, 'user_add', identity.email)
}

function changeAgencyUser(tx: Tx, id: string, changes: UserChanges): void {
  const [batch, user] = [openBatch(tx, 'users:e'), requireUserOf(tx, id)]
  // The key alone is enough for a refusal, even `role: 'Admin'`, which would change nothing.
  if (id === ownerId && ('role' in changes || 'banned' in changes)) refuse('Owner hamesha Admin rehta hai.', 'Role')
  // The stored user fills in whichever half was not sent, so both halves are checked together. A
  // change of name alone therefore writes the e-mail too, and the normalised values override the
  // typed ones below.
  const identity = 'name' in changes || 'email' in changes ? checkedIdentity(tx, id, { ...user, ...changes }) : {}
  // An empty change writes nothing and leaves no activity.
  if (Object.keys(changes).length > 0) storeUser(batch, user, { ...changes, ...identity })
}

function savePermissions(tx: Tx, id: string, rights: RightsMap): void {
  const batch = openBatch(tx, 'users:e')
  // Modules without a single true flag are dropped: from tickets with View ticked and agents all
  // clear, just tickets is stored. When nothing is ticked, the stored map is empty.
  const perms = Object.fromEntries(Object.entries(rights).filter(([, flags]) => flags.includes(true)))
  saveWithActivity(batch, staffUsers, { perms }, id, 'perms_save', requireUserOf(tx, id).email)
}

const deleteStaffUser = (tx: Tx, id: string): void =>
  deleteWithActivity(openBatch(tx, 'users:d'), staffUsers, id, 'user_del')

function resetTwoStep(tx: Tx, id: string): void {
  const [batch, user] = [openBatch(tx, 'users:e'), requireUserOf(tx, id)]
  storeUser(batch, user, twoStepOff)
  addActivity(batch, '2fa_reset', user.name)
}

function resetAllTwoStep(tx: Tx): void {
  const [batch, users] = [openBatch(tx, 'users:e'), allAgencyUsers(tx)]
  writeSettings(batch, { tfa_global: false })
  // Users with neither the switch nor a secret are passed over, which spares needless writes.
  for (const user of users) if (user.tfa_on || user.tfa_secret) storeUser(batch, user, twoStepOff)
  addActivity(batch, '2fa_reset_all', `${users.length} users`)
}

function setGlobalTwoStep(tx: Tx, on: boolean, detail?: string): void {
  const batch = openBatch(tx, 'users:e')
  const { features } = storedSettings(tx, agencySettings)
  // Switching on also turns on the feature `t_2fa`. The present features are spread in first, so
  // that the others are kept. Switching off leaves the features as they are.
  writeSettings(batch, { tfa_global: on, ...(on && { features: { ...features, t_2fa: true } }) })
  addActivity(batch, on ? '2fa_global_on' : '2fa_global_off', detail ?? batch.user)
}

export const userOperations = {
  writes: {
    addStaffUser,
    changeAgencyUser,
    savePermissions,
    deleteStaffUser,
    resetTwoStep,
    resetAllTwoStep,
    setGlobalTwoStep,
  },
}
