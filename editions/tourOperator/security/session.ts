/*
 * Finds the user for a typed e-mail and password, opens his session and closes it again. Logging
 * in takes two steps: checkLogin only answers who it is, so that a two-step code can be asked for
 * before openStaffSession makes him the user at work. openStaffSession passes on the stored
 * digest, not the typed password.
 */
import { matchesDigest } from '#core/account/digest.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { accountPasswordProblem } from '#editions/shared/staff/accountPasswordProblem.ts'
import { ownerId } from '#editions/shared/staff/staff.ts'
import { agencyCalls } from '../access/agency.ts'
import { type AgencyUser, agencyOwnerUser, agencyStaffUsers } from '../access/agencyUser.ts'
import { forgetUser } from '../access/staffSession.ts'
import { wrongLogin } from './loginOperations.ts'

/**
 * The word 'admin' and the account's e-mail lead to the owner, as his own e-mail does. A suspended
 * staff user is not found, so checkLogin answers him just as it answers an unknown e-mail.
 */
function userKnownAs(shop: ShopController, typed: string): AgencyUser | undefined {
  const email = typed.trim().toLowerCase()
  const owner = agencyOwnerUser(shop)
  if (['admin', owner.email, shop.account.email.toLowerCase()].includes(email)) return owner
  return agencyStaffUsers(shop).find((user) => user.active && user.email === email)
}

/** The user with this e-mail and password, or a refusal that never tells whether the e-mail exists. */
export async function checkLogin(shop: ShopController, email: string, password: string): Promise<AgencyUser | string> {
  const user = userKnownAs(shop, email)
  if (user?.id === ownerId && user.pass === '')
    return (await accountPasswordProblem(shop, password, wrongLogin)) ?? user
  return user && (await matchesDigest(password, user.pass)) ? user : wrongLogin
}

/** Opens the session of a user whom `checkLogin` gave. Answers why not, or nothing. */
export const openStaffSession = async (shop: ShopController, { id, pass }: AgencyUser): Promise<string | undefined> =>
  refusalOf(await agencyCalls(shop).logIn(id, pass))

export async function logout(shop: ShopController): Promise<void> {
  accepted(await agencyCalls(shop).logOut())
  forgetUser()
}
