/*
 * Lists the customers with their balances, the ages of their dues and their limits, opens a khata
 * from a row and exports the list. CustomersScreen joins its own filters and figures with those
 * that CustomerPages brings for the kind of shop. columnsOf builds the table for wide screens,
 * CustomerRow draws the row of a phone, and listReport turns the rows left after search and
 * filters into a report. All of them ask customerBalance for what a customer owes, so the same
 * customer has the same balance in each.
 */
import { useMemo } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import type { Report } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import type { TradeStore } from '../BooksStore.ts'
import { partyKindOf } from '../items/rates.ts'
import { useTrade } from '../useBooks.ts'
import { agingNow, byBalance, isOverLimit, oldUdhaar } from './aging.ts'
import { customerBalance, receivableTotal } from './balances.ts'
import { CustomerKhataScreen } from './CustomerKhataScreen.tsx'
import type { CustomerPages } from './CustomerPages.ts'
import type { TradeCustomer } from './party.ts'
import { editCustomer } from './partyForms.tsx'

/**
 * Headings for the three amounts of agingNow, in its order, used by both the table and the report.
 * Changing the order here would put amounts under the wrong heading.
 */
const ageLabels = ['0-30 din', '30-60 din', '60+ din']

/** The customers with what each owes, and for how long. */
export function CustomersScreen({ pages, recordId, sub }: { pages: CustomerPages } & EntryProps) {
  const books = useTrade()
  const isPhone = useIsPhone()
  const form = isPhone ? 'compact' : 'badge'
  // Shared by a pressed row and by the record the menu entry names. Only the id is handed on, and
  // the khata page looks the customer up itself.
  const openKhata = (id: string) => openPage(<CustomerKhataScreen pages={pages} id={id} />)
  useOpenedRecord(recordId, openKhata)
  // Sorted again only when useTrade hands over a different books object. Other renders, such as
  // one after a change of width, reuse the order.
  const customers = useMemo(() => byBalance(books.customers.rows, (id) => customerBalance(books, id)), [books])
  const receivable = receivableTotal(books)
  // Counted over all customers and not over the found ones, so the chip and the tile show the same
  // number whatever is searched.
  const overLimit = customers.filter((customer) => isOverLimit(books, customer)).length
  const { words } = pages
  const { kinds, last = [], more = [] } = pages.filters(books)
  // The kind's own chips stand after "Sab", and its last ones close the row. The values matter
  // beyond this list: the tile for the limit chooses "over" by name, so renaming it here alone
  // would break that tile.
  const choices = [
    { value: 'all', label: 'Sab' },
    ...kinds,
    { value: 'due', label: 'Baqi wale', keeps: ({ uid }: TradeCustomer) => isDue(customerBalance(books, uid)) },
    { value: 'over', label: `Limit se upar (${overLimit})`, keeps: (one: TradeCustomer) => isOverLimit(books, one) },
    ...last,
  ]
  // The filter is taken off because StatTile gets the rest spread as props. It also decides
  // whether the tile can be pressed: without a filter there is nothing to choose.
  const { filter, ...own } = pages.figure(books)
  // The tiles count every customer, whereas the subtitle on a phone adds up only the found rows.
  // choose finds its filter by the label "Qisam", so that word has to match the label given in
  // filters. The old dues show 0 until the books are loaded, and the tile of the kind and the one
  // for the limit are left out on a phone.
  return (
    <ListPage
      title={isPhone ? words.phoneTitle : words.title}
      subtitle={(found) =>
        isPhone ? `${found.length} customers • ${money(receivableTotal(books, found).total)} baqi` : words.subtitle
      }
      rows={customers}
      rowKey={({ uid }) => uid}
      loadingOlder={!books.loaded}
      search={{ hint: words.searchHint, texts: ({ name, phone, city, sites }) => [name, phone, [city, ...sites]] }}
      filters={[{ label: 'Qisam', choices, start: sub }, ...more]}
      figures={(_, { choose }) => (
        <Grid gap={10}>
          <StatTile
            form={form}
            icon="due_list"
            tone="danger"
            label="Kul udhaar (lena)"
            value={<Money amount={receivable.total} />}
            sub={`${receivable.count} customers`}
          />
          <StatTile
            form={form}
            icon="clock"
            tone="warning"
            label="Purana (60+ din)"
            value={<Money amount={books.loaded ? oldUdhaar(books) : 0} />}
          />
          {!isPhone && <StatTile form={form} {...own} onOpen={filter ? () => choose('Qisam', filter) : undefined} />}
          {!isPhone && (
            <StatTile
              form={form}
              icon="limit"
              tone="danger"
              label="Limit se upar"
              value={overLimit}
              onOpen={() => choose('Qisam', 'over')}
            />
          )}
        </Grid>
      )}
      columns={isPhone ? undefined : columnsOf(books, pages)}
      row={(customer) => <CustomerRow books={books} pages={pages} customer={customer} />}
      rowHeight={isPhone ? 62 : 52}
      onOpen={({ uid }) => openKhata(uid)}
      actions={(found) => [
        { label: 'PDF / Excel', icon: 'pdf', run: () => exportReport(books.shop, listReport(books, pages, found)) },
      ]}
      add={{ label: 'Naya customer', icon: 'add', run: () => editCustomer(books, pages) }}
      empty={{ icon: 'customers', title: 'Koi customer nahi' }}
    />
  )
}

/**
 * One source for the table, the phone's row and the report, so a kind reads the same in all three.
 */
const kindLabel = (books: TradeStore, { kind }: TradeCustomer) => partyKindOf(books.kind, kind).customerLabel

function columnsOf(books: TradeStore, { column, tones }: CustomerPages): Column<TradeCustomer>[] {
  // The position ties tone, heading and amount together. Ages of 500, 0 and 1200 give 500 in the
  // usual tone, a muted dash, and 1200 in danger. Sorting uses the number itself, not the drawn
  // text.
  const ages = ([undefined, 'warning', 'danger'] as const).map((tone, at): Column<TradeCustomer> => {
    const due = (customer: TradeCustomer) => agingNow(books, customer)[at]
    const cell = (amount: number) => (
      <Text tone={isDue(amount) ? tone : 'muted'}>{isDue(amount) ? amountText(amount) : '—'}</Text>
    )
    return { label: ageLabels[at], align: 'right', sortBy: due, cell: (one) => (books.loaded ? cell(due(one)) : '…') }
  })
  // Being over the limit is tested first, so it shows in danger although the amount is also due. A
  // due within the limit stays in plain ink, and a cleared khata or an advance is shown as
  // success.
  const balanceCell = (customer: TradeCustomer) => {
    const balance = customerBalance(books, customer.uid)
    return (
      <Text size="heading" tone={isOverLimit(books, customer) ? 'danger' : isDue(balance) ? 'ink' : 'success'}>
        <Money amount={balance} />
      </Text>
    )
  }
  // The kind's own column stands between "Qisam" and the ages. A kind without a tone of its own
  // gets "info", and a limit of 0 means none is set, so it is drawn as a dash.
  return [
    {
      label: 'Naam',
      flex: 2.2,
      sortBy: ({ name }) => name,
      cell: ({ name, phone }) => <TwoLineText title={name} sub={phone} />,
    },
    { label: 'Qisam', flex: 1.3, cell: (one) => <Pill tone={tones[one.kind] ?? 'info'}>{kindLabel(books, one)}</Pill> },
    { label: column.label, flex: 1.8, cell: (one) => <Text oneLine>{column.text(one)}</Text> },
    ...ages,
    { label: 'Limit', align: 'right', cell: ({ limit }) => (limit > 0 ? amountText(limit) : '—') },
    {
      label: 'Kul baqi',
      flex: 1.4,
      align: 'right',
      sortBy: ({ uid }) => customerBalance(books, uid),
      cell: balanceCell,
    },
  ]
}

/**
 * With no columns to set amounts apart, any due is in danger here, unlike in the table. The pill
 * takes the place of the limit once it is passed, and a customer without a limit gets neither.
 */
function CustomerRow({ books, pages, customer }: { books: TradeStore; pages: CustomerPages; customer: TradeCustomer }) {
  const { uid, name, kind, city, phone, limit } = customer
  const balance = customerBalance(books, uid)
  return (
    <>
      <Avatar name={name} size={38} tone={pages.tones[kind] ?? 'info'} />
      <TwoLineText title={name} sub={dotted(kindLabel(books, customer), city, phone, pages.rowDetail(customer))} />
      <Stack gap={0} align="end">
        <Text size="heading" tone={isDue(balance) ? 'danger' : 'success'}>
          <Money amount={balance} />
        </Text>
        {isOverLimit(books, customer) ? (
          <Pill tone="danger">Limit se upar</Pill>
        ) : (
          limit > 0 && <Text size="label">Limit {money(limit)}</Text>
        )}
      </Stack>
    </>
  )
}

function listReport(
  books: TradeStore,
  { words, exported }: CustomerPages,
  customers: readonly TradeCustomer[],
): Report {
  // Totals are for the customers handed in, so a report of a filtered list adds up to its own
  // rows.
  const total = money(receivableTotal(books, customers).total)
  const texts = ['Naam', 'Qisam', ...exported.map(([label]) => label), 'Phone']
  const amounts = ['Limit', ...ageLabels, 'Kul baqi']
  // The cells must keep the order of texts and then amounts, as nothing but the position links a
  // cell to its heading. Limits and balances stay plain numbers here.
  const rows = customers.map((customer) => [
    customer.name,
    kindLabel(books, customer),
    ...exported.map(([, text]) => text(customer)),
    customer.phone,
    customer.limit,
    ...agingNow(books, customer),
    customerBalance(books, customer.uid),
  ])
  // The amount columns are given by position, counted from 0 and starting after the texts. With
  // two exported columns there are 5 texts, so the 5 amounts are columns 5 to 9.
  return {
    title: words.exportTitle,
    subtitle: `${customers.length} customers • baqi ${total}`,
    sections: [{ headers: [...texts, ...amounts], rows, amounts: amounts.map((_, at) => texts.length + at) }],
    summary: [
      ['Kul udhaar', total],
      ['60+ din', money(oldUdhaar(books, customers))],
    ],
  }
}
