import { sumOf } from '../../../core/formats/sumOf.ts'
import { datedIn } from '../../books/dashboard/periodTotals.ts'
import { ReportsScreen } from '../../books/reports/ReportsScreen.tsx'
import type { MedicalStore } from '../kind.ts'
import { purchaseTotal } from '../purchases/purchase.ts'
import { useMedical } from '../useMedical.ts'
import { pharmacyReports } from './pharmacyReports.ts'
import { expiryLoss } from './sales.ts'

export function PharmacyReportsScreen() {
  const books = useMedical()
  return (
    <ReportsScreen<MedicalStore>
      reports={pharmacyReports}
      amounts={(range) => [
        {
          icon: 'purchase',
          tone: 'info',
          label: 'Purchase',
          amount: sumOf(datedIn(books.purchases.rows, range), purchaseTotal),
        },
        {
          icon: 'expiry',
          tone: 'danger',
          valueTone: 'danger',
          label: 'Expiry nuqsan',
          amount: expiryLoss(books, range),
        },
      ]}
    />
  )
}
