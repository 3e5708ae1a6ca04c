import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirmSignOut } from '#shell/settings/confirmSignOut.tsx'
import { accountPasswordProblem } from './accountPasswordProblem.ts'
import { askSecret } from './StaffGate.tsx'
import { currentUser, type Staff, type StaffMember } from './staff.ts'

/**
 * Anybody but an owner at work needs an owner's password, or the account's. Signing out can throw away entries that were not
 * sent yet, and the sign-in page lets whoever sits at the shop's own computer choose a new account password and another server.
 */
export async function signOutAsOwner<User extends StaffMember, Right>(
  shop: ShopController,
  staff: Staff<User, Right>,
  ownerDigests: readonly string[],
): Promise<void> {
  const user = currentUser(shop, staff)
  if ((user && staff.isOwner(user)) || (await askForOwner(shop, ownerDigests))) await confirmSignOut(shop)
}

const askForOwner = (shop: ShopController, digests: readonly string[]) =>
  askOwnersPassword(
    shop,
    say(
      "To sign out of the shop account, type the owner's password or that of the Tallivo account.",
      'Shop account se sign out ke liye malik (Admin) ka ya Tallivo account ka password likhein.',
    ),
    digests.filter(Boolean),
  )

/** The password of the Tallivo account is always accepted. */
export function askOwnersPassword(
  shop: ShopController,
  purpose: string,
  digests: readonly string[] = [],
): Promise<boolean> {
  const wrong = say('Wrong password', 'Password ghalat hai.')
  const orElse = (password: string) => accountPasswordProblem(shop, password, wrong)
  return askSecret({ title: say("Owner's permission", 'Malik ki ijazat'), purpose, digests, orElse, wrong })
}
