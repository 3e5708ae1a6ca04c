/*
 * Shows one travel group with its figures, dates, room counts and members, next to the cards for
 * its payments. `GroupPage` looks the group up by its id and passes the record down. `GroupCard`
 * reads the members once and gives the same list to the figures, the room matrix and the table, so
 * their counts agree. The user's rights decide which buttons and cards appear.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { displayDate } from '../../access/dates.ts'
import { RowActions } from '../../access/listParts.tsx'
import { Profit, useCostVisible } from '../../access/Profit.tsx'
import { navigateTo } from '../../access/routes.ts'
import { supplierName } from '../../parties/supplier.ts'
import { roomTypes } from '../lineDocuments/choices.ts'
import { showReceiveGroupPaymentDialog } from '../payments/receiveDialogs.tsx'
import { groupMembers, type Pilgrim, visaStatuses } from '../pilgrims/pilgrim.ts'
import { showPilgrimForm } from '../pilgrims/showPilgrimForm.tsx'
import { PaymentHistory, ReceivePaymentCard } from './GroupPayments.tsx'
import { type Group, groupBalance, groupPaidAmount, groupProfit, groups } from './group.ts'
import { GroupStatus } from './groupParts.tsx'
import { showGroupForm } from './showGroupForm.tsx'

export function GroupPage({ id }: { id: string }) {
  const { shop, docs, can } = useAgency()
  // Empty for an unknown id and also while the groups are still loading. The page tells the two
  // apart through `loaded`, so that "not found" doesn't flash up before the data is there.
  const group = docs.get(groups, id)
  // Either right over groups is enough to add members and to receive money. Someone with only
  // `ledger:c` can receive payments but doesn't see the quick-add card, which otherwise needs
  // `mutamers:c`.
  const mayWork = can('groups:c') || can('groups:e')
  const mayReceive = mayWork || can('ledger:c')
  const back: PageAction = { label: 'All Groups', icon: 'back', run: () => navigateTo('groups') }
  const receive: PageAction = {
    label: 'Receive (Quick)',
    icon: 'money_in',
    run: () => showReceiveGroupPaymentDialog(shop, id),
  }
  // The quick receipt is offered only once the group is found, while the way back is there in any
  // case. The payment history depends on no right here; it checks by itself who may delete.
  return (
    <Page title="Group Details" actions={group && mayReceive ? [back, receive] : [back]}>
      {group ? (
        <Panes shares={[2, 1]} stackBelow={900} gap={12}>
          <Stack>
            <GroupCard group={group} />
            {(mayWork || can('mutamers:c')) && <QuickAddCard groupId={id} />}
          </Stack>
          <Stack>
            {mayReceive && <ReceivePaymentCard group={group} />}
            <PaymentHistory groupId={id} />
          </Stack>
        </Panes>
      ) : (
        docs.of(groups).loaded && <EmptyState icon="groups" title="Group nahi mila." />
      )}
    </Page>
  )
}

function GroupCard({ group }: { group: Group }) {
  const { shop, can } = useAgency()
  const members = groupMembers(shop, group.uid)
  // A date that yields no text is shown as a dash, so the sentence below keeps its form.
  const day = (date: string) => <b>{displayDate(date) || '—'}</b>
  return (
    <SectionCard
      title={`🧳 ${group.name}`}
      trailing={
        <Stack row gap={8} align="center">
          <GroupStatus group={group} />
          {can('groups:e') && (
            <Button size="small" icon="edit" label="Edit" onPress={() => void showGroupForm(shop, group)} />
          )}
        </Stack>
      }
    >
      <Stack>
        <Figures group={group} members={members} />
        <Text>
          Leader <b>{group.leader || '—'}</b> • Departure {day(group.departure_date)} → Return {day(group.return_date)}{' '}
          • Posting {day(group.posting_date)} • Supplier <b>{supplierName(shop, group.supplier_id) || '—'}</b>
        </Text>
        {group.description && (
          <Text>
            Description <b>{group.description}</b>
          </Text>
        )}
        <RoomMatrix members={members} />
        <Members members={members} />
      </Stack>
    </SectionCard>
  )
}

function Figures({ group, members }: { group: Group; members: readonly Pilgrim[] }) {
  const { shop } = useAgency()
  // A member without a `pax_type` counts as an adult, just as the members table shows it. Types of
  // '', `Adult`, `Child` and `Infant` give `A:2 C:1 I:1`.
  const count = (type: string) => members.filter(({ pax_type }) => (pax_type || 'Adult') === type).length
  // Revenue is the agreed sale price, not the money received, which stands below it as paid. The
  // tone of the net profit is set only for users who may see costs, because it would otherwise
  // give away the sign of the hidden figure. `useCostVisible` is a hook, so it must stay in the
  // condition, where it runs on every render.
  return (
    <Grid gap={8}>
      <StatTile
        label="Total Mutamers"
        value={members.length}
        sub={`A:${count('Adult')} C:${count('Child')} I:${count('Infant')}`}
      />
      <StatTile label="Revenue" value={money(group.sale_price)} sub={`Paid: ${money(groupPaidAmount(shop, group))}`} />
      <StatTile
        label="Balance Due"
        value={money(groupBalance(shop, group))}
        valueTone="danger"
        sub={<Profit>Cost: {money(group.buy_price)}</Profit>}
      />
      <StatTile
        label="Net Profit"
        value={<Profit>{money(groupProfit(group))}</Profit>}
        valueTone={useCostVisible() ? signTone(groupProfit(group)) : undefined}
        sub="Sale − Buy"
      />
    </Grid>
  )
}

/**
 * The room matrix and the members table share this default, so a member without a room type is
 * counted and listed as `Quad` in both.
 */
const roomOf = ({ room_type }: Pilgrim) => room_type || 'Quad'

const RoomMatrix = ({ members }: { members: readonly Pilgrim[] }) => (
  <>
    <Text size="heading">🛏 Room Allocation Matrix</Text>
    <Stack row wrap gap={8}>
      {roomTypes.map((room) => {
        // Only the types in `roomTypes` get a pill. A member whose stored type isn't in that list
        // appears in the table but in none of these counts.
        const count = members.filter((member) => roomOf(member) === room).length
        return <Pill key={room} large tone={count > 0 ? 'success' : 'neutral'}>{`${room}: ${count}`}</Pill>
      })}
    </Stack>
  </>
)

function Members({ members }: { members: readonly Pilgrim[] }) {
  const { shop, can } = useAgency()
  // Undefined without the right to edit. That one value switches off both ways into the form,
  // opening a row and the edit button, so the two can't drift apart.
  const edit = can('mutamers:e') ? (pilgrim: Pilgrim) => showPilgrimForm(shop, { pilgrim }) : undefined
  // Empty fields are shown with a default: `Adult`, `Quad` or the first visa status. This affects
  // the display alone; the records keep their empty values.
  const columns: Column<Pilgrim>[] = [
    {
      label: 'Name',
      cell: ({ name }) => (
        <Text size="name" twoLines>
          {name}
        </Text>
      ),
    },
    { label: 'Passport', width: 150, cell: ({ passport_no }) => passport_no },
    { label: 'Pax', width: 44, cell: ({ pax_type }) => pax_type || 'Adult' },
    { label: 'Room', width: 54, cell: roomOf },
    { label: 'Status', width: 116, cell: ({ status }) => status || visaStatuses[0] },
    {
      label: 'Edit',
      width: 36,
      align: 'center',
      // `!!edit &&` puts a plain `false` in the list when editing isn't allowed, and otherwise
      // lets TypeScript know that `edit` can be called.
      cell: (member) => <RowActions actions={[!!edit && { label: 'Edit', icon: 'edit', run: () => edit(member) }]} />,
    },
  ]
  return (
    <>
      <Text size="heading">👥 Members ({members.length})</Text>
      <DataTable
        label="Members"
        columns={columns}
        rows={members}
        rowKey={({ uid }) => uid}
        onOpen={edit}
        minWidth={620}
        dense
        empty="Abhi koi member nahi."
      />
    </>
  )
}

/**
 * The names stay one text with a name on each line and are sent like that; nothing is split or
 * counted here.
 */
function QuickAddCard({ groupId }: { groupId: string }) {
  const { calls } = useAgency()
  const [names, setNames] = useState('')
  async function add() {
    // Spaces and line breaks alone count as no input, so pressing the button then does nothing and
    // makes no call.
    if (!names.trim()) return
    // The box is emptied only after the call has come back, so a call that fails leaves the typed
    // names there for another try. The number in the notice is the call's answer, not the count of
    // typed lines.
    const count = accepted(await calls.quickAddMembers(groupId, names))
    setNames('')
    notice(`✅ ${count} member(s) add ho gaye.`)
  }
  return (
    <SectionCard title="⚡ Quick Add Members — bas naam type karein (Mutamers me auto-add!)">
      <Stack>
        <TextField
          label="Members ke naam"
          hideLabel
          hint={'Har line par aik naam likhein...\nMuhammad Ali\nAyesha Bibi\nBilal Ahmed'}
          lines={4}
          value={names}
          onChange={setNames}
        />
        <Button kind="accent" label="⚡ Add Members to Group + Registry" onPress={add} />
        <Text size="small" tone="muted">
          Passport baad me Mutamers se update kar lein (filhal TBD number lagega).
        </Text>
      </Stack>
    </SectionCard>
  )
}
