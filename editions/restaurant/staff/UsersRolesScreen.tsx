/*
 * Shows the staff in two tabs: one groups the users by role, the other sets the permissions
 * against the users in a grid. The outer component reads the stored users once and hands the same
 * rows to both tabs. Only the chosen tab is local state. The active switches and the permission
 * boxes show what is stored and send each change through `changeStaffUser`. Adding and editing
 * open the form of `editStaffUser.tsx`.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { UserRow } from '#editions/shared/staff/users.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { restaurantCalls } from '../calls.ts'
import { addStaffUser, editStaffUser, roleChoices } from './editStaffUser.tsx'
import { type StoredUser, staffPermissions, staffRoles, staffUsers } from './staffUser.ts'

const tabs = [
  { value: 'users', label: 'Users' },
  { value: 'permissions', label: 'Permissions' },
]

export function UsersRolesScreen() {
  const shop = useShopController()
  // Switched-off users are in these rows too. The subtitle counts them, and their switch must stay
  // in reach to turn them on again.
  const users = useDocs(staffUsers).rows
  const [tab, setTab] = useState('users')
  return (
    <Page
      title="Users & Roles"
      subtitle={`${users.length} staff`}
      floating={{ label: 'Naya user', icon: 'user_add', run: () => addStaffUser(shop) }}
      band={<Tabs label="Users & Roles" choices={tabs} value={tab} onChange={setTab} />}
    >
      {tab === 'users' ? <UserList users={users} /> : <PermissionTable users={users} />}
    </Page>
  )
}

/**
 * An owner counts as holding each permission, whatever his stored map says. For the others the map
 * decides: a kitchen user with two keys set to true, a PIN and no station yields 'Sab stations'
 * and '2 permissions'.
 */
function userDetail({ phone, role, station, permissions, pin }: StoredUser): string {
  const held = staffPermissions.filter(({ key }) => role === 'owner' || permissions[key])
  return dotted(
    phone,
    role === 'kitchen' && (station || 'Sab stations'),
    `${held.length} permissions`,
    !pin && 'PIN nahi',
  )
}

function UserList({ users }: { users: readonly StoredUser[] }) {
  const shop = useShopController()
  return (
    <Stack gap={12}>
      <InfoBox icon="staff">
        Har user apne PIN se login karta hai. Kitchen ko sirf kitchen screen aur Rider ko sirf apni deliveries nazar
        aati hain.
      </InfoBox>
      {users.length === 0 && (
        <EmptyState
          icon="staff"
          title="Abhi koi staff nahi"
          action={<Button label="Pehla user banayein" kind="primary" onPress={() => addStaffUser(shop)} />}
        />
      )}
      {roleChoices.map(({ value: role, label }) => {
        // The groups come in the order of `staffRoles`, and inside a group the users keep the
        // order of `users`. A role without users gets no heading.
        const ofRole = users.filter((user) => user.role === role)
        if (ofRole.length === 0) return null
        return (
          <SettingsSection key={role} title={`${label} (${ofRole.length})`}>
            {ofRole.map((user) => (
              <UserRow
                key={user.uid}
                user={{ ...user, id: user.uid }}
                tone={staffRoles[role].tone}
                detail={userDetail(user)}
                onOpen={() => editStaffUser(shop, user)}
              >
                <Switch
                  label="Active"
                  on={user.active}
                  onChange={async (active) =>
                    accepted(await restaurantCalls(shop).changeStaffUser(user.uid, { active }))
                  }
                />
              </UserRow>
            ))}
          </SettingsSection>
        )
      })}
    </Stack>
  )
}

function PermissionTable({ users }: { users: readonly StoredUser[] }) {
  const calls = restaurantCalls(useShopController())
  // Owners hold every permission by role, so boxes for them would change nothing. The user form
  // also offers permission boxes to just these two roles. Inactive users are not filtered out
  // here.
  const listed = users.filter(({ role }) => role === 'cashier' || role === 'kitchen')
  if (listed.length === 0) return <EmptyState icon="lock" title="Pehle Cashier ya Kitchen user banayein" />
  // Each row is a permission and each further column a user, so a cell gets the permission from
  // its row and the user from the closure. The least width grows with the columns: three users
  // give 210 + 150 * 3 = 660.
  const columns: Column<(typeof staffPermissions)[number]>[] = [
    { label: 'Permission', width: 210, cell: ({ label }) => label },
    ...listed.map((user) => ({
      label: `${user.name} • ${staffRoles[user.role].label}`,
      // A key missing from the map reads as unchecked. The change names this one key only; the
      // operation merges it over the stored map, so the user's other permissions stay as they are.
      cell: ({ key, label }: (typeof staffPermissions)[number]) => (
        <Checkbox
          label={`${user.name}: ${label}`}
          hideLabel
          checked={user.permissions[key] === true}
          onChange={async (on) => accepted(await calls.changeStaffUser(user.uid, { permissions: { [key]: on } }))}
        />
      ),
    })),
  ]
  return (
    <DataTable
      label="Permissions"
      surface
      columns={columns}
      rows={staffPermissions}
      rowKey={({ key }) => key}
      minWidth={210 + 150 * listed.length}
    />
  )
}
