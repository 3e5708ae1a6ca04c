import { useMemo, useState } from 'react'
import { amountText, percentText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { tableOf } from '#kit/data/report.ts'
import { DateRangeBar } from '#kit/fields/DateRangeBar.tsx'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useDateRange } from '#shell/home/useDateRange.ts'
import { useToday } from '#shell/home/useToday.ts'
import { useAgency } from '../agency.ts'
import {
  type AgencyPeriodSummary,
  type Grouping,
  groupTickets,
  periodSummary,
  type TicketGroupRow,
} from '../ledger/periodFigures.ts'
import { agencyReceiptData } from '../papers/agencyReceipt.ts'
import { type AgencyDocument, listActions } from '../papers/shareMenu.ts'
import { Figures } from '../shell/pageParts.tsx'
import { toggleProfitForStaff } from '../staff/accountSections.tsx'
import { periodText, signedText } from '../texts.ts'
import { marginPct } from '../tickets/ticket.ts'
import { profitFigures } from './agencyReports.ts'

const headings: Record<Grouping, string> = {
  ticket: 'Ticket',
  day: 'Day',
  month: 'Month',
  airline: 'Airline',
  route: 'Route',
  agent: 'Agent',
  supplier: 'Supplier',
}
const groupingLabel = (grouping: Grouping) => (grouping === 'agent' ? 'Agent / Client' : `${headings[grouping]}-wise`)
const groupings = (Object.keys(headings) as Grouping[]).map((value) => ({ value, label: groupingLabel(value) }))
const marginOf = ({ profit, sale }: TicketGroupRow) => marginPct(profit, sale)

export function ProfitScreen() {
  const { ledger, seesProfit } = useAgency()
  if (seesProfit) return ledger.loaded ? <ProfitFigures /> : <LoadingPage title="Profit" />
  return (
    <Page title="Profit" subtitle={say('Only MD can see', 'Sirf MD dekh sakta hai')}>
      <EmptyState
        icon="lock"
        title={say('Profit is hidden from your user', 'Profit aap ke user se chhupaya gaya hai')}
      />
    </Page>
  )
}

function ProfitFigures() {
  const { shop, ledger, profile, isMd } = useAgency()
  const [range, setRange] = useDateRange(() => periodRange('month'))
  const today = useToday()
  const [grouping, setGrouping] = useState<Grouping>('ticket')
  const summary = useMemo(() => periodSummary(ledger, range), [ledger, range])
  const groups = useMemo(() => groupTickets(ledger, grouping, range), [ledger, grouping, range])
  const top = groups.reduce<TicketGroupRow | undefined>(
    (best, group) => (best && best.profit >= group.profit ? best : group),
    undefined,
  )
  const [title, period, items] = [`${groupingLabel(grouping)} Profit`, periodText(range), say('items', 'saman')]
  const tile = (label: string, { profit, tickets, itemProfit }: AgencyPeriodSummary, noun = 'ticket(s)') => ({
    icon: 'profit',
    tone: 'success' as const,
    label,
    value: <Money amount={profit} />,
    sub: `${tickets} ${noun} • ${items} ${money(itemProfit)}`,
  })
  return (
    <Page
      title="Profit"
      subtitle={say(
        'Profit of everything — ticket, day, month, airline, route, agent, supplier',
        'Har cheez ka profit — ticket, din, mahina, airline, route, agent, supplier',
      )}
      actions={present(
        ...listActions(shop, () => profitDocument(shop, groups, summary, title, period), { printLabel: 'Print / PDF' }),
        isMd && {
          label: profile.hideProfit ? 'Profit Show (Staff)' : 'Profit Hide (Staff)',
          icon: profile.hideProfit ? 'eye' : 'eye_off',
          run: () => toggleProfitForStaff(shop),
        },
      )}
    >
      <Stack gap={16}>
        <Figures
          tiles={[
            tile(say("Today's profit", 'Aaj ka profit'), periodSummary(ledger, today)),
            tile(say("This month's profit", 'Is mahine ka profit'), periodSummary(ledger, periodRange('month'))),
            {
              ...tile(say('Profit in this range', 'Is range ka profit'), summary),
              sub: `${summary.tickets} tickets • net ${money(summary.net)}`,
            },
            {
              icon: 'percent',
              label: say('Margin in this range', 'Is range ka margin'),
              value: percentText(summary.marginPct),
              sub: 'profit ÷ sale',
            },
          ]}
        />
        <DateRangeBar value={range} onChange={setRange} />
        <Chips label="Profit" form="solid" choices={groupings} value={grouping} onChange={setGrouping} oneLine />
        <Figures
          tiles={[
            tile(`Profit (${period})`, summary, 'tickets'),
            { icon: 'sale', label: 'Sale (billing)', value: <Money amount={summary.netSales} />, sub: 'total selling' },
            {
              icon: 'expense',
              tone: 'danger',
              label: say('Expenses', 'Kharchay'),
              value: <Money amount={summary.expenses} />,
              sub: `net profit ${money(summary.net)}`,
            },
            {
              icon: 'top',
              tone: 'warning',
              label: `Top ${headings[grouping].toLowerCase()}`,
              value: top?.label ?? '—',
              sub: top && money(top.profit),
            },
          ]}
        />
        <InfoBox>
          {`Ticket profit ${money(summary.ticketProfit)} + ${items} (buy) profit ${money(summary.itemProfit)} = ${money(summary.profit)} total — `}
          {say('the table below is tickets only.', 'neeche table sirf tickets ki hai.')}
        </InfoBox>
        <SectionCard
          title={title}
          subtitle={say(
            'Sale, cost, pending and profit of each group — with margin %',
            'Har group ka sale, cost, pending aur profit — margin % ke sath',
          )}
          flush
        >
          <GroupTable groups={groups} heading={headings[grouping]} />
        </SectionCard>
      </Stack>
    </Page>
  )
}

function GroupTable({ groups, heading }: { groups: readonly TicketGroupRow[]; heading: string }) {
  const profit = (group: TicketGroupRow) => (
    <Text size="name" tone={signTone(group.profit)}>
      {signedText(group.profit)}
    </Text>
  )
  const margin = (group: TicketGroupRow) => {
    const percent = marginOf(group)
    return <Pill tone={percent >= 5 ? 'success' : percent > 0 ? 'warning' : 'neutral'}>{percentText(percent)}</Pill>
  }
  const number = { flex: 2, align: 'right' } as const
  const columns: Column<TicketGroupRow>[] = [
    { label: heading, flex: 4, cell: ({ label }) => <b>{label}</b> },
    { label: 'Tickets', align: 'right', cell: ({ tickets }) => tickets },
    { ...number, label: 'Sale', cell: ({ sale }) => <Money amount={sale} /> },
    { ...number, label: 'Cost', cell: ({ cost }) => <Money amount={cost} /> },
    {
      ...number,
      label: 'Pending',
      cell: ({ outstanding }) => (
        <Text size="small" tone={outstanding > 0 ? 'warning' : 'muted'}>
          <Money amount={outstanding} />
        </Text>
      ),
    },
    { ...number, label: 'Profit', cell: profit },
    { label: 'Margin', width: 80, align: 'right', cell: margin },
  ]
  return (
    <DataTable
      label={heading}
      columns={columns}
      rows={groups}
      rowKey={(_, at) => at}
      empty={say('No tickets in this period', 'Is muddat mein koi ticket nahi')}
      card={(group) => (
        <RecordCard
          title={group.label}
          subtitle={`${group.tickets} tickets • sale ${money(group.sale)}`}
          trailing={
            <Text align="right">
              {profit(group)}
              {margin(group)}
            </Text>
          }
        />
      )}
    />
  )
}

function profitDocument(
  shop: ShopController,
  groups: readonly TicketGroupRow[],
  summary: AgencyPeriodSummary,
  title: string,
  subtitle: string,
): AgencyDocument {
  const figures = [...profitFigures(summary), ['Margin', percentText(summary.marginPct)] as const]
  const count = ['Tickets', String(summary.tickets)] as const
  const receipt = agencyReceiptData(shop, {
    title,
    subtitle,
    billNo: 'PROFIT',
    stamp: summary.net < 0 ? 'LOSS' : 'PROFIT',
    settled: summary.net >= 0,
    metaRows: [['Period', subtitle], count],
    tableHeader: ['Group', 'Tkt', 'Sale', 'Profit', 'Margin'],
    tableRows: groups
      .slice(0, 40)
      .map((group) => [
        group.label,
        String(group.tickets),
        amountText(group.sale),
        amountText(group.profit),
        percentText(marginOf(group)),
      ]),
    summaryRows: figures,
    totalLabel: 'Net profit',
    total: summary.net,
  })
  const table = tableOf(groups, [
    ['Group', ({ label }) => label],
    ['Tickets', ({ tickets }) => tickets],
    ['Sale', ({ sale }) => sale, 'amount'],
    ['Cost', ({ cost }) => cost, 'amount'],
    ['Pending', ({ outstanding }) => outstanding, 'amount'],
    ['Profit', ({ profit }) => profit, 'amount'],
    ['Margin', (group) => percentText(marginOf(group)), 'right'],
  ])
  return { title, subtitle, receipt, summary: [count, ...figures], sections: [table] }
}
