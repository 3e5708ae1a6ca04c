/*
 * Builds the menu behind the user's name and runs the chosen entry. The entries depend on the
 * window width, the unread replies and the user's rights, and are worked out once when the menu
 * opens. The menu closes with a key, which picks the matching function from `actions`.
 */
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { commonEntries, overPage } from '#editions/shared/shell/menu.tsx'
import { staffReader } from '#editions/shared/staff/staff.ts'
import { chooseOption, type Option } from '#kit/overlays/chooseOption.tsx'
import { inform } from '#kit/overlays/notice.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { type AgencyUser, agencyStaff, isAdmin, requireAgencyUser } from '../access/agencyUser.ts'
import { isModuleVisible, navigateTo } from '../access/routes.ts'
import { agencyDisplayName } from '../papers/letterhead.ts'
import { logout } from '../security/session.ts'

/** Below this window width the top bar has no room for the sync chips and the bell. */
export const compactBelow = 768

/**
 * Uses `||`, so an empty name becomes 'Owner' as well as a missing one.
 */
export const userName = ({ name }: AgencyUser): string => name || 'Owner'

export const ownLogin = overPage({
  id: 'ownLogin',
  icon: 'settings',
  label: 'Settings & 2FA',
  // Imported when the screen is asked for, so the login page's code is not loaded along with the
  // menu.
  screen: async () => (await import('./settings/OwnLoginPage.tsx')).OwnLoginPage,
})

/** Ends the staff session; the account stays signed in. */
async function signOut(shop: ShopController): Promise<void> {
  // With no active staff user there is nobody to log in as afterwards, so the user is told to
  // create one first and no logout happens.
  if (agencyStaff.users(staffReader(shop)).some(({ active }) => active)) await logout(shop)
  else inform('Pehle Admin Panel mein staff user banayein — phir login/logout chalega.')
}

export async function openUserMenu(shop: ShopController, alerts?: { count: number; open: () => void }): Promise<void> {
  const user = requireAgencyUser(shop)
  const { unreadReplies } = shop.features
  // The option keys are typed from this object, so an option without a function here does not
  // compile.
  const actions = {
    alerts: () => alerts?.open(),
    sync: () => openEntry(isAdmin(user) ? commonEntries.wifiSync : commonEntries.cloudSync),
    support: () => openEntry(commonEntries.support),
    // Users who can't see the settings module still reach their own password and two-step login
    // through ownLogin.
    settings: () => (isModuleVisible(shop, 'settings') ? navigateTo('settings') : openEntry(ownLogin)),
    signOut: () => signOut(shop),
  }
  const options: Option<keyof typeof actions>[] = [
    { key: 'support', label: `🎧 Help / Support${unreadReplies > 0 ? ` (${unreadReplies})` : ''}` },
    { key: 'settings', label: '⚙️ Settings & 2FA' },
    { key: 'signOut', label: '🔓 Sign Out', danger: true },
  ]
  // Each unshift puts its entry on top, so the order of these two steps matters: at 600 pixels
  // with 3 alerts the menu starts with Notifications (3), then Sync, then Support.
  if (window.innerWidth < compactBelow) options.unshift({ key: 'sync', label: '📶 WiFi / ☁️ Cloud Sync' })
  if (window.innerWidth < compactBelow && alerts?.count)
    options.unshift({ key: 'alerts', label: `🔔 Notifications (${alerts.count})` })
  const subtitle = dotted(user.email, user.role, agencyDisplayName(shop))
  const chosen = await chooseOption({ title: userName(user), subtitle, icon: 'staff', options })
  // Closing the menu without a choice gives no key, and nothing runs.
  if (chosen) await actions[chosen]()
}
