import { pickItem } from '#editions/shopTemplate/items/pickItem.tsx'
import { dailyReport } from '#editions/shopTemplate/reports/booksReports.ts'
import { ReportsScreen } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import {
  agingReport,
  categoryReport,
  reorderReport,
  stockValueReport,
  supplierReport,
} from '#editions/shopTemplate/reports/tradeReports.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { openItemHistory } from '../items/ItemHistoryScreen.tsx'
import type { HardwareStore, hardware } from '../kind.ts'
import { closingReport, deliveryReport, expenseReport, expensesIn, shadeReport } from './hardwareReports.ts'

export function HardwareReportsScreen() {
  const books = useBooks<typeof hardware>()
  const { exp, closing, itemLedger } = books.settings
  const openHistory = async () => {
    const item = await pickItem(books, { title: 'Kis item ki history?' })
    if (item) await openItemHistory(books, item)
  }
  return (
    <ReportsScreen<HardwareStore>
      expenses={expensesIn(books)}
      reports={[
        dailyReport,
        categoryReport('Category-wise sale', 'Cement, sariya, paint, sanitary ...'),
        agingReport('Thekedar khata'),
        reorderReport,
        stockValueReport,
        shadeReport,
        supplierReport,
        deliveryReport,
        exp && expenseReport,
        closing && closingReport,
        itemLedger && {
          icon: 'ledger',
          tone: 'slate',
          title: 'Item history',
          subtitle: 'Kab aaya, kitna bika, kis ko',
          open: openHistory,
        },
      ]}
    />
  )
}
