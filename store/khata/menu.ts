import type { MenuEntry } from '../../shell/menu/MenuEntry.ts'

export const khataMenu: readonly MenuEntry[] = [
  {
    id: 'customers',
    icon: 'customers',
    label: 'Customers',
    screen: async () => (await import('./CustomersScreen.tsx')).CustomersScreen,
  },
]
