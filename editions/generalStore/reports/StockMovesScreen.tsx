import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { StockMove } from '#core/products/stock/stockMove.ts'
import { useShop } from '#core/shop/useShop.ts'
import { reportPeriods } from '#editions/shared/reports/PeriodBar.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

const tones: Record<string, Tone> = { SALE: 'info', PURCHASE: 'success', ADJUSTMENT: 'warning', RETURN: 'danger' }

const types = [
  { value: 'all', label: 'Sab' },
  ...Object.keys(tones).map((type) => ({
    value: type,
    label: type,
    keeps: (move: StockMove) => move.transactionType === type,
  })),
]

/** What came into the stock and went out of it on this device. */
export function StockMovesScreen() {
  const moves = useShop((shop) => shop.stockMoves)
  return (
    <ListPage
      title="Stock Management"
      subtitle={() => 'Is device par aaya aur gaya maal'}
      rows={moves.loaded ? moves.rows : undefined}
      version={moves}
      rowKey={(move) => move.id}
      search={{ hint: 'Product ka naam', texts: (move) => [move.productName] }}
      period={{ dateOf: (move) => move.timestamp, choices: reportPeriods, start: 'month' }}
      filters={[{ label: 'Qisam', choices: types }]}
      figures={(found, { filters }) => filters[0] === 'PURCHASE' && <ValueIn moves={found} />}
      rowHeight={70}
      row={(move) => <MoveRow move={move} />}
      empty={{ icon: 'stocks', title: 'Is period mein stock nahi badla', notFound: 'Koi entry nahi mili' }}
    />
  )
}

/** Opening stock and corrections are in it, too: what was bought stands in the purchase report. */
function ValueIn({ moves }: { moves: readonly StockMove[] }) {
  const total = sumOf(moves, (move) => move.quantityChanged * move.unitPrice)
  return (
    <Card tone="success" space="small">
      <KeyValueRow
        icon="purchase"
        label="Aaya hua maal (khareed rate par)"
        tone="success"
        value={<Money amount={total} decimals={2} />}
      />
    </Card>
  )
}

function MoveRow({ move }: { move: StockMove }) {
  const { productName, transactionType, timestamp, note, quantityChanged, resultingStock } = move
  const isIn = quantityChanged >= 0
  return (
    <>
      <IconBadge icon={isIn ? 'arrow_up' : 'arrow_down'} tone={tones[transactionType] ?? 'neutral'} size={36} round />
      <TwoLineText title={productName} sub={dotted(transactionType, dateTimeText(timestamp), note)} wrapsSub />
      <Text size="lineTotal" align="end" tone={isIn ? 'success' : 'danger'}>
        {(isIn ? '+' : '') + quantityText(quantityChanged)}
        <Text size="label">= {quantityText(resultingStock)}</Text>
      </Text>
    </>
  )
}
