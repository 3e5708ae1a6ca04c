/*
 * Maps each module of the tour shell to a function that imports its screen and hands back the
 * component. The imports of this table itself are types only, so it pulls in no screen code until
 * one of the functions is called.
 */
import type { ComponentType } from 'react'
import type { Module, Route } from './routes.ts'

/** The screen of each module. Its code is loaded when it is first opened. */
export const moduleScreens: Partial<Record<Module, () => Promise<ComponentType<Route>>>> = {
  // Each entry waits for the import and picks the named export, since the caller wants the
  // component and not the module object. The map is partial: a module without an entry gives
  // undefined, which the caller has to handle.
  mutamers: async () => (await import('../operations/pilgrims/MutamersScreen.tsx')).MutamersScreen,
  groups: async () => (await import('../operations/groups/GroupsScreen.tsx')).GroupsScreen,
  inventory: async () => (await import('../operations/inventory/InventoryScreen.tsx')).InventoryScreen,
  pos: async () => (await import('../operations/counter/PosCounterScreen.tsx')).PosCounterScreen,
  dashboard: async () => (await import('./dashboard/ExecutiveDashboard.tsx')).ExecutiveDashboard,
  quick: async () => (await import('./quick/QuickDashboard.tsx')).QuickDashboard,
  // Agents and customers share one component, which has to tell them apart by the route in its
  // props. React sees the same type for both, so a switch between them keeps the state unless the
  // key or the position changes.
  agents: async () => (await import('../books/parties/lists/PartyListScreen.tsx')).PartyListScreen,
  customers: async () => (await import('../books/parties/lists/PartyListScreen.tsx')).PartyListScreen,
  clients: async () => (await import('../books/parties/lists/ClientsScreen.tsx')).ClientsScreen,
  suppliers: async () => (await import('../books/suppliers/SuppliersScreen.tsx')).SuppliersScreen,
  payments: async () => (await import('../books/payments/PaymentsDeskScreen.tsx')).PaymentsDeskScreen,
  ledger: async () => (await import('../books/cashBook/FinancialLedgerScreen.tsx')).FinancialLedgerScreen,
  entryv: async () => (await import('../books/vouchers/EntryVouchersScreen.tsx')).EntryVouchersScreen,
  expenses: async () => (await import('../books/expenses/ExpensesScreen.tsx')).ExpensesScreen,
  currency: async () => (await import('../books/currency/CurrencyDealsScreen.tsx')).CurrencyDealsScreen,
  reports: async () => (await import('../books/reports/TourReportsScreen.tsx')).TourReportsScreen,
  oldreports: async () => (await import('../books/reports/ProfitLossScreen.tsx')).ProfitLossScreen,
  packages: async () => (await import('../operations/packages/PackagesScreen.tsx')).PackagesScreen,
  social: async () => (await import('../operations/flyers/FlyerDesignerScreen.tsx')).FlyerDesignerScreen,
  // Shared by both web tools in the same way; the file is loaded once, and a later import gets the
  // same module.
  booking: async () => (await import('./WebToolCard.tsx')).WebToolCard,
  google: async () => (await import('./WebToolCard.tsx')).WebToolCard,
  users: async () => (await import('../security/users/UsersAdminScreen.tsx')).UsersAdminScreen,
  coa: async () => (await import('../books/chart/ChartOfAccountsScreen.tsx')).ChartOfAccountsScreen,
  settings: async () => (await import('./settings/AgencyProfilePage.tsx')).AgencyProfilePage,
  activity: async () => (await import('../security/audit/ActivityLogScreen.tsx')).ActivityLogScreen,
}
