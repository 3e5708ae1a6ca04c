import { useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { outputReport } from '#documents/reports/exportReport.ts'
import { PeriodBar, reportPeriods, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Text } from '#kit/typography/Text.tsx'
import { Amount } from '#shell/home/Amount.tsx'
import { computeStockAnalytics } from '../../reports/stockAnalytics.ts'
import { useFigures } from '../../reports/useFigures.ts'
import { garmentReport, offeredViews, type ReportView, stockValueOf, viewLabels } from './garmentReport.ts'
import { ReportRows } from './ReportRows.tsx'

const periods = reportPeriods.filter(({ value }) => value !== 'yesterday')
const slowChoices = [30, 60, 90].map((value) => ({ value, label: `${value} din se` }))

/** What sells by size, colour and article, what lies unsold, and what should be ordered. */
export function GarmentReportScreen() {
  const shop = useShopController()
  const period = usePeriod('month', periods)
  const [view, setView] = useState<ReportView>('size')
  const [slowDays, setSlowDays] = useState(30)
  const analytics = useFigures((shop) => computeStockAnalytics(shop, period, slowDays), [period, slowDays])
  const views = offeredViews(analytics)
  const output = (way: 'pdf' | 'excel', label: string, wanted: readonly ReportView[]) => ({
    label,
    icon: way,
    disabled: !analytics,
    run: () => analytics && outputReport(shop, garmentReport(analytics, wanted, period.name), way),
  })
  return (
    <Page
      title="Garments Reports"
      subtitle={analytics ? period.name : '…'}
      actions={[output('pdf', 'PDF', views), output('excel', 'Excel', [view])]}
      band={<PeriodBar period={period} />}
    >
      <Stack>
        <Grid columns={[3, 3]}>
          <StatTile label="Sale" value={<Amount amount={analytics?.sale} />} />
          <StatTile
            label="Munafa"
            valueTone={signTone(analytics?.profit)}
            value={<Amount amount={analytics?.profit} />}
          />
          <StatTile label="Bike" value={analytics ? `${quantityText(analytics.sold)} pcs` : '…'} />
        </Grid>
        <Text size="name">
          Stock ki qeemat (khareed): <Amount amount={analytics && stockValueOf(analytics)} />
        </Text>
        <Chips
          label="Report"
          form="solid"
          choices={views.map((value) => ({ value, label: viewLabels[value] }))}
          value={view}
          onChange={setView}
        />
        {view === 'dead' && <Chips label="Din" choices={slowChoices} value={slowDays} onChange={setSlowDays} />}
        {analytics && <ReportRows key={view} analytics={analytics} view={view} />}
      </Stack>
    </Page>
  )
}
