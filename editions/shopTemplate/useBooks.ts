import { createContext, use } from 'react'
import type { BooksKind, TradeKind } from './BooksKind.ts'
import type { BooksStore } from './BooksStore.ts'
import type { GoodsPages } from './items/GoodsPages.ts'
import type { BooksScreens } from './shell/BooksScreens.ts'

export const BooksContext = createContext<{ books: BooksStore; screens: BooksScreens } | undefined>(undefined)

function useBooksContext() {
  const context = use(BooksContext)
  if (!context) throw new Error('This screen stands outside a BooksShell. Hand `books` to a dialog as an argument.')
  return context
}

/**
 * The shop of a page: `useBooks()` in a screen for all kinds, `useBooks<typeof hardware>()` in a kind's own. It is
 * another object after every change of a document, so the page draws again.
 */
export const useBooks = <K extends BooksKind = BooksKind>() => useBooksContext().books as BooksStore<K>

/** For the screens that only auto parts and hardware have. */
export const useTrade = () => useBooks<TradeKind>()

/** What the kind adds to the template's screens. */
export const useScreens = (): BooksScreens => useBooksContext().screens

export function useGoodsPages(): GoodsPages {
  const { goods } = useScreens()
  if (!goods) throw new Error('This kind has not described its goods in its `screens`.')
  return goods
}
