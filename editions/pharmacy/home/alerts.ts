/*
 * Gathers what the pharmacy needs to be told today: expired and expiring batches, medicines
 * running low, overdue payments to distributors and customers due for their monthly medicines. The
 * alerts and the menu badges take their expiry figures from the same guarded watch list, so both
 * stay at nothing until the books are loaded.
 */
import { isDue } from '#core/formats/tolerances.ts'
import { countedAlert, type KindAlerts } from '#editions/shared/shell/alerts.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { money } from '#kit/formats/money.ts'
import { type PharmacyStore, pharmacy } from '../kind.ts'
import { entries } from '../menu.ts'
import { totalOverdue } from '../parties/dues.ts'
import { type ExpiringBatch, expiryWatchList, shortMedicines } from '../stock/stock.ts'

export const expiringTitle = ({ settings }: PharmacyStore): string => `dawaiyan ${settings.expiryDays} din mein expire`

/** Reading the batches of all medicines for the first time takes a moment, which the program's start is spared. */
export const watchedOnceLoaded = (books: PharmacyStore): readonly ExpiringBatch[] =>
  books.loaded ? expiryWatchList(books) : []

export const pharmacyAlerts: KindAlerts = (shop) => {
  const books = booksStore(shop, pharmacy)
  // Shared by the two expiry alerts, which spread it and add their own tone and title.
  const batches = { icon: 'expiry', name: ({ medicine }: ExpiringBatch) => medicine.name, named: 4, entry: entries.exp }
  const watched = watchedOnceLoaded(books)
  // Before the books are loaded the overdue counts as 0, so no total is worked out from half-read
  // records.
  const overdue = books.loaded ? totalOverdue(books) : 0
  // The day of the month in local time, compared with each customer's remindDay: on 5 March it is
  // 5.
  const today = new Date().getDate()
  // A customer without regular medicines has nothing to be reminded of and is left out.
  const dueToday = books.customers.where('remindDay', today).filter(({ regular }) => regular.length > 0)
  const name = (named: { name: string }) => named.name
  // The first two alerts split the watch list at zero days: a batch at -1 has expired, while one
  // at 0 still counts as expiring.
  return [
    countedAlert(
      watched.filter(({ days }) => days < 0),
      { ...batches, tone: 'danger', title: 'batch expire ho chuke' },
    ),
    countedAlert(
      watched.filter(({ days }) => days >= 0),
      { ...batches, tone: 'warning', title: expiringTitle(books) },
    ),
    countedAlert(shortMedicines(books), {
      icon: 'short_list',
      tone: 'warning',
      title: 'dawaiyan kam reh gayi',
      name,
      named: 4,
      entry: entries.short,
    }),
    isDue(overdue) && {
      icon: 'distributor',
      tone: 'danger',
      title: `Distributors ka overdue ${money(overdue)}`,
      detail: 'Payment ka waqt guzar gaya',
      entry: entries.dist,
    },
    countedAlert(dueToday, {
      icon: 'customers',
      tone: 'kind',
      title: 'customers ki mahine ki dawai',
      name,
      entry: entries.cust,
      sub: 'month',
    }),
  ]
}

/** The counts of the menu's rows: `{ ...entries.exp, ...badges.expiry }`. */
export const badgesOf = (books: PharmacyStore) => ({
  expiry: { badge: watchedOnceLoaded(books).length, urgent: true },
  short: { badge: shortMedicines(books).length },
})
