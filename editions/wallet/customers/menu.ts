import { menuEntries } from '../../../shell/menu/MenuEntry.ts'

export const customerEntries = menuEntries({
  walletUdhaar: { icon: 'due_list', label: 'Udhaar', switch: 'customers' },
  walletCustomers: { icon: 'customers', label: 'Customers' },
})
