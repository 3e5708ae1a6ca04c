import { cashId, type WalletTx, walletEffectOn, walletMovements } from '../../shared/wallet/walletTx.ts'
import type { WalletAccount } from '../accounts/walletAccount.ts'
import { groupWalletTxs, type WalletCustomer } from '../customers/walletCustomer.ts'

/** The accounts and transactions of a wallet agent with what follows from them: what every wallet screen reads. */
export interface WalletBook {
  /** by name, those no longer used last */
  readonly accounts: readonly WalletAccount[]
  readonly openingCash: number
  /** newest first */
  readonly transactions: readonly WalletTx[]
  readonly customers: readonly WalletCustomer[]
  accountById(id: string): WalletAccount | undefined
  /** what an account, or with "cash" the cash in hand, holds now */
  balanceOf(id: string): number
  /** the same up to and with a moment */
  balanceAt(id: string, at: number): number
}

export function walletBookOf(documents: readonly WalletAccount[], txs: readonly WalletTx[]): WalletBook {
  const isCash = (account: WalletAccount) => account.uid === cashId || account.kind === 'cash'
  const accounts = documents
    .filter((account) => !isCash(account) && account.kind !== 'meta')
    .toSorted((a, b) => Number(b.active) - Number(a.active) || a.name.localeCompare(b.name))
  const byId = new Map(accounts.map((account) => [account.uid, account]))
  const openingCash = documents.find(isCash)?.openingBalance ?? 0
  const opening = (id: string) => (id === cashId ? openingCash : (byId.get(id)?.openingBalance ?? 0))
  const moved = new Map<string, number>()
  for (const tx of txs) for (const [id, amount] of walletMovements(tx)) moved.set(id, (moved.get(id) ?? 0) + amount)
  let customers: readonly WalletCustomer[] | undefined
  const transactions = txs.toSorted((a, b) => b.createdAt - a.createdAt)
  return {
    accounts,
    openingCash,
    transactions,
    // Only few screens ask for them.
    get customers() {
      customers ??= groupWalletTxs(transactions)
      return customers
    },
    accountById: (id) => byId.get(id),
    balanceOf: (id) => opening(id) + (moved.get(id) ?? 0),
    balanceAt: (id, at) =>
      txs.reduce((sum, tx) => (tx.createdAt <= at ? sum + walletEffectOn(tx, id) : sum), opening(id)),
  }
}

/** The balance as if a transaction had not been made: what its form shows while it is edited. */
export function balanceWithout(book: WalletBook, id: string, txUid?: string): number {
  const left = txUid && book.transactions.find((tx) => tx.uid === txUid)
  return book.balanceOf(id) - (left ? walletEffectOn(left, id) : 0)
}

/** All accounts together, without the cash in hand. */
export const accountsTotal = (book: WalletBook): number =>
  book.accounts.reduce((sum, account) => sum + book.balanceOf(account.uid), 0)

export const lowBalanceAccounts = (book: WalletBook): WalletAccount[] =>
  book.accounts.filter((account) => account.lowAlert > 0 && book.balanceOf(account.uid) < account.lowAlert)

/** Another transaction with the same printed id. */
export const findTid = (book: WalletBook, tid: string, exceptUid = ''): WalletTx | undefined => {
  const wanted = tid.trim().toLowerCase()
  return wanted
    ? book.transactions.find((tx) => tx.uid !== exceptUid && tx.tid.trim().toLowerCase() === wanted)
    : undefined
}

export const transactionsBetween = (book: WalletBook, from: number, to: number): WalletTx[] =>
  book.transactions.filter((tx) => tx.createdAt >= from && tx.createdAt <= to)

/** The transactions that act on an account or, with "cash", on the cash in hand. */
export const transactionsOf = (book: WalletBook, id: string): WalletTx[] =>
  book.transactions.filter((tx) => walletMovements(tx).some(([moved]) => moved === id))

/** The name of a transaction's account: as it is called now, or as it was when the account is gone. */
export const walletAccountLabel = (book: WalletBook, id: string, storedName: string): string =>
  id === '' || id === cashId ? 'Cash' : (book.accountById(id)?.name ?? (storedName || 'Account'))
