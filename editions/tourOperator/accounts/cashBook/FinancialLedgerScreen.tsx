/*
 * Draws the cash book page with its tabs and the actions in its header. The view rows are built
 * once from the books, narrowed by the filter held here, and handed down to the ledger tab, to the
 * audit report and to the export, so these three agree on what is selected. The chosen month is a
 * separate state: it drives the month's print and the profit figures, and leaves the list as it
 * is.
 */
import { useMemo, useState } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { displayDate, monthLabel, todayText } from '../../access/dates.ts'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { isModuleVisible, mayOpenRoute, navigateTo, type Route } from '../../access/routes.ts'
import { useFeature } from '../../access/useFeatures.ts'
import { receivableFamilies } from '../../khata/receivable.ts'
import { accounts } from '../../posting/accounts.ts'
import { ledgerLines } from '../../posting/ledgerLine.ts'
import { CurrencyDeskPanel } from '../currency/CurrencyDeskPanel.tsx'
import { AccountStatementPanel } from '../ledger/AccountStatementPanel.tsx'
import { showLedgerEntryDialog } from '../ledger/showLedgerEntryDialog.tsx'
import { AnalyticsView } from '../reports/AnalyticsView.tsx'
import { LedgerTab } from './LedgerTab.tsx'
import { exportLedger, printLedgerAuditReport } from './ledgerPapers.tsx'
import { buildLedgerViewRows, filterLedgerRows, type LedgerFilter, type LedgerViewRow } from './ledgerView.ts'
import { ReceivablesView } from './ReceivablesView.tsx'

/** The cash book and its sister views. The sub-route names the tab, and the id the account of the statement. */
export function FinancialLedgerScreen({ sub, id }: Route) {
  const { shop, docs } = useAgency()
  // The route gives only the tab to start with; from then on the tab is state, and pressing
  // another one does not navigate.
  const [wanted, setTab] = useState(sub)
  const [filter, setFilter] = useState<LedgerFilter>({ group: '', from: '', to: '' })
  const [month, setMonth] = useState(todayText().slice(0, 7))
  // Currency is offered only while the `forex` feature is on. Statement has a tab only while it is
  // the wanted one, so it appears when the route or the button in the ledger tab asks for it and
  // goes when another tab is chosen.
  const tabs = [
    { value: 'ledger', label: 'Ledger', icon: 'ledger' },
    { value: 'pending', label: 'Pending', icon: 'pending' },
    { value: 'trend', label: 'Analytics', icon: 'reports' },
    ...(useFeature('forex') ? [{ value: 'currency', label: 'Currency', icon: 'currency' }] : []),
    ...(wanted === 'statement' ? [{ value: 'statement', label: 'Statement', icon: 'journal' }] : []),
  ]
  // A sub-route that is missing, unknown or switched off, such as `currency` without `forex`,
  // lands on the ledger.
  const tab = tabs.some(({ value }) => value === wanted) ? wanted : 'ledger'
  // Undefined until the ledger lines and all receivable families are loaded, so that no total is
  // drawn from half the books. The buttons that print or export are disabled until then.
  const all = useFromBooks(() =>
    docs.loaded(ledgerLines, ...receivableFamilies) ? buildLedgerViewRows(shop) : undefined,
  )
  const rows = useMemo(() => all && filterLedgerRows(shop, all, filter), [shop, all, filter])
  // Takes its rows from `all`, so group and dates of the filter do not count. Month "2025-03"
  // keeps each row whose `dateTime` starts with it, and the balances printed are those of the
  // whole book.
  const printMonth = () =>
    all &&
    printLedgerAuditReport(
      shop,
      all.filter(({ dateTime }) => dateTime.startsWith(month)),
      monthLabel(month),
    )
  // Without an id in the route the statement is that of the cash account.
  return (
    <Page
      title="Financial Ledger"
      subtitle="Har entry ka hisaab — inflows, outflows aur account statement"
      actions={useActions(rows, filter)}
      band={
        <Stack row wrap gap={8} align="center" justify="space-between">
          <Tabs label="Financial Ledger" choices={tabs} value={tab} onChange={setTab} />
          {tab === 'ledger' && (
            <Stack row wrap gap={8} align="center">
              <MonthPicker value={month} onChange={setMonth} />
              <Button size="small" icon="printer" shrinks label="Print month" disabled={!all} onPress={printMonth} />
            </Stack>
          )}
        </Stack>
      }
    >
      {tab === 'ledger' && (
        <LedgerTab {...{ all, rows, filter, month }} onFilter={setFilter} onStatement={() => setTab('statement')} />
      )}
      {tab === 'pending' && <ReceivablesView />}
      {tab === 'trend' && <AnalyticsView />}
      {tab === 'currency' && <CurrencyDeskPanel />}
      {tab === 'statement' && <AccountStatementPanel account={id || accounts.cash} />}
    </Page>
  )
}

function useActions(rows: readonly LedgerViewRow[] | undefined, { group, from, to }: LedgerFilter): PageAction[] {
  const { shop, can } = useAgency()
  const mdPassword = useMdPasswordAction()
  // An open start reads "Shuru se", and an open end is shown as today.
  const period = `${from ? displayDate(from) : 'Shuru se'} — ${displayDate(to || todayText())}`
  // An action the user may not use is `false` here and is dropped at the end, which keeps the
  // order of the others.
  const actions: (PageAction | false)[] = [
    can('ledger:c') && { label: 'New Entry', icon: 'add', kind: 'primary', run: () => showLedgerEntryDialog(shop) },
    can('ledger:c') &&
      isModuleVisible(shop, 'entryv') && { label: 'Direct Posting', icon: 'voucher', run: () => navigateTo('entryv') },
    {
      label: 'Audit Report',
      icon: 'printer',
      disabled: !rows,
      run: () => rows && printLedgerAuditReport(shop, rows, period, group),
    },
    { label: 'Export Data', icon: 'excel', disabled: !rows, run: () => rows && exportLedger(rows) },
    mdPassword !== undefined && { ...mdPassword, iconOnly: true },
    mayOpenRoute(shop, 'settings') && {
      label: 'Settings',
      icon: 'settings',
      iconOnly: true,
      run: () => navigateTo('settings'),
    },
  ]
  return actions.filter((action) => action !== false)
}

/**
 * Index 0 becomes "01" with the label of January. The year 2000 serves only to have a date to
 * format.
 */
const months = Array.from({ length: 12 }, (_, at) => ({
  value: String(at + 1).padStart(2, '0'),
  label: formatDate(new Date(2000, at).getTime(), 'MMMM').toUpperCase(),
}))

/** `value` is "yyyy-MM". */
function MonthPicker({ value, onChange }: { value: string; onChange: (month: string) => void }) {
  // Each dropdown replaces its own half and keeps the other: "2025-03" with July chosen becomes
  // "2025-07".
  const [year, month] = value.split('-')
  // Three years back to one ahead: in 2025 that is 2022 to 2026.
  const years = [-3, -2, -1, 0, 1].map((step) => String(new Date().getFullYear() + step))
  return (
    <>
      <Dropdown
        label="Month"
        hideLabel
        size="small"
        choices={months}
        value={month}
        onChange={(month) => onChange(`${year}-${month}`)}
      />
      <Dropdown
        label="Year"
        hideLabel
        size="small"
        choices={textChoices(years)}
        value={year}
        onChange={(year) => onChange(`${year}-${month}`)}
      />
    </>
  )
}
