import { dotted } from '#core/formats/texts.ts'
import { walletTxIcon, walletTxTitle } from '#editions/shared/wallet/walletTx.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { SearchGroup } from '#shell/desktop/searchPaletteResults.ts'
import { walletBook } from './book/shopWallet.ts'
import { findTid } from './book/walletBook.ts'
import {
  customerLabel,
  customerTexts,
  owes,
  remainingUdhaar,
  searchCustomers,
  walletCustomers,
} from './customers/walletCustomer.ts'

const findCustomers: SearchGroup = (shop, _openers, text) => {
  const book = walletBook(shop)
  if (!book.transactions.loaded) return []
  const found = searchCustomers(walletCustomers(book), text, 12)
  return found.map((customer) => ({
    icon: 'customers',
    title: customerLabel(customer),
    subtitle: dotted(customer.name && customer.phone, owes(customer) && `lena ${money(remainingUdhaar(customer))}`),
    texts: customerTexts(customer),
    group: 'Customer / Supplier',
    open: async () => (await import('./customers/WalletCustomerScreen.tsx')).openWalletCustomer(customer.key),
  }))
}

const findTransaction: SearchGroup = (shop, _openers, text) => {
  const tx = text.length >= 6 && /\d/.test(text) && findTid(walletBook(shop), text)
  if (!tx) return []
  return [
    {
      icon: walletTxIcon(tx.type),
      title: `TID ${tx.tid}`,
      subtitle: `${walletTxTitle(tx)} • ${money(tx.amount)} • ${dateText(tx.createdAt)}`,
      texts: [tx.tid],
      group: 'Transaction',
      open: async () => (await import('./transactions/openWalletTxActions.tsx')).openWalletTxActions(shop, tx.uid),
    },
  ]
}

/** What the desktop view's search finds of a wallet agent: a transaction by its TID, and customers. */
export const walletSearch = [findTransaction, findCustomers]
