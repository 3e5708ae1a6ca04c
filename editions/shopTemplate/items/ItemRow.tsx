import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { totalQty } from '../stock/stock.ts'
import { categoryOf, type StockItem } from './item.ts'
import { rateFor } from './rates.ts'

interface Props {
  books: TradeStore
  item: StockItem
  /** whose rate is shown */
  partyKind?: string
}

/** An item as a search finds it: what it is, where it lies, its rate and its stock. */
export function ItemRow({ books, item, partyKind = 'retail' }: Props) {
  const { kind } = books
  const { icon, tone } = categoryOf(kind, item.cat)
  const stock = totalQty(books, item.uid)
  const rate = rateFor(kind, item, kind.sellingUnit(item), partyKind)
  const [detail, more] = kind.itemDetails(item)
  const first = dotted(detail, item.rack && `Rack ${item.rack}`)
  const sub = (
    <>
      {first}
      {first && more && <br />}
      {more}
    </>
  )
  return (
    <>
      <IconBadge icon={icon} tone={tone} size={32} />
      <TwoLineText title={kind.lineName(item)} sub={sub} wrapsSub />
      <Stack gap={0} align="end">
        <Text size="lineTotal">
          <Price amount={rate} />
        </Text>
        <Text size="small" tone={stock > 0 ? 'muted' : 'danger'} oneLine>
          {stock > 0 ? quantityText(stock, item.base) : 'Stock khatam'}
        </Text>
      </Stack>
    </>
  )
}
