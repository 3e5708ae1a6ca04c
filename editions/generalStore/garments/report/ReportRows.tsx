import type { ReactNode } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { Cell, ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { productEntries } from '../../products/menu.ts'
import type { StockAnalytics, StockGrouping } from '../../reports/stockAnalytics.ts'
import { groupRows, type ReportView, variantTitle } from './garmentReport.ts'

export function ReportRows({ analytics, view }: { analytics: StockAnalytics; view: ReportView }) {
  if (view === 'dead') return <SlowRows slow={analytics.slow} />
  if (view === 'reorder') return <ReorderRows reorder={analytics.reorder} />
  return <GroupRows analytics={analytics} grouping={view} />
}

interface RowsProps<Row> {
  rows: readonly Row[]
  empty: string
  children: (row: Row, place: number) => ReactNode
}

function Rows<Row>({ rows, empty, children }: RowsProps<Row>) {
  if (rows.length === 0) return <EmptyState icon="reports" title={empty} />
  return (
    <Card space="none">
      <VirtualList label="Report ki rows" focusable rows={rows} rowKey={(_, place) => place} rowHeight={70}>
        {(row, place) => <ListRow height={70}>{children(row, place)}</ListRow>}
      </VirtualList>
    </Card>
  )
}

function GroupRows({ analytics, grouping }: { analytics: StockAnalytics; grouping: StockGrouping }) {
  const rows = groupRows(analytics, grouping)
  const most = rows.reduce((most, { sold }) => Math.max(most, sold), 1)
  const isRanked = grouping !== 'size' && grouping !== 'color'
  return (
    <Rows rows={rows} empty="Abhi koi article nahi">
      {({ label, sold, sale, profit, stock }, place) => (
        <>
          <Cell width={isRanked ? 36 : 68} align="start">
            <Text size="name" tone="kind">
              {isRanked ? place + 1 : label}
            </Text>
          </Cell>
          <Stack gap={4} grow>
            {isRanked && <Text size="name">{label}</Text>}
            <Stack row wrap gap={0} justify="space-between">
              <Text size="small">{`Bika: ${quantityText(sold)} pcs • ${money(sale)}`}</Text>
              <Text size="small" tone={signTone(profit)}>{`Munafa ${money(profit)}`}</Text>
            </Stack>
            <ProgressBar label={label} part={sold / most} />
          </Stack>
          <Cell width={56}>
            <Text size="lineTotal">{quantityText(stock)}</Text>
            <Text size="label">stock</Text>
          </Cell>
        </>
      )}
    </Rows>
  )
}

function SlowRows({ slow }: Pick<StockAnalytics, 'slow'>) {
  return (
    <Rows rows={slow} empty="Koi maal itne din se para hua nahi">
      {(one) => {
        const { stockQuantity, purchasePrice } = one.product
        const sub = `${one.days} din se nahi bika • ${money(purchasePrice * stockQuantity)} ka maal`
        return (
          <>
            <TwoLineText title={variantTitle(one)} sub={sub} wrapsSub />
            <Text size="lineTotal">{`${quantityText(stockQuantity)} pcs`}</Text>
          </>
        )
      }}
    </Rows>
  )
}

function ReorderRows({ reorder }: Pick<StockAnalytics, 'reorder'>) {
  const openOrders = useMenu().opener(productEntries.reorder)
  return (
    <>
      <SectionTitle>Bik raha hai, aur stock kam hai</SectionTitle>
      <Rows rows={reorder} empty="Abhi kuch mangwana nahi">
        {(one) => (
          <>
            <TwoLineText title={variantTitle(one)} sub={`30 din mein ${quantityText(one.soldIn30Days)} bike`} />
            <Text size="lineTotal" tone={one.product.stockQuantity <= 0 ? 'danger' : 'warning'}>
              {`Stock ${quantityText(one.product.stockQuantity)}`}
            </Text>
          </>
        )}
      </Rows>
      {reorder.length > 0 && openOrders && (
        <Button kind="accent" icon="suppliers" label="Supplier ko order bhejein" onPress={openOrders} />
      )}
    </>
  )
}
