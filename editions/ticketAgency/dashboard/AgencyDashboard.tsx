/*
 * Draws the agency's start page: sale and profit of a chosen period, what is owed in both
 * directions, alerts and the panels below them. The chosen period becomes a start and an end,
 * which select the records; one summary of these feeds the tiles and the panels, so their figures
 * agree. Receivables, payables and alerts do not follow the period but stand as of now. Profit is
 * shown only to users who may see it, and a new agency's MD gets first steps at the bottom.
 */
import { useMemo } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { percentText } from '#core/formats/numberText.ts'
import { present } from '#core/formats/present.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import { DashboardRow } from '#editions/shared/dashboard/DashboardPage.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { DateRangeBar, type PeriodChoice, rangeOf } from '#kit/fields/DateRangeBar.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { hiddenAmount, money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { sharedValue, useShared } from '#kit/sharedValue.ts'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { useAgency } from '../agency.ts'
import { recordsIn, summaryOf } from '../ledger/periodFigures.ts'
import { agencyEntries as entries } from '../menu.tsx'
import { showPartyForm } from '../parties/partyForm.tsx'
import { Figures } from '../shell/pageParts.tsx'
import { periodText } from '../texts.ts'
import { agencyAlerts } from './alerts.ts'
import {
  AccountBalancesPanel,
  CashFlowPanel,
  OfficeLedgerPanel,
  OwedPanel,
  PendingPaymentsPanel,
  ProfitLossPanel,
} from './panels.tsx'

/** From Monday to the end of today. */
function thisWeek(now = Date.now()): DateRange {
  // `getDay` counts from Sunday as 0, so `(day + 6) % 7` gives the days since Monday: Monday 1
  // gives 0, Wednesday 3 gives 2, Sunday 0 gives 6. `setDate` takes zero or negative days back
  // into the previous month and returns the new time in milliseconds, which becomes `start`.
  const { start, end } = periodRange('today', now)
  const monday = new Date(start)
  return { start: monday.setDate(monday.getDate() - ((monday.getDay() + 6) % 7)), end }
}

/** The chosen period outlives a visit to another tab. */
const chosenPeriod = sharedValue({ key: 'month', custom: periodRange('week') })

/**
 * Turns the shared choice into a range, a name for headings and the bar that changes it. Only the
 * key and the custom range are stored, so "today" or "this week" is worked out afresh on each draw
 * and does not go stale overnight.
 */
function usePeriod() {
  const { key, custom } = useShared(chosenPeriod)
  // Its result is not needed here; the call ties the page to the current day, on which the ranges
  // below depend.
  useToday()
  // `label` stands on the chip, `name` goes into titles such as "This month Sale". A choice with a
  // `range` function supplies its own dates; the others leave them to `rangeOf`.
  const choices: (PeriodChoice & { name: string })[] = [
    { value: 'today', label: say('Today', 'Aaj'), name: say('Today', 'Aaj') },
    { value: 'week', label: say('Week', 'Hafta'), name: say('This week', 'Is hafte'), range: thisWeek },
    { value: 'month', label: say('Month', 'Mahina'), name: say('This month', 'Is mahine') },
    { value: 'year', label: say('Year', 'Saal'), name: say('This year', 'Is saal') },
    { value: 'custom', label: 'Custom', name: periodText(custom), range: () => custom },
  ]
  // An unknown key falls back to the third choice, the month. Whoever reorders the list has to
  // adjust this index.
  const chosen = choices.find(({ value }) => value === key) ?? choices[2]
  const range = rangeOf(chosen)
  // A pressed chip stores its key and keeps the custom range, so returning to "Custom" brings back
  // the earlier dates. A change without a chip is a range set by hand: it replaces the custom
  // range and leaves the key, which is already 'custom', as the date fields show only then.
  const change = (next: DateRange, choice?: PeriodChoice) =>
    chosenPeriod.set(choice ? { key: choice.value, custom } : { key, custom: next })
  return {
    ...range,
    name: chosen.name,
    bar: <DateRangeBar value={range} onChange={change} periods={choices} selected={key} chipsOnly={key !== 'custom'} />,
  }
}

/**
 * The hooks all run before the loading page is returned, since React needs them in the same order
 * on each draw. Amounts are worked out only after that, from a ledger that is fully loaded.
 */
export function AgencyDashboard() {
  const { shop, ledger, isMd, seesProfit } = useAgency()
  const { opener } = useMenu()
  const { start, end, name, bar } = usePeriod()
  // Depends on the two numbers and not on a range object, which `usePeriod` builds anew on each
  // draw and which would make the memo useless.
  const records = useMemo(() => recordsIn(ledger, { start, end }), [ledger, start, end])
  if (!ledger.loaded) return <LoadingPage title="Dashboard" />

  const now = Date.now()
  const summary = summaryOf(records)
  // Both totals take the same `now`, so an entry falling due at this very moment cannot be judged
  // by two different clocks.
  const [receivable, payable] = [ledger.totalOf('receivable', now), ledger.totalOf('payable', now)]
  const alerts = agencyAlerts(shop)
  // Counts tickets and parties only. As soon as one of either exists, the first steps disappear.
  const isEmpty = ledger.records.tickets.rows.length + ledger.records.parties.rows.length === 0
  // An opener may be undefined; `present` then leaves the button out of the page's actions instead
  // of showing one that leads nowhere.
  const [addTicket, openPayments] = [opener(entries.new), opener(entries.payments)]
  // The alert grid is one column wide when narrow. When wide it has as many columns as alerts, up
  // to 3, except that 4 alerts stand two by two instead of leaving one alone in a second row.
  // Without the right to see profit, the profit tile keeps its place but shows a hidden amount,
  // while the profit and loss panel is left out.
  return (
    <Page
      title="Dashboard"
      subtitle={`${say(`${name} summary and pending balances`, `${name} ka hisab aur pending balances`)} — ${dateText(now)}`}
      actions={present<PageAction>(
        addTicket && { label: say('New Ticket', 'Naya Ticket'), icon: 'add', kind: 'primary', run: addTicket },
        openPayments && { label: 'Payment', icon: 'payments', run: openPayments },
      )}
    >
      <Stack>
        {bar}
        <Figures
          tiles={[
            {
              icon: 'ticket',
              label: `${name} Sale`,
              value: <Money amount={summary.netSales} />,
              sub: dotted(
                `${summary.tickets} ticket(s)`,
                summary.passengers > summary.tickets && `${summary.passengers} pax`,
                summary.refunds > 0 && `${summary.refunds} refund`,
              ),
            },
            {
              icon: 'profit',
              tone: 'success',
              label: `${name} Profit`,
              value: seesProfit ? <Money amount={summary.profit} /> : hiddenAmount,
              sub: seesProfit
                ? `margin ${percentText(summary.marginPct)}`
                : say('only MD can see', 'sirf MD dekh sakta hai'),
            },
            {
              icon: 'due_list',
              tone: 'warning',
              label: 'Receivables',
              value: <Money amount={receivable.total} />,
              sub: `${say('to receive', 'lena hai')} — ${money(receivable.overdue)} overdue`,
              onOpen: opener(entries.outstanding),
            },
            {
              icon: 'cash_out',
              tone: 'danger',
              label: 'Payables',
              value: <Money amount={payable.total} />,
              sub: `${say('to pay', 'dena hai')} — ${money(payable.overdue)} overdue`,
              onOpen: opener(entries.payables),
            },
          ]}
        />
        {alerts.length > 0 && (
          <Grid columns={[1, alerts.length === 4 ? 2 : Math.min(3, alerts.length)]} gap={10}>
            {alerts.map(({ icon, tone, title, detail, entry }) => (
              <HintTile key={title} {...{ icon, tone, title }} text={detail} onOpen={opener(entry)} framed brief />
            ))}
          </Grid>
        )}
        <DashboardRow>
          <OwedPanel
            {...receivable}
            title="Receivables"
            subtitle={say(
              'To receive from agents, customers and walk-ins',
              'Agents, customers aur walk-ins se lena hai',
            )}
            openReport={opener(entries.outstanding)}
          />
          <OwedPanel
            {...payable}
            title="Payables"
            subtitle={say('To pay to suppliers', 'Suppliers ko dena hai')}
            openReport={opener(entries.payables)}
          />
        </DashboardRow>
        <CashFlowPanel records={records} summary={summary} period={name} />
        <DashboardRow>
          {seesProfit && <ProfitLossPanel summary={summary} period={name} />}
          <AccountBalancesPanel />
        </DashboardRow>
        <PendingPaymentsPanel />
        <OfficeLedgerPanel />
        {isEmpty && isMd && <GettingStarted />}
      </Stack>
    </Page>
  )
}

/**
 * Stands on the dashboard only while the books are empty, and only for the MD.
 */
function GettingStarted() {
  const { shop } = useAgency()
  // Goes to the agents' page first and opens the form over it, so that the user is among the
  // agents when the form closes.
  const addAgent = async () => {
    openEntry(entries.agents)
    await showPartyForm(shop, 'agent')
  }
  const buttons = (
    <>
      <Button icon="settings" label="Settings" onPress={() => openEntry(entries.settings)} />
      <Button icon="user_add" label={say('Add agent', 'Agent add karein')} onPress={addAgent} />
    </>
  )
  return (
    <SectionCard title={say('How to get started?', 'Shuru kaise karein?')} icon="ticket" actions={buttons}>
      <Stack gap={4}>
        <Text tone="muted">
          {say(
            '1) Add your company profile and logo in Settings',
            '1) Settings mein company profile aur logo lagayein',
          )}
        </Text>
        <Text tone="muted">{say('2) Add agents / suppliers', '2) Agents / Suppliers add karein')}</Text>
        <Text tone="muted">
          {say('3) Create your first ticket with + New Ticket', '3) + Naya Ticket se pehla ticket banayein')}
        </Text>
      </Stack>
    </SectionCard>
  )
}
