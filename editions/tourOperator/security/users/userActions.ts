/*
 * Carries out what the users page offers for one user and for two-step login as a whole. The
 * actions follow one path: ask first where the change is drastic, call the agency's operation,
 * hand its answer to accepted, and in some cases give a notice. Answering no ends an action before
 * any operation is called.
 */
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { confirm, confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { agencyCalls } from '../../access/agency.ts'
import type { AgencyUser } from '../../access/agencyUser.ts'
import type { UserChanges } from './userOperations.ts'

/**
 * Sends only the id and the changed fields, so an outdated user on the screen cannot overwrite the
 * rest. It asks nothing; callers that need a question ask it first.
 */
export const changeUser = async (shop: ShopController, { id }: AgencyUser, changes: UserChanges) =>
  accepted(await agencyCalls(shop).changeAgencyUser(id, changes))

/**
 * Sets the same flag that the Authorize button clears, so a suspension can be taken back.
 */
export async function suspendUser(shop: ShopController, user: AgencyUser): Promise<void> {
  const title = `${user.name} ko suspend (deauthorize) karein?`
  if (await confirm({ title, text: 'Woh login nahi kar sakay ga.', yes: 'Deauthorize', danger: true }))
    await changeUser(shop, user, { banned: true })
}

export async function deleteUser(shop: ShopController, { id, name }: AgencyUser): Promise<void> {
  if (await confirmDelete({ title: `${name} ko delete karein?` })) accepted(await agencyCalls(shop).deleteStaffUser(id))
}

export async function resetTwoStep(shop: ShopController, { id, name }: AgencyUser): Promise<void> {
  if (!(await confirm({ title: `${name} ka 2FA reset karein?`, yes: 'Reset' }))) return
  accepted(await agencyCalls(shop).resetTwoStep(id))
  notice('2FA reset ho gaya.')
}

async function switchGlobalTwoStep(shop: ShopController, on: boolean): Promise<void> {
  const text =
    'Har user (aap samet) ko Google Authenticator se QR scan karke code dena hoga — aap ko abhi setup screen aayegi.'
  // Only switching on is asked about, because it sends the one who presses it to the setup screen
  // too.
  if (on && !(await confirm({ title: 'Global 2FA ON karein?', text, yes: 'ON karein' }))) return
  accepted(await agencyCalls(shop).setGlobalTwoStep(on))
  notice(on ? '🔐 Global 2FA ON — har staff login par 2FA setup / code zaroori.' : 'Global 2FA OFF.')
}

async function secureAllUsers(shop: ShopController): Promise<void> {
  const text = 'Agli login par har staff ko Google Authenticator setup karna hoga.'
  if (!(await confirm({ title: 'Sab users ke liye 2FA zaroori kar dein?', text, yes: 'Secure All' }))) return
  // The same switch as Global 2FA, but always towards on, so pressing it twice does not switch it
  // off.
  accepted(await agencyCalls(shop).setGlobalTwoStep(true, 'all users'))
  notice('🔐 Sab users secure — 2FA enforce ho gaya.')
}

async function resetAllTwoStep(shop: ShopController): Promise<void> {
  const title = 'SAB users ka 2FA reset (band) karein?'
  if (!(await confirm({ title, text: 'Unhein dobara setup karna hoga.', yes: 'Reset All', danger: true }))) return
  // This clears the global switch along with the users' secrets.
  accepted(await agencyCalls(shop).resetAllTwoStep())
  notice('2FA sab ka reset ho gaya.')
}

/** Two-step login for all users at once. */
export const twoStepActions = (shop: ShopController, isGlobal: boolean): PageAction[] => [
  {
    label: `Global 2FA: ${isGlobal ? 'Enabled' : 'Disabled'}`,
    icon: 'two_step',
    // The press asks for the opposite of the state that the label shows, taken from the render
    // that made this list.
    run: () => switchGlobalTwoStep(shop, !isGlobal),
  },
  { label: 'Secure All Users', icon: 'lock', run: () => secureAllUsers(shop) },
  { label: 'Reset 2FA', icon: 'refresh', run: () => resetAllTwoStep(shop) },
]
