import { useMemo } from 'react'
import { useShop } from '#core/shop/useShop.ts'
import type { WalletTx } from '#editions/shared/wallet/walletTx.ts'
import { useToday } from '#shell/home/useToday.ts'
import { walletBook } from '../book/shopWallet.ts'
import { isLoadedSince, transactionsBetween, type WalletBook } from '../book/walletBook.ts'
import { summarizeWalletTx, type WalletTotals } from '../book/walletTotals.ts'

interface WalletDay {
  book: WalletBook
  /** today's, newest first */
  txs: readonly WalletTx[]
  totals: WalletTotals
  /** false while today's transactions are still being read */
  isLoaded: boolean
}

export function useWalletDay(): WalletDay {
  const book = useShop(walletBook)
  const today = useToday()
  return useMemo(() => {
    const txs = transactionsBetween(book, today)
    return { book, txs, totals: summarizeWalletTx(txs), isLoaded: isLoadedSince(book, today.start) }
  }, [book, today])
}
