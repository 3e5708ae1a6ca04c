/*
 * Shows how the stock of one item moved in a chosen period, and exports the same list. The opener
 * waits for the books; then the screen builds the whole ledger, cuts it to the period and hands it
 * on newest first. The bought, sold and party figures are summed from all lines of the period,
 * while the kind filter narrows just the listed movements, on the screen and in the report.
 */
import { useMemo, useState } from 'react'
import { isWithin } from '#core/formats/dates.ts'
import { quantityText, rateText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { RowsCard, TableCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import { type TradeStore, untilLoaded } from '#editions/shopTemplate/BooksStore.ts'
import { openBill } from '#editions/shopTemplate/bills/BillView.tsx'
import { categoryOf, displayName, type StockItem } from '#editions/shopTemplate/items/item.ts'
import { ItemGone } from '#editions/shopTemplate/items/itemParts.tsx'
import { signedQuantity } from '#editions/shopTemplate/stock/itemHistory.ts'
import { totalQty } from '#editions/shopTemplate/stock/stock.ts'
import { useTrade } from '#editions/shopTemplate/useBooks.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import { type Report, tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money, priceText } from '#kit/formats/money.ts'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { buildItemLedger, type ItemLedgerLine, ledgerFigures } from './itemLedger.ts'

/**
 * The wait comes first because the screen looks the item up in the store as soon as it renders,
 * and an item that is not found there is shown as gone. Passing on the uid alone makes the screen
 * read the store's item instead of the caller's copy.
 */
export async function openItemHistory(books: TradeStore, { uid }: StockItem): Promise<void> {
  await untilLoaded(books)
  void openPage(<ItemHistoryScreen id={uid} />)
}

/**
 * `toReversed` and the spread both make copies, so the shared list of periods keeps its own order
 * and labels for other screens.
 */
const periods = bookPeriods
  .toReversed()
  .map((choice) => (choice.value === 'all' ? { ...choice, label: 'Shuru se' } : choice))

/**
 * The empty value is falsy, which the screen reads as no filter. The other values must match the
 * `filter` names in `looks`, not the kinds themselves: 'ret' covers returns in both directions,
 * and 'adj' covers corrections and shifts.
 */
const filters = [
  { value: '', label: 'Sab' },
  { value: 'pur', label: 'Aaya (purchase)' },
  { value: 'sale', label: 'Bika' },
  { value: 'ret', label: 'Wapsi' },
  { value: 'adj', label: 'Theek / shift' },
]

/**
 * The opening stock has no `filter`, so it is listed under 'Sab' alone. The Record type makes the
 * compiler ask for an entry here when the ledger gets another kind.
 */
const looks: Record<ItemLedgerLine['kind'], { filter?: string; icon: IconKey; tone: Tone }> = {
  open: { icon: 'stocks', tone: 'neutral' },
  pur: { filter: 'pur', icon: 'purchase', tone: 'success' },
  sale: { filter: 'sale', icon: 'sale', tone: 'danger' },
  ret: { filter: 'ret', icon: 'return', tone: 'success' },
  sret: { filter: 'ret', icon: 'return', tone: 'danger' },
  adj: { filter: 'adj', icon: 'adjust', tone: 'warning' },
  shift: { filter: 'adj', icon: 'transfer', tone: 'info' },
}

/** Every movement of one item in a period: when it came and from whom, how much was sold and to whom. */
function ItemHistoryScreen({ id }: { id: string }) {
  const books = useTrade()
  const isPhone = useIsPhone()
  const [period, setPeriod] = useState<Period>('all')
  const [filter, setFilter] = useState('')
  const item = books.items.get(id)
  // The period is cut out after the ledger is built, because each balance rests on all lines
  // before it. With an opening of 10 and a purchase of 100 last month, a sale of 50 this month
  // still shows 60 left. `reverse` works in place, but on the new array that `filter` made.
  const lines = useMemo(() => {
    const range = periodRange(period)
    return item
      ? buildItemLedger(books, item)
          .filter(({ date }) => isWithin(range, date))
          .reverse()
      : []
  }, [books, item, period])
  // This return has to stay below the hooks, as React needs the same hooks in each render. That is
  // why the memo above copes with a missing item itself.
  if (!item) return <ItemGone books={books} />
  // The stock comes from the books and not from the lines, so it does not change with the period
  // as the other figures do.
  const figures = { ...ledgerFigures(lines), stock: totalQty(books, id) }
  const listed = lines.filter(({ kind }) => !filter || looks[kind].filter === filter)
  const periodName = periods.find(({ value }) => value === period)?.label
  // A function, so that the report is put together when the export is pressed and not at each
  // render. Its table follows the kind filter, but its customers and summary are those of the
  // whole period.
  const report = () => ({ ...historyReport(item, listed, figures), subtitle: periodName })
  return (
    <Page
      title="Item History"
      subtitle={dotted(displayName(item), !isPhone && categoryOf(books.kind, item.cat).label)}
      actions={[{ label: 'PDF / Excel', icon: 'pdf', run: () => exportReport(books.shop, report()) }]}
      band={<Chips label="Muddat" choices={periods} value={period} onChange={setPeriod} oneLine />}
    >
      <Stack>
        <Tiles figures={figures} base={item.base} />
        <Chips label="Qisam" choices={filters} value={filter} onChange={setFilter} oneLine />
        <Panes shares={[7, 3]} stackBelow={1000} gap={12}>
          <Lines lines={listed} base={item.base} isPhone={isPhone} />
          <Parties figures={figures} base={item.base} />
        </Panes>
      </Stack>
    </Page>
  )
}

type Figures = ReturnType<typeof ledgerFigures> & { stock: number }

/**
 * Returns of both directions share one tile, first what came back and then what went back. The
 * note on corrections is left out when they add up to 0.
 */
function Tiles({ figures, base }: { figures: Figures; base: string }) {
  const { bought, sold, sales, cameBack, wentBack, corrected, stock } = figures
  return (
    <Grid gap={10}>
      <StatTile label="Aaya (purchase)" value={quantityText(bought, base)} valueTone="success" />
      <StatTile label="Bika" value={quantityText(sold, base)} sub={`${sales} bills`} />
      <StatTile
        label="Wapsi (aayi / gayi)"
        value={`${quantityText(cameBack, base)} / ${quantityText(wentBack, base)}`}
      />
      <StatTile
        label="Abhi stock"
        value={quantityText(stock, base)}
        sub={corrected !== 0 && `theek kiya ${signedQuantity(corrected, base)}`}
      />
    </Grid>
  )
}

/**
 * This can be empty, as for the opening stock; the table then puts a dash in its place.
 */
const partyText = ({ party, site }: ItemLedgerLine) => dotted(party, site)
/**
 * Rounded for display alone: the ledger goes on counting with its own three decimals. The unit is
 * left out because the card's subtitle names it.
 */
const stockAfter = ({ after }: ItemLedgerLine) => quantityText(roundMoney(after))

/** The second character asks for the plain arrow instead of the emoji. */
const shiftMark = '↔\ufe0e'

/**
 * The ledger gives a shift the quantity 0, which would read as if nothing had happened, so the
 * arrow takes its place.
 */
function Quantity({ line }: { line: ItemLedgerLine }) {
  return (
    <Text size="name" tone={looks[line.kind].tone}>
      {line.kind === 'shift' ? shiftMark : signedQuantity(line.qty)}
    </Text>
  )
}

function Lines({ lines, base, isPhone }: { lines: ItemLedgerLine[]; base: string; isPhone: boolean }) {
  // Shared by the phone's rows and the table, so that both have the same title, limit and press.
  // The subtitle counts all listed lines, though at most 200 or 400 are drawn; as the newest come
  // first, the oldest are cut.
  const card = {
    title: 'Aana / jana',
    subtitle: `${lines.length} entries • ${base} mein`,
    empty: 'Is dauran koi aana jana nahi',
    rows: lines.slice(0, isPhone ? 200 : 400),
    // A line without a bill, such as a correction, does nothing here.
    onOpen: ({ bill }: ItemLedgerLine) => bill && openBill(bill),
  }
  const badge = ({ kind }: ItemLedgerLine, size: number) => (
    <IconBadge icon={looks[kind].icon} tone={looks[kind].tone} size={size} />
  )
  const row = (line: ItemLedgerLine) => (
    <>
      {badge(line, 32)}
      <TwoLineText
        title={dotted(line.what, partyText(line))}
        sub={dotted(dateText(line.date), line.ref, !!line.rate && `${priceText(line.rate)}/${base}`)}
      />
      <Stack gap={0} align="end">
        <Quantity line={line} />
        <Text size="small" tone="muted" oneLine>{`baad ${stockAfter(line)}`}</Text>
      </Stack>
    </>
  )
  const what = (line: ItemLedgerLine) => (
    <Stack row gap={8} align="center">
      {badge(line, 24)}
      {line.what}
    </Stack>
  )
  const columns: Column<ItemLedgerLine>[] = [
    { label: 'Tareekh', width: 92, cell: ({ date }) => dateText(date) },
    { label: 'Kya', width: 164, cell: what },
    { label: 'Party', flex: 6, cell: (line) => partyText(line) || '—' },
    { label: 'Ref', flex: 1, cell: ({ ref }) => ref },
    { label: 'Miqdar', flex: 2, align: 'right', cell: (line) => <Quantity line={line} /> },
    { label: `Rate / ${base}`, flex: 3, align: 'right', cell: ({ rate }) => (rate ? rateText(rate) : '') },
    { label: 'Stock baad', flex: 3, align: 'right', cell: stockAfter },
  ]
  return isPhone ? <RowsCard {...card} row={row} /> : <TableCard {...card} columns={columns} />
}

/**
 * The ledger has sorted both lists by quantity, so the slices keep the largest parties. The
 * average is weighted by quantity: 100 kg at 24 and 300 kg at 28 make 10,800 / 400 = 27, not 26.
 * The check on `qty` avoids a division by 0.
 */
function Parties({ figures: { customers, suppliers }, base }: { figures: Figures; base: string }) {
  return (
    <Stack>
      <RowsCard
        title="Kis ko kitna bika"
        empty="Is dauran nahi bika"
        rows={customers.slice(0, 10)}
        row={({ party, qty, amount }) => (
          <TwoLineText title={party} sub={`${quantityText(qty, base)} • ${money(amount)}`} />
        )}
      />
      <RowsCard
        title="Kis se aaya (supplier)"
        empty="Is dauran nahi aaya"
        rows={suppliers.slice(0, 8)}
        row={({ party, qty, amount }) => (
          <TwoLineText
            title={party}
            sub={`${quantityText(qty, base)} • avg ${rateText(qty > 0 ? amount / qty : 0)}/${base}`}
          />
        )}
      />
    </Stack>
  )
}

/**
 * Takes the listed lines without the screen's limit on rows, and all customers instead of the
 * first ten.
 */
function historyReport(item: StockItem, lines: readonly ItemLedgerLine[], figures: Figures): Report {
  const { base } = item
  const movements = tableOf(
    lines,
    [
      ['Tareekh', ({ date }) => dateText(date)],
      // the font of the PDF has no arrow
      ['Kya', ({ what }) => what.replace('→', '->')],
      ['Party', partyText],
      ['Ref', ({ ref }) => ref],
      ['Miqdar', ({ kind, qty }) => (kind === 'shift' ? 'shift' : qty), 'right'],
      ['Rate', ({ rate }) => rate || '', 'right'],
      ['Stock baad', ({ after }) => after, 'right'],
    ],
    `Aana / jana (${base})`,
  )
  // `amounts` counts columns from 0, so 2 is Raqam; it has to move along if a column is added
  // before it.
  const customers = {
    title: 'Kis ko kitna bika',
    headers: ['Customer', 'Miqdar', 'Raqam'],
    rows: figures.customers.map(({ party, qty, amount }) => [party, quantityText(qty, base), amount]),
    amounts: [2],
  }
  return {
    title: `Item history • ${displayName(item)}`,
    sections: [movements, customers],
    summary: [
      ['Aaya', quantityText(figures.bought, base)],
      ['Bika', quantityText(figures.sold, base)],
      ['Abhi stock', quantityText(figures.stock, base)],
    ],
  }
}
