/*
 * Draws the settings sections for a user's own account, for the staff logins and for the
 * visibility of profit. What a section offers depends on who is at work: an MD gets the rows and
 * buttons that change others, while the rest get the same facts to read. The sections write
 * nothing themselves. A press goes to the forms, to the login functions or to
 * toggleProfitForStaff, which sends the change through agencyCalls.
 */
import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { ownerId, staffReader } from '#editions/shared/staff/staff.ts'
import { UserRow } from '#editions/shared/staff/users.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { SettingsRow } from '#shell/settings/SettingsRow.tsx'
import { SettingsControl, SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { agencyCalls, useAgency } from '../agency.ts'
import { agencyEntries } from '../menu.tsx'
import { agencyProfile } from '../settings/profile.ts'
import { chooseAction } from '../shell/pageParts.tsx'
import { type AgencyUser, agencyPermissionList, agencyStaff, agencyUsers, can, roleLabels } from './agencyUser.ts'
import { logOut, signOutOfAccount } from './login.tsx'
import { changeMdLogin, changeOwnPassword, deleteAgencyUser, editAgencyUser } from './userForms.tsx'

/**
 * Takes plain text only, so a note cannot hold links or other elements.
 */
export const SectionNote = ({ children }: { children: string }) => (
  <SettingsControl>
    <Text size="label">{children}</Text>
  </SettingsControl>
)

export function MyAccountSection() {
  const { shop, user, isMd } = useAgency()
  // Read before the early return below, because hooks must run in the same order on every render,
  // with or without a user.
  const hasStaff = useDocs(agencyUsers).rows.length > 0
  if (!user) return null
  // Two different tests are at work here. isMd opens the account's email and its sign-out, while
  // the row for name and username compares with ownerId, since only the owner's name and username
  // live in the profile. A stored login can have the role `md` as well, but it has an id of its
  // own. Logout appears once at least one staff login exists.
  return (
    <SettingsSection
      title={say('My Account', 'Mera Account')}
      subtitle={say('Your login and password', 'Aap ka login aur password')}
    >
      <SettingsRow icon="user" title={say('Name', 'Naam')} detail={`${user.name} • @${user.username}`} />
      <SettingsRow icon="owner" title="Role" detail={roleLabels[user.role]} />
      {isMd && <SettingsRow icon="mail" title="Email (account)" detail={shop.account.email} />}
      <SettingsRow
        icon="lock"
        title={say('Change password', 'Password badlein')}
        onOpen={() => changeOwnPassword(shop, user)}
      />
      {user.id === ownerId && (
        <SettingsRow
          icon="edit"
          title={say('Name / username', 'Naam / username')}
          onOpen={() => changeMdLogin(shop, user)}
        />
      )}
      {hasStaff && <SettingsRow icon="logout" title="Logout" danger onOpen={() => logOut(shop)} />}
      {isMd && (
        <SettingsRow
          icon="logout"
          title={say('Sign out of the shop account', 'Shop account se sign out')}
          danger
          onOpen={() => signOutOfAccount(shop)}
        />
      )}
      <SectionNote>
        {say(
          "You can change your password here. Only the MD (admin) can change other users' passwords / permissions — in «Users & Roles» below.",
          'Aap apna password yahan se badal sakte hain. Doosre users ke password / permissions sirf MD (admin) badal sakta hai — neeche «Users & Roles» mein.',
        )}
      </SectionNote>
    </SettingsSection>
  )
}

/**
 * Shows the keys with a capital letter instead of the long labels, so a user with the usual staff
 * rights reads "Tickets, Payments, Expenses, Parties". Asking can, and not perms directly, also
 * lists a right that follows from the role, such as a manager's refunds or everything for an MD.
 */
const shortRights = (user: AgencyUser) =>
  agencyPermissionList(say)
    .filter(({ key }) => can(user, key))
    .map(({ key }) => key[0].toUpperCase() + key.slice(1))
    .join(', ')

/**
 * The activity log is opened with the user's name as `sub`, not with his id.
 */
const showUserActions = (shop: ShopController, user: AgencyUser) =>
  chooseAction(user.name, [
    { label: 'Edit', icon: 'edit', run: () => editAgencyUser(shop, user) },
    { label: 'Activity Log', icon: 'log', run: () => openEntry(agencyEntries.log, { sub: user.name }) },
    { label: 'Delete', icon: 'delete', kind: 'danger', run: () => deleteAgencyUser(shop, user) },
  ])

export function UsersSection() {
  const { shop, isMd } = useAgency()
  // The result is not used. The call ties the section to the login records, so it draws again when
  // one is added, changed or deleted, while the lists below come from a plain read through
  // staffReader.
  useDocs(agencyUsers)
  const read = staffReader(shop)
  // The owner is put together from the profile and is therefore there even when no login is
  // stored, so the list starts with at least one row.
  const [md, users] = [agencyStaff.owner(read), agencyStaff.users(read)]
  // The owner's row has no onOpen, as his name and password are changed in the account section.
  // For the other rows both handlers are left undefined unless an MD is looking. editAgencyUser
  // serves two purposes: with a user it edits him, and without one it starts a new login. The tone
  // separates plain staff from managers and MDs.
  return (
    <SettingsSection
      title="Users & Roles"
      subtitle={say(
        'Staff login (username + password) and their permissions',
        'Staff login (username + password) aur un ki permissions',
      )}
    >
      <UserRow user={md} role={roleLabels.md} detail={`@${md.username} • ${say('full access', 'sab ikhtiyar')}`} />
      {users.map((user) => (
        <UserRow
          key={user.id}
          user={user}
          role={roleLabels[user.role]}
          tone={user.role === 'staff' ? 'teal' : 'violet'}
          detail={dotted(`@${user.username}`, shortRights(user))}
          onOpen={isMd ? () => editAgencyUser(shop, user) : undefined}
          onMore={isMd ? () => showUserActions(shop, user) : undefined}
        />
      ))}
      {isMd && (
        <SettingsRow icon="user_add" title={say('+ New User', '+ Naya User')} onOpen={() => editAgencyUser(shop)} />
      )}
      <SectionNote>
        {users.length === 0
          ? say(
              'No staff yet. After adding staff, the app will ask for login when it opens.',
              'Abhi koi staff nahi. Staff add karne par app khulte waqt login maangay ga.',
            )
          : say(
              'The MD sets permissions for each staff member (hide profit, block delete, etc.). Every staff activity appears in the "Activity Log".',
              'MD har staff ke liye permissions set karta hai (profit chhupana, delete band, waghera). Har staff ki activity "Activity Log" mein aati hai.',
            )}
      </SectionNote>
    </SettingsSection>
  )
}

/**
 * Turns the setting round and announces the result. If profit is visible now, hideProfit becomes
 * true, the log gets "Profit hidden from staff" and the notice says that staff will no longer see
 * it.
 */
export async function toggleProfitForStaff(shop: ShopController): Promise<void> {
  // The setting is read at the moment of the press and not taken from what the section last drew.
  const hideProfit = !settingsOf(shop, agencyProfile).hideProfit
  // Both texts follow the new value, not the old one. The first goes along with the change to be
  // logged, and the second is for the person who pressed.
  const [logged, told] = hideProfit
    ? [
        say('Profit hidden from staff', 'Profit staff se chhupaya'),
        say('Staff will no longer see profit', 'Ab staff ko profit nazar nahi aayega'),
      ]
    : [
        say('Profit shown to staff', 'Profit staff ko dikhaya'),
        say('Staff can now see profit', 'Ab staff bhi profit dekh sakta hai'),
      ]
  // The notice has to come after this line, so that nothing is announced before the call has
  // answered.
  accepted(await agencyCalls(shop).updateAgencyProfile({ hideProfit }, logged))
  notice(told)
}

export function ProfitVisibilitySection() {
  const { shop, profile, isMd } = useAgency()
  const state = profile.hideProfit
    ? say('hidden (only MD and users with permission)', 'chhupa hai (sirf MD aur jin ko permission hai)')
    : say('visible (everyone can see)', 'visible hai (sab dekh sakte hain)')
  // Text and tone tell the present state, while the button's icon and label tell what a press will
  // do: when profit is hidden, the text is in the danger tone and the button reads "Show Profit".
  // Anybody but an MD sees the button disabled. The switch makes no difference to an MD, for whom
  // canSeeProfit is true either way.
  return (
    <SettingsSection
      title="Profit Visibility"
      subtitle={say('Show profit to staff or not', 'Profit staff ko dikhana hai ya nahi')}
    >
      <SettingsControl>
        <Stack row wrap align="center" justify="space-between">
          <Text tone={profile.hideProfit ? 'danger' : 'success'}>Profit: {state}</Text>
          <Button
            size="small"
            icon={profile.hideProfit ? 'eye' : 'eye_off'}
            label={profile.hideProfit ? 'Show Profit' : 'Hide Profit (Staff)'}
            disabled={!isMd}
            onPress={() => toggleProfitForStaff(shop)}
          />
        </Stack>
      </SettingsControl>
      <SectionNote>
        {say(
          'When hidden, staff will not see profit / cost in Dashboard, Tickets and Reports. You can give a specific user the "View profit" permission.',
          'Chhupane par staff ko Dashboard, Tickets aur Reports mein profit / cost nazar nahi aaye ga. Kisi khaas user ko "Profit dekhna" permission de sakte hain.',
        )}
      </SectionNote>
    </SettingsSection>
  )
}
