/*
 * Shows ledger lines, air tickets and pilgrims as three read-only tables, each cut to its own
 * limit in mostRows. The ledger table works its rows out from the books, while the other two show
 * stored records directly. Until its records have loaded, a table is given undefined instead of an
 * empty list, which keeps loading apart from having no records. Totals exist for the ledger alone
 * and are taken before the cut.
 */
import { amountText } from '#core/formats/numberText.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { displayDate } from '../../access/dates.ts'
import { findAccount } from '../../posting/accounts.ts'
import { ledgerLines } from '../../posting/ledgerLine.ts'
import { groups } from '../../travel/groups/group.ts'
import { pilgrims } from '../../travel/pilgrims/pilgrim.ts'
import { type Ticket, tickets } from '../../travel/tickets/ticket.ts'
import { buildLedgerViewRows, type LedgerViewRow, rowDate, totalsByStatus } from '../cashBook/ledgerView.ts'

// The newest records of three kinds, as they are stored.

const mostRows = { ledger: 400, tickets: 300, pilgrims: 400 }

/**
 * Shared by the Status column and the narrow card, so both show the same pill for a row.
 */
const status = ({ status }: LedgerViewRow) =>
  status === 'Unreceived' ? <Pill tone="warning">Pending</Pill> : <Pill tone="success">Received</Pill>

/**
 * Disbursed is the one status that counts as money going out. An Unreceived row is still shown as
 * In, because its direction is known even though the money is pending.
 */
const direction = ({ status }: LedgerViewRow) =>
  status === 'Disbursed' ? (
    <Pill tone="danger" icon="money_out">
      Out
    </Pill>
  ) : (
    <Pill tone="success" icon="money_in">
      In
    </Pill>
  )

/**
 * Builds the whole ledger view once for both the totals and the visible rows, so the two pills
 * cover lines that the table no longer lists.
 */
export function LedgerRegistry() {
  const { shop } = useAgency()
  const isLoaded = useShop(({ docs }) => docs.loaded(ledgerLines))
  // The second argument turns from 'false' to 'true' when the ledger lines arrive, which marks the
  // earlier undefined result as outdated. While the result is undefined, the pills show an
  // ellipsis and the table gets no rows.
  const book = useFromBooks(() => {
    if (!isLoaded) return undefined
    const all = buildLedgerViewRows(shop)
    // The newest rows stand at the end of the view, so the tail is taken and turned round. With
    // 1000 rows, the table lists rows 1000 down to 601, while the totals still add up all 1000.
    // Reversing is harmless to the full list, since slice has made a copy.
    return { newest: all.slice(-mostRows.ledger).reverse(), totals: totalsByStatus(all) }
  }, String(isLoaded))
  // Turns the account code of a row into a name for the table and the card alike; a code that no
  // account has gives a dash.
  const offset = ({ account }: LedgerViewRow) => findAccount(shop, account)?.name ?? '—'
  const columns: Column<LedgerViewRow>[] = [
    { label: 'Date', width: 84, cell: (row) => displayDate(rowDate(row)) },
    { label: 'Description', flex: 2, cell: ({ description }) => description },
    { label: 'Category', cell: ({ category }) => category },
    { label: 'Flow', width: 66, cell: direction },
    { label: 'Amount', width: 100, align: 'right', cell: ({ amount }) => amountText(amount) },
    { label: 'Offset', width: 120, cell: offset },
    { label: 'Mode', width: 96, cell: ({ mode }) => mode },
    { label: 'Status', width: 84, cell: status },
  ]
  return (
    <SectionCard
      title="FINANCIAL LEDGER MASTER RECORDS"
      subtitle="Showing all transaction data recorded in the Financial Ledger so far, fully synchronized with Chart of Accounts."
    >
      <Stack>
        <Stack row wrap gap={8}>
          <Pill large tone="success">
            Total Inflows (Cr): {book ? money(book.totals.Received) : '…'}
          </Pill>
          <Pill large tone="danger">
            Total Outflows (Dr): {book ? money(book.totals.Disbursed) : '…'}
          </Pill>
        </Stack>
        <DataTable
          label="Ledger"
          minWidth={1000}
          columns={columns}
          rows={book?.newest}
          rowKey={({ id }) => id}
          empty="Abhi koi ledger record nahi."
          card={(row) => (
            <RecordCard
              title={`${displayDate(rowDate(row))} • ${row.category}`}
              subtitle={row.description}
              trailing={direction(row)}
              figures={[
                { label: 'Amount', value: money(row.amount) },
                { label: 'Offset', value: offset(row) },
                { label: 'Status', value: status(row) },
              ]}
            />
          )}
        />
      </Stack>
    </SectionCard>
  )
}

/**
 * These cells need nothing but the ticket itself, so the columns can be built once outside the
 * component.
 */
const ticketColumns: Column<Ticket>[] = [
  { label: 'Ticket No', cell: ({ ticket_no }) => ticket_no },
  { label: 'Passenger', flex: 2, cell: ({ passenger_name }) => passenger_name },
  { label: 'PNR', width: 90, cell: ({ pnr_code }) => pnr_code },
  { label: 'Sector', cell: ({ sector }) => sector },
  { label: 'Travel Date', width: 100, cell: ({ travel_date }) => displayDate(travel_date) },
  { label: 'Airline', cell: ({ airline }) => airline },
  { label: 'Sale Price', width: 110, align: 'right', cell: ({ sale_price }) => amountText(sale_price) },
]

export function TicketRegistry() {
  const { rows, loaded } = useDocs(tickets)
  // Cut from the front, unlike the ledger, whose newest rows are at the end. With 500 tickets, the
  // first 300 are shown.
  const shown = loaded ? rows.slice(0, mostRows.tickets) : undefined
  return (
    <DataTable
      label="Air tickets"
      surface
      minWidth={900}
      columns={ticketColumns}
      rows={shown}
      rowKey={({ uid }) => uid}
      empty="Koi air ticket record nahi."
    />
  )
}

/**
 * Reads pilgrims and groups from the same docs, since a pilgrim stores the id of a group and not
 * its name.
 */
export function PilgrimRegistry() {
  const { docs } = useAgency()
  const { rows, loaded } = docs.of(pilgrims)
  // Built inside the component because the Group column looks names up in docs. The number in the
  // first column is the position in the list starting from 1, not something stored, so it shifts
  // when the rows do. A pilgrim whose group is not found, or whose status is empty, shows a dash.
  const columns: Column<(typeof rows)[number]>[] = [
    { label: '#', width: 44, cell: (_, index) => index + 1 },
    { label: 'Name', flex: 2, cell: ({ name }) => name },
    { label: 'Passport', cell: ({ passport_no }) => passport_no },
    { label: 'Group', flex: 2, cell: ({ group_id }) => docs.get(groups, group_id)?.name ?? '—' },
    { label: 'Phone', cell: ({ phone }) => phone },
    { label: 'Status', cell: ({ status }) => status || '—' },
  ]
  // The cut affects just what is displayed; rows itself keeps the full list.
  const shown = loaded ? rows.slice(0, mostRows.pilgrims) : undefined
  return (
    <DataTable
      label="Pilgrims"
      surface
      minWidth={860}
      columns={columns}
      rows={shown}
      rowKey={({ uid }) => uid}
      empty="Koi mutamer nahi."
    />
  )
}
