import { isDue } from '#core/formats/tolerances.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { countedAlert, type KindAlerts } from '#editions/shared/shell/alerts.ts'
import { money } from '#kit/formats/money.ts'
import type { TradeStore } from '../BooksStore.ts'
import { type DeliveryOrder, isRunning } from '../deliveries/delivery.ts'
import { displayName } from '../items/item.ts'
import { booksEntries } from '../menu.ts'
import { isOverLimit, oldUdhaar } from '../parties/aging.ts'
import { billPartyName } from '../parties/balances.ts'
import { openQuotations, validTill } from '../quotations/quotation.ts'
import { shortStockItems } from '../stock/stock.ts'

export const shortStockTitle = ({ kind }: TradeStore): string => `${kind.words.items.toLowerCase()} kam reh gaye`

interface DeliveryWords {
  title: string
  name: (delivery: DeliveryOrder) => string
}

/** What wants attention in a shop. `party` is what the kind calls those who have a limit. */
export function tradeAlerts(
  books: TradeStore,
  party: string,
  deliveries: DeliveryWords | false,
): ReturnType<KindAlerts> {
  const { items, cust, del, quo } = booksEntries
  const overLimit = books.customers.rows.filter((customer) => isOverLimit(books, customer))
  const old = books.loaded ? oldUdhaar(books) : 0
  const ending = openQuotations(books).filter((quotation) => validTill(quotation) - Date.now() < 2 * dayLength)
  return [
    countedAlert(shortStockItems(books), {
      icon: 'stocks',
      tone: 'danger',
      title: shortStockTitle(books),
      name: displayName,
      named: 4,
      entry: items,
      sub: 'short',
    }),
    countedAlert(overLimit, {
      icon: 'limit',
      tone: 'danger',
      title: `${party} limit se upar`,
      name: ({ name }) => name,
      entry: cust,
      sub: 'over',
    }),
    isDue(old) && {
      icon: 'clock',
      tone: 'warning',
      title: `Purana udhaar (60+ din) ${money(old)}`,
      detail: 'Wasooli ka waqt',
      entry: cust,
    },
    deliveries &&
      countedAlert(books.deliveries.rows.filter(isRunning), {
        icon: 'delivery',
        tone: 'info',
        ...deliveries,
        entry: del,
      }),
    countedAlert(ending, {
      icon: 'quotation',
      tone: 'violet',
      title: 'quotation ki muddat khatam ho rahi',
      name: (quotation) => billPartyName(books, quotation),
      entry: quo,
    }),
  ]
}
