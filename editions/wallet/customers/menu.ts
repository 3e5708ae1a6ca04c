/*
 * Offers two menu entries for customers, both served by one lazily loaded module: those who owe,
 * and all.
 */
import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const customerEntries = menuEntries({
  walletUdhaar: {
    icon: 'due_list',
    label: 'Udhaar',
    switch: 'customers',
    screen: async () => (await import('./WalletCustomersScreen.tsx')).WalletUdhaarScreen,
  },
  walletCustomers: {
    icon: 'customers',
    label: 'Customers',
    screen: async () => (await import('./WalletCustomersScreen.tsx')).WalletCustomersScreen,
  },
})
