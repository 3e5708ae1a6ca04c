/*
 * Shows the cash book: figures on top, then ageing and profit cards, the filter, and the table of
 * entries. It holds no filter of its own; `FilterBar` reports each change upwards and the parent
 * sends back the narrowed `rows`. Group choices come from `all`, while the table and two of the
 * tiles come from `rows`. The table columns and `RowCard` draw the same row with the same helpers,
 * so sign, time and status look alike in both.
 */
import { useMemo } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { halfRupee } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { formatListDate, monthLabel } from '../../access/dates.ts'
import { RowActions } from '../../access/listParts.tsx'
import { Profit, useCostVisible } from '../../access/Profit.tsx'
import { openDocuments } from '../../khata/receivable.ts'
import { OptionPicker } from '../../parties/PartyPicker.tsx'
import { cashBankAccounts } from '../../posting/accounts.ts'
import { liquidityBalance } from '../../posting/balances.ts'
import { periodProfit } from '../../posting/profit.ts'
import { AgingBuckets, ProfitMatrix } from './ledgerCards.tsx'
import { accountGroupPrefix, type LedgerFilter, type LedgerViewRow, rowProfit, totalsByStatus } from './ledgerView.ts'
import { ledgerRowActions } from './rowActions.ts'

interface Props {
  /** both undefined while the ledger is being read */
  all: readonly LedgerViewRow[] | undefined
  /**
   * What the filter has left of `all`, in the same state of loading.
   */
  rows: readonly LedgerViewRow[] | undefined
  filter: LedgerFilter
  onFilter: (filter: LedgerFilter) => void
  /**
   * Asks the parent to switch to the statement tab.
   */
  onStatement: () => void
  /** "yyyy-MM" */
  month: string
}

/**
 * Limits only what is drawn. Totals, the count in the caption, print and export still work on the
 * full `rows`.
 */
const mostRows = 400

/** The cash book with its figures. */
export function LedgerTab({ all, rows, filter, onFilter, onStatement, month }: Props) {
  const { shop } = useAgency()
  const showsProfit = useCostVisible()
  const isSynced = useShop(({ sync }) => sync.isSynced)
  // `all` also vouches for the documents: the parent leaves it undefined until the receivable
  // families are loaded, so `openDocuments` is not asked before that.
  const open = useFromBooks((shop) => all && openDocuments(shop))
  // Takes the end of the list and turns it round: of 1000 rows, index 999 comes first and 600
  // last. `slice` has made a copy, so `reverse` leaves the parent's array in its order.
  const shown = useMemo(() => rows?.slice(-mostRows).reverse(), [rows])
  // "…" means not read yet; a true zero is still shown as money.
  const figure = (amount: number | undefined) => (amount === undefined ? '…' : money(amount))
  const totals = useMemo(() => rows && totalsByStatus(rows), [rows])
  // The tiles have different scopes. Received and Disbursed follow the filter; Unreceived sums all
  // open documents, Profit follows the chosen month, and Liquidity takes neither filter nor month.
  return (
    <Stack>
      <Grid columns={[2, 5]}>
        <StatTile
          form="compact"
          icon="money_in"
          tone="success"
          label="Received Inflows"
          value={figure(totals?.Received)}
        />
        <StatTile
          form="compact"
          icon="pending"
          tone="warning"
          label="Unreceived Inflows"
          value={figure(open && sumOf(open, ({ outstanding }) => outstanding))}
        />
        <StatTile
          form="compact"
          icon="money_out"
          tone="danger"
          label="Disbursed Outflows"
          value={figure(totals?.Disbursed)}
        />
        <StatTile
          form="compact"
          icon="profit"
          label={`Profit (${monthLabel(month)})`}
          value={<Profit>{figure(periodProfit(shop, month))}</Profit>}
        />
        <StatTile
          form="compact"
          icon="bank"
          tone="info"
          label="Available Liquidity"
          value={figure(liquidityBalance(shop))}
        />
      </Grid>
      <Panes stackBelow={960} gap={12}>
        <AgingBuckets open={open} />
        <ProfitMatrix month={month} />
      </Panes>
      <SectionCard
        title="Segment Analysis"
        icon="filter"
        trailing={
          <Stack row align="center">
            {isSynced && <Pill tone="success">Live data sync active</Pill>}
            <Button size="small" icon="journal" label="Statement" onPress={onStatement} />
          </Stack>
        }
      >
        <FilterBar {...{ shop, all, filter, onFilter }} />
      </SectionCard>
      <DataTable<LedgerViewRow>
        label="Financial Ledger"
        surface
        dense
        minWidth={900}
        rowHeight={54}
        rows={shown}
        rowKey={(row) => row.id}
        columns={columns(shop, showsProfit)}
        card={(row) => <RowCard shop={shop} row={row} />}
        empty="Is filter mein koi ledger entry nahi."
      />
      {rows && (
        <Text size="small" tone="muted">
          {`Showing ${shown?.length} of ${rows.length} entries • Running balance = Cash + Bank (Liquidity). Unreceived = invoices ki baqaya raqam (balance par asar nahi).`}
        </Text>
      )}
    </Stack>
  )
}

/**
 * Both the hint of the picker and the name of the choice with the empty id, which stands for no
 * group filter.
 */
const allGroups = 'ALL LEDGER GROUPS'

function FilterBar({
  shop,
  all,
  filter,
  onFilter,
}: Omit<Props, 'rows' | 'month' | 'onStatement'> & { shop: ShopController }) {
  // Read from `all`, not from the filtered rows; otherwise choosing one group would remove the
  // others from the picker. An empty category is left out further down, because the empty id
  // already means all groups.
  const categories = useMemo(() => [...new Set(all?.map(({ category }) => category))].sort(), [all])
  // Every party is a group, which is too many for a dropdown.
  const options = [
    { id: '', name: allGroups },
    ...cashBankAccounts(shop).map(({ code, name }) => ({ id: accountGroupPrefix + code, name: name.toUpperCase() })),
    ...categories.filter(Boolean).map((id) => ({ id, name: id.toUpperCase() })),
  ]
  // Merges one change into the current filter, so clearing the dates keeps the group and choosing
  // a group keeps the dates.
  const set = (change: Partial<LedgerFilter>) => onFilter({ ...filter, ...change })
  return (
    <Stack align="stretch" gap={8}>
      <Panes shares={[2, 1, 1]} stackBelow={560}>
        <OptionPicker
          label="Ledger Group:"
          hint={allGroups}
          options={options}
          value={filter.group}
          onChange={(group) => set({ group })}
        />
        <DateField label="From:" clearable value={filter.from} onChange={(from) => set({ from })} />
        <DateField label="To:" clearable value={filter.to} onChange={(to) => set({ to })} />
      </Panes>
      {(filter.from || filter.to) && (
        <Stack row justify="end">
          <Button kind="link" size="small" label="Clear dates" onPress={() => set({ from: '', to: '' })} />
        </Stack>
      )}
    </Stack>
  )
}

/**
 * Shared by the status chip and the amount, so that a row has one colour for both. A new status
 * needs a tone here.
 */
const statusTones = { Received: 'success', Disbursed: 'danger', Unreceived: 'warning' } as const

const LedgerStatusChip = ({ status }: Pick<LedgerViewRow, 'status'>) => (
  <Pill capitals tone={statusTones[status]}>
    {status}
  </Pill>
)

/**
 * Only a disbursed row gets the minus; an unreceived one shows a plus although no money has come
 * in yet.
 */
const signedAmount = ({ status, amount }: LedgerViewRow) => `${status === 'Disbursed' ? '−' : '+'} ${money(amount)}`
/**
 * Relies on a date of ten characters, a separator and then the time: "2025-03-04T14:30:00" gives
 * "14:30".
 */
const timeOf = ({ dateTime }: LedgerViewRow) => dateTime.slice(11, 16)

function ProfitBadge({ profit }: { profit: number }) {
  // A profit or loss no larger than `halfRupee` counts as none, so rounding remainders get no
  // badge. Above that the sign is written by hand and the amount made positive, or a loss would
  // carry two signs.
  if (Math.abs(profit) <= halfRupee) return null
  return (
    <Pill tone={profit > 0 ? 'success' : 'danger'}>
      {`PROFIT: ${profit > 0 ? '+' : '−'}${money(Math.abs(profit))}`}
    </Pill>
  )
}

/**
 * Needs `showsProfit` from the caller, since a cell function is no component and cannot ask the
 * hook `useCostVisible` itself.
 */
const columns = (shop: ShopController, showsProfit: boolean): Column<LedgerViewRow>[] => [
  { label: 'Date', width: 84, cell: (row) => <TwoLineText title={formatListDate(row.dateTime)} sub={timeOf(row)} /> },
  { label: 'Ledger Group', flex: 2, cell: ({ category }) => <Text size="small">{category.toUpperCase()}</Text> },
  {
    label: 'Description',
    flex: 3,
    // `rowProfit` is worked out only when costs may be seen.
    cell: (row) => (
      <Stack gap={4} align="start">
        <Text size="small">{row.description.toUpperCase()}</Text>
        {showsProfit && <ProfitBadge profit={rowProfit(shop, row)} />}
      </Stack>
    ),
  },
  { label: 'Mode', width: 112, cell: ({ mode }) => <Pill>{mode}</Pill> },
  { label: 'Status', width: 112, cell: ({ status }) => <LedgerStatusChip status={status} /> },
  {
    label: 'Amount',
    width: 124,
    align: 'right',
    // Takes the tone of the status, not of the sign: received and unreceived both have a plus but
    // differ in colour.
    cell: (row) => (
      <Text size="label" tone={statusTones[row.status]}>
        {signedAmount(row)}
      </Text>
    ),
  },
  { label: 'Balance', width: 118, align: 'right', cell: ({ balance }) => money(balance) },
  { label: 'Actions', width: 96, align: 'right', cell: (row) => <RowActions actions={ledgerRowActions(shop, row)} /> },
]

/**
 * The card for the same row. It never shows the profit badge, so unlike the columns it does not
 * depend on whether costs are visible.
 */
const RowCard = ({ shop, row }: { shop: ShopController; row: LedgerViewRow }) => (
  <RecordCard
    title={row.category}
    subtitle={`${formatListDate(row.dateTime)} ${timeOf(row)} • ${row.mode}`}
    trailing={<LedgerStatusChip status={row.status} />}
    figures={[
      { label: 'Amount', value: signedAmount(row) },
      { label: 'Balance', value: money(row.balance) },
      { label: 'Description', value: row.description },
    ]}
    actions={<RowActions actions={ledgerRowActions(shop, row)} />}
  />
)
