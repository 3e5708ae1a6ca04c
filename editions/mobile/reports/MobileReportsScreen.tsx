import { useMemo } from 'react'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { PeriodBar, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import type { PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { ReportPage } from '#kit/shapes/ReportPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { totalProfit, totalSale } from '../closing/mobileDay.ts'
import { useMobileDay } from '../closing/useMobileDay.ts'
import { exportTablePdf, exportUnits, mobileListPdf } from '../papers/exports.ts'
import { repairJobs } from '../repairs/repairJob.ts'
import { mobileReportSections, unitsSoldIn } from './mobileReports.ts'

export function MobileReportsScreen() {
  const shop = useShopController()
  const period = usePeriod('today')
  const day = useMobileDay(period)
  const units = useDocs(imeiUnits)
  const jobs = useDocs(repairJobs)
  const report = useMemo(
    () =>
      day && {
        title: 'Mobile Shop Report',
        subtitle: period.name,
        sections: mobileReportSections(shop, day, period, units.rows, jobs.rows),
      },
    [shop, day, period, units, jobs],
  )
  const actions: PageAction[] = [
    { label: 'PDF', icon: 'pdf', run: () => report && exportTablePdf(shop, report) },
    {
      label: 'Excel (bike hue mobiles)',
      icon: 'excel',
      run: () => exportUnits(shop, 'Bike mobiles', unitsSoldIn(units.rows, period)),
    },
    {
      label: 'Stock list PDF',
      icon: 'stocks',
      run: () => mobileListPdf(shop, units.where('status', 'stock'), 'Mobile Stock'),
    },
  ]
  return (
    <ReportPage
      title="Mobile Reports"
      subtitle={day && period.name}
      report={report}
      empty="Kuch nahi"
      band={<PeriodBar period={period} />}
      actions={actions.map((action) => ({ ...action, disabled: !report }))}
    >
      {day && (
        <Grid columns={[3, 3]} gap={8}>
          <StatTile label="Kul sale" value={<Money amount={totalSale(day)} />} />
          <StatTile label="Munafa" value={<Money amount={totalProfit(day)} />} valueTone={signTone(totalProfit(day))} />
          <StatTile label="Cash (safi)" value={<Money amount={day.cashInHand} />} valueTone="info" />
        </Grid>
      )}
    </ReportPage>
  )
}
