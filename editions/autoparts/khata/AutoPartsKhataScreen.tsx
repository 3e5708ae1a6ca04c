/*
 * Fits the shared customers screen to an auto-parts shop by passing it one fixed `pages` object of
 * words, colours, columns, filters and extra sections. The functions in it receive the books on
 * each call, so they hold no state of their own. The cheque figure and the cheque filter both
 * start from `comingCheques`, which keeps their counts equal, while the section on a single
 * customer lists past cheques too.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { TradeStore } from '#editions/shopTemplate/BooksStore.ts'
import { customerPayments } from '#editions/shopTemplate/parties/balances.ts'
import type { CustomerPages } from '#editions/shopTemplate/parties/CustomerPages.ts'
import { CustomersScreen } from '#editions/shopTemplate/parties/CustomersScreen.tsx'
import type { TradeCustomer } from '#editions/shopTemplate/parties/party.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import type { AutoPartsStore } from '../kind.ts'

/** A cheque is a payment, and counts from the moment it is entered. It is still to come until a day after its date. */
const comingCheques = ({ payments }: TradeStore) =>
  payments
    .where('method', 'cheque')
    .filter(({ kind, amount, date }) => kind === 'cust' && amount > 0 && date > Date.now() - dayLength)

/**
 * One choice of a filter: `keeps` decides which customers stay in the list while it is chosen.
 */
const choice = (value: string, label: string, keeps: (customer: TradeCustomer) => boolean) => ({ value, label, keeps })

const pages: CustomerPages = {
  words: {
    title: 'Customers / Khata',
    phoneTitle: 'Khata',
    subtitle: 'Mechanic, dealer, retail • limit, aging 30/60/90, cheque, wasooli',
    searchHint: 'Naam, phone, shehar ya gari',
    exportTitle: 'Customers / Khata (aging)',
    newTitle: 'Naya customer / mechanic / dealer',
    nameLabel: 'Naam (jaise Akram Auto Workshop)',
    sitesLabel: 'Gariyan (comma se: Corolla LEA-1234, City ABC-55)',
    sites: 'Gariyan',
    oldest: '60-90+ din',
  },
  tones: { mechanic: 'orange', wholesale: 'violet', dealer: 'violet' },
  column: { label: 'Shehar / salesman', text: ({ city, salesman }) => dotted(city, salesman) },
  rowDetail: ({ salesman }) => (salesman ? `SM ${salesman}` : ''),
  exported: [
    ['Shehar', ({ city = '' }) => city],
    ['Salesman', ({ salesman = '' }) => salesman],
  ],
  salesmen: ({ settings }: AutoPartsStore) => settings.salesmen.map(({ n }) => n),
  figure(books) {
    // Cheques of 5,000 and 12,000 still to come show as 17,000 with '2 cheque' beneath. The
    // `filter` below names the value of the choice that `filters` builds, so the two texts must
    // stay the same.
    const cheques = comingCheques(books)
    const value = <Money amount={sumOf(cheques, ({ amount }) => amount)} />
    return {
      icon: 'cheque',
      tone: 'info',
      label: 'Cheque (PDC) aane wale',
      value,
      sub: `${cheques.length} cheque`,
      filter: 'cheque',
    }
  },
  filters(books: AutoPartsStore) {
    const hasDealers = books.settings.mode !== 'retail'
    const cheques = comingCheques(books)
    // Holds each customer once, however many cheques he gave. The label counts cheques, so three
    // from one customer read as (3) and leave one row in the list.
    const drawers = new Set(cheques.map(({ party }) => party))
    // Customers are matched by the exact text of the name, so one stored under another spelling is
    // not found by this choice.
    const salesmen = books.settings.salesmen.map(({ n }) => choice(n, n, ({ salesman }) => salesman === n))
    // Wholesale customers come under the 'Dealer' choice. In retail mode that choice and the
    // salesman filter both drop out, and the cheque choice is there only while a cheque is still
    // to come.
    return {
      kinds: [
        choice('mechanic', 'Mechanic', ({ kind }) => kind === 'mechanic'),
        ...(hasDealers ? [choice('dealer', 'Dealer', ({ kind }) => kind === 'dealer' || kind === 'wholesale')] : []),
      ],
      last:
        cheques.length > 0
          ? [choice('cheque', `Cheque aane wale (${cheques.length})`, ({ uid }) => drawers.has(uid))]
          : [],
      more:
        hasDealers && salesmen.length > 0
          ? [{ label: 'Salesman', choices: [{ value: '', label: 'Sab salesman' }, ...salesmen] }]
          : [],
    }
  },
  // Adds a section on the customer's cheques, or nothing when he has none. It shows at most eight,
  // the first ones in the order `customerPayments` returns them. Inside the map `uid` is that of
  // the payment and hides the customer's.
  info(books, { uid }) {
    const cheques = customerPayments(books, uid).filter(({ method }) => method === 'cheque')
    if (cheques.length === 0) return null
    return (
      <>
        <SectionTitle>Cheques</SectionTitle>
        {cheques.slice(0, 8).map(({ uid, date, ref, amount }) => {
          // Stricter than `comingCheques`, which allows a day more: a cheque whose date lies two
          // hours back still counts there, but has no '(PDC)' here.
          const isPostDated = date > Date.now()
          const label = `${dateText(date)} • ${ref ? `#${ref}` : 'cheque'}${isPostDated ? ' (PDC)' : ''}`
          return (
            <KeyValueRow
              key={uid}
              label={label}
              value={<Money amount={amount} />}
              tone={isPostDated ? 'info' : 'success'}
            />
          )
        })}
      </>
    )
  },
}

export const AutoPartsKhataScreen = (props: EntryProps) => <CustomersScreen pages={pages} {...props} />
