/*
 * Gives today's wallet transactions together with their book and totals.
 */
import { useMemo } from 'react'
import { transactionsBetween, type WalletBook } from '../../core/records/walletBook.ts'
import { summarizeWalletTx, type WalletTotals } from '../../core/records/walletTotals.ts'
import type { WalletTx } from '../../core/records/walletTx.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { walletBook } from '../../core/shop/wallet.ts'
import { useToday } from './useToday.ts'

interface WalletDay {
  book: WalletBook
  /** today's, newest first */
  txs: readonly WalletTx[]
  totals: WalletTotals
}

export function useWalletDay(): WalletDay {
  const book = useShop(walletBook)
  const today = useToday()
  // `useToday` keeps the same object while the day is the same, so this is calculated again only
  // for another book or a new day. The totals are made from the very `txs` returned beside them,
  // so the two agree.
  return useMemo(() => {
    const txs = transactionsBetween(book, today.start, today.end)
    return { book, txs, totals: summarizeWalletTx(txs) }
  }, [book, today])
}
