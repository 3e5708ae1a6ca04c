/*
 * Shows one week of sales as a bar chart and as a table on the report page shape. Both are built
 * from the same days and sales, which are matched by position. Choosing another period changes
 * only the range state, since the report is a constant made at load.
 */
import { useState } from 'react'
import { BarChart } from '../../charts/BarChart.tsx'
import type { Report } from '../../data/report.ts'
import { money } from '../../formats/money.ts'
import { periodRange } from '../../formats/periodRange.ts'
import { ReportPage } from '../../shapes/ReportPage.tsx'
import { SectionCard } from '../../surfaces/SectionCard.tsx'

export const title = 'ReportPage with DataTable and BarChart'
export const group = 'Page shapes'

const days = ['Itwar', 'Pir', 'Mangal', 'Budh', 'Jumerat', 'Jumma', 'Aaj']
const sales = [92_000, 149_000, 121_000, 177_000, 139_000, 167_000, 186_450]
/**
 * Profit is 9% of the sale, rounded to whole rupees: Itwar gives 92,000 × 0.09 = 8,280 and Aaj
 * rounds 16,780.5 up to 16,781. The chart below uses the unrounded values.
 */
const rows = days.map((day, index) => [day, 14 + index, sales[index]!, Math.round(sales[index]! * 0.09)])
/**
 * The summary and the total row are typed in, not summed, so they must follow any change to the
 * rows: bills 14 to 20 add up to 119, sales to 1,031,450 and rounded profits to 92,831. The
 * amounts entry holds zero-based column positions, here Sale and Profit.
 */
const report: Report = {
  title: 'Sale Report',
  summary: [
    ['Bills', '119'],
    ['Sale', 'Rs 1,031,450'],
    ['Profit', 'Rs 92,831'],
  ],
  sections: [
    { headers: ['Din', 'Bills', 'Sale', 'Profit'], rows, amounts: [2, 3], total: ['Kul', 119, 1_031_450, 92_831] },
  ],
}

export function Sample() {
  const [range, setRange] = useState(periodRange('month'))
  return (
    <ReportPage
      title="Sale Report"
      period={{ value: range, onChange: setRange }}
      actions={[
        { label: 'Print', icon: 'printer', run: () => {} },
        { label: 'PDF', icon: 'pdf', run: () => {} },
        { label: 'Excel', icon: 'excel', run: () => {} },
      ]}
      report={report}
    >
      <SectionCard title="Sale aur Profit" subtitle="pichle 7 din">
        <BarChart
          names={['Sale', 'Profit']}
          valueText={money}
          bars={days.map((label, index) => ({
            label,
            values: [sales[index]!, sales[index]! * 0.09],
            marked: label === 'Aaj',
          }))}
        />
      </SectionCard>
    </ReportPage>
  )
}
