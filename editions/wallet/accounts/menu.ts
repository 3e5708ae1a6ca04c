/*
 * Registers the accounts screen, the cash dialog and the ledger in the menu, loading each through
 * a dynamic import when it is opened.
 */
import { menuEntries } from '#shell/menu/MenuEntry.ts'

/**
 * The ledger screen imports these entries itself, so a static import back would make a cycle.
 */
export const accountEntries = menuEntries({
  walletAccounts: {
    icon: 'bank',
    label: 'Accounts',
    switch: 'accounts',
    screen: async () => (await import('./WalletAccountsScreen.tsx')).WalletAccountsScreen,
  },
  walletCash: {
    icon: 'sell_balance',
    label: 'Cash Jama/Nikala',
    run: async (shop) => (await import('./cashDialogs.tsx')).addCashAdjustment(shop),
  },
  walletLedger: {
    icon: 'ledger',
    label: 'Ledger',
    switch: 'ledger',
    screen: async () => (await import('./WalletAccountStatementScreen.tsx')).WalletAccountStatementScreen,
  },
})
