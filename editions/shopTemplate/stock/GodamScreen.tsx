/*
 * Shows what lies in the godam and in the dukaan, and lets goods be shifted between them. The
 * quantities come from the stock functions for each item and place, so the table, the phone rows
 * and the value tiles draw on the same books. The Shift button opens a dialog for one item, and
 * moves of the kind 'shift' feed both the record and its count. The width of the screen decides
 * between table and rows, and whether the record stands beside the list or opens in a sheet.
 */
import { useMemo } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { useIsPhone, useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { openItem } from '../items/ItemDetail.tsx'
import { categoryOf, type StockItem } from '../items/item.ts'
import { placeColumns } from '../items/itemParts.tsx'
import { itemTexts, searchItems } from '../items/itemSearch.ts'
import { useTrade } from '../useBooks.ts'
import { godamQty, qtyAt, shopFloorQty } from './stock.ts'
import { openShiftDialog } from './stockDialogs.tsx'
import { type Place, placeLabel, shiftText } from './stockMove.ts'

/**
 * The order here is that of the value tiles and of the quantities under a phone row.
 */
const places: readonly Place[] = ['godam', 'vodevu']

/** The stock of both places side by side, and what was moved between them. */
export function GodamScreen() {
  const books = useTrade()
  const { kind } = books
  const isPhone = useIsPhone()
  // From 1200 up the record stands beside the list; below that an action opens it in a sheet, so
  // it is offered in just one of the two ways.
  const hasRoomBeside = !useNarrowerThan(1200)
  // Each place is tested by itself and against zero, not for being positive. An item with 5 in one
  // place and -5 in the other stays listed although its sum is 0, and so does one with negative
  // stock.
  const isStocked = ({ uid }: StockItem) => godamQty(books, uid) !== 0 || shopFloorQty(books, uid) !== 0
  // The same element is kept until `books` or `isPhone` changes, so that other renders of the page
  // need not add up the value of all items again.
  const figures = useMemo(() => <Figures books={books} isPhone={isPhone} />, [books, isPhone])
  const openRecord = () => openSheet({ width: 480, content: () => <ShiftRecord books={books} /> })
  // Used by the last column of the table and by the phone row, so both open the same dialog.
  const shift = (item: StockItem) => <Button size="small" label="Shift" onPress={() => openShiftDialog(books, item)} />
  const columns: Column<StockItem>[] = [
    {
      label: kind.words.item,
      flex: 5,
      cell: (item) => (
        <TwoLineText title={kind.lineName(item)} sub={dotted(categoryOf(kind, item.cat).label, item.brand)} wrapsSub />
      ),
    },
    ...placeColumns(books),
    { label: 'Shift', heading: ' ', width: 90, align: 'right', cell: shift },
  ]
  // Phones have no columns for the places, so both quantities go into the line under the item's
  // name.
  const stockOf = ({ uid, base }: StockItem) =>
    dotted(...places.map((place) => `${placeLabel(place)} ${quantityText(qtyAt(books, uid, place), base)}`))
  return (
    <ListPage
      title="Godam"
      subtitle={() =>
        isPhone ? 'Godam + dukaan stock alag' : 'Godam aur dukaan ka stock alag • maal "Shift" se idhar udhar karein'
      }
      rows={books.items.rows.filter(isStocked)}
      rowKey={({ uid }) => uid}
      onOpen={({ uid }) => openItem(uid)}
      search={{
        hint: kind.words.goods.godamSearch,
        texts: (item) => itemTexts(kind, item),
        // The search is given the whole books, so its hits must pass the same test as the listed
        // rows; otherwise items without stock would turn up.
        find: (text) => searchItems(books, text).filter(isStocked),
      }}
      figures={() => figures}
      actions={() => (hasRoomBeside ? [] : [{ label: 'Shift record', icon: 'log', run: openRecord }])}
      beside={hasRoomBeside && <ShiftRecord books={books} />}
      columns={isPhone ? undefined : columns}
      row={(item) => (
        <>
          <TwoLineText title={dotted(kind.lineName(item), item.brand)} sub={stockOf(item)} wrapsSub />
          {shift(item)}
        </>
      )}
      empty={{ icon: 'warehouse', title: 'Abhi koi stock nahi', text: 'Purchase se maal godam mein aata hai.' }}
    />
  )
}

function Figures({ books, isPhone }: { books: TradeStore; isPhone: boolean }) {
  // A negative quantity counts as nothing: -3 pieces at a cost of 200 add 0, not -600, and so take
  // nothing off the value of other goods.
  const valueAt = (place: Place) =>
    sumOf(books.items.rows, ({ uid, cost }) => Math.max(qtyAt(books, uid, place), 0) * cost)
  const { stockMoves } = books
  // With `hidesCost` both value tiles go, since they would reveal the cost. Phones leave out the
  // count of shifts, and elsewhere it shows '…' until the moves are loaded, so that no false 0
  // appears.
  return (
    <Grid columns={[2, 3]} gap={10}>
      {!books.hidesCost &&
        places.map((place) => (
          <StatTile key={place} label={`${placeLabel(place)} ka maal`} value={<Money amount={valueAt(place)} />} />
        ))}
      {!isPhone && (
        <StatTile label="Shift (record)" value={stockMoves.loaded ? stockMoves.where('kind', 'shift').length : '…'} />
      )}
    </Grid>
  )
}

/**
 * Lists at most the first 15 shifts, in the order in which the store gives them, while the tile
 * above counts them all.
 */
function ShiftRecord({ books }: { books: TradeStore }) {
  return (
    <RowsCard
      title="Shift record"
      empty="Abhi koi shift nahi hui"
      rows={books.stockMoves.where('kind', 'shift').slice(0, 15)}
      row={(move) => {
        // The item may no longer be found although its move remains. The row then shows a dash for
        // the name and the quantity without a base unit.
        const item = books.items.get(move.item)
        return (
          <>
            <TwoLineText
              title={item ? books.kind.lineName(item) : '—'}
              sub={dotted(dateText(move.date), shiftText(move.loc))}
              wrapsSub
            />
            <Text size="name">{quantityText(move.qty, item?.base)}</Text>
          </>
        )
      }}
    />
  )
}
