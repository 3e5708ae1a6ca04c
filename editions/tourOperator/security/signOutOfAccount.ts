import type { ShopController } from '#core/shop/ShopController.ts'
import { askSecret } from '#editions/shared/staff/StaffGate.tsx'
import { confirmSignOut } from '#shell/settings/confirmSignOut.tsx'
import { allAgencyUsers, currentAgencyUser, isAdmin } from '../access/agencyUser.ts'

/**
 * Staff need an Admin's password, or the account's. Signing out can throw away entries that were not sent yet, and the
 * sign-in page lets whoever sits at the agency's own computer choose a new account password and another server.
 */
export async function signOutOfAccount(shop: ShopController): Promise<void> {
  const user = currentAgencyUser(shop)
  if ((user && isAdmin(user)) || (await askForAdmin(shop))) await confirmSignOut(shop)
}

const askForAdmin = (shop: ShopController) =>
  askSecret({
    title: 'Admin ki ijazat',
    purpose: 'Shop account se sign out ke liye Admin ka ya Tallivo account ka password likhein.',
    digests: allAgencyUsers(shop).flatMap((user) => (user.active && isAdmin(user) ? user.pass : [])),
    orElse: (password) => shop.account.isOwnPassword(password).catch(() => false),
    wrong: 'Password ghalat hai.',
  })
