/*
 * Signs out of the account through the shared owner sign-out, giving it the password digests of
 * active Admins; flatMap drops all other users.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { signOutAsOwner } from '#editions/shared/staff/signOutAsOwner.ts'
import { agencyStaff, allAgencyUsers, isAdmin } from '../access/agencyUser.ts'

export const signOutOfAccount = (shop: ShopController): Promise<void> =>
  signOutAsOwner(
    shop,
    agencyStaff,
    allAgencyUsers(shop).flatMap((user) => (user.active && isAdmin(user) ? user.pass : [])),
  )
