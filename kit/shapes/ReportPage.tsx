import type { ReactNode } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import type { Choice } from '../buttons/Chips.tsx'
import { ReportView, type ReportViewProps } from '../data/ReportView.tsx'
import { DateRangeBar } from '../fields/DateRangeBar.tsx'
import type { Period } from '../formats/periodRange.ts'
import { Page, type PageAction } from '../frame/Page.tsx'
import { useIsPhone } from '../frame/widths.ts'
import css from './ListPage.module.css'

interface Props extends Omit<ReportViewProps, 'fill'> {
  title: string
  subtitle?: string
  /** the report is made for this range; without it the report has no dates */
  period?: { value: DateRange; onChange: (range: DateRange) => void; choices?: Choice<Period>[] }
  /** further choices under the title: which report, filters, a period bar of its own */
  band?: ReactNode
  /** print, PDF, Excel, WhatsApp */
  actions?: readonly PageAction[]
  /** figures and charts over the report */
  children?: ReactNode
}

/** A report over a period, as it can be read here and handed out. */
export function ReportPage({ title, subtitle, period, band, actions, children, ...view }: Props) {
  const fills = !useIsPhone() && !children && (view.report?.sections.length ?? 1) === 1
  return (
    <Page
      title={title}
      subtitle={subtitle}
      actions={actions}
      fills={fills}
      band={
        (period || band) && (
          <>
            {period && <DateRangeBar value={period.value} onChange={period.onChange} periods={period.choices} />}
            {band}
          </>
        )
      }
    >
      <div className={css.content}>
        {children}
        <ReportView {...view} fill={fills} />
      </div>
    </Page>
  )
}
