/*
 * Offers staff one page of tiles for adding records and taking payments, with the user's own
 * entries of the day below. A tile either opens a dialog on the spot or leads to its module's
 * form, and that choice also decides which right it needs. The list of entries reads the activity
 * log, so it shows a save from a dialog once the log has its entry.
 */
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { romanUrduTexts } from '#editions/shared/staff/staff.ts'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { LinkTile } from '#kit/menus/LinkTile.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { useAgency } from '../../access/agency.ts'
import { modules } from '../../access/modules.ts'
import { isModuleOn, type Module, mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { type ActivityEntry, activities } from '../../posting/activity.ts'
import { classifyActivity } from '../../security/audit/classifyActivity.ts'
import { useActivityDetail } from '../../security/audit/useActivityDetail.ts'
import {
  showQuickPaySupplierDialog,
  showReceiveClientPaymentDialog,
  showReceiveGroupPaymentDialog,
  showReceiveTicketPaymentDialog,
} from '../../travel/payments/receiveDialogs.tsx'
import {
  showAddClientDialog,
  showAddExpenseDialog,
  showAddPilgrimDialog,
  showAddSupplierDialog,
  showCreateGroupDialog,
  showCurrencyDealDialog,
} from './addDialogs.tsx'

/** A tile without a dialog leads to its module's full form. */
type Tile = readonly [title: string, caption: string, Module, Tone, dialog?: (shop: ShopController) => unknown]

/**
 * Issue Ticket and New Hotel Voucher have no dialog, so they open the `new` page of their module
 * and need the right to that page.
 */
const addTiles: readonly Tile[] = [
  ['Add Pilgrim', 'Mutamer + passport', 'mutamers', 'green', showAddPilgrimDialog],
  ['Create Group', 'Tour group / batch', 'groups', 'teal', showCreateGroupDialog],
  ['Issue Ticket', 'Flight ticket (full form)', 'tickets', 'blue'],
  ['Currency Deal', 'SAR / USD / AED', 'currency', 'amber', showCurrencyDealDialog],
  ['Add Expense', 'Office kharcha', 'expenses', 'red', showAddExpenseDialog],
  ['Add Client', 'Agent / customer', 'clients', 'violet', showAddClientDialog],
  ['Add Supplier', 'Shirka / airline', 'suppliers', 'orange', showAddSupplierDialog],
  ['New Hotel Voucher', 'Voucher form kholein', 'vouchers', 'indigo'],
]

/**
 * The module named here decides the icon and whether the tile is offered; with a dialog it is not
 * opened.
 */
const receiveTiles: readonly Tile[] = [
  ['Group Payment', 'Tour group se wasooli', 'groups', 'success', showReceiveGroupPaymentDialog],
  ['Ticket Payment', 'Ticket ki wasooli', 'tickets', 'success', showReceiveTicketPaymentDialog],
  ['Client Payment', 'Agent / customer khata', 'payments', 'success', showReceiveClientPaymentDialog],
  ['Pay Supplier', 'Supplier ko adaigi', 'suppliers', 'warning', showQuickPaySupplierDialog],
]

/** The staff's one page for adding records and taking money. Its dialogs need the desk's own right only. */
export function QuickDashboard() {
  return (
    <Page
      title="Quick Actions"
      subtitle="Staff quick dashboard — yahin se Add ya Receive karein. Profit / cost yahan show nahi hota."
    >
      <Panes stackBelow={1000} gap={12}>
        <SectionCard title="Add — Quick Entry" icon="quick">
          <Tiles tiles={addTiles} />
        </SectionCard>
        <Stack>
          <SectionCard title="Receive — Quick Payment" icon="payments">
            <Tiles tiles={receiveTiles} />
          </SectionCard>
          <OwnEntries />
        </Stack>
      </Panes>
    </Page>
  )
}

function Tiles({ tiles }: { tiles: readonly Tile[] }) {
  const { shop, can } = useAgency()
  // The blanks skip title, caption and tone, so a change in the order of Tile has to be made here
  // and in the filter below. void drops what the dialog returns, as nothing here waits for it.
  const open = ([, , module, , dialog]: Tile) => (dialog ? void dialog(shop) : navigateTo(module, 'new'))
  // A dialog asks for the desk's right `quick:c` and a module that is switched on, not for the
  // user's right to that module. So a user with `quick:c` alone is offered Add Expense, but Issue
  // Ticket also needs the right to open the ticket form.
  const offered = tiles.filter(([, , module, , dialog]) =>
    dialog ? can('quick:c') && isModuleOn(shop, module) : mayOpenRoute(shop, module, 'new'),
  )
  // Each group of tiles decides this for itself, so one card may show tiles while the other shows
  // this message.
  if (offered.length === 0) return <Text tone="muted">{romanUrduTexts.noRight}</Text>
  return (
    <Grid columns={[1, 2]} gap={10}>
      {offered.map((tile) => {
        const [title, caption, module, tone] = tile
        return (
          <LinkTile key={title} icon={modules[module].icon} {...{ title, caption, tone }} onOpen={() => open(tile)} />
        )
      })}
    </Grid>
  )
}

/**
 * Characters 11 to 15 of the stored moment are hour and minute: `2025-03-15T09:10:00` gives
 * `09:10`.
 */
const entryColumns: Column<ActivityEntry>[] = [
  { label: 'Time', width: 70, cell: ({ created_at }) => created_at.slice(11, 16) },
  {
    label: 'Entry',
    cell: ({ action, detail }) => <TwoLineText title={classifyActivity(action).label} sub={detail} wrapsSub />,
  },
]

/** They stand in the log beside the entry of the save that they have called. */
const besideAnother = /^quick_(pilgrim|group|fx|expense)$/

function OwnEntries() {
  const { user } = useAgency()
  const detailOf = useActivityDetail()
  const today = dayKey(useToday().start)
  // The search for an older entry below relies on this order. It compares text: `2025-03-15T08:00`
  // is longer than `2025-03-15` and so not smaller, while anything from the 14th is.
  const { rows, loaded } = useDocs(activities)
  // The log is long and newest first, so only its beginning is looked at.
  const older = rows.findIndex(({ created_at }) => created_at < today)
  // findIndex gives -1 when the whole log is from today, and then nothing is cut off. If the first
  // older entry is at index 2, rows 0 and 1 remain. The limit of ten comes after the filters, so
  // that other users' entries do not use it up, and before detailOf, which then works on ten
  // entries at most.
  const own = rows
    .slice(0, older < 0 ? undefined : older)
    .filter((entry) => entry.user === user?.name && entry.created_at.startsWith(today))
    .filter(({ action }) => !besideAnother.test(action))
    .slice(0, 10)
    .map((entry) => ({ ...entry, detail: detailOf(entry) }))
  // Dots show that the log is still being read; the message about no entries waits until it is
  // loaded.
  return (
    <SectionCard title="Aaj ki aapki entries" icon="log" flush={own.length > 0}>
      {own.length > 0 ? (
        <DataTable label="Aaj ki aapki entries" columns={entryColumns} rows={own} rowKey={({ uid }) => uid} />
      ) : (
        <Text tone="muted">{loaded ? 'Abhi koi entry nahi.' : '…'}</Text>
      )}
    </SectionCard>
  )
}
