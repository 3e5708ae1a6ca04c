/*
 * Fills the shared shop shell with what a pharmacy needs: its menu, alerts, bill screens and
 * search. The shell component reads the store once and hands the same store to the badges, the
 * menu and the search groups. Menu items and search hits lead to the same entries, so a found
 * medicine or customer opens in the page that the menu also opens.
 */
import type { BooksScreens } from '#editions/shopTemplate/shell/BooksScreens.ts'
import { BooksShell, useBooksStore } from '#editions/shopTemplate/shell/BooksShell.tsx'
import { billsFound } from '#editions/shopTemplate/shell/billsFound.tsx'
import { searchGroup } from '#kit/shells/SearchPage.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import type { PharmacyBill } from './counter/bill.ts'
import { billLayout } from './counter/billLayout.ts'
import { badgesOf, pharmacyAlerts } from './home/alerts.ts'
import { type PharmacyStore, pharmacy } from './kind.ts'
import { MedicineTile } from './medicines/MedicineTile.tsx'
import { counterShortcuts, entries } from './menu.ts'
import { CustomerTile } from './parties/partyParts.tsx'
import { CustomerReturnScreen } from './returns/CustomerReturnScreen.tsx'
import { batchesOf } from './stock/stock.ts'

const screens: BooksScreens = {
  entries,
  billLayout,
  ReturnForm: CustomerReturnScreen,
  // The row appears only on a bill whose prescription was marked as seen; other bills get no row
  // rather than a "no".
  billRows: ({ parchi }: PharmacyBill) => (parchi ? [['Doctor ki parchi', 'Dekh li']] : []),
}

export function PharmacyShell() {
  const books = useBooksStore(pharmacy)
  // With an empty pharmacist the person has no name and the role is plain 'Owner'.
  const { pharmacist } = books.settings
  // Each badge is spread after its entry in the side menu, so its fields win over the entry's own;
  // an undefined badge changes nothing.
  const badges = badgesOf(books)
  return (
    <BooksShell
      books={books}
      screens={screens}
      secondLine={books.kind.licence?.(books.settings) || undefined}
      person={{ name: pharmacist, role: pharmacist ? 'Owner / Pharmacist' : 'Owner' }}
      sideMenu={[
        entries.dash,
        entries.sale,
        entries.bills,
        entries.meds,
        entries.pur,
        { ...entries.exp, ...badges.expiry },
        { ...entries.short, ...badges.short },
        entries.dist,
        entries.cust,
        entries.ret,
        entries.rep,
        entries.set,
      ]}
      places={[
        { ...entries.dash, icon: 'home', label: 'Home' },
        { ...entries.bills, label: 'Sales' },
        { ...entries.meds, label: 'Dawaiyan' },
      ]}
      moreTiles={[entries.formula, entries.purchaseBills]}
      alerts={pharmacyAlerts}
      shortcuts={[counterShortcuts.menu]}
      search={{ hint: 'Dawai, formula, batch ya bill # dhoondein', groups: () => searchGroups(books) }}
    />
  )
}

/**
 * Called through the `groups` function, so the batch texts of all medicines are gathered when the
 * search asks for its groups and not on each render of the shell. The caps hold medicines to 40
 * and customers to 20.
 */
const searchGroups = (books: PharmacyStore) => [
  searchGroup({
    title: 'DAWAIYAN',
    records: books.medicines.rows,
    // A recall names a batch that may be long sold.
    texts: ({ uid, name, formula, barcode }) => [
      name,
      barcode,
      ...batchesOf(books, uid, true).map(({ text }) => text),
      [formula],
    ],
    cap: 40,
    row: (medicine) => <MedicineTile books={books} medicine={medicine} />,
    // The uid goes along as `recordId`, so the entry is opened for that one medicine and not just
    // as a list.
    open: ({ uid }) => openEntry(entries.meds, { recordId: uid }),
  }),
  searchGroup({
    title: 'CUSTOMERS',
    records: books.customers.rows,
    texts: ({ name, phone }) => [name, phone],
    cap: 20,
    row: (customer) => <CustomerTile books={books} customer={customer} />,
    open: ({ uid }) => openEntry(entries.cust, { recordId: uid }),
  }),
  billsFound(books),
]
