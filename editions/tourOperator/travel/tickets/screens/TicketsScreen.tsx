import { memo, useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../../access/agency.ts'
import { formatListDate, todayText } from '../../../access/dates.ts'
import { isAgencyFeatureOn } from '../../../access/features.ts'
import { dayPeriod, knownDayStart, openRowMenu, RowActions } from '../../../access/listParts.tsx'
import { useMdPasswordAction } from '../../../access/mdPassword.tsx'
import { isCostVisible, Profit, useCostVisible } from '../../../access/Profit.tsx'
import { mayOpenRoute, navigateTo, type Route } from '../../../access/routes.ts'
import { exportTourCsv } from '../../../papers/handOut.ts'
import { supplierName, suppliers } from '../../../parties/supplier.ts'
import { ticketPaid, ticketPending } from '../../payments/openDues.ts'
import { TicketFormPage } from '../form/TicketFormPage.tsx'
import {
  isRefunded,
  type Ticket,
  ticketCost,
  ticketDisplayNumber,
  ticketNetSale,
  ticketProfit,
  tickets,
} from '../ticket.ts'
import {
  isCreditDue,
  isReissued,
  isUnpaid,
  passengersText,
  ticketDate,
  ticketParty,
  ticketPurchase,
} from '../ticketFacts.ts'
import { TicketDetailScreen } from './TicketDetailScreen.tsx'
import { openTicket, ticketActions } from './ticketActions.ts'
import { cellLine, paymentCell, ticketRouteCell } from './ticketCells.tsx'

export function TicketsScreen({ sub, id }: Route) {
  if (sub === 'new') return <TicketFormPage partyId={id} />
  return id ? <StoredTicket sub={sub} id={id} /> : <TicketList />
}

function StoredTicket({ sub, id }: Pick<Route, 'sub' | 'id'>) {
  const ticket = useShop(({ docs }) => docs.get(tickets, id))
  const { loaded } = useDocs(tickets)
  if (!ticket)
    return (
      <Page
        title="Ticket Detail"
        actions={[{ label: 'Back to Tickets', icon: 'back', run: () => navigateTo('tickets') }]}
      >
        {loaded && <EmptyState icon="ticket" title="Ye ticket ab maujood nahi." />}
      </Page>
    )
  if (sub === 'edit') return <TicketFormPage edited={ticket} />
  return sub === 'reissue' ? <TicketFormPage reissued={ticket} /> : <TicketDetailScreen ticket={ticket} />
}

function TicketList() {
  const { shop, docs, can } = useAgency()
  const list = docs.of(tickets)
  const mdPassword = useMdPasswordAction()
  const [supplierId, setSupplierId] = useState('')
  const vendors = docs
    .of(suppliers)
    .rows.map(({ uid, name }) => ({ value: uid, label: name, keeps: (ticket: Ticket) => ticket.supplier_id === uid }))
  return (
    <ListPage<Ticket>
      title="Flight Tickets"
      subtitle={() => 'Sirf tickets — agents, payments aur reports apne apne page par'}
      rows={list.rows}
      loadingOlder={!list.loaded}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'PNR, ticket no, passenger, passport…',
        texts: (ticket) => [
          ticket.pnr_code,
          ticketDisplayNumber(ticket),
          ticket.passenger_name,
          ticket.passport_no,
          ticket.pax_names,
        ],
      }}
      filters={[
        statusTabs(shop),
        {
          label: 'Supplier',
          form: 'dropdown',
          choices: [{ value: '', label: 'All suppliers' }, ...vendors],
          onChange: setSupplierId,
        },
      ]}
      period={dayPeriod(ticketDate)}
      figures={(_, { range }) => <Figures supplierId={supplierId} {...range} />}
      actions={(found) => [
        { label: 'Excel', icon: 'excel', run: () => exportTickets(shop, found) },
        ...(mdPassword ? [mdPassword] : []),
      ]}
      add={
        can('tickets:c')
          ? { label: 'Issue New Ticket', icon: 'add', run: () => navigateTo('tickets', 'new') }
          : undefined
      }
      columns={columns(shop)}
      minWidth={860}
      dense
      rowHeight={68}
      cap={400}
      loadsMore
      card={(ticket) => ticketCard(shop, ticket)}
      onOpen={openTicket}
      onMore={(ticket) => openRowMenu(ticket.passenger_name, Object.values(ticketActions(shop, ticket)))}
      empty={{ icon: 'ticket', title: 'Koi ticket record nahi.' }}
    />
  )
}

function statusTabs(shop: ShopController): ListFilter<Ticket> {
  const tab = (label: string, keeps?: (ticket: Ticket) => boolean, feature?: string) =>
    !feature || isAgencyFeatureOn(shop, feature) ? [{ value: label, label, keeps }] : []
  const choices = [
    tab('All'),
    tab('Pending', (ticket) => isUnpaid(shop, ticket)),
    tab('Credit Due', (ticket) => isCreditDue(shop, ticket), 'tk_credit'),
    tab('Paid', (ticket) => !isRefunded(ticket) && !isUnpaid(shop, ticket)),
    tab('Refunded / Void', isRefunded),
    tab('Reissued', isReissued, 'tk_reissue'),
  ]
  return { label: 'Status', form: 'chips', counted: true, choices: choices.flat() }
}

const listed = { tk_multi: 'Multi-pax', tk_credit: 'Credit', tk_segs: 'Segments' }

/** They follow the supplier and the dates, but neither the tab nor the search. */
const Figures = memo(function Figures({ supplierId, start, end }: DateRange & { supplierId: string }) {
  const { shop, docs } = useAgency()
  const showsCost = useCostVisible()
  const isNarrow = useNarrowerThan(700)
  const all = docs.of(tickets).rows.filter((ticket) => {
    if (supplierId && ticket.supplier_id !== supplierId) return false
    if (start <= 0 && !Number.isFinite(end)) return true
    const at = knownDayStart(ticketDate(ticket))
    return at >= start && at <= end
  })
  const today = todayText()
  const active = all.filter((ticket) => !isRefunded(ticket))
  const credit = active.filter((ticket) => isCreditDue(shop, ticket))
  const due = credit.filter(({ due_date }) => due_date && due_date <= today)
  const total = (rows: readonly Ticket[], amountOf: typeof ticketPending) =>
    money(sumOf(rows, (ticket) => amountOf(shop, ticket)))
  const report = mayOpenRoute(shop, 'reports') && (
    <Button size="small" label="Daily Pending" onPress={() => navigateTo('reports', 'due')} />
  )
  return (
    <Stack gap={8}>
      <Grid>
        <StatTile
          form="badge"
          icon="ticket"
          label="Total Sale"
          value={total(all, ticketNetSale)}
          sub={`${active.length} tickets • ${sumOf(active, ({ pax_count }) => pax_count)} pax`}
        />
        <StatTile
          form="badge"
          icon="profit"
          tone="success"
          label="Total Profit"
          value={<Profit>{total(all, ticketProfit)}</Profit>}
          sub={showsCost ? 'net of refunds' : 'MD password se dekhein'}
        />
        <StatTile
          form="badge"
          icon="pending"
          tone="warning"
          label="Pending Collection"
          value={total(active, ticketPending)}
          sub={`${credit.length} credit tickets`}
        />
        <StatTile
          form="badge"
          icon="bell"
          tone="danger"
          label="Due Today / Overdue"
          value={due.length}
          sub={total(due, ticketPending)}
        />
      </Grid>
      {due.length > 0 && isAgencyFeatureOn(shop, 'tk_credit') && (
        <InfoBox tone="danger" icon="warning" action={report}>
          {due.length} credit ticket(s) aaj due / overdue — {total(due, ticketPending)} wasool karna hai
        </InfoBox>
      )}
      <Stack row justify="space-between">
        <Text size="heading">All Tickets</Text>
        {!isNarrow && (
          <Text size="caption">
            {dotted(...Object.entries(listed).map(([key, label]) => isAgencyFeatureOn(shop, key) && label))}
          </Text>
        )}
      </Stack>
    </Stack>
  )
})

function rowActions(shop: ShopController, ticket: Ticket) {
  const { receive, view, receipt, ...others } = ticketActions(shop, ticket)
  const more = Object.values(others)
  const menu = more.some(Boolean) && {
    label: 'More',
    icon: 'dots',
    run: () => openRowMenu(ticket.passenger_name, more),
  }
  return <RowActions actions={[receive, view, receipt, menu]} />
}

function passengerCell(shop: ShopController, ticket: Ticket) {
  const party = ticketParty(shop, ticket)
  const more = ticket.pax_count > 1 && `+${ticket.pax_count - 1} PAX`
  return (
    <Stack gap={0}>
      <Text size="name" oneLine>
        {ticket.passenger_name}
      </Text>
      {cellLine(dotted(ticket.passport_no.toUpperCase(), more, ticket.group_name))}
      {cellLine(party && `${party.party_type}: ${party.name}`)}
    </Stack>
  )
}

const columns = (shop: ShopController): Column<Ticket>[] => [
  {
    label: 'PNR / Ticket',
    flex: 3,
    sortBy: ticketDate,
    cell: (ticket) => (
      <Stack gap={0}>
        <Text size="name" oneLine>
          {ticket.pnr_code || '—'}
        </Text>
        {cellLine(dotted(ticketDisplayNumber(ticket), formatListDate(ticketDate(ticket))))}
        {cellLine(ticket.description)}
      </Stack>
    ),
  },
  {
    label: 'Passenger',
    flex: 4,
    cell: (ticket) => passengerCell(shop, ticket),
    sortBy: (ticket) => ticket.passenger_name,
  },
  { label: 'Route', width: 100, cell: ticketRouteCell },
  {
    label: 'Amounts',
    width: 130,
    sortBy: ({ sale_price }) => sale_price,
    cell: (ticket) => (
      <Stack gap={0}>
        {cellLine(isCostVisible(shop) && `Cost: ${money(ticketPurchase(ticket))}`)}
        {cellLine(`Sale: ${money(ticket.sale_price)}`, 'ink')}
        {cellLine(ticket.fare_on && 'Fare breakup', 'info')}
      </Stack>
    ),
  },
  { label: 'Payment', width: 140, cell: (ticket) => paymentCell(shop, ticket) },
  { label: 'Actions', width: 156, align: 'right', cell: (ticket) => rowActions(shop, ticket) },
]

const ticketCard = (shop: ShopController, ticket: Ticket) => (
  <RecordCard
    title={passengersText(ticket)}
    subtitle={dotted(formatListDate(ticketDate(ticket)), ticketDisplayNumber(ticket), ticket.passport_no)}
    trailing={ticketRouteCell(ticket)}
    figures={[
      isCostVisible(shop)
        ? { label: 'Cost / Sale', value: `${amountText(ticketPurchase(ticket))} / ${amountText(ticket.sale_price)}` }
        : { label: 'Sale', value: amountText(ticket.sale_price) },
      { label: 'Received / Pending', value: paymentCell(shop, ticket) },
    ]}
    actions={rowActions(shop, ticket)}
  />
)

function exportTickets(shop: ShopController, found: readonly Ticket[]): boolean {
  const showsCost = isCostVisible(shop)
  const cells: Record<string, false | ((ticket: Ticket) => string | number)> = {
    'Posting Date': (ticket) => ticket.posting_date,
    'Travel Date': (ticket) => ticket.travel_date,
    'Ticket No': (ticket) => ticket.ticket_no,
    PNR: (ticket) => ticket.pnr_code,
    Passenger: (ticket) => ticket.passenger_name,
    Passport: (ticket) => ticket.passport_no,
    From: (ticket) => ticket.source,
    To: (ticket) => ticket.destination,
    Type: (ticket) => ticket.trip_type,
    Airline: (ticket) => ticket.airline,
    Supplier: (ticket) => supplierName(shop, ticket.supplier_id),
    // after a refund, so that the columns add up to the tiles above the list
    Purchase: showsCost && ticketCost,
    Sale: (ticket) => ticketNetSale(shop, ticket),
    Profit: showsCost && ((ticket) => ticketProfit(shop, ticket)),
    Received: (ticket) => ticketPaid(shop, ticket),
    Pending: (ticket) => ticketPending(shop, ticket),
    Status: (ticket) => ticket.status,
    Description: (ticket) => ticket.description,
  }
  const shown = Object.entries(cells).flatMap(([header, cell]) => (cell ? [{ header, cell }] : []))
  return exportTourCsv(
    'tickets',
    shown.map(({ header }) => header),
    found.map((ticket) => shown.map(({ cell }) => cell(ticket))),
  )
}
