/*
 * Makes the group of bills for a search, drawn from the store's bill rows and opened by their
 * `uid`.
 */
import { searchGroup } from '#kit/shells/SearchPage.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { BillTile } from '../bills/BillTile.tsx'
import { openBill } from '../bills/BillView.tsx'
import { billNumberText } from '../bills/bill.ts'
import { billPartyName } from '../parties/balances.ts'

/** The bills among the results of the top bar's search. */
export const billsFound = (books: BooksStore) =>
  searchGroup({
    title: 'BILLS',
    records: books.bills.rows,
    // A bill is found by its number as displayed, its party's name or its site.
    texts: (bill) => [billNumberText(books, bill), billPartyName(books, bill), [bill.site]],
    cap: 40,
    row: (bill) => <BillTile books={books} bill={bill} />,
    open: ({ uid }) => openBill(uid),
  })
