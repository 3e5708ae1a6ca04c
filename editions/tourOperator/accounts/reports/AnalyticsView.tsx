/*
 * Shows the cash and bank flow of a chosen period as four tiles, a chart, a table by month and a
 * line of advice. AnalyticsView holds the choices (period, fiscal year, chart form), reduces them
 * to one date range and has monthlyCashFlow turn the ledger lines into months. Figures derives its
 * totals, bars and table rows from that one list, so they describe the same period. Until the
 * ledger lines are loaded a waiting mark stands in place of the figures.
 */
import { useState } from 'react'
import { dayKey } from '#core/formats/dates.ts'
import { amountText, percentText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { BarChart } from '#kit/charts/BarChart.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { money } from '#kit/formats/money.ts'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { Waiting } from '#shell/start/Waiting.tsx'
import { monthLabel, todayText } from '../../access/dates.ts'
import { ledgerLines } from '../../posting/ledgerLine.ts'
import { efficiencyOf, type Flow, flowAxisTop, ledgerYears, monthlyCashFlow } from './cashFlow.ts'
import { DayRangeFields } from './DayRangeFields.tsx'
import { type DayRange, thisMonth } from './dayRange.ts'

/**
 * Functions rather than ready ranges, so that today is read at each call and not once when the
 * module loads. setDate rolls a day below 1 back into the month before: on 10 March after a 28-day
 * February, 10 - 30 = -20 gives 8 February.
 */
const presets = {
  'THIS MONTH': (): DayRange => thisMonth(),
  'LAST 30 DAYS': (): DayRange => ({ from: dayKey(new Date().setDate(new Date().getDate() - 30)), to: todayText() }),
  'THIS YEAR': (): DayRange => ({ from: `${todayText().slice(0, 4)}-01-01`, to: todayText() }),
  'ALL TIME': (): DayRange => ({ from: '', to: '' }),
}

type Preset = keyof typeof presets
type MonthFlow = readonly [month: string, flow: Flow]

/**
 * The const assertion keeps the three values as literal types, which the form state and the prop
 * of Figures rely on. The first one is the form the chart starts with.
 */
const chartForms = (['bar', 'area', 'line'] as const).map((value) => ({ value, label: value.toUpperCase() }))

/** The money that came into cash and bank and left them, month by month. A tab of the ledger and of the chart. */
export function AnalyticsView() {
  const lines = useDocs(ledgerLines)
  // Either the name of a preset or a range typed into the date fields. The name is stored instead
  // of its dates, so the dates are worked out again at each render.
  const [picked, setPeriod] = useState<Preset | DayRange>('THIS YEAR')
  // A typed range leaves preset undefined, and then no chip is marked.
  const [preset, range] = typeof picked === 'string' ? [picked, presets[picked]()] : [undefined, picked]
  const [year, setYear] = useState('')
  const [form, setForm] = useState(chartForms[0].value)
  // The years come from the ledger itself, so until it is loaded the dropdown offers only the
  // choice of all years.
  const years = lines.loaded ? ledgerYears(lines) : []
  // A picked year outranks the range: 2024 gives 2024-01-01 to 2024-12-31. The range stays in its
  // own state and counts again once the dropdown is back on all years.
  const period = year ? { from: `${year}-01-01`, to: `${year}-12-31` } : range
  // The chips show no preset while a year is picked, as the preset does not decide the period
  // then. Their value type admits undefined for that reason, and onChange has to drop it before it
  // reaches setPeriod.
  return (
    <Stack>
      <SectionCard
        icon="reports"
        title="FINANCIAL ANALYTICS MATRIX"
        subtitle="Institutional revenue & expenditure trends"
      >
        <Stack gap={8}>
          <Text size="label">Filter by custom range:</Text>
          <Stack row wrap align="end" gap={8}>
            <DayRangeFields range={range} onChange={setPeriod} />
            <Dropdown
              label="Fiscal Year:"
              size="small"
              choices={[{ value: '', label: 'All years' }, ...years.map((value) => ({ value, label: value }))]}
              value={year}
              onChange={setYear}
            />
            <Chips<Preset | undefined>
              label="Period"
              choices={(Object.keys(presets) as Preset[]).map((value) => ({ value, label: value }))}
              value={year ? undefined : preset}
              onChange={(preset) => preset && setPeriod(preset)}
            />
            <Segmented label="Chart" choices={chartForms} value={form} onChange={setForm} />
          </Stack>
        </Stack>
      </SectionCard>
      {lines.loaded ? <Figures months={[...monthlyCashFlow(lines, period)]} form={form} /> : <Waiting />}
    </Stack>
  )
}

const amount = (value: number) => <Money amount={value} />

/**
 * Expects months in the order in which the chart should draw them; the table reverses a copy, so
 * the last month comes first there and the prop stays as it was.
 */
function Figures({ months, form }: { months: readonly MonthFlow[]; form: (typeof chartForms)[number]['value'] }) {
  const inflow = sumOf(months, ([, flow]) => flow.inflow)
  const outflow = sumOf(months, ([, flow]) => flow.outflow)
  // Worked out from the two totals, not as the mean of the monthly percentages, so a month with
  // little money does not weigh as much as a busy one.
  const efficiency = efficiencyOf({ inflow, outflow })
  const tile = useNarrowerThan(1100) ? 'compact' : 'badge'
  // Divides by the number of months in the list: 90,000 over 3 months gives 30,000 a month. With
  // an empty list the divisor is 1, so the average is 0 rather than NaN.
  const average = (sum: number) => `+ Avg: ${money(sum / Math.max(1, months.length))}/mo`
  // Inflow stands first and outflow second; the names and tones given to BarChart follow the same
  // order and must change together with it.
  const bars = months.map(([month, flow]) => ({ label: monthLabel(month), values: [flow.inflow, flow.outflow] }))
  // The check for no bars also protects the axis: Math.max of nothing is -Infinity. The top is
  // taken from the highest single value, inflow or outflow, not from their sum.
  return (
    <>
      <Grid>
        <StatTile
          form={tile}
          icon="cash_in"
          tone="success"
          label="CREDIT FLOW"
          value={amount(inflow)}
          sub={average(inflow)}
        />
        <StatTile
          form={tile}
          icon="cash_out"
          tone="warning"
          label="DEBIT FLOW"
          value={amount(outflow)}
          sub={average(outflow)}
        />
        <StatTile
          form="highlighted"
          icon="bank"
          label="NET YIELD"
          value={amount(inflow - outflow)}
          sub="Total retained liquidity"
        />
        <StatTile
          form={tile}
          icon="percent"
          tone="info"
          label="EFFICIENCY"
          value={percentText(efficiency)}
          sub="Net profit margin"
        />
      </Grid>
      <Card>
        {bars.length === 0 ? (
          <Text tone="muted">Is range mein koi data nahi.</Text>
        ) : (
          <BarChart
            bars={bars}
            names={['REVENUE', 'EXPENSE']}
            tones={['success', 'warning']}
            form={form}
            axis
            top={flowAxisTop(Math.max(...bars.flatMap(({ values }) => values)))}
            height={286}
            valueText={money}
          />
        )}
      </Card>
      <Panes shares={[7, 4]} stackBelow={760} gap={12}>
        <SectionCard title="MONTHLY OPERATIONAL PERFORMANCE BREAKDOWN" flush>
          <DataTable
            label="Months"
            columns={monthColumns}
            rows={months.toReversed()}
            rowKey={([month]) => month}
            minWidth={620}
            empty="Is range mein koi data nahi."
          />
        </SectionCard>
        <Insight efficiency={efficiency} />
      </Panes>
    </>
  )
}

const monthColumns: Column<MonthFlow>[] = [
  { label: 'Accounting Period', flex: 5, cell: ([month]) => monthLabel(month).toUpperCase() },
  { label: 'Inflow (Credit)', flex: 5, align: 'right', cell: ([, flow]) => amount(flow.inflow) },
  { label: 'Outflow (Debit)', flex: 5, align: 'right', cell: ([, flow]) => amount(flow.outflow) },
  { label: 'Yield', flex: 5, align: 'right', cell: ([, flow]) => amount(flow.inflow - flow.outflow) },
  {
    label: 'Efficiency',
    flex: 3,
    align: 'right',
    // Only a month that spent more than it took in gets the warning tone: 80,000 in and 100,000
    // out warns, while equal amounts still count as success.
    cell: ([, flow]) => (
      <Pill tone={flow.inflow < flow.outflow ? 'warning' : 'success'}>{amountText(efficiencyOf(flow))}%</Pill>
    ),
  },
]

/**
 * In percentage points, like the result of efficiencyOf that the table prints before a % sign.
 * Exactly 50 already earns the praise.
 */
const strongMargin = 50

function Insight({ efficiency }: { efficiency: number }) {
  return (
    <SectionCard icon="top" title="Intelligence insight">
      <Stack gap={8}>
        <Text size="name">YOUR CURRENT YIELD EFFICIENCY IS {percentText(efficiency)}.</Text>
        <Text>
          {efficiency >= strongMargin
            ? 'Mashallah — margin mazboot hai. Isi tarah high-margin visa + hotel bundles par focus rakhein aur supplier payments waqt par karein.'
            : 'Margin barhane ke liye high-margin visa bundles par focus karein, office expenses control karein aur pending wasooli jald karein.'}
        </Text>
        <Text size="label">● Proprietary analytics active</Text>
      </Stack>
    </SectionCard>
  )
}
