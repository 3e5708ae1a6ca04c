import { storeMenus } from '#editions/generalStore/menus.ts'
import { formShortcuts } from '#kit/overlays/openForm.tsx'
import type { ShopMenus } from '#shell/menu/ShopMenus.ts'
import { accountEntries } from './accounts/menu.ts'
import { chargesEntries } from './charges/menu.ts'
import { customerEntries } from './customers/menu.ts'
import { reportEntries } from './reports/menu.ts'
import { transactionEntries, walletTxShortcuts } from './transactions/menu.ts'

const entries = {
  ...storeMenus.entries,
  ...transactionEntries,
  ...reportEntries,
  ...accountEntries,
  ...chargesEntries,
  ...customerEntries,
}

export const walletMenus: ShopMenus = {
  entries,
  tabs: [entries.walletTransactions, { ...entries.walletAccounts, label: 'Accounts & Banks' }, entries.settings],
  centreButton: { ...entries.walletSale, icon: 'ep_send', label: 'Naya' },
  newSale: { ...entries.walletSale, icon: 'ep_send', label: 'Nayi Entry' },
  secondAction: { ...entries.walletRecovery, icon: 'recovery', label: 'Wasooli' },
  dashboardPages: { stock: entries.walletTransactions, khata: entries.walletUdhaar, reports: entries.walletReports },
  tiles: {
    quickActions: [
      entries.walletSale,
      entries.walletBuy,
      entries.walletTransfer,
      entries.walletBill,
      entries.walletLoad,
      entries.walletBalance,
      entries.walletAccounts,
      entries.walletSelf,
      entries.walletRecovery,
      entries.walletExpense,
      entries.walletCharges,
    ],
    overview: [
      { ...entries.walletTransactions, icon: 'sales_list' },
      entries.walletClosing,
      entries.walletUdhaar,
      entries.walletProfit,
      entries.walletReports,
      entries.walletLedger,
    ],
    more: [
      entries.wifiSync,
      entries.support,
      entries.cloudSync,
      entries.walletBackup,
      entries.printer,
      entries.walletCommission,
      entries.walletCustomers,
      entries.walletCash,
      entries.settings,
    ],
  },
  desktopTiles: {
    quickActions: [
      { ...entries.walletSale, icon: 'ep_send' },
      { ...entries.walletBuy, icon: 'ep_cashout' },
      entries.walletTransfer,
      entries.walletBill,
      entries.walletLoad,
      { ...entries.walletBalance, label: 'Balance Lo' },
      entries.walletAccounts,
      { ...entries.walletCash, label: 'Cash Jama' },
      { ...entries.walletCommission, icon: 'commission', label: 'Commission' },
      { ...entries.walletRecovery, icon: 'recovery', label: 'Wasooli' },
      entries.walletExpense,
      { ...entries.walletCharges, icon: 'ep_charges', label: 'Charges' },
    ],
    overview: [
      entries.walletTransactions,
      entries.walletSelf,
      entries.walletClosing,
      entries.walletUdhaar,
      entries.walletProfit,
      entries.walletReports,
      entries.walletLedger,
      entries.walletCustomers,
    ],
    more: [entries.wifiSync, entries.support, entries.cloudSync, entries.walletBackup, entries.printer],
  },
  sideMenu: [
    { ...entries.walletSale, icon: 'ep_send', label: 'Nayi Entry' },
    entries.walletTransactions,
    { ...entries.walletAccounts, label: 'Accounts & Banks' },
    { ...entries.walletUdhaar, icon: 'recovery' },
    { ...entries.walletCharges, icon: 'ep_charges' },
    entries.walletClosing,
    entries.walletLedger,
    entries.walletReports,
    entries.settings,
  ],
  ownSection: {
    title: 'EasyPaisa / JazzCash',
    rows: [
      { ...entries.walletSale, label: 'Nayi Transaction' },
      { ...entries.walletAccounts, label: 'Accounts / Banks' },
      { ...entries.walletSelf, isNew: true },
      entries.walletCharges,
      entries.walletClosing,
      entries.walletProfit,
      { ...entries.walletReports, label: 'Reports (PDF / Excel)', isNew: true },
      { ...entries.walletLedger, label: 'Ledger (account statement)', isNew: true },
      { ...entries.walletUdhaar, label: 'Udhaar / Customers' },
      entries.walletRecovery,
      { ...entries.walletCommission, label: 'Company Commission' },
      { ...entries.walletExpense, label: 'Kharcha (Expense)' },
      entries.printer,
    ],
    shortcuts: [walletTxShortcuts],
  },
  shortcuts: [walletTxShortcuts, formShortcuts],
}
