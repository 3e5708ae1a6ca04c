import { say } from '#core/formats/say.ts'
import { commonEntries } from '#editions/shared/shell/menu.tsx'
import { type MenuEntry, menuEntries } from '#shell/menu/MenuEntry.ts'
import { openItemBuyForm, openPaymentForm } from './pages.tsx'
import type { PartyType } from './parties/party.ts'
import type { ReportKey } from './reports/agencyReports.ts'

const partyList = (type: PartyType) => async () => {
  const { PartiesScreen } = await import('./parties/PartiesScreen.tsx')
  return () => <PartiesScreen type={type} />
}

const report = (start?: ReportKey) => ({
  right: 'reports',
  screen: async () => {
    const { ReportsScreen } = await import('./reports/ReportsScreen.tsx')
    return () => <ReportsScreen start={start} />
  },
})

export const agencyEntries = menuEntries({
  dash: {
    icon: 'dashboard',
    label: 'Dashboard',
    screen: async () => (await import('./dashboard/AgencyDashboard.tsx')).AgencyDashboard,
  },
  new: {
    icon: 'add',
    label: 'New Ticket',
    right: 'tickets',
    screen: async () => (await import('./tickets/TicketForm.tsx')).NewTicketTab,
  },
  tickets: {
    icon: 'ticket',
    label: 'Tickets',
    screen: async () => (await import('./tickets/TicketsScreen.tsx')).TicketsScreen,
  },
  agents: { icon: 'agents', label: 'Agents', screen: partyList('agent') },
  suppliers: { icon: 'suppliers', label: 'Suppliers', screen: partyList('supplier') },
  customers: { icon: 'customers', label: 'Customers', screen: partyList('customer') },
  payments: {
    icon: 'payments',
    label: 'Payments',
    right: 'payments',
    screen: async () => (await import('./payments/PaymentsScreen.tsx')).PaymentsScreen,
  },
  expenses: {
    icon: 'expense',
    label: 'Expenses',
    screen: async () => (await import('./expenses/ExpensesScreen.tsx')).ExpensesScreen,
  },
  profit: {
    icon: 'profit',
    label: 'Profit',
    screen: async () => (await import('./reports/ProfitScreen.tsx')).ProfitScreen,
  },
  reports: { icon: 'reports', label: 'Reports', ...report() },
  pending: { icon: 'pending', label: 'Daily Pending', ...report('pending') },
  payables: { icon: 'cash_out', label: 'Payables', ...report('payables') },
  outstanding: { icon: 'due_list', label: 'Outstanding', ...report('outstanding') },
  refunds: { icon: 'return', label: 'Refund / Void Report', ...report('refunds') },
  passport: { icon: 'passport', label: 'Passport Expiry', ...report('passport') },
  log: {
    icon: 'log',
    label: 'Activity Log',
    right: 'log',
    screen: async () => (await import('./activity/ActivityLogScreen.tsx')).ActivityLogScreen,
  },
  settings: {
    icon: 'settings',
    label: 'Settings',
    screen: async () => (await import('./settings/AgencySettingsScreen.tsx')).AgencySettingsScreen,
  },
  // The page shows the pairing PIN, which gives any computer all the agency's data.
  wifiSync: { ...commonEntries.wifiSync, right: 'md' },
  buy: { icon: 'purchase', label: '+ Buy (Item)', right: 'parties', run: (shop) => openItemBuyForm(shop) },
  receive: {
    icon: 'cash_in',
    label: 'Payment Receive',
    right: 'payments',
    run: (shop) => openPaymentForm(shop, { dir: 'in' }),
  },
  pay: {
    icon: 'cash_out',
    label: 'Payment Pay',
    right: 'payments',
    run: (shop) => openPaymentForm(shop, { dir: 'out' }),
  },
})

const romanUrduLabels: Partial<Record<string, string>> = {
  new: 'Naya Ticket',
  expenses: 'Kharchay',
  buy: '+ Buy (Saman)',
}

export const inLanguage = (entry: MenuEntry): MenuEntry => ({
  ...entry,
  label: say(entry.label, romanUrduLabels[entry.id] ?? entry.label),
})
