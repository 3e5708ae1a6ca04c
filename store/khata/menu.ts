/*
 * Declares the customer and khata entries of the menu as one object, whose keys tell the entries
 * apart. A `screen` or `run` function imports its module only when it is called, so building the
 * menu loads none of them.
 */
import { menuEntries } from '../../shell/menu/MenuEntry.ts'

export const khataEntries = menuEntries({
  customers: {
    icon: 'customers',
    label: 'Customers',
    title: 'customers',
    switch: 'customers',
    screen: async () => (await import('./CustomersScreen.tsx')).CustomersScreen,
  },
  suppliers: { icon: 'suppliers', label: 'Suppliers', title: 'suppliers', switch: 'suppliers' },
  parties: { icon: 'parties', label: 'Parties' },
  dueList: {
    icon: 'due_list',
    label: 'Due List',
    screen: async () => (await import('./CustomersScreen.tsx')).DueListScreen,
  },
  udhaarReminders: { icon: 'due_list', label: 'Udhaar Reminder & Limit', switch: 'udhaar_remind', isNew: true },
  ledger: {
    icon: 'ledger',
    label: 'Ledger',
    run: async (shop) => (await import('./CustomerDetailScreen.tsx')).openLedger(shop),
  },
})
