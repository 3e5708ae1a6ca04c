import { booksStore } from '../../books/BooksStore.ts'
import { tradeAlerts } from '../../books/dashboard/tradeAlerts.ts'
import { customerName } from '../../books/parties/balances.ts'
import type { KindAlerts } from '../../shared/shell/alerts.ts'
import { isPendingClaim } from '../claims/claim.ts'
import { type AutoPartsStore, autoParts } from '../kind.ts'

export const autoPartsAlerts: KindAlerts = (shop) => {
  const books = booksStore(shop, autoParts)
  return tradeAlerts(
    books,
    'party',
    books.settings.mode !== 'retail' && {
      title: 'dealer order chal rahe',
      name: ({ cust }) => customerName(books, cust),
    },
  )
}

/** The number of claims that a supplier has neither met nor refused. */
export const openClaims = (books: AutoPartsStore): number =>
  books.returns.where('kind', 'sup').filter(isPendingClaim).length
