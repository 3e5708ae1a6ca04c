/*
 * Shows a bill list at two sizes, six rows while older ones are said to be loading and 200,000
 * once the switch is turned off. The switch state feeds both the row count and the page's loading
 * flag, so the two change together. The figure, the subtitle and the Excel action are functions of
 * the bills the page reports as found, so they need no filtering of their own.
 */
import { useMemo, useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import { Switch } from '../../buttons/Switch.tsx'
import type { PeriodChoice } from '../../fields/DateRangeBar.tsx'
import { dateText } from '../../formats/dateText.ts'
import { periodRange } from '../../formats/periodRange.ts'
import { notice } from '../../overlays/notice.ts'
import { ListPage } from '../../shapes/ListPage.tsx'
import { StatTile } from '../../surfaces/StatTile.tsx'
import { Money } from '../../typography/Money.tsx'

export const title = 'ListPage with periods and 200,000 rows'
export const group = 'Page shapes'

/**
 * Milliseconds in 24 hours, the same unit as Date.now().
 */
const DAY = 86_400_000
/**
 * The 90 day choice brings its own range. It takes today's range, keeps its end and moves the
 * start to 90 × 86,400,000 ms before now. Because range is a function, the start is worked out at
 * the time of the call and not when the module loads.
 */
const periods: PeriodChoice[] = [
  { value: 'today', label: 'Aaj' },
  { value: 'week', label: '7 din' },
  { value: 'quarter', label: '90 din', range: () => ({ ...periodRange('today'), start: Date.now() - 90 * DAY }) },
  { value: 'all', label: 'Sab' },
]
const customers = ['Haji Saleem', 'Nasreen Bibi', 'Akram Autos', 'Walk-in', 'Bilal Traders']
/**
 * Bills run from newest to oldest: index 0 is B-200000, dated now, and index 199,999 is B-1.
 * Dividing by 110 puts 110 bills in each day, so index 220 lies two days back and the full list
 * reaches about 1,818 days. Totals stay between 100 and 9,099. The numbers don't repeat up to a
 * count of 200,000, which matters because they are the row keys.
 */
const makeBills = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    no: `B-${200_000 - index}`,
    customer: customers[index % customers.length],
    at: Date.now() - (index * DAY) / 110,
    total: 100 + ((index * 131) % 9000),
  }))

export function Sample() {
  const [loadingOlder, setLoadingOlder] = useState(true)
  // Without the memo every render would build the whole list again, with new dates from
  // Date.now(). Both sizes start at B-200000, so the first six keys survive the switch.
  const bills = useMemo(() => makeBills(loadingOlder ? 6 : 200_000), [loadingOlder])
  // The fixed height and the zero minimum of the grid tracks keep the page inside the box; with an
  // automatic minimum the track would grow to fit its content.
  return (
    <div style={{ display: 'grid', gridTemplate: 'minmax(0, 1fr) / minmax(0, 1fr)', height: 680, overflow: 'auto' }}>
      <ListPage
        title="Bills"
        subtitle={(found, { period }) => `${found.length} bills • ${period}`}
        rows={bills}
        loadingOlder={loadingOlder}
        rowKey={(bill) => bill.no}
        search={{ hint: 'Bill number ya customer', texts: (bill) => [bill.no, bill.customer] }}
        period={{ dateOf: (bill) => bill.at, choices: periods, start: 'all' }}
        figures={(found, { period }) => (
          <StatTile
            form="kpi"
            icon="sale"
            label={`Sale (${period})`}
            value={<Money amount={sumOf(found, (bill) => bill.total)} />}
          />
        )}
        actions={(found, { range }) => [
          { label: 'Excel', icon: 'excel', run: () => notice(`${found.length} bills, ${dateText(range.end)} tak`) },
        ]}
        columns={[
          { label: 'Bill', cell: (bill) => bill.no },
          { label: 'Tareekh', cell: (bill) => dateText(bill.at) },
          { label: 'Customer', cell: (bill) => bill.customer },
          { label: 'Total', align: 'right', cell: (bill) => <Money amount={bill.total} /> },
        ]}
        cap={300}
        empty={{ icon: 'sales_list', title: 'Abhi koi bill nahi' }}
      >
        <Switch first label="Older rows are still coming" on={loadingOlder} onChange={setLoadingOlder} />
      </ListPage>
    </div>
  )
}
