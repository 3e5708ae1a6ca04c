import type { ShopController } from '#core/shop/ShopController.ts'
import { shortcutMenu } from '#kit/shortcuts/shortcuts.ts'
import { menuEntries } from '#shell/menu/MenuEntry.ts'

const txForm = (kind: string) => async () => (await import('./WalletTxForm.tsx')).walletTxFormOf(kind)

const entryForm = (kind: string) => async (shop: ShopController) =>
  (await import('./openWalletEntryForm.tsx')).openWalletEntryForm(shop, kind)

export const transactionEntries = menuEntries({
  walletSale: { icon: 'cash_in', label: 'Sale / Bhejna', switch: 'tx_new', screen: txForm('sale') },
  walletBuy: { icon: 'cash_out', label: 'Buy / Lena', screen: txForm('buy') },
  walletTransfer: { icon: 'transfer', label: 'Bank Transfer', screen: txForm('transfer') },
  walletBill: { icon: 'bill', label: 'Bill Payment', screen: txForm('bill') },
  walletLoad: { icon: 'load', label: 'Mobile Load', screen: txForm('load') },
  walletBalance: { icon: 'buy_balance', label: 'Balance Khareed', screen: txForm('purchase') },
  walletSelf: { icon: 'transfer', label: 'Apna Transfer', switch: 'transfer', run: entryForm('self') },
  walletCommission: { icon: 'profit', label: 'Commission Entry', switch: 'commission', run: entryForm('commission') },
  walletRecovery: { icon: 'cash_in', label: 'Udhaar Wasooli', switch: 'wasooli', run: entryForm('wasooli') },
  walletExpense: { icon: 'expense', label: 'Kharcha', switch: 'expense', run: entryForm('expense') },
  walletTransactions: {
    icon: 'transactions',
    label: 'Transactions',
    screen: async () => (await import('./WalletTxListScreen.tsx')).WalletTxListScreen,
  },
})

export const walletTxShortcuts = shortcutMenu('Transaction', 'Sale, buy, transfer, bill aur load ka form', {
  'ep.print': ['Save + Print', 'Ctrl+P'],
  'ep.kind': ['Agli qisam', 'Alt+Q'],
  'ep.account': ['Agla account', 'Alt+A'],
  'ep.customer': ['Customer chunein', 'Alt+C'],
  'ep.charges': ['Charges badlein', 'Alt+X'],
  'ep.udhaar': ['Udhaar', 'Alt+U'],
  'ep.receipt': ['Receipt / SMS se bharein', 'Alt+V'],
})
