/*
 * Describes the menu entries that lead to the khata pages. The page modules are imported inside
 * functions, so their code is loaded when an entry is opened and not together with the menu.
 * menus.ts spreads these entries into its own table and places them by their keys.
 */
import { menuEntries } from '#shell/menu/MenuEntry.ts'

export const khataEntries = menuEntries({
  customers: {
    icon: 'customers',
    label: 'Customers',
    title: 'customers',
    switch: 'customers',
    screen: async () => (await import('./CustomersScreen.tsx')).CustomersScreen,
  },
  suppliers: {
    icon: 'suppliers',
    label: 'Suppliers',
    title: 'suppliers',
    switch: 'suppliers',
    screen: async () => (await import('../suppliers/SuppliersScreen.tsx')).SuppliersScreen,
  },
  parties: {
    icon: 'parties',
    label: 'Parties',
    screen: async () => (await import('../suppliers/PartiesScreen.tsx')).PartiesScreen,
  },
  dueList: {
    icon: 'due_list',
    label: 'Due List',
    // Shares its module with the customers entry, so opening either one loads the code of both.
    screen: async () => (await import('./CustomersScreen.tsx')).DueListScreen,
  },
  udhaarReminders: {
    icon: 'due_list',
    label: 'Udhaar Reminder & Limit',
    switch: 'udhaar_remind',
    isNew: true,
    screen: async () => (await import('./UdhaarLimitsScreen.tsx')).UdhaarLimitsScreen,
  },
  ledger: {
    icon: 'ledger',
    label: 'Ledger',
    // Has run where the others have screen: the function gets the shop and opens the ledger
    // itself.
    run: async (shop) => (await import('./CustomerDetailScreen.tsx')).openLedger(shop),
  },
})
