/*
 * Builds four list panels for the dashboard: tickets with money pending, coming departures, recent
 * activity and currency stock. The pending tickets are handed in by the caller, while the other
 * panels read their rows from the shop themselves. Three of them cut the list to its first few
 * rows, and the vault shows every position it gets. Each has a link to the module behind it, and a
 * ticket or group row opens its own record.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { LinkToAll } from '#shell/desktop/LinkToAll.tsx'
import { useAgency } from '../../access/agency.ts'
import { displayDate, displayMoment } from '../../access/dates.ts'
import { navigateTo } from '../../access/routes.ts'
import { forexPositions } from '../../accounts/currency/currencyDeal.ts'
import { activities } from '../../posting/activity.ts'
import { classifyActivity } from '../../security/audit/classifyActivity.ts'
import { useActivityDetail } from '../../security/audit/useActivityDetail.ts'
import { groupBalance, groups } from '../../travel/groups/group.ts'
import { ticketPending } from '../../travel/payments/openDues.ts'
import { groupMembers } from '../../travel/pilgrims/pilgrim.ts'
import { dueDateLabel } from '../../travel/tickets/openTickets.ts'
import type { Ticket } from '../../travel/tickets/ticket.ts'
import { ticketRouteText } from '../../travel/tickets/ticketFacts.ts'

const shownRows = 6
/**
 * Takes the place of the empty text while a list is still being read, so that nobody is told too
 * early that there is nothing.
 */
const loading = 'Load ho raha hai…'

/**
 * The colour follows isDue, not a plain comparison with zero, so it agrees with the other places
 * that ask whether money is owed.
 */
const Pending = ({ amount }: { amount: number }) => (
  <Text size="heading" tone={isDue(amount) ? 'danger' : 'success'}>
    <Money amount={amount} />
  </Text>
)

/** Those that are due first stand on top, and tickets without a due date last. */
const byDueDate = (a: Ticket, b: Ticket) =>
  Number(!a.due_date) - Number(!b.due_date) || Number(a.due_date > b.due_date) - Number(a.due_date < b.due_date)

/**
 * `pending` may be undefined while the tickets are not there yet. byDueDate compares dates as
 * text: `2025-03-10` stands before `2025-03-15`, and a ticket with an empty date gets 1 - 0 = 1
 * against either of them and goes below.
 */
export function PendingTicketsPanel({ pending, today }: { pending?: readonly Ticket[]; today: string }) {
  const { shop } = useAgency()
  const isNarrow = useNarrowerThan(700)
  const due = (ticket: Ticket) => {
    const { text, tone } = dueDateLabel(ticket.due_date, today)
    return (
      <Text size="label" tone={tone}>
        {text}
      </Text>
    )
  }
  // Used by both the table column and the narrow card, so that the two forms show the same amount.
  const owed = (ticket: Ticket) => <Pending amount={ticketPending(shop, ticket)} />
  const columns: Column<Ticket>[] = [
    {
      label: 'Passenger',
      cell: (ticket) => (
        <TwoLineText
          wrapsSub
          title={ticket.passenger_name}
          sub={dotted(ticket.pnr_code, ticketRouteText(ticket, '→'))}
        />
      ),
    },
    { label: 'Due', width: 110, cell: due },
    { label: 'Sale', width: 125, align: 'right', cell: (ticket) => <Money amount={ticket.sale_price} /> },
    { label: 'Pending', width: 135, align: 'right', cell: owed },
  ]
  // The narrow form of a row: it holds what the columns show, with the due date moved into the
  // subtitle and without its colour.
  const card = (ticket: Ticket) => (
    <RecordCard
      title={ticket.passenger_name}
      subtitle={dotted(ticket.pnr_code, dueDateLabel(ticket.due_date, today).text, ticketRouteText(ticket, '→'))}
      figures={[
        { label: 'Sale', value: <Money amount={ticket.sale_price} /> },
        { label: 'Pending', value: owed(ticket) },
      ]}
    />
  )
  // False while `pending` is undefined, so the table is drawn without rows instead of the message
  // that nothing is owed.
  const isEmpty = pending?.length === 0
  // toSorted makes a copy, because `pending` is the caller's read-only list. Sorting comes before
  // the cut, so the six rows kept are the ones due first. The card goes flush for the wide table
  // alone; the message and the narrow cards keep the padding.
  return (
    <SectionCard
      title="Pending Tickets"
      subtitle="jin ki wasooli baqi hai"
      trailing={<LinkToAll label="Sab dekhein" onPress={() => navigateTo('tickets')} />}
      flush={!isEmpty && !isNarrow}
    >
      {isEmpty ? (
        <Text tone="muted">Kisi ticket ki wasooli baqi nahi.</Text>
      ) : (
        <DataTable
          label="Pending Tickets"
          columns={columns}
          rows={pending?.toSorted(byDueDate).slice(0, shownRows)}
          rowKey={({ uid }) => uid}
          rowHeight={52}
          card={isNarrow ? card : undefined}
          onOpen={({ uid }) => navigateTo('tickets', 'view', uid)}
        />
      )}
    </SectionCard>
  )
}

export function DeparturesPanel({ today }: { today: string }) {
  const { shop } = useAgency()
  const { rows, loaded } = useDocs(groups)
  // Dates are compared as text, so a group that leaves today still counts and one with an empty
  // date does not. sort works in place, but on the new array that filter has made, so the shop's
  // own rows keep their order.
  const coming = rows
    .filter(({ departure_date }) => departure_date >= today)
    .sort((a, b) => a.departure_date.localeCompare(b.departure_date))
  // The list is cut to six before rows are drawn, so members and balances are worked out for the
  // shown groups alone. A balance below zero is shown as 0.
  return (
    <RowsCard
      title="Upcoming Departures"
      subtitle="jo groups rawana hone wale hain"
      all={{ open: () => navigateTo('groups') }}
      empty={loaded ? 'Koi group rawana hone wala nahi. "Quick Add" se naya group banayein.' : loading}
      rows={coming.slice(0, shownRows)}
      onOpen={({ uid }) => navigateTo('groups', 'view', uid)}
      row={(group) => (
        <>
          <TwoLineText
            title={group.name}
            sub={dotted(displayDate(group.departure_date), group.leader, `${groupMembers(shop, group.uid).length} pax`)}
          />
          <div>
            <Text size="label" align="end">
              Pending
            </Text>
            <Pending amount={Math.max(0, groupBalance(shop, group))} />
          </div>
        </>
      )}
    />
  )
}

export function ActivityPanel() {
  const { rows, loaded } = useDocs(activities)
  const detailOf = useActivityDetail()
  // The log is newest first, so the first five rows are the latest. Cutting before detailOf spares
  // that work for the rest of the log. An entry with an empty detail shows its action as the title
  // instead.
  return (
    <RowsCard
      title="Recent Activity"
      all={{ open: () => navigateTo('activity') }}
      empty={loaded ? 'Koi activity nahi.' : loading}
      rows={rows.slice(0, 5).map((entry) => ({ ...entry, detail: detailOf(entry) }))}
      row={({ action, detail, user, dt }) => (
        <TwoLineText title={detail || action} sub={dotted(classifyActivity(action).label, user, displayMoment(dt))} />
      )}
    />
  )
}

export function VaultPanel() {
  const { shop } = useAgency()
  // Stock is counted in the row's own currency, so it is printed as a plain number beside that
  // currency's name.
  return (
    <RowsCard
      title="Currency Vault"
      all={{ label: 'Deals', open: () => navigateTo('currency') }}
      empty="Vault khaali hai."
      rows={forexPositions(shop)}
      row={({ currency, stock }) => (
        <>
          <TwoLineText title={currency} />
          <Text size="heading">{amountText(stock)}</Text>
        </>
      )}
    />
  )
}
