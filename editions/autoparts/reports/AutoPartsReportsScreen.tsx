import { dailyReport } from '#editions/shopTemplate/reports/booksReports.ts'
import { ReportsScreen } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import {
  agingReport,
  reorderReport,
  stockValueReport,
  supplierReport,
} from '#editions/shopTemplate/reports/tradeReports.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import type { AutoPartsStore, autoParts } from '../kind.ts'
import { brandReport, deadStockReport, dealerOrderReport, gstReport, salesmanReport } from './autoPartsReports.ts'

export function AutoPartsReportsScreen() {
  const { mode, gst, deadDays } = useBooks<typeof autoParts>().settings
  return (
    <ReportsScreen<AutoPartsStore>
      reports={[
        dailyReport,
        brandReport,
        {
          ...agingReport('Customer khata (aging 30/60/90)'),
          title: 'Customer khata (aging)',
          subtitle: '0-30 / 30-60 / 60-90+ din',
        },
        reorderReport,
        stockValueReport,
        deadStockReport(deadDays),
        mode !== 'retail' && salesmanReport,
        supplierReport,
        mode !== 'retail' && dealerOrderReport,
        gst && gstReport,
      ]}
    />
  )
}
