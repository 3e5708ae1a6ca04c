/*
 * Lists the parties of one type with their balance, overdue amount, ticket count and last
 * activity, under totals for the whole list. The ledger is turned into plain rows once, and the
 * table, cards, filters, figures and the printable list all read those rows. Each row keeps the
 * side of the account it was computed for, and opening the ledger or the action menu passes that
 * side on, so the next page speaks of the same balance.
 */
import { useMemo } from 'react'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { halfRupee, showsAsZero } from '#core/formats/tolerances.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { tableOf } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../agency.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { allOverdueOf } from '../ledger/account.ts'
import { roundedSum } from '../ledger/entries.ts'
import { openPartyLedger } from '../pages.tsx'
import { listActions } from '../papers/shareMenu.ts'
import { avatarTone, Figures, MoreButton } from '../shell/pageParts.tsx'
import { agencyBalanceText } from '../texts.ts'
import { BalanceBadge, BalanceLabel } from './BalanceLabel.tsx'
import { isSupplier, isTwoSided, type PartyType, partyTypes, sideInList } from './party.ts'
import { showPartyActions } from './partyActions.ts'
import { showPartyForm } from './partyForm.tsx'

/**
 * A supplier list takes whoever counts as a supplier, the other lists go by the party's own type.
 * A two-sided party can therefore stand in two lists, each time with the account of that side.
 */
function listedParties(ledger: AgencyLedger, type: PartyType) {
  // Taken once, so that overdue amounts in the whole list are measured at the same moment.
  const now = Date.now()
  // Filter and map make new arrays, so the sort at the end leaves the ledger's own order alone.
  // The avatar's tone is given before sorting: it follows the place in the records and does not
  // change when new activity moves a party up.
  return ledger.records.parties.rows
    .filter((party) => (type === 'supplier' ? isSupplier(party) : party.type === type))
    .map((party, at) => {
      const side = sideInList(party, type)
      const account = ledger.accountOf(party.uid, side)
      // Names the side this list does not show: the supplier list adds the party's own type, any
      // other list adds the supplier label. A party with one side gets nothing here.
      const otherSide =
        isTwoSided(party) && `+ ${partyTypes[type === 'supplier' ? party.type : 'supplier'].label.toUpperCase()}`
      // Tickets are counted by the field that fits the list: bought from the party among
      // suppliers, sold to it elsewhere. Activity is never older than the party's creation, so a
      // new party without entries still starts near the top.
      return {
        party,
        side,
        tone: avatarTone(at),
        detail: dotted(`${partyTypes[party.type].label} · #${party.code || '-'}`, otherSide, party.walkIn && 'WALK-IN'),
        balance: account.balance,
        overdue: allOverdueOf(account, now),
        tickets: ledger.records.tickets.where(type === 'supplier' ? 'supplier' : 'soldTo', party.uid).length,
        lastActivity: Math.max(account.lastActivity, party.createdAt),
      }
    })
    .sort((a, b) => b.lastActivity - a.lastActivity)
}

type Row = ReturnType<typeof listedParties>[number]

/**
 * Spreading the name splits it by whole characters, so a first letter made of two code units is
 * not cut in half. An empty name goes under "#".
 */
const initialOf = ({ party }: Row) => [...party.name][0]?.toUpperCase() ?? '#'

/**
 * A function and not a constant, so that say runs at each call instead of once when the module
 * loads.
 */
const listTexts = (type: PartyType) =>
  ({
    agent: {
      icon: 'agents',
      heading: 'Agent / Party',
      subtitle: say(
        'Sub-agents — recent activity first, with code and balance',
        'Sub-agents — taaza len-den wale upar, code aur balance ke sath',
      ),
    },
    supplier: {
      icon: 'suppliers',
      heading: 'Supplier / Vendor',
      subtitle: say(
        'Consolidators / vendors — purchase account (payable)',
        'Consolidators / vendors — purchase ka hisaab (dena)',
      ),
    },
    customer: {
      icon: 'customers',
      heading: 'Customer',
      subtitle: say('Direct customers and walk-in clients', 'Direct customers aur walk-in clients'),
    },
  })[type]

/**
 * The choice without a test keeps every row. Regular and walk-in are offered for customers alone,
 * and balances that show as zero do not count as open.
 */
const filterChoices = (type: PartyType) =>
  present(
    { value: 'all', label: say('All', 'Sab'), keeps: undefined },
    { value: 'open', label: say('With balance', 'Balance wale'), keeps: ({ balance }: Row) => !showsAsZero(balance) },
    type === 'customer' && { value: 'regular', label: 'Regular', keeps: ({ party }: Row) => !party.walkIn },
    type === 'customer' && { value: 'walkIn', label: 'Walk-in', keeps: ({ party }: Row) => party.walkIn },
  )

export function PartiesScreen({ type }: { type: PartyType }) {
  const { shop, ledger, can } = useAgency()
  // Undefined means the ledger is still loading, an empty list that there are no parties. The rows
  // are made again when the ledger object or the type changes, not on every drawing.
  const rows = useMemo(() => (ledger.loaded ? listedParties(ledger, type) : undefined), [ledger, type])
  const { label, plural } = partyTypes[type]
  const { icon, heading, subtitle } = listTexts(type)
  // Shared by the button on each row and the list's own "more" gesture, so both open the menu for
  // the row's side.
  const showActions = ({ party, side }: Row) => showPartyActions(shop, party, side)
  const more = (row: Row) => <MoreButton name={row.party.name} onPress={() => showActions(row)} />
  const columns: Column<Row>[] = [
    {
      label: heading,
      flex: 4,
      sortBy: ({ party }) => party.name,
      cell: ({ party, tone, detail }) => (
        <Stack row align="center">
          <Avatar name={party.name} tone={tone} />
          <TwoLineText title={party.name} sub={detail} />
        </Stack>
      ),
    },
    { label: 'City', flex: 1.6, cell: ({ party }) => party.city || '-' },
    { label: 'Phone', flex: 1.8, cell: ({ party }) => party.phone || '-' },
    { label: 'Tickets', width: 64, align: 'right', cell: ({ tickets }) => tickets },
    {
      label: 'Balance',
      flex: 2,
      align: 'right',
      // Sorts by the signed balance, although the cell shows it without a sign: what we owe
      // gathers at one end and what is owed to us at the other.
      sortBy: ({ balance }) => balance,
      cell: ({ balance }) => <BalanceLabel balance={balance} />,
    },
    { label: 'Status', width: 100, align: 'right', cell: (row) => <BalanceBadge {...row} /> },
    { label: 'Action', width: 56, align: 'right', cell: more },
  ]
  // Undefined without the permission, which removes the button both from the page and from the
  // empty list.
  const add: PageAction | undefined = can('parties')
    ? { label: `${say('New', 'Naya')} ${label}`, icon: 'add', run: () => showPartyForm(shop, type) }
    : undefined
  // A card gets a letter heading when its initial differs from that of the card before it. Only
  // neighbours are compared, so a letter can come up again when the rows are not in name order.
  // The figures are given all rows, while the printable list gets the rows that were found.
  return (
    <ListPage
      title={plural}
      subtitle={() => subtitle}
      rows={rows}
      version={rows}
      rowKey={({ party }) => party.uid}
      search={{
        hint: say('Name, code, phone or city...', 'Naam, code, phone ya city...'),
        texts: ({ party }) => [party.name, party.code, party.phone, [party.city]],
      }}
      filters={[{ label: 'Filter', choices: filterChoices(type) }]}
      figures={() => <PartyFigures rows={rows ?? []} type={type} />}
      actions={(found) => listActions(shop, () => partyListDocument(found, plural))}
      add={add}
      columns={columns}
      rowHeight={56}
      card={(row, before) => (
        <>
          {(!before || initialOf(before) !== initialOf(row)) && <SectionTitle caption>{initialOf(row)}</SectionTitle>}
          <RecordCard
            leading={<Avatar name={row.party.name} tone={row.tone} size={42} />}
            title={row.party.name}
            subtitle={dotted(row.detail, row.party.phone, row.party.city)}
            trailing={more(row)}
            figures={[
              { label: 'Balance', value: agencyBalanceText(row.balance) },
              {
                label: row.overdue > halfRupee ? `${money(row.overdue)} overdue` : 'Status',
                value: <BalanceBadge {...row} />,
              },
            ]}
          />
        </>
      )}
      onOpen={({ party, side }) => openPartyLedger(party.uid, side)}
      onMore={showActions}
      empty={{
        icon,
        title: say(`No ${label.toLowerCase()} yet`, `Abhi koi ${label.toLowerCase()} nahi`),
        action: add || undefined,
        notFound: say('Nothing found', 'Search se kuch nahi mila'),
      }}
    />
  )
}

function PartyFigures({ rows, type }: { rows: readonly Row[]; type: PartyType }) {
  // Each row counts from 0 upwards, so parties do not cancel each other out. Balances of 5,000,
  // -2,000 and 1,000 give 6,000 receivable and 2,000 payable, not a net 4,000. The payable tile
  // passes the balance with its sign turned for this.
  const sum = (amountOf: (row: Row) => number) => (
    <Money amount={roundedSum(rows, (row) => Math.max(0, amountOf(row)))} />
  )
  const walkIns = rows.filter(({ party }) => party.walkIn).length
  return (
    <Figures
      tiles={[
        {
          icon: listTexts(type).icon,
          label: `Total ${partyTypes[type].plural}`,
          value: rows.length,
          sub: type === 'customer' ? `${walkIns} walk-in` : say('recent activity first', 'naye len-den upar'),
        },
        {
          icon: 'cash_in',
          tone: 'success',
          label: say('Receivable', 'Lena hai'),
          value: sum(({ balance }) => balance),
          sub: say('to collect from them', 'in se wasool karna'),
        },
        {
          icon: 'cash_out',
          tone: 'danger',
          label: say('Payable', 'Dena hai'),
          value: sum(({ balance }) => -balance),
          sub: say('to pay them', 'in ko ada karna'),
        },
        {
          icon: 'pending',
          tone: 'warning',
          label: 'Overdue',
          value: sum(({ overdue }) => overdue),
          sub: say('past due date', 'due date guzar gayi'),
        },
      ]}
    />
  )
}

/**
 * Overdue goes in as a number for an amount column. The balance goes in as text, because it has to
 * name its side, and is therefore aligned by hand.
 */
const partyListDocument = (rows: readonly Row[], plural: string) => ({
  title: `${plural} List`,
  subtitle: `${rows.length} ${plural.toLowerCase()}`,
  sections: [
    tableOf(rows, [
      ['Code', ({ party }) => party.code],
      [say('Name', 'Naam'), ({ party }) => party.name],
      ['Phone', ({ party }) => party.phone],
      ['City', ({ party }) => party.city],
      ['Overdue', ({ overdue }) => overdue, 'amount'],
      ['Balance', ({ balance }) => agencyBalanceText(balance), 'right'],
    ]),
  ],
})
