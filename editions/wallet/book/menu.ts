/*
 * Names the wallet's menu entries with an icon, a label and, for some, a switch; none of them has
 * a screen or an action attached here.
 */
import { menuEntries } from '../../../shell/menu/MenuEntry.ts'

/**
 * `walletCash` and `walletLedger` also stand in `accountEntries` with the same icon, label and
 * switch setting. A change to one of them has to be made in both places if they are to stay alike.
 */
export const bookEntries = menuEntries({
  walletSale: { icon: 'cash_in', label: 'Sale / Bhejna', switch: 'tx_new' },
  walletBuy: { icon: 'cash_out', label: 'Buy / Lena' },
  walletTransfer: { icon: 'transfer', label: 'Bank Transfer' },
  walletBill: { icon: 'bill', label: 'Bill Payment' },
  walletLoad: { icon: 'load', label: 'Mobile Load' },
  walletBalance: { icon: 'buy_balance', label: 'Balance Khareed' },
  walletSelf: { icon: 'transfer', label: 'Apna Transfer', switch: 'transfer' },
  walletCash: { icon: 'sell_balance', label: 'Cash Jama/Nikala' },
  walletCommission: { icon: 'profit', label: 'Commission Entry', switch: 'commission' },
  walletRecovery: { icon: 'cash_in', label: 'Udhaar Wasooli', switch: 'wasooli' },
  walletExpense: { icon: 'expense', label: 'Kharcha', switch: 'expense' },
  walletTransactions: { icon: 'transactions', label: 'Transactions' },
  walletClosing: { icon: 'closing', label: 'Daily Closing', switch: 'closing' },
  walletProfit: { icon: 'profit', label: 'Munafa Report', switch: 'profit' },
  walletReports: { icon: 'reports', label: 'Reports', switch: 'reports' },
  walletLedger: { icon: 'ledger', label: 'Ledger', switch: 'ledger' },
})
