/*
 * Draws the cards of the dashboard: what is owed, cash flow, profit and loss, account balances,
 * pending tickets and the latest cash entries. Some get their figures from the dashboard, so that
 * they match its chosen period; the others read the ledger themselves and show the present state
 * whatever the period. Work that walks through the books for charts, balances and latest entries
 * is memoised on the ledger object. Links to the full reports appear only where the menu supplies
 * a way to open them.
 */
import { useMemo } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { RowsCard, TableCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { BarChart } from '#kit/charts/BarChart.tsx'
import { SplitBar } from '#kit/charts/SplitBar.tsx'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { MethodLogo } from '#kit/icons/MethodLogo.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { LinkToAll } from '#shell/desktop/LinkToAll.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { useAgency } from '../agency.ts'
import type { AgencyLedger } from '../ledger/AgencyLedger.ts'
import { roundedSum } from '../ledger/entries.ts'
import {
  type AgencyPeriodSummary,
  cashByMode,
  cashFlow,
  latestCashEntries,
  type PeriodRecords,
  recordsIn,
  summaryOf,
} from '../ledger/periodFigures.ts'
import { agencyEntries as entries } from '../menu.tsx'
import { openTicket } from '../pages.tsx'
import { signedText } from '../texts.ts'
import { type AirTicket, dueDate } from '../tickets/ticket.ts'
import { StatusBadge } from '../tickets/ticketStatus.tsx'

/**
 * Without an opener the result is undefined, and the card simply has no link.
 */
const link = (label: string, open: (() => void) | undefined) => open && <LinkToAll label={label} onPress={open} />

/**
 * `overdue` is a part of `total`, not an amount on top of it.
 */
interface OwedProps {
  title: string
  subtitle: string
  total: number
  overdue: number
  openReport: (() => void) | undefined
}

/**
 * Serves receivables and payables alike. The bar splits the total into what is overdue and the
 * rest: 100 with 30 overdue gives 70 and 30. Should the overdue part exceed the total, the rest
 * stays at 0, as a bar cannot have a negative length.
 */
export function OwedPanel({ title, subtitle, total, overdue, openReport }: OwedProps) {
  return (
    <SectionCard title={title} subtitle={subtitle} trailing={link('View Report', openReport)}>
      <KeyValueRow label={say('Total unpaid entries', 'Kul baqi entries')} value={<Money amount={total} />} />
      <SplitBar
        parts={[
          { label: say('Not yet due', 'Abhi due nahi'), amount: Math.max(0, total - overdue), tone: 'kind' },
          { label: 'Overdue', amount: overdue, tone: 'danger' },
        ]}
      />
    </SectionCard>
  )
}

/**
 * One bar group for each of the last six calendar months, the current one included, whatever
 * period the dashboard shows.
 */
function sixMonths(ledger: AgencyLedger) {
  const now = new Date()
  // `Date` carries a month below 0 into the year before: in February, index 1, going 5 back gives
  // -4, which is September of last year. It also takes -1, the first of next month, which the end
  // of the current month needs.
  const firstOf = (back: number) => new Date(now.getFullYear(), now.getMonth() - back, 1).getTime()
  // Counts down from 5 so that the oldest month stands on the left and the current one on the
  // right.
  return [5, 4, 3, 2, 1, 0].map((back) => {
    // The end is one millisecond before the next month begins, so the ranges neither overlap nor
    // leave a gap, whatever the length of the month.
    const records = recordsIn(ledger, { start: firstOf(back), end: firstOf(back - 1) - 1 })
    const { incoming, outgoing } = cashFlow(ledger, records)
    // The three values stand in the order of the names and tones in `CashFlowPanel`. A month with
    // a loss shows a profit bar of height 0 rather than a negative one.
    return {
      label: formatDate(firstOf(back), 'MMM'),
      values: [incoming, outgoing, Math.max(0, summaryOf(records).net)],
    }
  })
}

/**
 * The dashboard works out the summary once and hands it down, so that panels sharing it cannot
 * disagree.
 */
interface PeriodProps {
  summary: AgencyPeriodSummary
  /** its name: "This month" */
  period: string
}

/**
 * Joins two spans of time: the bars cover six months, while the tiles beside them cover the chosen
 * period.
 */
export function CashFlowPanel({ records, summary, period }: PeriodProps & { records: PeriodRecords }) {
  const { ledger, seesProfit } = useAgency()
  // `present` drops the last name for a user who may not see profit. The length of this list then
  // decides how many values each bar keeps and how many tiles fit in a row.
  const names = present('Incoming', 'Outgoing', seesProfit && 'Profit')
  // The memo holds all three values for each month; the cut to `names.length` happens on each
  // draw. For a user without the right it leaves two, so the profit never reaches the chart. It
  // must stay in step with `names`, or bars and legend would no longer match.
  const bars = useMemo(() => sixMonths(ledger), [ledger]).map((bar) => ({
    ...bar,
    values: bar.values.slice(0, names.length),
  }))
  // Made from the records of the chosen period, unlike the bars above.
  const { incoming, outgoing } = cashFlow(ledger, records)
  const profit = `${money(summary.profit)} (${summary.tickets} tickets)`
  // The profit text goes into the subtitle only under the same right that shows the profit bar and
  // tile; the other wording names no amount.
  const subtitle = seesProfit
    ? say(
        `${period} profit: ${profit} — monthly chart, total for ${period}`,
        `${period} ka profit: ${profit} — chart mahine-wise, total ${period} ka`,
      )
    : say('Monthly money in and out', 'Mahine-wise paisa aana aur jana')
  return (
    <SectionCard title="Cash Flow" subtitle={subtitle}>
      <Panes shares={[4, 1]} stackBelow={760} gap={16}>
        <BarChart
          bars={bars}
          names={names}
          tones={['success', 'danger', 'violet']}
          height={230}
          valueText={money}
          axis
        />
        <Grid columns={[names.length, 1]} gap={8}>
          <StatTile label="INCOMING" value={<Money amount={incoming} />} valueTone="success" />
          <StatTile label="OUTGOING" value={<Money amount={outgoing} />} valueTone="danger" />
          {seesProfit && <StatTile label="PROFIT (NET)" value={<Money amount={summary.net} />} valueTone="violet" />}
        </Grid>
      </Panes>
    </SectionCard>
  )
}

/**
 * Lists the steps from sale to net profit. The signs are only written in front of the amounts;
 * nothing is added up here, as the results come ready from the summary. The panel does not check
 * who may see profit: the dashboard leaves it out for those who may not.
 */
export function ProfitLossPanel({ summary, period }: PeriodProps) {
  // Governs both refund rows, so they appear or vanish together. It asks for the number of
  // refunds, not their amount, so a refund of 0 still shows.
  const hasRefunds = summary.refunds > 0
  return (
    <SectionCard
      title="Profit & Loss"
      subtitle={`${period} (${summary.tickets} tickets)`}
      trailing={link('Profit', useMenu().opener(entries.profit))}
    >
      <div>
        <KeyValueRow label="Ticket sale" value={<Money amount={summary.sales} />} />
        {hasRefunds && (
          <KeyValueRow
            label={`Refunds (${summary.refunds})`}
            tone="danger"
            value={<Money sign="−" amount={summary.customerRefunds} />}
          />
        )}
        <KeyValueRow label="Air bill (cost)" value={<Money sign="−" amount={summary.cost} />} />
        {hasRefunds && (
          <KeyValueRow
            label="Supplier refunds"
            tone="success"
            value={<Money sign="+" amount={summary.supplierRefunds} />}
          />
        )}
        <KeyValueRow
          label="Ticket profit"
          tone={signTone(summary.ticketProfit)}
          value={<Money amount={summary.ticketProfit} />}
        />
        <KeyValueRow
          label={say('Items profit', 'Saman profit')}
          tone="success"
          value={<Money sign="+" amount={summary.itemProfit} />}
        />
        <KeyValueRow
          label={say('Expenses', 'Kharchay (expenses)')}
          tone="danger"
          value={<Money sign="−" amount={summary.expenses} />}
        />
        <KeyValueRow label="Net profit" total tone={signTone(summary.net)} value={<Money amount={summary.net} />} />
      </div>
    </SectionCard>
  )
}

export function AccountBalancesPanel() {
  const { ledger } = useAgency()
  // Spread into an array because it is gone through twice, for the total and for the rows. Each
  // item is a pair of payment mode and amount.
  const balances = useMemo(() => [...cashByMode(ledger)], [ledger])
  // Balances below 0 are included and lower the total: 500 in cash and -200 in the bank make 300.
  const total = roundedSum(balances, ([, amount]) => amount)
  return (
    <SectionCard
      title="Account Balances"
      subtitle={say('Current balance in cash, bank and wallets', 'Cash, bank aur wallets mein abhi kitna hai')}
    >
      <div>
        {balances.map(([mode, amount]) => (
          <KeyValueRow
            key={mode}
            label={
              <Stack row align="center">
                <MethodLogo method={mode} size={30} />
                {mode}
              </Stack>
            }
            tone={amount < 0 ? 'danger' : undefined}
            value={<Money amount={amount} />}
          />
        ))}
        <KeyValueRow label="Total" total tone={signTone(total)} value={<Money amount={total} />} />
      </div>
    </SectionCard>
  )
}

/**
 * The subtitle speaks of all pending tickets, while the list shows the first eight in the ledger's
 * order; the link leads to the rest.
 */
export function PendingPaymentsPanel() {
  const { ledger } = useAgency()
  const pending = ledger.pendingTickets()
  const due = `${pending.length} tickets • ${money(roundedSum(pending, (ticket) => ledger.ticketOutstanding(ticket)))}`
  // `badge` and `amount` are shared by the phone rows and the table, so a ticket shows the same
  // state and the same outstanding amount in both.
  const badge = (ticket: AirTicket) => <StatusBadge state={ledger.ticketPayState(ticket)} />
  const amount = (ticket: AirTicket) => (
    <Text size="name" tone="warning">
      <Money amount={ledger.ticketOutstanding(ticket)} />
    </Text>
  )
  // What both layouts have in common, spread into whichever is drawn. The menu hook is called
  // here, ahead of the branch on screen width, so it runs on each draw in either case.
  const card = {
    title: 'Pending Payments',
    subtitle: say(`${due} due (newest first)`, `${due} baqi (naye upar)`),
    all: { label: 'Daily Sheet', open: useMenu().opener(entries.pending) },
    empty: say('No pending payments', 'Koi pending payment nahi'),
    rows: pending.slice(0, 8),
    // Hands on only the id, so the ticket is looked up when it is opened and not taken from this
    // list.
    onOpen: ({ uid }: AirTicket) => openTicket(uid),
  }
  // A phone has no room for six columns: code and passenger, party and due date, amount and state
  // are stacked in one row instead.
  if (useIsPhone())
    return (
      <RowsCard
        {...card}
        row={(ticket) => (
          <>
            <TwoLineText
              title={dotted(ticket.pnr, ticket.pax)}
              sub={`${ledger.partyName(ticket.soldTo)} • due ${dateText(dueDate(ticket))}`}
            />
            <Text align="right">
              {amount(ticket)}
              {badge(ticket)}
            </Text>
          </>
        )}
      />
    )
  return (
    <TableCard
      {...card}
      columns={[
        { label: 'PNR', flex: 2, cell: ({ pnr }) => <b>{pnr}</b> },
        { label: 'Passenger', flex: 3, cell: ({ pax }) => pax },
        { label: 'Party', flex: 3, cell: ({ soldTo }) => ledger.partyName(soldTo) },
        { label: 'Due', flex: 2, cell: (ticket) => dateText(dueDate(ticket)) },
        { label: 'Status', flex: 2, cell: badge },
        { label: 'Pending', flex: 2, align: 'right', cell: amount },
      ]}
    />
  )
}

/**
 * Ten entries across all accounts, regardless of the dashboard's period. The hooks stand inside
 * the properties but outside any condition, so they still run in a fixed order.
 */
export function OfficeLedgerPanel() {
  const { ledger } = useAgency()
  return (
    <RowsCard
      title="Office Ledger"
      subtitle={say('Recent money in / out (all accounts)', 'Taza paisa aana / jana (sab accounts)')}
      all={{ label: 'Payments', open: useMenu().opener(entries.payments) }}
      empty={say('No transactions yet', 'Abhi koi len-den nahi')}
      rows={useMemo(() => latestCashEntries(ledger, 10), [ledger])}
      row={({ amount, text, party, mode, at }) => {
        // The sign of the amount decides colour and arrow: below 0 money went out and the arrow
        // points up, otherwise it points down.
        const tone = signTone(amount)
        return (
          <>
            <IconBadge icon={amount < 0 ? 'arrow_up' : 'arrow_down'} tone={tone} size={34} round />
            <TwoLineText title={text} sub={dotted(party, mode, dateTimeText(at))} />
            <Text size="name" tone={tone}>
              {signedText(amount)}
            </Text>
          </>
        )
      }}
    />
  )
}
