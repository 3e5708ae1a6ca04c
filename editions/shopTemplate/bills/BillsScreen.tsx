import { memoize } from '#core/database/memoize.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { type Report, tableOf } from '#kit/data/report.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListCriteria, ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { type BooksStore, isTrade, reportHead } from '../BooksStore.ts'
import { billOpen } from '../parties/aging.ts'
import { billPartyName } from '../parties/balances.ts'
import { methodLabel } from '../parties/payment.ts'
import { openQuotations } from '../quotations/quotation.ts'
import { lineNames } from '../records.ts'
import { useBooks, useScreens } from '../useBooks.ts'
import { BillStatus, BillTile } from './BillTile.tsx'
import { openBill } from './BillView.tsx'
import { type BooksBill, billNet, billNumberText, billProfit } from './bill.ts'
import { foundTotals } from './foundTotals.ts'

const byStatus = (books: BooksStore): ListFilter<BooksBill> => ({
  label: 'Qisam',
  choices: [
    { value: '', label: allKinds },
    { value: 'cash', label: 'Cash', keeps: (bill) => !bill.cancelled && bill.method === 'cash' },
    { value: 'udhaar', label: 'Udhaar', keeps: (bill) => isDue(billOpen(books, bill)) },
    {
      value: 'other',
      label: 'Card / Online',
      keeps: ({ cancelled, method }) => !cancelled && method !== 'cash' && method !== 'udhaar',
    },
    { value: 'cancelled', label: 'Cancel', keeps: (bill) => bill.cancelled },
  ],
})

const allKinds = 'Har qisam'

type Totals = (found: readonly BooksBill[], criteria: ListCriteria) => ReturnType<typeof foundTotals>

/** Added up once for the bills that are found, though several places of the page show it. */
const totalsIn = memoize((books: BooksStore): Totals => {
  let last: { found: readonly BooksBill[]; key: string; totals: ReturnType<typeof foundTotals> } | undefined
  return (found, { range, text, filters }) => {
    const isNarrowed = text !== '' || filters[0] !== allKinds
    const key = [range.start, range.end, isNarrowed].join()
    if (last?.found !== found || last.key !== key)
      last = { found, key, totals: foundTotals(books, found, range, isNarrowed) }
    return last.totals
  }
})

export function BillsScreen() {
  const books = useBooks()
  const isPhone = useIsPhone()
  const { entries, quotationsUnderBills } = useScreens()
  const menu = useMenu()
  const openSale = menu.opener(entries.sale)
  const openList = quotationsUnderBills && menu.opener(entries.quo)
  const quotations: PageAction[] =
    openList && isTrade(books)
      ? [{ label: `Quotations (${openQuotations(books).length})`, icon: 'quotation', run: openList }]
      : []
  const newSale: PageAction[] = openSale && !isPhone ? [{ label: 'Nayi Sale', icon: 'add', run: openSale }] : []
  return (
    <ListPage
      title="Sales / Bills"
      subtitle={(found, criteria) => `${found.length} bills • ${money(totalsIn(books)(found, criteria).sale)}`}
      rows={books.bills.rows}
      version={books}
      loadingOlder={!books.bills.loaded}
      rowKey={(bill) => bill.uid}
      onOpen={(bill) => openBill(bill.uid)}
      search={{
        hint: books.kind.words.searchBills,
        texts: (bill) => [
          billNumberText(books, bill),
          billPartyName(books, bill),
          [bill.site, bill.salesman, lineNames(bill)],
        ],
      }}
      period={{ dateOf: (bill) => bill.date, choices: bookPeriods, start: 'today', chipsOnly: true }}
      filters={[byStatus(books)]}
      figures={(found, criteria) => (
        <Figures books={books} totals={totalsIn(books)(found, criteria)} showsUdhaar={!isPhone} />
      )}
      actions={(found, criteria) => [
        {
          label: 'PDF / Excel',
          icon: 'pdf',
          run: () => exportReport(books.shop, billsReport(books, found, criteria), reportHead(books)),
        },
        ...quotations,
        ...newSale,
      ]}
      columns={isPhone ? undefined : columnsOf(books)}
      row={(bill) => <BillTile books={books} bill={bill} />}
      cap={isPhone ? 200 : 300}
      empty={{
        icon: 'sales_list',
        title: 'Abhi koi bill nahi',
        text: '"Nayi Sale" se pehla bill banayein.',
        notFound: 'Koi bill nahi mila',
      }}
    />
  )
}

interface FiguresProps {
  books: BooksStore
  totals: ReturnType<Totals>
  showsUdhaar: boolean
}

function Figures({ books, totals, showsUdhaar }: FiguresProps) {
  const { count, sale, profit, open, back } = totals
  const showsProfit = !books.hidesCost
  const tiles = 2 + Number(showsProfit) + Number(showsUdhaar)
  return (
    <Grid columns={[tiles, tiles]}>
      <StatTile label="Bills" value={count} />
      <StatTile
        label="Sale"
        value={<Money amount={sale} />}
        sub={back.count > 0 && `wapsi ${money(-back.sale)} nikal kar`}
      />
      {showsProfit && <StatTile label="Profit" value={<Money amount={profit} />} valueTone={signTone(profit)} />}
      {showsUdhaar && <StatTile label="Udhaar" value={<Money amount={open} />} valueTone="danger" />}
    </Grid>
  )
}

function columnsOf(books: BooksStore): Column<BooksBill>[] {
  const profit: Column<BooksBill> = {
    label: 'Profit',
    width: 88,
    align: 'right',
    cell: (bill) => (
      <Text tone={signTone(billProfit(bill))}>
        <Money amount={billProfit(bill)} />
      </Text>
    ),
  }
  return [
    { label: 'Bill #', width: 76, cell: (bill) => <b>{billNumberText(books, bill)}</b> },
    { label: 'Tareekh', width: 150, cell: (bill) => dateTimeText(bill.date) },
    {
      label: 'Customer',
      flex: 2,
      cell: (bill) => (
        <TwoLineText
          title={billPartyName(books, bill)}
          sub={dotted(bill.site, bill.salesman && `Salesman ${bill.salesman}`)}
        />
      ),
    },
    { label: books.kind.words.items, cell: (bill) => <Text oneLine>{lineNames(bill)}</Text> },
    { label: 'Status', width: 96, cell: (bill) => <BillStatus books={books} bill={bill} /> },
    { label: 'Total', width: 96, align: 'right', cell: (bill) => <Money amount={billNet(bill)} /> },
    ...(books.hidesCost ? [] : [profit]),
  ]
}

function billsReport(books: BooksStore, bills: readonly BooksBill[], criteria: ListCriteria): Report {
  const { words } = books.kind
  const { count, sale, profit, open, back } = totalsIn(books)(bills, criteria)
  const sold = tableOf(bills, [
    ['Bill #', (bill) => billNumberText(books, bill)],
    ['Tareekh', ({ date }) => dateText(date)],
    ['Customer', (bill) => billPartyName(books, bill)],
    !!words.site && [words.site, ({ site }) => site],
    [words.bill?.lineCount ?? words.items, ({ lines }) => lines.length],
    ['Tareeqa', ({ cancelled, method }) => (cancelled ? 'Cancel' : methodLabel(method))],
    ['Total', billNet, 'amount'],
    !books.hidesCost && ['Profit', billProfit, 'amount'],
    ['Udhaar', (bill) => billOpen(books, bill), 'amount'],
  ])
  const sums = { Sale: sale, ...(!books.hidesCost && { Profit: profit }), Udhaar: open }
  const rowOf = (name: string, amounts: Record<string, number>) =>
    sold.headers.map((heading, at) => (at === 0 ? name : (amounts[heading] ?? '')))
  const returned = rowOf(`Wapsi (${back.count})`, { Total: back.sale, Profit: back.profit, Udhaar: 0 })
  const table = {
    ...sold,
    rows: back.count > 0 ? [...sold.rows, returned] : sold.rows,
    total: rowOf('Kul', { Total: sale, ...sums }),
  }
  const summary = Object.entries(sums).map(([name, sum]) => [name, money(sum)] as const)
  return { title: 'Sales / Bills', subtitle: `${criteria.period} • ${count} bills`, sections: [table], summary }
}
