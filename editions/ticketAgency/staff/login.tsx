/*
 * Handles logging in and out, the MD's password check and the menu behind the user button. A typed
 * password is compared with a stored digest, the owner's from the profile and everybody else's
 * from the login record. Sessions and log entries are changed through agencyCalls, while the
 * functions here decide beforehand whether the call should be made. The session and the shop's
 * account are separate: logOut ends the first, signOutOfAccount leaves both.
 */
import { isOutdatedDigest, makeDigest, matchesDigest } from '#core/account/digest.ts'
import { accepted, refusalOf, refuse } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { LoginScreen } from '#editions/shared/staff/LoginScreen.tsx'
import { askSecret } from '#editions/shared/staff/StaffGate.tsx'
import { signOutAsOwner } from '#editions/shared/staff/signOutAsOwner.ts'
import { currentUser, ownerId, requireOwner, requireUser } from '#editions/shared/staff/staff.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { agencyCalls, companyOf, useAgency } from '../agency.ts'
import { agencyEntries } from '../menu.tsx'
import { agencyProfile, isMdUsername, mdUsername } from '../settings/profile.ts'
import { chooseAction } from '../shell/pageParts.tsx'
import { agencyStaff, agencyUsers, mdPasswordReminder, roleLabels } from './agencyUser.ts'
import { wrongLogin } from './operations.ts'

/** Answers why the login failed, in words that never tell whether the username exists. */
async function agencyLogin(shop: ShopController, typedName: string, password: string): Promise<string | undefined> {
  // Only the typed side is trimmed and put in lower case before the comparison with stored
  // usernames, so " Ali " finds a login stored as "ali".
  const username = typedName.trim().toLowerCase()
  const profile = settingsOf(shop, agencyProfile)
  // The MD's username is tried first, so a staff login with the same name would not be reached. A
  // login that is not active counts as not found.
  const user = isMdUsername(profile, username)
    ? { uid: ownerId, pass: profile.adminPass }
    : shop.docs.of(agencyUsers).rows.find((user) => user.active && user.username === username)
  // An unknown name and a wrong password take the same branch and get the same answer. The attempt
  // is logged with the name as it was typed.
  if (!user || !(await matchesDigest(password, user.pass))) {
    accepted(await agencyCalls(shop).logFailedLogin(typedName))
    return wrongLogin(say)
  }
  // The plain password is at hand only during a login, so this is the moment to replace an
  // outdated digest. If the digest is current, undefined is passed and there is nothing to
  // replace.
  const renewed = isOutdatedDigest(user.pass) ? await makeDigest(password) : undefined
  return refusalOf(await agencyCalls(shop).logIn(user.uid, user.pass, renewed))
}

export function StaffLoginScreen() {
  const { shop, profile } = useAgency()
  const { shopName, address, licence } = companyOf(shop)
  return (
    <LoginScreen
      title="Tallivo Airvane"
      shopName={shopName}
      detail={dotted(address, licence && `Licence ${licence}`)}
      name={{ label: 'Username', hint: 'username' }}
      help={say(
        `Enter your username and password. Accounts are created by the MD (Settings > Users & Roles). MD username: ${mdUsername(profile)}`,
        `Apna username aur password daalein. Account MD (Settings > Users & Roles) se banta hai. MD ka username: ${mdUsername(profile)}`,
      )}
      logIn={(name, password) => agencyLogin(shop, name, password)}
      signOut={signOutOfAccount}
    />
  )
}

/** The gate for what only the MD may do: anybody else is refused, and he is asked for his password if he has one. */
export async function confirmMdAction(shop: ShopController, purpose: string): Promise<boolean> {
  // Comes before the password check, so that somebody else is refused without being asked for a
  // password.
  requireOwner(shop, agencyStaff)
  const { adminPass } = settingsOf(shop, agencyProfile)
  if (!adminPass) return true
  return askSecret({
    title: 'MD password',
    purpose,
    digests: [adminPass],
    wrong: say('Wrong password', 'Password ghalat hai'),
    // A wrong password is logged together with the purpose, which tells what was being attempted.
    onWrong: async () => accepted(await agencyCalls(shop).logWrongMdPassword(purpose)),
  })
}

/**
 * Counts every stored login, including those that are not active.
 */
const hasStaffLogins = (shop: ShopController): boolean => shop.docs.of(agencyUsers).rows.length > 0

export const logOut = async (shop: ShopController): Promise<void> => accepted(await agencyCalls(shop).logOut())

/** Signing out of the shop's account ends the MD's session too, so he needs a password to come back. */
export async function signOutOfAccount(shop: ShopController): Promise<void> {
  const { adminPass } = settingsOf(shop, agencyProfile)
  // Stops only the owner, and only if staff logins exist while he has no password. This must come
  // before signOutAsOwner, because after the sign-out he could no longer set one from his account
  // page.
  if (hasStaffLogins(shop) && !adminPass && currentUser(shop, agencyStaff)?.id === ownerId)
    refuse(mdPasswordReminder(say))
  // Active logins with the role `md` count as well, so their digests are handed over next to the
  // owner's.
  const partners = shop.docs.of(agencyUsers).rows.filter(({ active, role }) => active && role === 'md')
  await signOutAsOwner(shop, agencyStaff, [adminPass, ...partners.map(({ pass }) => pass)])
}

export function openUserMenu(shop: ShopController): Promise<void> {
  // Needs somebody logged in, since the title and the username are taken from him.
  const { name, role, username } = requireUser(shop, agencyStaff)
  // The role is left out of the title when the name is already the same words. Without staff
  // logins the logout row is false, and chooseAction drops it.
  return chooseAction(dotted(name, name !== roleLabels[role] && roleLabels[role], `@${username}`), [
    { label: say('My Account', 'Mera Account'), icon: 'user', run: () => openEntry(agencyEntries.settings) },
    hasStaffLogins(shop) && {
      label: say('Logout / Switch user', 'Logout / User badlein'),
      icon: 'logout',
      kind: 'danger',
      run: () => logOut(shop),
    },
  ])
}
