/*
 * Hands the shop's books to the shared trade alerts, with wording for dealer orders unless the
 * mode is 'retail', when `false` goes in its place. It also counts the supplier claims that are
 * still pending, which the dashboard shows as a badge on its returns tile.
 */
import type { KindAlerts } from '#editions/shared/shell/alerts.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { tradeAlerts } from '#editions/shopTemplate/dashboard/tradeAlerts.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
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
