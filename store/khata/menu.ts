import type { MenuEntry } from '../../shell/menu/MenuEntry.ts'

export const khataMenu: readonly MenuEntry[] = [
  {
    id: 'customers',
    icon: 'customers',
    label: 'Customers',
    screen: async () => (await import('./CustomersScreen.tsx')).CustomersScreen,
  },
  {
    id: 'dueList',
    icon: 'due_list',
    label: 'Due List',
    screen: async () => (await import('./DueListScreen.tsx')).DueListScreen,
  },
  {
    id: 'ledger',
    icon: 'ledger',
    label: 'Ledger',
    run: async (shop) => (await import('./openLedger.tsx')).openLedger(shop),
  },
]
