import { useMemo } from 'react'
import { useShop } from '../../../core/shop/useShop.ts'
import { useToday } from '../../../shell/home/useToday.ts'
import type { WalletTx } from '../../shared/wallet/walletTx.ts'
import { walletBook } from '../book/shopWallet.ts'
import { transactionsBetween, type WalletBook } from '../book/walletBook.ts'
import { summarizeWalletTx, type WalletTotals } from '../book/walletTotals.ts'

interface WalletDay {
  book: WalletBook
  /** today's, newest first */
  txs: readonly WalletTx[]
  totals: WalletTotals
}

export function useWalletDay(): WalletDay {
  const book = useShop(walletBook)
  const today = useToday()
  return useMemo(() => {
    const txs = transactionsBetween(book, today.start, today.end)
    return { book, txs, totals: summarizeWalletTx(txs) }
  }, [book, today])
}
