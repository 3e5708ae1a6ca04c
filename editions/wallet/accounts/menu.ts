import { menuEntries } from '../../../shell/menu/MenuEntry.ts'

export const accountEntries = menuEntries({
  walletAccounts: { icon: 'bank', label: 'Accounts', switch: 'accounts' },
})
