import { useState } from 'react'
import { useShopController } from '#core/shop/useShop.ts'
import { reportActions } from '#documents/reports/exportReport.ts'
import { PeriodBar, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ReportPage } from '#kit/shapes/ReportPage.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { openCommissions } from './openCommissions.tsx'
import { type StoreReportKind, storeReport, storeReports } from './storeReports.ts'
import { useFigures } from './useFigures.ts'

const kinds = Object.entries(storeReports).map(([value, { label }]) => ({ value: value as StoreReportKind, label }))

export const PurchaseReportScreen = () => <StoreReportsScreen sub="purchase" />

/** Udhaar, suppliers, purchases, salesmen and categories, each as one table. */
export function StoreReportsScreen({ sub = 'udhaar' }: EntryProps) {
  const shop = useShopController()
  const [kind, setKind] = useState(kinds.find(({ value }) => value === sub)?.value ?? 'category')
  const period = usePeriod('month')
  const report = useFigures((shop) => storeReport(shop, kind, period), [kind, period])
  const commissions = { label: 'Commission %', icon: 'percent', run: () => openCommissions(shop) }
  return (
    <ReportPage
      title="Store Reports"
      subtitle={report ? `${report.title} • ${report.subtitle}` : '…'}
      report={report}
      empty={kind === 'udhaar' ? 'Kisi customer par udhaar nahi' : undefined}
      actions={[...(kind === 'salesman' ? [commissions] : []), ...reportActions(shop, report, ['pdf', 'excel'])]}
      band={
        <Stack gap={8}>
          <Chips label="Report" form="solid" oneLine choices={kinds} value={kind} onChange={setKind} />
          {kind !== 'udhaar' && <PeriodBar period={period} />}
        </Stack>
      }
    />
  )
}
