import { useMemo, useState } from 'react'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { PeriodBar, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { Cell, ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type Measure, rankBy, type SoldProduct, soldProducts } from './salesFigures.ts'
import { useFigures } from './useFigures.ts'

const measures: Choice<Measure>[] = [
  { value: 'quantity', label: 'Tadaad' },
  { value: 'revenue', label: 'Sale' },
  { value: 'profit', label: 'Munafa' },
]

const medals = ['🥇', '🥈', '🥉']
const rowHeight = 72

/** The products of a period, ranked by quantity, sales or profit. */
export function TopSellingScreen() {
  const period = usePeriod('month')
  const [measure, setMeasure] = useState<Measure>('quantity')
  const sold = useFigures((shop) => soldProducts(shop, period), [period])
  const ranked = useMemo(() => sold && rankBy(measure, sold), [sold, measure])
  const top = ranked?.[0]?.[measure] ?? 0
  return (
    <Page
      title="Top Selling"
      subtitle={ranked ? `${amountText(ranked.length)} products • ${period.name}` : '…'}
      band={
        <PeriodBar period={period}>
          <Segmented label="Tarteeb" choices={measures} value={measure} onChange={setMeasure} />
        </PeriodBar>
      }
    >
      {ranked?.length ? (
        <Card space="none">
          <VirtualList rows={ranked} rowKey={(_, index) => index} rowHeight={rowHeight} label="Top Selling" focusable>
            {(sold, index) => <RankRow sold={sold} rank={index + 1} part={top > 0 ? sold[measure] / top : 0} />}
          </VirtualList>
        </Card>
      ) : (
        <EmptyState icon="top" title={ranked ? 'Is period mein kuch nahi bika' : 'Hisaab tayyar ho raha hai…'} />
      )}
    </Page>
  )
}

function RankRow({ sold, rank, part }: { sold: SoldProduct; rank: number; part: number }) {
  return (
    <ListRow height={rowHeight}>
      <Cell width={42}>
        <Text size={rank > medals.length ? 'heading' : 'title'} align="center">
          {medals[rank - 1] ?? rank}
        </Text>
      </Cell>
      <Stack gap={4} grow>
        <Stack row gap={8} align="start">
          <TwoLineText
            title={sold.name}
            sub={`Sales ${money(sold.revenue)}  •  Profit ${money(sold.profit)}`}
            wrapsSub
          />
          <Text size="heading">Qty {quantityText(sold.quantity)}</Text>
        </Stack>
        <ProgressBar part={part} label={sold.name} />
      </Stack>
    </ListRow>
  )
}
