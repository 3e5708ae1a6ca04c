import { useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { untilLoaded } from '../BooksStore.ts'
import { lineNames } from '../records.ts'
import { useGoodsPages, useTrade } from '../useBooks.ts'
import { ReturnForm } from './ReturnForm.tsx'
import { goesToSupplier, ReturnList, returnSums } from './ReturnList.tsx'
import { returnTotal, type TradeReturn } from './return.ts'

/** Returns and claims. */
export function ReturnsScreen() {
  const books = useTrade()
  const { claims } = useGoodsPages()
  const words = books.kind.words.goods.returns
  const isPhone = useIsPhone()
  const [side, setSide] = useState('')
  // Its goods go at what they were bought for.
  const sendBack = async () => {
    await untilLoaded(books)
    await openPage(<ReturnForm toSupplier />)
  }
  const pending = claims ? books.returns.rows.filter(claims.isPending) : []
  const figures = (found: readonly TradeReturn[]) => {
    const { customers, suppliers } = returnSums(books, found)
    return (
      <Grid columns={[2, claims ? 3 : 2]} gap={10}>
        <StatTile label="Customer se wapas" value={<Money amount={customers} />} />
        <StatTile label={words.toSupplierSum} value={<Money amount={suppliers} hidden={books.hidesCost} />} />
        {claims && !isPhone && (
          <StatTile
            label="Claim pending"
            value={<Money amount={sumOf(pending, returnTotal)} hidden={books.hidesCost} />}
            sub={`${pending.length} claim`}
            valueTone="warning"
            onOpen={() => setSide('pending')}
          />
        )}
      </Grid>
    )
  }
  return (
    <ReturnList
      books={books}
      rows={books.returns.rows}
      title={words.title}
      subtitle={(found, { period }) =>
        dotted(`${found.length} returns`, claims && `${pending.length} claim pending`, period)
      }
      supplier="Supplier"
      waiting={claims && { value: 'pending', label: `Claim pending (${pending.length})`, keeps: claims.isPending }}
      side={side}
      onSide={setSide}
      figures={figures}
      actions={() => [{ label: words.toSupplier, icon: 'suppliers', run: sendBack }]}
      add={{ label: 'Customer wapsi', icon: 'return', run: () => openPage(<ReturnForm />) }}
      detail={(goods) => {
        const { reason = '', note } = goods
        return dotted(claims?.reasons.get(reason) ?? reason, lineNames(goods), note)
      }}
      status={(goods) => claims && goesToSupplier(books, goods) && <claims.Status claim={goods} />}
    >
      <Text size="small" tone="muted">
        Bill ka maal wapas lene ke liye bill khol kar "Maal wapas" dabayein.
      </Text>
    </ReturnList>
  )
}
