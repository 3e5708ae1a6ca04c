/*
 * Sends the same rows down two paths into one wallet book. The list view gives the transactions,
 * while the postings become the tallies from which balances and owed sums are read.
 */
import { Postings } from '#core/database/documents/tallies.ts'
import { FamilyList } from '#core/shop/lists/FamilyList.ts'
import { TallyList } from '#core/shop/lists/TallyList.ts'
import { type WalletTx, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import type { WalletAccount } from '../accounts/walletAccount.ts'
import { type WalletBook, walletBookOf } from './walletBook.ts'

/** For tests: the book of these documents, with the page's own list and sums. */
export function testBook(accounts: readonly WalletAccount[], txs: readonly WalletTx[]): WalletBook {
  const docs = txs.map((tx) => ({ collection: walletTxs.collection, uid: tx.uid, updatedAt: 0, data: { ...tx } }))
  const [list, tallies, postings] = [new FamilyList(walletTxs), new TallyList(), new Postings()]
  list.completeIfEmpty()
  list.apply(docs.map((row) => ({ table: walletTxs.name, key: row.uid, row })))
  // The balances do not read the list: without these postings they would miss every transaction it
  // shows.
  for (const doc of docs) postings.add(walletTxs, doc)
  tallies.load(postings.rows())
  return walletBookOf(accounts, list.view as WalletBook['transactions'], tallies.view)
}
