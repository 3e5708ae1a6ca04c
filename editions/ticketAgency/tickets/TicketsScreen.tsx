import { useMemo } from 'react'
import { allTime, formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { dateText, shortDate } from '#kit/formats/dateText.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../agency.ts'
import type { PayState } from '../ledger/AgencyLedger.ts'
import { entryMoment, roundedSum } from '../ledger/entries.ts'
import { openTicket, openTicketForm } from '../pages.tsx'
import { listActions } from '../papers/shareMenu.ts'
import { useListPeriod } from '../shell/AgencyTopBar.tsx'
import { Figures, MoreButton } from '../shell/pageParts.tsx'
import { signedText } from '../texts.ts'
import { type AirTicket, dueDate, netSale, passengerCount, routeCode, ticketProfit } from './ticket.ts'
import { showTicketActions } from './ticketActions.tsx'
import { ticketListDocument } from './ticketSheets.ts'
import { StatusBadge, ticketSearchTexts, ticketStatusBadge } from './ticketStatus.tsx'

export function TicketsScreen() {
  const agency = useAgency()
  const { shop, ledger, can, seesProfit } = agency
  const range = useListPeriod()
  const isPhone = useIsPhone()
  const inState = (value: PayState, label: string) => ({
    value,
    label,
    keeps: (ticket: AirTicket) => ledger.ticketPayState(ticket) === value,
  })
  const states = [
    { value: 'all', label: say('All', 'Sab') },
    inState('paid', 'Paid'),
    inState('partial', 'Partial'),
    inState('credit', 'Credit'),
    inState('overdue', 'Overdue'),
    inState('refund_due', 'Refund due'),
    { value: 'cancelled', label: 'Refund / Void / Reissue', keeps: ({ status }: AirTicket) => status !== 'issued' },
  ]
  const periods = present(
    {
      value: 'month',
      label: say('This Month', 'Is Mahine'),
      range: () => ({ ...allTime, start: periodRange('month').start }),
    },
    { value: 'all', label: say('All', 'Sab'), range: () => allTime },
    !isPhone && { value: 'range', label: say('Date range (above)', 'Date range (upar)'), range: () => range },
  )
  const { tickets } = ledger.records
  return (
    <ListPage
      title="Tickets"
      subtitle={() =>
        say('All tickets — filter, search', 'Tamam tickets — filter, search') +
        (seesProfit ? say(', with profit', ', profit ke sath') : '')
      }
      rows={ledger.loaded ? tickets.rows : undefined}
      version={useMemo(() => [ledger, range], [ledger, range])}
      rowKey={({ uid }) => uid}
      cap={300}
      search={{ hint: 'PNR, passenger, party...', texts: (ticket) => ticketSearchTexts(ledger, ticket) }}
      period={{ dateOf: ({ date }) => date, choices: periods, chipsOnly: true }}
      filters={[{ label: 'Status', choices: states }]}
      figures={(found) => <TicketFigures found={found} {...agency} />}
      actions={(found) =>
        can('reports') ? listActions(shop, () => ticketListDocument(shop, found), { excel: true }) : []
      }
      add={
        can('tickets')
          ? { label: say('New Ticket', 'Naya Ticket'), icon: 'add', run: () => openTicketForm(shop) }
          : undefined
      }
      columns={ticketColumns(agency)}
      rowHeight={54}
      card={(ticket) => <TicketTile ticket={ticket} {...agency} />}
      onOpen={({ uid }) => openTicket(uid)}
      onMore={(ticket) => showTicketActions(shop, ticket)}
      empty={{
        icon: 'ticket',
        title: say('No tickets in this filter', 'Is filter mein koi ticket nahi'),
        notFound: say('No tickets in this filter', 'Is filter mein koi ticket nahi'),
      }}
    />
  )
}

type Agency = ReturnType<typeof useAgency>

function TicketFigures({ found, ledger, seesProfit }: Agency & { found: readonly AirTicket[] }) {
  const profit = roundedSum(found, ticketProfit)
  return (
    <Figures
      tiles={[
        {
          icon: 'ticket',
          label: 'Total Tickets',
          value: amountText(found.length),
          sub: `${amountText(roundedSum(found, passengerCount))} passengers`,
        },
        seesProfit && {
          icon: 'profit',
          tone: 'success',
          label: 'Total Profit',
          value: signedText(profit),
          valueTone: signTone(profit),
          sub: say('profit for this filter', 'is filter ka munafa'),
        },
        {
          icon: 'sale',
          tone: 'info',
          label: 'Total Sale',
          value: <Money amount={roundedSum(found, netSale)} />,
          sub: say('total sale', 'kul sale'),
        },
        {
          icon: 'pending',
          tone: 'warning',
          label: 'Pending',
          value: <Money amount={roundedSum(found, (ticket) => ledger.ticketOutstanding(ticket))} />,
          sub: say('amount due', 'baqi paisa'),
        },
      ]}
    />
  )
}

const ticketColumns = ({ shop, ledger, seesProfit }: Agency) =>
  present<Column<AirTicket>>(
    {
      label: 'Date',
      width: 108,
      cell: (ticket) => <TwoLineText title={dateText(ticket.date)} sub={formatDate(entryMoment(ticket), 'hh:mm a')} />,
    },
    { label: 'PNR', flex: 1.8, cell: ({ pnr }) => <b>{pnr}</b> },
    { label: 'Passenger', flex: 4, cell: ({ pax }) => <PersonName name={pax} /> },
    {
      label: 'Route',
      flex: 2.2,
      cell: (ticket) => <TwoLineText title={routeCode(ticket)} sub={ticket.airline} wrapsSub />,
    },
    { label: 'Party', flex: 4, cell: ({ soldTo }) => <PersonName name={ledger.partyName(soldTo)} /> },
    {
      label: 'Sale',
      flex: 2.4,
      align: 'right',
      cell: (ticket) => (
        <b>
          <Money amount={netSale(ticket)} />
        </b>
      ),
    },
    seesProfit && {
      label: 'Profit',
      flex: 1.8,
      align: 'right',
      cell: (ticket) => <Text tone={signTone(ticketProfit(ticket))}>{amountText(ticketProfit(ticket))}</Text>,
    },
    {
      label: 'Pending',
      flex: 2,
      align: 'right',
      cell: (ticket) => {
        const outstanding = ledger.ticketOutstanding(ticket)
        return <Text tone={outstanding > 0 ? 'warning' : 'muted'}>{amountText(outstanding)}</Text>
      },
    },
    { label: 'Status', width: 108, cell: (ticket) => <StatusBadge state={ledger.ticketPayState(ticket)} /> },
    {
      label: 'Action',
      width: 66,
      align: 'right',
      cell: (ticket) => <MoreButton name={ticket.pnr} onPress={() => showTicketActions(shop, ticket)} />,
    },
  )

const PersonName = ({ name }: { name: string }) => (
  <Text size="small" twoLines>
    {name}
  </Text>
)

function TicketTile({ ticket, ledger, shop }: Agency & { ticket: AirTicket }) {
  const state = ledger.ticketPayState(ticket)
  const { label, tone } = ticketStatusBadge[state]
  const terms = ticket.payType === 'credit' ? 'Credit' : 'Full'
  const due = state === 'paid' ? terms : ledger.ticketOutstanding(ticket) > 0 && `Due ${shortDate(dueDate(ticket))}`
  return (
    <RecordCard
      leading={<Avatar name={ticket.pax} tone={tone} size={44} />}
      title={dotted(ticket.pax, ticket.pnr)}
      subtitle={dotted(
        routeCode(ticket),
        ticket.paxList.length > 1 && `${ticket.paxList.length} pax`,
        ledger.partyName(ticket.soldTo),
      )}
      trailing={<MoreButton name={ticket.pnr} onPress={() => showTicketActions(shop, ticket)} />}
      figures={[
        { label: 'Sale', value: <Money amount={netSale(ticket)} /> },
        {
          label: 'Status',
          value: (
            <Text size="small" tone={tone}>
              {dotted(label, due)}
            </Text>
          ),
        },
      ]}
    />
  )
}
