import { useMemo, useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { reportActions } from '#documents/reports/exportReport.ts'
import { bookPeriods } from '#editions/shared/dashboard/periods.ts'
import { PeriodBar, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { reportHead } from '#editions/shopTemplate/BooksStore.ts'
import { datedIn } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { ReportsScreen } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { ReportView } from '#kit/data/ReportView.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PharmacyStore } from '../kind.ts'
import { purchaseTotal } from '../purchases/purchase.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { companyReport, periodFigures, pharmacyReports } from './pharmacyReports.ts'
import { expiryLoss } from './sales.ts'

export const PharmacyReportsScreen = () => (useIsPhone() ? <PhoneReports /> : <WideReports />)

function PhoneReports() {
  const books = usePharmacy()
  return (
    <ReportsScreen<PharmacyStore>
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

/** The reports, and beside them the one that is chosen. */
function WideReports() {
  const books = usePharmacy()
  const period = usePeriod('month', bookPeriods)
  const [report, choose] = useState(companyReport)
  const made = useMemo(() => (books.loaded ? report.make?.(books, period) : undefined), [books, report, period])
  const shown = useMemo(
    () => made && { ...made, summary: [...periodFigures(books, period), ...(made.summary ?? [])] },
    [books, period, made],
  )
  return (
    <Page
      title="Reports"
      subtitle={`${pharmacyReports.length} reports — tareekh chunein, PDF, Excel ya WhatsApp`}
      actions={reportActions(books.shop, made, ['pdf', 'excel', 'print', 'wa'], reportHead(books))}
      band={<PeriodBar period={period} />}
    >
      <Panes shares={[1, 3]} stackBelow={0} gap={14}>
        <div>
          <Card space="none">
            <VirtualList
              label="Reports"
              rows={pharmacyReports}
              rowKey={({ title }) => title}
              rowHeight={52}
              highlighted={pharmacyReports.indexOf(report)}
              onOpen={choose}
            >
              {({ icon, tone, title }) => (
                <ListRow>
                  <IconBadge icon={icon} tone={tone} size={34} />
                  <TwoLineText title={title} />
                </ListRow>
              )}
            </VirtualList>
          </Card>
        </div>
        <Stack>
          <div>
            <SectionTitle>{report.title}</SectionTitle>
            {dotted(made?.subtitle, report.subtitle)}
          </div>
          <ReportView report={shown} empty="Koi record nahi" />
        </Stack>
      </Panes>
    </Page>
  )
}
