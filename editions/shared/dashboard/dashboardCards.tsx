import type { ReactNode } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { BarChart } from '#kit/charts/BarChart.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { LinkToAll } from '#shell/desktop/LinkToAll.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { sevenDays } from './periods.ts'

interface ChartProps {
  /** "Sale", "Profit" */
  names: readonly string[]
  /** one amount for each name */
  amountsOf: (day: DateRange) => readonly number[]
  height?: number
}

/** The last seven days as bars. */
export function SevenDayChart({ names, amountsOf, height }: ChartProps) {
  const today = useToday()
  const bars = sevenDays(today.start).map((day) => ({
    label: day.label,
    values: amountsOf(day),
    marked: day.start === today.start,
  }))
  return <BarChart bars={bars} names={names} height={height} valueText={(amount) => money(amount)} />
}

interface CardProps {
  title: string
  subtitle?: string
  /** the way to the whole list */
  all?: { label?: string; open: (() => void) | undefined }
  /** said when there are no rows */
  empty: string
}

function ListCard({ title, subtitle, all, empty, children }: CardProps & { children: ReactNode }) {
  const link = all?.open && <LinkToAll label={all.label ?? 'Sab dekhein'} onPress={all.open} />
  return (
    <SectionCard title={title} subtitle={subtitle} trailing={link} flush={!!children}>
      {children || <Text tone="muted">{empty}</Text>}
    </SectionCard>
  )
}

interface RowsProps<Row> extends CardProps {
  rows: readonly Row[]
  onOpen?: (row: Row) => void
}

/** A few records, each with what stands side by side in its row. */
export function RowsCard<Row>({
  rows,
  row,
  onOpen,
  ...card
}: RowsProps<Row> & { row: (row: Row, at: number) => ReactNode }) {
  return (
    <ListCard {...card}>
      {rows.length > 0 && (
        <VirtualList rows={rows} rowKey={(_, at) => at} rowHeight={52} onOpen={onOpen} label={card.title}>
          {(one) => <ListRow>{row(one, rows.indexOf(one))}</ListRow>}
        </VirtualList>
      )}
    </ListCard>
  )
}

/** A few records as a table. */
export function TableCard<Row>({
  rows,
  columns,
  onOpen,
  ...card
}: RowsProps<Row> & { columns: readonly Column<Row>[] }) {
  return (
    <ListCard {...card}>
      {rows.length > 0 && <DataTable {...{ rows, columns, onOpen }} rowKey={(_, at) => at} label={card.title} />}
    </ListCard>
  )
}

interface SharesProps extends Omit<CardProps, 'all'> {
  shares: readonly { label: string; amount: number; tone?: Tone }[]
}

/** Amounts as bars, the largest at full length. */
export function SharesCard({ title, subtitle, empty, shares }: SharesProps) {
  const largest = Math.max(1, ...shares.map(({ amount }) => amount))
  return (
    <SectionCard title={title} subtitle={subtitle}>
      <Stack>
        {shares.length === 0 && <Text tone="muted">{empty}</Text>}
        {shares.map(({ label, amount, tone }) => (
          <Stack key={label} gap={4}>
            <Stack row justify="space-between">
              <Text oneLine>{label}</Text>
              <Text size="name">
                <Money amount={amount} />
              </Text>
            </Stack>
            <ProgressBar part={amount / largest} tone={tone} label={label} />
          </Stack>
        ))}
      </Stack>
    </SectionCard>
  )
}
