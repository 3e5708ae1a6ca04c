import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, liveDocs, removeDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Say } from '#core/formats/say.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { closeSession, openSession, ownerId } from '#editions/shared/staff/staff.ts'
import { type Actor, act, logAgencyActivity } from '../activity/activity.ts'
import { check, stillStored } from '../ledger/stored.ts'
import { type AgencyProfile, agencyProfile, isMdUsername, languageOf } from '../settings/profile.ts'
import { type AgencyUser, agencyStaff, agencyUsers, mdPasswordReminder } from './agencyUser.ts'

export const wrongLogin = (say: Say): string => say('Username or password is wrong', 'Username ya password ghalat hai')

function storePassword(tx: Tx, id: string, digest: string): void {
  if (id === ownerId) upsertDoc(tx, agencyProfile.write({ adminPass: digest }))
  else changeDoc(tx, agencyUsers, id, { pass: digest })
}

/** `checked` is the digest against which the page tested the password; `renewed` replaces an outdated one. */
function logIn(tx: Tx, id: string, checked: string, renewed?: string): void {
  const profile = storedSettings(tx, agencyProfile)
  const stored = id === ownerId ? profile.adminPass : liveDoc(tx, agencyUsers, id)?.pass
  if (!stored || stored !== checked) refuse(wrongLogin(languageOf(profile)))
  openSession(tx, agencyStaff, id)
  const { say, log } = act(tx, 'login')
  if (renewed) storePassword(tx, id, renewed)
  if (renewed && id === ownerId) log('settings', 'user', 'Password hash update (web fix)')
  log('login', 'user', say('Logged in', 'Login kiya') + (id === ownerId ? ' (MD)' : ''))
}

function logFailedLogin(tx: Tx, typedName: string): void {
  const say = languageOf(storedSettings(tx, agencyProfile))
  const text = `${say('Wrong password', 'Ghalat password')}: "${typedName}"`
  logAgencyActivity(tx, { id: '', name: typedName.trim() || '?' }, 'login_fail', 'user', text)
}

function logWrongMdPassword(tx: Tx, purpose: string): void {
  const { say, log } = act(tx, 'login')
  log('login_fail', 'user', `${say('Wrong MD password', 'Ghalat MD password')} (${purpose})`)
}

/** An MD without a password could never come back in. */
function logOut(tx: Tx): void {
  const { user, profile, say, log } = act(tx, 'login')
  if (user.id === ownerId && !profile.adminPass) refuse(mdPasswordReminder(say))
  log('logout', 'user', say('Logged out', 'Logout kiya'))
  closeSession(tx)
}

function changeOwnPassword(tx: Tx, digest: string): void {
  const { user, say, log } = act(tx, 'login')
  storePassword(tx, user.id, digest)
  const who = user.id === ownerId ? 'MD' : user.name
  log('settings', 'user', say(`${who} changed own password`, `${who} ne apna password badla`))
}

const isUsername = (text: string) => /^[a-z0-9._]+$/.test(text)

function changeMdLogin(tx: Tx, adminName: string, adminUser: string): void {
  const { say, log } = act(tx, 'md')
  if (!isUsername(adminUser)) refuse(say('Username: only a-z, 0-9', 'Username sirf a-z, 0-9'))
  if (liveDocs(tx, agencyUsers).some(({ username }) => username === adminUser))
    refuse(say('This username belongs to staff', 'Yeh username staff ka hai'))
  upsertDoc(tx, agencyProfile.write({ adminName, adminUser }))
  log('settings', 'user', say('MD name / username changed', 'MD naam / username badla'))
}

type UserValues = Omit<AgencyUser, 'id'>

/** `others` are the usernames of all other staff logins. */
export function userProblem(
  { name, username }: Pick<UserValues, 'name' | 'username'>,
  others: readonly string[],
  profile: AgencyProfile,
): string | undefined {
  const say = languageOf(profile)
  if (!name || !username) return say('Name and username are required', 'Naam aur username zaroori')
  if (!isUsername(username)) return say('Username: only a-z, 0-9, . _', 'Username sirf a-z, 0-9, . _')
  if (isMdUsername(profile, username)) return say('This username belongs to the MD', 'Yeh username MD ka hai')
  return others.includes(username) ? say('This username already exists', 'Yeh username pehle se hai') : undefined
}

function checkUser(tx: Tx, { profile }: Actor, uid: string, values: UserValues): void {
  const others = liveDocs(tx, agencyUsers).filter((user) => user.uid !== uid)
  check(
    userProblem(
      values,
      others.map(({ username }) => username),
      profile,
    ),
  )
}

function addUser(tx: Tx, uid: string, values: UserValues): void {
  const actor = act(tx, 'md')
  if (liveDoc(tx, agencyUsers, uid)) return
  checkUser(tx, actor, uid, values)
  // From the first staff login on, a device on which nobody is signed in asks for a login.
  openSession(tx, agencyStaff, actor.user.id)
  createDoc(tx, agencyUsers, values, uid)
  actor.log('add', 'user', `${actor.say('New user', 'Naya user')}: ${values.name}`)
}

function editUser(tx: Tx, uid: string, changes: Partial<UserValues>): void {
  const actor = act(tx, 'md')
  const after = { ...stillStored(tx, agencyUsers, uid, actor.say), ...changes }
  checkUser(tx, actor, uid, after)
  changeDoc(tx, agencyUsers, uid, changes)
  actor.log('edit', 'user', `User edit: ${after.name}`)
}

function deleteAgencyUser(tx: Tx, uid: string): void {
  const { say, log } = act(tx, 'md')
  log('delete', 'user', `User delete: ${stillStored(tx, agencyUsers, uid, say).name}`)
  removeDoc(tx, agencyUsers, uid)
}

export const staffOperations = {
  writes: {
    logIn,
    logFailedLogin,
    logWrongMdPassword,
    logOut,
    changeOwnPassword,
    changeMdLogin,
    addUser,
    editUser,
    deleteAgencyUser,
  },
}
