import { sumOf } from '#core/formats/sumOf.ts'
import { datedIn } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { ReportsScreen } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import type { PharmacyStore } from '../kind.ts'
import { purchaseTotal } from '../purchases/purchase.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { pharmacyReports } from './pharmacyReports.ts'
import { expiryLoss } from './sales.ts'

export function PharmacyReportsScreen() {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  return (
    <ReportsScreen<PharmacyStore>
      subtitle={isPhone ? undefined : `${pharmacyReports.length} reports — tareekh chunein, PDF, Excel ya WhatsApp`}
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
