/*
 * Gives the trade shells their menu badges and their top bar search. Both read everything from the
 * store they are given: the badges are counts taken at the call, and the search is a list of
 * groups, one for each sort of record, that say what to match, how to draw a hit and what to open.
 */
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { searchGroup } from '#kit/shells/SearchPage.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import type { TradeStore } from '../BooksStore.ts'
import { isRunning } from '../deliveries/delivery.ts'
import { ItemRow } from '../items/ItemRow.tsx'
import { matchesItemSearch } from '../items/itemSearch.ts'
import { booksEntries } from '../menu.ts'
import { billPartyName, customerBalance, supplierBalance } from '../parties/balances.ts'
import { QuotationTile } from '../quotations/QuotationTile.tsx'
import { openQuotation } from '../quotations/QuotationView.tsx'
import { openQuotations, quotationNumberText } from '../quotations/quotation.ts'
import { shortStockItems } from '../stock/stock.ts'
import { billsFound } from './billsFound.tsx'

// What the shells of auto parts and hardware have in common.

/** The counts of the side menu's rows: `{ ...entries.items, ...badges.short }`. */
export function tradeBadges(books: TradeStore) {
  // These are plain numbers, so the function has to be called again for the badges to follow the
  // books. Only short stock is marked urgent.
  return {
    short: { badge: shortStockItems(books).length, urgent: true },
    quotations: { badge: openQuotations(books).length },
    deliveries: { badge: books.deliveries.rows.filter(isRunning).length },
  }
}

/** The search of the top bar. */
export function tradeSearch(books: TradeStore) {
  const { kind } = books
  // Kept as a function, so the rows are read when the groups are asked for and not when the search
  // is set up.
  const groups = () => [
    searchGroup({
      title: kind.words.items.toUpperCase(),
      records: books.items.rows,
      // Items offer no texts of their own; `matchesItemSearch` alone decides whether one is a hit,
      // with the kind at hand.
      texts: () => [],
      alsoMatches: (item, text) => matchesItemSearch(kind, item, text),
      cap: 40,
      row: (item) => <ItemRow books={books} item={item} />,
      open: ({ uid }) => openEntry(booksEntries.items, { recordId: uid }),
    }),
    searchGroup({
      title: kind.words.customersFound,
      records: books.customers.rows,
      // A customer with several sites can be found by any of them, as the sites are spread in
      // beside the city.
      texts: ({ name, phone, city, sites }) => [name, phone, [city, ...sites]],
      cap: 20,
      // The colour follows `isDue` and not the sign of the balance, so the rule for what counts as
      // owed stays in one place.
      row: ({ uid, name, phone, sites }) => (
        <>
          <Avatar name={name} />
          <TwoLineText title={name} sub={dotted(phone, ...sites)} />
          <Text size="heading" tone={isDue(customerBalance(books, uid)) ? 'danger' : 'success'}>
            <Money amount={customerBalance(books, uid)} />
          </Text>
        </>
      ),
      // Items, customers and suppliers open through their menu entry with a `recordId`, whereas
      // bills and quotations have open functions of their own.
      open: ({ uid }) => openEntry(booksEntries.cust, { recordId: uid }),
    }),
    searchGroup({
      title: 'SUPPLIERS',
      records: books.suppliers.rows,
      texts: ({ name, phone, company }) => [name, phone, [company]],
      cap: 20,
      row: ({ uid, name, phone, company }) => (
        <>
          <Avatar name={name} />
          <TwoLineText title={name} sub={dotted(company, phone)} />
          <Money amount={supplierBalance(books, uid)} />
        </>
      ),
      open: ({ uid }) => openEntry(booksEntries.sup, { recordId: uid }),
    }),
    billsFound(books),
    searchGroup({
      title: 'QUOTATIONS',
      records: books.quotations.rows,
      texts: (quotation) => [quotationNumberText(quotation), billPartyName(books, quotation), [quotation.site]],
      cap: 20,
      row: (quotation) => <QuotationTile books={books} quotation={quotation} />,
      open: ({ uid }) => openQuotation(uid),
    }),
  ]
  // `groups` is handed over uncalled; the hint is the kind's own wording.
  return { hint: kind.words.search.all, groups }
}
