import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone, type Tone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { formatListDate } from '../../access/dates.ts'
import { dayPeriod, openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { isCostVisible, Profit } from '../../access/Profit.tsx'
import { requireRecord } from '../../access/record.ts'
import { navigateTo, type Route } from '../../access/routes.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { pilgrims } from '../pilgrims/pilgrim.ts'
import { GroupPage } from './GroupPage.tsx'
import { type Group, groupBalance, groupDate, groupPaidAmount, groupPax, groupProfit, groups } from './group.ts'
import { balanceTone, GroupStatus } from './groupParts.tsx'
import { showBalanceReminder } from './showBalanceReminder.tsx'
import { showGroupForm } from './showGroupForm.tsx'

export const GroupsScreen = (route: Route) =>
  route.sub === 'view' ? <GroupPage id={route.id} /> : <GroupList {...route} />

const openGroup = ({ uid }: Group) => navigateTo('groups', 'view', uid)

function GroupList({ sub, id }: Route) {
  const { shop, docs, can } = useAgency()
  const list = docs.of(groups)
  const mdPassword = useMdPasswordAction()
  const add = () => showGroupForm(shop)
  useOpenedRecord(sub === 'new' ? sub : undefined, add)
  useOpenedRecord(sub === 'edit' && list.loaded ? id : undefined, () =>
    showGroupForm(shop, requireRecord(shop, groups, id)),
  )
  return (
    <ListPage<Group>
      title="Umrah & Hajj Groups"
      subtitle={() => 'Track pilgrim clusters, group leaders, departure dates, and financial status.'}
      rows={list.rows}
      loadingOlder={!list.loaded || !docs.of(pilgrims).loaded}
      rowKey={({ uid }) => uid}
      search={{ hint: 'Search group or leader...', texts: ({ name, leader, code }) => [name, leader, code] }}
      period={dayPeriod(groupDate)}
      figures={(found) => <Figures shop={shop} found={found} />}
      actions={(found) => [
        { label: 'Export Groups to Excel (CSV)', icon: 'excel', run: () => exportGroups(shop, found) },
        ...(mdPassword ? [mdPassword] : []),
      ]}
      add={can('groups:c') ? { label: 'Create Group', icon: 'add', run: add } : undefined}
      columns={columns(shop)}
      minWidth={1060}
      dense
      rowHeight={68}
      card={(group) => <GroupCard shop={shop} group={group} />}
      onOpen={openGroup}
      onMore={(group) => openRowMenu(group.name, actionsOf(shop, group))}
      empty={{ icon: 'groups', title: 'Koi group nahi — "Create Group" dabayein.', text: '' }}
    />
  )
}

function Figures({ shop, found }: { shop: ShopController; found: readonly Group[] }) {
  const sale = sumOf(found, (group) => group.sale_price)
  const cost = sumOf(found, (group) => group.buy_price)
  const paid = sumOf(found, (group) => groupPaidAmount(shop, group))
  return (
    <Grid>
      <StatTile
        form="badge"
        icon="groups"
        label="Total Groups / Mutamers"
        value={`${found.length} Groups`}
        sub={`${sumOf(found, (group) => groupPax(shop, group))} Total Pax`}
      />
      <StatTile
        form="badge"
        icon="money_in"
        tone="info"
        label="Total Revenue (Sale)"
        value={money(sale)}
        sub={<Profit>Buy Cost: {money(cost)}</Profit>}
      />
      <StatTile
        form="badge"
        icon="profit"
        tone="success"
        label="Total Net Profit"
        value={<Profit>{money(sale - cost)}</Profit>}
        valueTone={isCostVisible(shop) ? signTone(sale - cost) : undefined}
        sub="Margin Verified"
      />
      <StatTile
        form="badge"
        icon="pending"
        tone="warning"
        label="Balance Receivable"
        value={money(sale - paid)}
        sub={`Paid: ${money(paid)}`}
      />
    </Grid>
  )
}

interface Amount {
  label: string
  of: (shop: ShopController, group: Group) => number
  tone?: (amount: number) => Tone
  /** hidden from staff without the MD password */
  isCost?: boolean
}

const amounts: Amount[] = [
  { label: 'Buy Cost', of: (_, group) => group.buy_price, tone: () => 'danger', isCost: true },
  { label: 'Sale Price', of: (_, group) => group.sale_price },
  { label: 'Profit', of: (_, group) => groupProfit(group), tone: signTone, isCost: true },
  { label: 'Amount Paid', of: groupPaidAmount },
  { label: 'Balance', of: groupBalance, tone: balanceTone },
]

function amountCell(
  shop: ShopController,
  group: Group,
  { of, tone, isCost }: Amount,
  format: (amount: number) => string = money,
) {
  const amount = of(shop, group)
  const text = (
    <Text size="small" tone={tone?.(amount) ?? 'ink'} oneLine>
      {format(amount)}
    </Text>
  )
  return isCost ? <Profit>{text}</Profit> : text
}

const columns = (shop: ShopController): Column<Group>[] => [
  {
    label: 'Group Name',
    cell: (group) => (
      <>
        <Text size="name" twoLines>
          {group.name}
        </Text>
        <Text size="small" tone="muted" twoLines>
          {group.description}
        </Text>
      </>
    ),
    sortBy: ({ name }) => name,
  },
  {
    label: 'Leader',
    width: 96,
    cell: (group) => (
      <Stack gap={4} align="flex-start">
        <Text size="small" tone="ink" twoLines>
          {group.leader || '—'}
        </Text>
        <GroupStatus group={group} />
      </Stack>
    ),
  },
  { label: 'Mutamers', width: 62, cell: (group) => `${groupPax(shop, group)} Pax` },
  {
    label: 'Post & Departure',
    width: 102,
    cell: (group) => (
      <TwoLineText title={formatListDate(group.posting_date)} sub={`✈ ${formatListDate(group.departure_date)}`} />
    ),
    sortBy: ({ departure_date }) => departure_date,
  },
  ...amounts.map(
    (amount): Column<Group> => ({
      label: amount.label,
      width: 78,
      align: 'right',
      cell: (group) => amountCell(shop, group, amount, amountText),
      sortBy: amount.isCost ? undefined : (group) => amount.of(shop, group),
    }),
  ),
  { label: 'Actions', width: 156, align: 'right', cell: (group) => <RowActions actions={actionsOf(shop, group)} /> },
]

const GroupCard = ({ shop, group }: { shop: ShopController; group: Group }) => (
  <RecordCard
    title={group.name}
    subtitle={dotted(group.leader, `${groupPax(shop, group)} Pax`)}
    trailing={<GroupStatus group={group} />}
    figures={[
      {
        label: 'Post / Departure',
        value: `${formatListDate(group.posting_date)} / ${formatListDate(group.departure_date)}`,
      },
      ...amounts.map((amount) => ({ label: amount.label, value: amountCell(shop, group, amount) })),
    ]}
    actions={<RowActions actions={actionsOf(shop, group)} />}
  />
)

const actionsOf = (shop: ShopController, group: Group): RowAction[] => [
  { label: 'Group ledger / payments', icon: 'card', run: () => openGroup(group) },
  isDue(groupBalance(shop, group)) && {
    label: 'WhatsApp Balance Alert',
    icon: 'whatsapp',
    run: () => showBalanceReminder(shop, group),
  },
  hasAgencyRight(shop, 'groups:e') && { label: 'Edit', icon: 'edit', run: () => showGroupForm(shop, group) },
  hasAgencyRight(shop, 'groups:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(shop, group) },
]

async function askToDelete(shop: ShopController, group: Group): Promise<void> {
  const title = `Group "${group.name}" delete karein? Iski ledger entries reverse ho jayengi.`
  if (await confirmDelete({ title })) accepted(await agencyCalls(shop).deleteGroup(group.uid))
}

function exportGroups(shop: ShopController, found: readonly Group[]): boolean {
  const shown = amounts.filter(({ isCost }) => !isCost || isCostVisible(shop))
  const headers = shown.map(({ of, label }) => (of === groupPaidAmount ? 'Paid' : label))
  return exportTourCsv(
    'groups',
    ['Group', 'Leader', 'Pax', 'Posting Date', 'Departure', ...headers, 'Status'],
    found.map((group) => [
      group.name,
      group.leader,
      groupPax(shop, group),
      group.posting_date,
      group.departure_date,
      ...shown.map(({ of }) => of(shop, group)),
      group.status,
    ]),
  )
}
