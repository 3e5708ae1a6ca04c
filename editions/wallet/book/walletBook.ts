import type { DateRange } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { FamilyView } from '#core/shop/lists/FamilyList.ts'
import { placeIn } from '#core/shop/lists/sortedRows.ts'
import type { TalliesView } from '#core/shop/lists/TallyList.ts'
import {
  cashId,
  tidKey,
  type WalletTx,
  walletEffectOn,
  walletMovements,
  walletTallies,
} from '#editions/shared/wallet/walletTx.ts'
import type { WalletAccount } from '../accounts/walletAccount.ts'

/** The accounts and transactions of a wallet agent with what follows from them: what every wallet screen reads. */
export interface WalletBook {
  /** by name, those no longer used last */
  readonly accounts: readonly WalletAccount[]
  readonly openingCash: number
  /** Newest first. Older ones may still be coming, while balances and udhaar are complete from the start. */
  readonly transactions: FamilyView<WalletTx, 'customer' | 'printedId'>
  /** udhaar given less wasooli, by the customer's key */
  readonly owed: ReadonlyMap<string, number>
  accountById(id: string): WalletAccount | undefined
  /** the accounts of that moment: those of today, and those deleted since */
  accountsAt(at: number): readonly WalletAccount[]
  /** what an account, or with "cash" the cash in hand, holds now */
  balanceOf(id: string): number
}

export function walletBookOf(
  documents: readonly WalletAccount[],
  transactions: WalletBook['transactions'],
  tallies: TalliesView,
  deleted: readonly WalletAccount[] = [],
): WalletBook {
  const isCash = (account: WalletAccount) => account.uid === cashId || account.kind === 'cash'
  const listed = (documents: readonly WalletAccount[]) =>
    documents
      .filter((account) => !isCash(account) && account.kind !== 'meta')
      .toSorted((a, b) => Number(b.active) - Number(a.active) || a.name.localeCompare(b.name))
  const accounts = listed(documents)
  const byId = new Map(accounts.map((account) => [account.uid, account]))
  const openingCash = documents.find(isCash)?.openingBalance ?? 0
  const openings = new Map([...deleted, ...accounts].map(({ uid, openingBalance }) => [uid, openingBalance]))
  const opening = (id: string) => (id === cashId ? openingCash : (openings.get(id) ?? 0))
  return {
    accounts,
    openingCash,
    transactions,
    owed: tallies.of(walletTallies.owed).sums,
    accountById: (id) => byId.get(id),
    accountsAt: (at) => listed([...accounts, ...deleted.filter(({ deletedAt }) => deletedAt > at)]),
    balanceOf: (id) => roundMoney(opening(id) + tallies.get(walletTallies.moved, id)),
  }
}

/** The balance up to and with a moment: today's, less what has happened since. */
export function balanceAt(book: WalletBook, id: string, at: number): number {
  const later = transactionsBetween(book, { start: at + 1, end: Number.POSITIVE_INFINITY })
  return roundMoney(later.reduce((balance, tx) => balance - walletEffectOn(tx, id), book.balanceOf(id)))
}

/** The balance as if a transaction had not been made: what its form shows while it is edited. */
export function balanceWithout(book: WalletBook, id: string, txUid = ''): number {
  const left = book.transactions.get(txUid)
  return book.balanceOf(id) - (left ? walletEffectOn(left, id) : 0)
}

/** These accounts together; without a list all of them, but not the cash in hand. */
export const accountsTotal = (book: WalletBook, accounts = book.accounts): number =>
  sumOf(accounts, (account) => book.balanceOf(account.uid))

export const lowBalanceAccounts = (book: WalletBook): WalletAccount[] =>
  book.accounts.filter((account) => account.lowAlert > 0 && book.balanceOf(account.uid) < account.lowAlert)

/** Another transaction with the same printed id, in any letter case. */
export const findTid = (book: WalletBook, tid: string, exceptUid = ''): WalletTx | undefined =>
  book.transactions.where('printedId', tidKey(tid)).find(({ uid }) => uid !== exceptUid)

/** Newest first. */
export function transactionsBetween(book: WalletBook, { start, end }: DateRange): WalletTx[] {
  const { rows } = book.transactions
  // The comparison never says "equal", so the place is that of the first older row.
  const firstBefore = (createdAt: number) =>
    placeIn<Pick<WalletTx, 'createdAt'>>(rows, { createdAt }, (tx, at) => (tx.createdAt < at.createdAt ? 1 : -1))
  return rows.slice(firstBefore(end + 1), firstBefore(start))
}

/** Whether all transactions from this moment on have been read. */
export const isLoadedSince = ({ transactions: { loaded, rows } }: WalletBook, at: number): boolean =>
  loaded || (rows.at(-1)?.createdAt ?? at) < at

/** The transactions of a period that act on an account or, with "cash", on the cash in hand. */
export const transactionsOf = (book: WalletBook, id: string, range: DateRange): WalletTx[] =>
  transactionsBetween(book, range).filter((tx) => walletMovements(tx).some(([moved]) => moved === id))

/** The name of a transaction's account: as it is called now, or as it was when the account is gone. */
export const walletAccountLabel = (book: WalletBook, id: string, storedName = ''): string =>
  id === '' || id === cashId ? 'Cash' : (book.accountById(id)?.name ?? (storedName || 'Account'))
