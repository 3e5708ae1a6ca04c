import { useMemo, useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import type { PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money, Price } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import type { TradeStore } from '../BooksStore.ts'
import { buildReorderText, sendOrder } from '../stock/reorder.ts'
import { deadStock, godamQty, isShort, shopFloorQty, shortStockItems, stockValue, totalQty } from '../stock/stock.ts'
import { useGoodsPages, useTrade } from '../useBooks.ts'
import type { GoodsPages } from './GoodsPages.ts'
import { openItem } from './ItemDetail.tsx'
import { openItemForm } from './ItemForm.tsx'
import { categoryOf, displayName, type StockItem } from './item.ts'
import { CategoryBadge, placeColumns, rackText, StockText } from './itemParts.tsx'
import { itemTexts, searchItems } from './itemSearch.ts'
import { itemsReport, itemsSubtitle } from './itemsReport.ts'
import { baseRateFor, partyKindOf } from './rates.ts'

/** The catalogue with its stock. Opens with an item's page, with the form (`new`) or with the short items (`short`). */
export function ItemsScreen({ sub, recordId }: EntryProps) {
  const books = useTrade()
  const own = useGoodsPages().list
  const { words } = books.kind
  const isPhone = useIsPhone()
  useOpenedRecord(recordId, openItem)
  useOpenedRecord(sub === 'new' ? sub : undefined, () => openItemForm())
  const [shown, setShown] = useState(sub === 'short' ? sub : '')
  const totals = useMemo(() => totalsOf(books, own.deadDays?.(books)), [books, own])
  const titles: Record<string, string> = {
    short: isPhone ? 'Kam stock' : 'Kam stock / Order list',
    dead: 'Dead stock',
  }
  return (
    <ListPage
      title={titles[shown] ?? words.goods.list[isPhone ? 'phoneTitle' : 'title']}
      subtitle={(found) => itemsSubtitle(books, found)}
      rows={books.items.rows}
      version={books}
      rowKey={({ uid }) => uid}
      onOpen={({ uid }) => openItem(uid)}
      search={{
        hint: words.goods.list.search,
        texts: (item) => itemTexts(books.kind, item),
        find: (text) => searchItems(books, text),
        scans: true,
      }}
      filters={[{ ...byStock(books, totals), value: shown, onChange: setShown }, byCategory(books, totals)]}
      figures={isPhone ? undefined : () => <Figures books={books} totals={totals} show={setShown} />}
      actions={(found) => listActions(books, own, found, shown === 'short')}
      add={{ label: `Naya ${words.item.toLowerCase()}`, icon: 'add', run: () => openItemForm() }}
      columns={isPhone ? undefined : columnsOf(books, own)}
      row={(item) => <ItemTile books={books} item={item} details={own.tile(item)} />}
      rowHeight={isPhone ? 72 : undefined}
      empty={{ icon: 'stocks', title: `Koi ${words.item.toLowerCase()} nahi` }}
    />
  )
}

/** Of the whole catalogue, whatever is searched for. */
function totalsOf(books: TradeStore, deadDays: number | undefined) {
  return {
    short: shortStockItems(books).length,
    atCost: stockValue(books, 'cost'),
    atRetail: stockValue(books, 'retail'),
    categories: new Set(books.items.rows.map(({ cat }) => categoryOf(books.kind, cat).key)),
    deadDays,
    // Until all bills are there, items that were sold long ago would look dead.
    dead: deadDays && books.bills.loaded ? new Set(deadStock(books, deadDays)) : undefined,
  }
}

type Totals = ReturnType<typeof totalsOf>

function byStock(books: TradeStore, { short, dead, deadDays }: Totals): ListFilter<StockItem> {
  const choices: (ListFilter<StockItem>['choices'][number] | false)[] = [
    { value: '', label: 'Sab stock' },
    { value: 'short', label: `Kam stock (${short})`, keeps: (item) => isShort(books, item) },
    { value: 'zero', label: 'Stock khatam', keeps: ({ uid }) => totalQty(books, uid) <= 0 },
    !!deadDays && { value: 'dead', label: `Dead stock (${dead?.size ?? '…'})`, keeps: (item) => !!dead?.has(item) },
    books.settings.godam && { value: 'godam', label: 'Godam mein', keeps: ({ uid }) => godamQty(books, uid) > 0 },
  ]
  return { label: 'Dikhayein', form: 'dropdown', choices: choices.filter((choice) => !!choice) }
}

function byCategory({ kind }: TradeStore, { categories }: Totals): ListFilter<StockItem> {
  const choices = kind.categories
    .filter(({ key }) => categories.has(key))
    .map(({ key, label }) => ({ value: key, label, keeps: ({ cat }: StockItem) => categoryOf(kind, cat).key === key }))
  return { label: 'Category', choices: [{ value: '', label: 'Sab' }, ...choices] }
}

interface FiguresProps {
  books: TradeStore
  totals: Totals
  show: (filter: string) => void
}

function Figures({ books, totals, show }: FiguresProps) {
  const { short, atCost, atRetail, dead, deadDays } = totals
  const tiles = 3 + Number(!books.hidesCost) + Number(!!deadDays)
  return (
    <Grid columns={[2, tiles]} gap={10}>
      <StatTile label={books.kind.words.items} value={books.items.rows.length} />
      {!books.hidesCost && <StatTile label="Stock value (laagat)" value={<Money amount={atCost} />} />}
      <StatTile label="Retail par" value={<Money amount={atRetail} />} valueTone="success" />
      <StatTile label="Kam stock" value={short} valueTone="danger" onOpen={() => show('short')} />
      {!!deadDays && (
        <StatTile
          label={`Dead stock (${deadDays}+ din)`}
          value={dead?.size ?? '…'}
          valueTone="warning"
          onOpen={() => show('dead')}
        />
      )}
    </Grid>
  )
}

function listActions(books: TradeStore, own: GoodsPages['list'], items: readonly StockItem[], isOrder: boolean) {
  const exportList = () =>
    exportReport(books.shop, itemsReport(books, own, items, isOrder ? 'Kam stock / order list' : undefined), {
      text: isOrder ? buildReorderText(books, items) : undefined,
    })
  const order: PageAction = {
    label: 'WhatsApp order',
    icon: 'whatsapp',
    run: () => sendOrder(books, items),
  }
  return [
    { label: 'PDF / Excel', icon: 'pdf', run: exportList },
    ...(isOrder && items.length > 0 ? [order] : []),
    ...own.actions(books, items),
  ]
}

function columnsOf(books: TradeStore, own: GoodsPages['list']): Column<StockItem>[] {
  const { kind } = books
  const rates = ['retail', ...own.rates(books)].map(
    (key): Column<StockItem> => ({
      label: partyKindOf(kind, key).label,
      flex: 2,
      align: 'right',
      cell: (item) => {
        const rate = baseRateFor(kind, item, key)
        return <Price amount={rate} prefix="" />
      },
    }),
  )
  return [
    {
      label: kind.words.item,
      flex: 5,
      cell: (item) => (
        <TwoLineText title={kind.lineName(item)} sub={dotted(own.about(item), rackText(item))} wrapsSub />
      ),
    },
    { ...own.column, flex: 4 },
    ...(books.settings.godam ? placeColumns(books) : []),
    { label: 'Kul stock', flex: 2, align: 'right', cell: (item) => <StockText books={books} item={item} /> },
    ...rates,
  ]
}

function ItemTile({ books, item, details }: { books: TradeStore; item: StockItem; details: string }) {
  const { uid, base } = item
  const places = `G ${quantityText(godamQty(books, uid), base)} • D ${quantityText(shopFloorQty(books, uid), base)}`
  return (
    <>
      <CategoryBadge books={books} item={item} size={38} />
      <TwoLineText title={displayName(item)} sub={dotted(details, books.settings.godam && places)} wrapsSub />
      <Stack gap={4} align="end">
        <StockText books={books} item={item} />
        {isShort(books, item) && <Pill tone="warning">Kam</Pill>}
      </Stack>
    </>
  )
}
