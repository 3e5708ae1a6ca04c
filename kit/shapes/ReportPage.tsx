import type { ReactNode } from 'react'
import type { DateRange } from '../../core/formats/dates.ts'
import { amountText } from '../../core/formats/numberText.ts'
import type { Choice } from '../buttons/Chips.tsx'
import { type Column, DataTable } from '../data/DataTable.tsx'
import { RecordCard } from '../data/RecordCard.tsx'
import { DateRangeBar } from '../fields/DateRangeBar.tsx'
import type { Period } from '../formats/periodRange.ts'
import { Page, type PageAction } from '../frame/Page.tsx'
import { useNarrowerThan } from '../frame/widths.ts'
import css from './ListPage.module.css'

type Cell = string | number

/** A report as a table: the same for the screen, the PDF and the workbook. */
export interface ReportTable {
  headers: readonly string[]
  rows: readonly (readonly Cell[])[]
  /** places of the columns that stand to the right */
  right: readonly number[]
  total?: readonly Cell[]
}

interface Props {
  title: string
  subtitle?: string
  /** the report is made for this range; without it the report has no dates */
  period?: { value: DateRange; onChange: (range: DateRange) => void; choices?: Choice<Period>[] }
  /** print, PDF, Excel, WhatsApp */
  actions?: readonly PageAction[]
  /** none while it is being made */
  table: ReportTable | undefined
  empty?: string
  /** figures and charts over the table */
  children?: ReactNode
}

/** A report over a period, as it can be read here and handed out. */
export function ReportPage({ title, subtitle, period, actions, table, empty, children }: Props) {
  const fills = !useNarrowerThan(900) && !children
  const columns = table?.headers.map((label, place): Column<readonly Cell[]> => {
    const right = table.right.includes(place)
    return {
      label,
      align: right ? 'right' : undefined,
      flex: place === 0 ? 2 : 1,
      cell: (row) => cellText(row[place]),
      sortBy: (row) => row[place] ?? '',
      total: cellText(table.total?.[place]),
    }
  })
  return (
    <Page
      title={title}
      subtitle={subtitle}
      actions={actions}
      fills={fills}
      band={period && <DateRangeBar value={period.value} onChange={period.onChange} periods={period.choices} />}
    >
      <div className={css.content}>
        {children}
        <DataTable
          surface
          columns={columns ?? [{ label: '', cell: () => null }]}
          rows={table?.rows}
          rowKey={(_, index) => index}
          empty={empty ?? 'Is period mein kuch nahi'}
          card={(row) => <ReportCard headers={table?.headers ?? []} row={row} />}
          fill={fills}
          label={title}
        />
      </div>
    </Page>
  )
}

function ReportCard({ headers, row }: { headers: readonly string[]; row: readonly Cell[] }) {
  const figures = headers.slice(1).map((label, place) => ({ label, value: cellText(row[place + 1]) }))
  return <RecordCard title={cellText(row[0])} figures={figures} />
}

function cellText(cell: Cell | undefined): string | undefined {
  return typeof cell === 'number' ? amountText(cell, Number.isInteger(cell) ? 0 : 2) : cell
}
