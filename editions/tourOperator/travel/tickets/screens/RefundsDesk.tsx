/*
 * Draws the desk for refunds and reissues: summary tiles, a finder for tickets that can still be
 * refunded or reissued, and a register of those already handled. The desk filters the ticket rows
 * once and shares the two lists between the tiles, the tab labels and the register. The finder
 * reads the books by itself and keeps its own search text. What can be done with a ticket is
 * decided by ticketActions in both places, and the components here just choose which of those
 * actions to show.
 */
import { useDeferredValue, useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency, useFromBooks } from '../../../access/agency.ts'
import { formatListDate } from '../../../access/dates.ts'
import { openRowMenu, type RowAction, RowActions } from '../../../access/listParts.tsx'
import { useFeature } from '../../../access/useFeatures.ts'
import { ticketPaid, ticketRefundDue } from '../../payments/openDues.ts'
import { creditNoteNumber, isRefunded, type Ticket, ticketDisplayNumber, tickets } from '../ticket.ts'
import { isReissued, passengersText, ticketParty, ticketRouteText } from '../ticketFacts.ts'
import { openTicket, ticketActions } from './ticketActions.ts'
import { ActionButtons, TicketStatus } from './ticketCells.tsx'

export function RefundsDesk() {
  const { shop, docs } = useAgency()
  const { rows, loaded } = docs.of(tickets)
  // Both lists come from the same rows, so the counts on the tiles and on the tabs agree.
  const [refunded, reissued] = [rows.filter(isRefunded), rows.filter(isReissued)]
  const [tab, setTab] = useState('refunded')
  const tabs = [{ value: 'refunded', label: `Refunded / Void (${refunded.length})` }]
  // The hook stands in the condition itself and so runs at every render, as React requires.
  // Without the feature the tab is missing, while the tile with the count remains.
  if (useFeature('tk_reissue')) tabs.push({ value: 'reissued', label: `Reissued (${reissued.length})` })
  // Until the tickets are loaded the tiles show an ellipsis, since a 0 would read as a real
  // result.
  const figure = (value: string | number) => (loaded ? value : '…')
  return (
    <Page
      title="Refund / Reissue"
      subtitle="Refund, void, cancel aur reissue — credit note aur supplier refund ke saath"
    >
      <Stack>
        <Grid>
          <StatTile
            form="badge"
            icon="return"
            tone="danger"
            label="Refunded / Void"
            value={figure(refunded.length)}
            sub="tickets"
          />
          <StatTile
            form="badge"
            icon="invoice"
            tone="info"
            label="Credit Notes"
            value={figure(money(sumOf(refunded, ({ rf_cust = 0 }) => rf_cust)))}
            sub={`${figure(refunded.filter(({ cn_no }) => cn_no > 0).length)} notes`}
          />
          <StatTile
            form="badge"
            icon="money_out"
            tone="warning"
            label="Refund Due (customer)"
            value={figure(money(sumOf(refunded, (ticket) => ticketRefundDue(shop, ticket))))}
            sub="abhi wapas dena hai"
          />
          <StatTile
            form="badge"
            icon="refresh"
            tone="violet"
            label="Reissued"
            value={figure(reissued.length)}
            sub="tickets"
          />
        </Grid>
        <Finder />
        <SectionCard title="Recent Refund / Reissue">
          <Stack>
            <Tabs label="Register" choices={tabs} value={tab} onChange={setTab} />
            <Register
              shop={shop}
              rows={loaded ? (tab === 'refunded' ? refunded : reissued) : undefined}
              ofRefunds={tab === 'refunded'}
            />
          </Stack>
        </SectionCard>
      </Stack>
    </Page>
  )
}

/**
 * A ticket without a party is shown as a walk-in.
 */
const partyAndRoute = (shop: ShopController, ticket: Ticket) =>
  dotted(ticketParty(shop, ticket)?.name ?? 'Walk-in', ticketRouteText(ticket, '→'))

/**
 * Bounds both the search and the list, because the finder draws every ticket that was found.
 */
const mostFound = 12

/**
 * Gives the first matches in the order of the rows, without refunded tickets. An empty text gives
 * an empty list instead of everything.
 */
function findLiveTickets(shop: ShopController, text: string): Ticket[] {
  const matches = matchesSearch(text)
  const found: Ticket[] = []
  for (const ticket of text ? shop.docs.of(tickets).rows : []) {
    const texts = [ticket.pnr_code, ticketDisplayNumber(ticket), ticket.passenger_name, ticketParty(shop, ticket)?.name]
    // The order of the conditions matters: push runs for a ticket that passed the two before it,
    // and gives the new length, so the loop ends with the twelfth match.
    if (!isRefunded(ticket) && matches(...texts) && found.push(ticket) === mostFound) break
  }
  return found
}

function Finder() {
  const { shop } = useAgency()
  const [typed, setTyped] = useState('')
  // The field shows what is typed at once, while the search follows with the deferred text, so a
  // long list of tickets does not hold up typing. Trimming comes first, so spaces alone count as
  // no search.
  const text = useDeferredValue(typed.trim())
  const found = useFromBooks((shop) => findLiveTickets(shop, text), text)
  return (
    <SectionCard title="Ticket dhoondein">
      <Stack>
        <SearchField
          label="Ticket dhoondein"
          hint="PNR, ticket no, passenger ya agent likhein…"
          autoFocus
          value={typed}
          onChange={setTyped}
        />
        {found.length === 0 && (
          <Text tone="muted">
            {text
              ? 'Koi active ticket nahi mila.'
              : 'Jis ticket ko refund, void, cancel ya reissue karna hai us ka PNR / naam likhein.'}
          </Text>
        )}
        {found.map((ticket) => {
          // Taken anew for each ticket at each render, so the buttons follow the ticket's present
          // state.
          const { refund, reissue } = ticketActions(shop, ticket)
          const amounts = [`Sale ${amountText(ticket.sale_price)}`, `Recv ${amountText(ticketPaid(shop, ticket))}`]
          return (
            <Stack key={ticket.uid} row wrap align="center" justify="space-between">
              <TwoLineText
                wrapsSub
                title={dotted(ticket.pnr_code || '—', passengersText(ticket))}
                sub={dotted(partyAndRoute(shop, ticket), ...amounts)}
              />
              <ActionButtons actions={[refund, reissue]} />
            </Stack>
          )
        })}
      </Stack>
    </SectionCard>
  )
}

interface RegisterProps {
  shop: ShopController
  /**
   * Undefined while the tickets are loading, which differs from an empty list, for which the
   * "nothing yet" text is meant.
   */
  rows: readonly Ticket[] | undefined
  /** else of reissues */
  ofRefunds: boolean
}

/**
 * One table serves both tabs, and ofRefunds changes its labels, numbers and dates. Wide rows and
 * cards are built from the same helpers, so they show the same figures and actions.
 */
function Register({ shop, rows, ofRefunds }: RegisterProps) {
  function actionsOf(ticket: Ticket): RowAction[] {
    const { creditNote, payRefund, view } = ticketActions(shop, ticket)
    // Where there is no view action the missing value is passed on as it is. Otherwise a copy gets
    // the new label and the shared action stays unchanged.
    return [creditNote, payRefund, view && { ...view, label: 'Open ticket' }]
  }
  // One column with two meanings: an amount in a warning tone while a refund is due, else a date.
  // For refunds that is the day of the status, or the posting date if there is none; reissues show
  // the posting date.
  function dueOrDate(ticket: Ticket) {
    const due = ticketRefundDue(shop, ticket)
    return isDue(due) ? (
      <Text size="name" tone="warning">
        {amountText(due)}
      </Text>
    ) : (
      formatListDate((ofRefunds && ticket.status_at) || ticket.posting_date)
    )
  }
  // Kept apart from the other columns because the cards list these two as their figures.
  const figures: Column<Ticket>[] = [
    {
      label: ofRefunds ? 'Credit Note' : 'Sale',
      width: 96,
      align: 'right',
      // A refunded ticket without a stored customer refund counts as 0, as in the sum on the tile.
      cell: (ticket) => amountText(ofRefunds ? (ticket.rf_cust ?? 0) : ticket.sale_price),
    },
    { label: ofRefunds ? 'Due / Date' : 'Date', width: 100, align: 'right', cell: dueOrDate },
  ]
  const columns: Column<Ticket>[] = [
    {
      label: ofRefunds ? 'No' : 'PNR',
      width: 84,
      // The dash covers both tabs: a cn_no of 0 makes the first branch false, and an empty PNR is
      // falsy as well.
      cell: (ticket) => (ofRefunds ? ticket.cn_no > 0 && creditNoteNumber(ticket) : ticket.pnr_code) || '—',
    },
    {
      label: 'Passenger',
      cell: (ticket) => <TwoLineText wrapsSub title={ticket.passenger_name} sub={partyAndRoute(shop, ticket)} />,
    },
    { label: 'Status', width: 100, cell: (ticket) => <TicketStatus ticket={ticket} /> },
    ...figures,
    { label: 'Actions', width: 120, align: 'right', cell: (ticket) => <RowActions actions={actionsOf(ticket)} /> },
  ]
  return (
    <DataTable<Ticket>
      label="Recent Refund / Reissue"
      columns={columns}
      rows={rows}
      rowKey={({ uid }) => uid}
      rowHeight={60}
      minWidth={680}
      onOpen={openTicket}
      onMore={(ticket) => openRowMenu(ticket.passenger_name, actionsOf(ticket))}
      empty={ofRefunds ? 'Abhi koi refund / void nahi.' : 'Abhi koi reissue nahi.'}
      card={(ticket, at) => (
        <RecordCard
          title={ticket.passenger_name}
          subtitle={partyAndRoute(shop, ticket)}
          trailing={<TicketStatus ticket={ticket} />}
          figures={figures.map(({ label, cell }) => ({ label, value: cell(ticket, at) }))}
          actions={<RowActions actions={actionsOf(ticket)} />}
        />
      )}
    />
  )
}
