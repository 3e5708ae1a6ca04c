import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { StockMove } from '#core/products/stock/stockMove.ts'
import { useShop } from '#core/shop/useShop.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { piecesOf, useArticle } from '../articles/useArticles.ts'

const typeLabels: Record<string, string> = {
  PURCHASE: 'Khareed',
  SALE: 'Sale',
  RETURN: 'Wapsi',
  ADJUSTMENT: 'Adjustment',
}

const types = [
  { value: 'all', label: 'Sab' },
  ...Object.entries(typeLabels).map(([value, label]) => ({
    value,
    label,
    keeps: (move: StockMove) => move.transactionType === value,
  })),
]

/** The moves of one exchange have the same time. */
const lastFirst = (a: StockMove, b: StockMove) => b.timestamp - a.timestamp || b.id - a.id

/** What came in and went out of an article on this device. */
export function ArticleHistoryScreen({ article }: { article: string }) {
  const all = useShop((shop) => shop.stockMoves)
  const variants = useArticle(article)
  const places = new Map(variants.map(({ product, variant }) => [product.id, dotted(variant.color, variant.size)]))
  const moves = all.rows.filter(({ productId }) => places.has(productId)).sort(lastFirst)
  const moved = (sign: 1 | -1) => sumOf(moves, (move) => Math.max(0, sign * move.quantityChanged))
  return (
    <ListPage
      title={`History • ${article}`}
      rows={all.loaded ? moves : undefined}
      cap={300}
      rowKey={(move) => move.id}
      filters={[{ label: 'Qisam', choices: types }]}
      figures={() => (
        <Grid columns={[3, 3]}>
          <StatTile label="Aaya (pcs)" valueTone="success" value={quantityText(moved(1))} />
          <StatTile label="Gaya (pcs)" valueTone="danger" value={quantityText(moved(-1))} />
          <StatTile label="Abhi stock" value={quantityText(piecesOf(variants))} />
        </Grid>
      )}
      row={(move) => <MoveRow move={move} place={places.get(move.productId) || move.productName} />}
      empty={{ icon: 'stocks', title: 'Abhi koi entry nahi', notFound: 'Koi entry nahi mili' }}
    />
  )
}

function MoveRow({ move, place }: { move: StockMove; place: string }) {
  const { transactionType, quantityChanged, timestamp, note, resultingStock } = move
  const isIn = quantityChanged >= 0
  return (
    <>
      <Pill large tone={isIn ? 'success' : 'danger'}>
        {(isIn ? '+' : '') + quantityText(quantityChanged)}
      </Pill>
      <TwoLineText
        title={`${typeLabels[transactionType] ?? transactionType} • ${place}`}
        sub={dateTimeText(timestamp) + (note && ` • ${note}`)}
        wrapsSub
      />
      <Text size="small">{`Stock ${quantityText(resultingStock)}`}</Text>
    </>
  )
}
