/*
 * Lays out the page for managing the agency's users: a searchable table and a side panel with
 * counts. The list is read from the shop at each render and handed to both. The cells of a row get
 * only their user and call the operations themselves, so this page passes them no callbacks. Its
 * own state is the search text, and the rights of the user at work decide whether the page actions
 * and the Add button appear.
 */
import { useState } from 'react'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { type AgencyUser, allAgencyUsers, staffUsers } from '../../access/agencyUser.ts'
import { agencySettings } from '../../access/settings.ts'
import { useAccess } from '../../access/useAccess.ts'
import { twoStepActions } from './userActions.ts'
import { Clearance, Personnel, Protocol, SecurityStatus } from './userCells.tsx'
import { showUserForm } from './userForms.tsx'

/**
 * The card below is built from the same four parts, so a part added here has to be added there
 * too.
 */
const columns: Column<AgencyUser>[] = [
  { label: 'Personnel', cell: (user) => <Personnel user={user} /> },
  { label: 'Clearance Level', width: 420, cell: (user) => <Clearance user={user} /> },
  { label: 'Security Status', width: 130, align: 'center', cell: (user) => <SecurityStatus user={user} /> },
  { label: 'Protocol', width: 150, align: 'center', cell: (user) => <Protocol user={user} /> },
]

/**
 * The row as a phone shows it, with name and status side by side and the wider parts underneath.
 */
const card = (user: AgencyUser) => (
  <Card>
    <Stack>
      <Stack row align="start" justify="space-between">
        <Personnel user={user} />
        <SecurityStatus user={user} />
      </Stack>
      <Clearance user={user} />
      <Protocol user={user} />
    </Stack>
  </Card>
)

export function UsersAdminScreen() {
  const shop = useShopController()
  // This only decides what is shown. The operations check the rights again and answer a refusal,
  // so a hidden button is not what protects the data.
  const { can } = useAccess()
  const { tfa_global } = useSettings(agencySettings)
  // The result is not used. The call makes the page render again when staff documents change,
  // which the plain read by allAgencyUsers below would not do by itself.
  useDocs(staffUsers)
  const [search, setSearch] = useState('')
  // The owner is in this list beside the staff. Only the table's rows are filtered by the search,
  // so the side panel keeps counting all users while someone types.
  const users = allAgencyUsers(shop)
  // Made once for each render and then asked for each row; name, e-mail, role and branch are
  // searched.
  const isFound = matchesSearch(search)
  return (
    <Page
      title="Users & Admin"
      subtitle="Staff, roles, permissions aur 2FA security"
      actions={can('users:e') ? twoStepActions(shop, tfa_global) : []}
    >
      <Panes shares={[4, 1]} stackBelow={1240} gap={14}>
        <Stack>
          <SectionTitle
            trailing={
              can('users:c') && (
                <Button kind="primary" icon="user_add" label="Add Staff" onPress={() => showUserForm(shop)} />
              )
            }
          >
            REGISTRY DATABASE
          </SectionTitle>
          <SearchField label="Find users" hint="Find users…" value={search} onChange={setSearch} />
          <DataTable
            label="Users"
            surface
            minWidth={900}
            rowHeight={150}
            {...{ columns, card }}
            rows={users.filter(({ name, email, role, branch }) => isFound(name, email, role, branch))}
            rowKey={({ id }) => id}
            empty="Koi user nahi mila."
          />
        </Stack>
        <SecurityIntel users={users} />
      </Panes>
    </Page>
  )
}

/**
 * The three figures overlap. Of five users, two with two-step login and one of those two
 * suspended, it shows 5, 2 and 1.
 */
function SecurityIntel({ users }: { users: readonly AgencyUser[] }) {
  return (
    <SectionCard title="SECURITY INTEL" icon="two_step">
      <Stack>
        <div>
          <KeyValueRow label="Total Assets" value={`${users.length} Users`} />
          <KeyValueRow label="Protected Accounts" value={users.filter(({ tfa_on }) => tfa_on).length} />
          <KeyValueRow label="Suspended Ports" value={users.filter(({ banned }) => banned).length} tone="danger" />
        </div>
        <InfoBox tone="warning" icon="warning">
          <b>CRITICAL ALERT</b> Changes to user roles affect real-time data access.
        </InfoBox>
      </Stack>
    </SectionCard>
  )
}
