import { quantityText } from '#core/formats/numberText.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { isShort, qtyAt, totalQty } from '../stock/stock.ts'
import { placeLabel } from '../stock/stockMove.ts'
import { categoryOf, type StockItem } from './item.ts'

// Small pieces of the pages that show items.

interface Props {
  books: TradeStore
  item: StockItem
}

export function CategoryBadge({ books, item, size }: Props & { size: number }) {
  const { icon, tone } = categoryOf(books.kind, item.cat)
  return <IconBadge icon={icon} tone={tone} size={size} />
}

/** The whole stock of an item: red when there is none, amber when it is short. */
export function StockText({ books, item }: Props) {
  const stock = totalQty(books, item.uid)
  return (
    <Text size="name" tone={stock <= 0 ? 'danger' : isShort(books, item) ? 'warning' : undefined} oneLine>
      {quantityText(stock, item.base)}
    </Text>
  )
}

/** The stock of each place, as columns of a table. */
export const placeColumns = (books: TradeStore): Column<StockItem>[] =>
  (['godam', 'vodevu'] as const).map((place) => ({
    label: placeLabel(place),
    flex: 2,
    align: 'right',
    cell: ({ uid, base }) => quantityText(qtyAt(books, uid, place), base),
  }))

export const rackText = ({ rack }: StockItem): string => rack && `Rack ${rack}`

export function ItemGone({ books }: Pick<Props, 'books'>) {
  const { item } = books.kind.words
  return (
    <Page title={item}>
      <EmptyState icon="search" title={`${item} nahi mila`} text="Shayad kisi aur device par delete ho chuka hai." />
    </Page>
  )
}
