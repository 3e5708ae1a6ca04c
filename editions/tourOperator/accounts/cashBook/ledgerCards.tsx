/*
 * Draws the two summary cards of the cash book: what customers owe by age, and profit by period.
 * The first gets its documents from the caller, the second reads the books itself for the month it
 * is given. Neither holds state.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import { monthLabel, todayText } from '../../access/dates.ts'
import { Profit } from '../../access/Profit.tsx'
import { agingBuckets, type Receivable } from '../../khata/receivable.ts'
import { periodProfit } from '../../posting/profit.ts'

/**
 * Matched by position with the sums of `agingBuckets`, so the order here must stay the same as
 * there.
 */
const ages = [
  { label: '1-15 Days Delayed', sub: 'Minor follow-up required' },
  { label: '15-30 Days Late', sub: 'Moderate risk / active follow-up' },
  { label: '30+ Days Critical', sub: 'Urgent recovery action needed', valueTone: 'danger' },
] as const

/** What customers owe on documents, by age. `open` is undefined while they are being read. */
export function AgingBuckets({ open }: { open: readonly Receivable[] | undefined }) {
  // While the documents are being read this sums an empty list, which keeps three tiles on the
  // screen; `figure` then hides the zeros behind "…".
  const sums = agingBuckets(open ?? [], todayText())
  const figure = (amount: number) => (open ? money(amount) : '…')
  return (
    <SectionCard grow title="AGING ACCOUNTS RECEIVABLE MATRIX" subtitle="Automated past-due balance categorization">
      <Stack gap={8}>
        <Grid columns={[1, 3]} gap={8}>
          {ages.map((age, at) => (
            <StatTile key={age.label} {...age} value={figure(sums[at])} />
          ))}
        </Grid>
        <Text size="label">AGGREGATE EXPOSURE: {figure(sumOf(sums, (sum) => sum))}</Text>
      </Stack>
    </SectionCard>
  )
}

export function ProfitMatrix({ month }: { month: string }) {
  const { shop } = useAgency()
  const year = month.slice(0, 4)
  // For "2025-08" these are "2025-01" to "2025-12": the calendar year of the chosen month, not the
  // last twelve months.
  const months = Array.from({ length: 12 }, (_, at) => `${year}-${String(at + 1).padStart(2, '0')}`)
  // Adds up the profit of the periods it is given: one for the month's tile, twelve for the
  // year's.
  const profit = (...periods: string[]) => (
    <Profit>{money(sumOf(periods, (period) => periodProfit(shop, period)))}</Profit>
  )
  return (
    <SectionCard grow title="💰 AGENCY PROFIT MATRIX" subtitle="(TICKETS, CURRENCY EXCHANGE & MANUAL MARGIN ENTRIES)">
      <Stack gap={8} align="stretch">
        <Grid columns={[1, 3]} gap={8}>
          <StatTile label={`${monthLabel(month)} Profit`} value={profit(month)} />
          <StatTile label={`${year} Yearly Profit`} value={profit(...months)} />
          <StatTile label="All-Time Net Profit" valueTone="kind" value={profit('')} />
        </Grid>
        <Stack row wrap gap={8} align="center">
          <Pill tone="kind">Automated net profit analytics</Pill>
          <Text size="small" tone="muted">
            Auto-calculated net earnings filtered by selected period month and fiscal year.
          </Text>
        </Stack>
      </Stack>
    </SectionCard>
  )
}
