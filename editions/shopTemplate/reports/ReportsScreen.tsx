import { useMemo } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { outputReport, reportActions } from '#documents/reports/exportReport.ts'
import type { Figure } from '#editions/shared/dashboard/DashboardPage.tsx'
import { bookPeriods, marginText } from '#editions/shared/dashboard/periods.ts'
import { PeriodBar, type ReportPeriod, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import type { Report } from '#kit/data/report.ts'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Glyph } from '#kit/icons/Glyph.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ReportPage } from '#kit/shapes/ReportPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone, type Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type BooksStore, reportHead, untilLoaded } from '../BooksStore.ts'
import { datedIn, periodTotals } from '../dashboard/periodTotals.ts'
import { SalesChart } from '../dashboard/SalesChart.tsx'
import { netProfit } from '../dashboard/saleFigures.tsx'
import { LockedPage } from '../shell/LockedPage.tsx'
import { useBooks } from '../useBooks.ts'

/** A range with the words by which a report names it. */
type NamedRange = DateRange & { name: string }

/** A row of the list of reports. */
export interface BooksReport<Books extends BooksStore> {
  icon: IconKey
  tone: Tone
  title: string
  subtitle: string
  make?(books: Books, period: NamedRange): Report
  /** its message for WhatsApp */
  text?(books: Books): string
  /** without a `text`, its table is what goes to WhatsApp */
  isSentAsTable?: boolean
  /** its page can be turned to another period */
  choosesPeriod?: boolean
  /** the period's own figures, which stand over the report on its page */
  figures?(books: Books, period: DateRange): NonNullable<Report['summary']>
  /** in place of `make`, for a row that leads elsewhere */
  open?(): void
}

interface Props<Books extends BooksStore> {
  reports: readonly (BooksReport<Books> | false)[]
  /** the shop's expenses in a period, in a kind that keeps them */
  expenses?: (range: DateRange) => number
  /** further amounts of the period, under the usual ones */
  amounts?: (range: DateRange) => (Omit<Figure, 'value'> & { amount: number })[]
}

/** The sale and profit of a period, and the kind's reports over it. */
export function ReportsScreen<Books extends BooksStore>({ expenses, amounts, ...props }: Props<Books>) {
  const books = useBooks() as Books
  const period = usePeriod('month', bookPeriods)
  const reports = props.reports.filter((report) => !!report)
  const exportAll = async () => {
    await untilLoaded(books)
    const made = reports.flatMap((report) => report.make?.(books, period) ?? [])
    const sections = made.flatMap(({ title, sections }) =>
      sections.map((section) => ({ ...section, title: section.title ? `${title}: ${section.title}` : title })),
    )
    await outputReport(
      books.shop,
      { title: 'Sab report', subtitle: period.name, sections, summary: made[0]?.summary },
      'pdf',
      reportHead(books),
    )
  }
  return (
    <Page
      title="Reports"
      subtitle="PDF • Excel • WhatsApp"
      actions={[{ label: 'Sab report (PDF)', icon: 'pdf', run: exportAll }]}
      band={<PeriodBar period={period} />}
    >
      <Grid columns={[1, 2]}>
        <PeriodFigures period={period} expenses={expenses?.(period)} amounts={amounts} />
        <Card space="none">
          <VirtualList
            label="Reports"
            rows={reports}
            rowKey={({ title }) => title}
            rowHeight={52}
            onOpen={(report) => (report.open ? report.open() : openPage(<OneReport report={report} first={period} />))}
          >
            {({ icon, tone, title, subtitle }) => (
              <ListRow>
                <IconBadge icon={icon} tone={tone} size={36} />
                <TwoLineText title={title} sub={subtitle} />
                <Glyph name="chevron" size={16} />
              </ListRow>
            )}
          </VirtualList>
        </Card>
      </Grid>
    </Page>
  )
}

type FiguresProps = { period: NamedRange; expenses?: number } & Pick<Props<BooksStore>, 'amounts'>

function PeriodFigures({ period, expenses, amounts }: FiguresProps) {
  const books = useBooks()
  // biome-ignore lint/correctness/useExhaustiveDependencies: five years of bills are added up only when they change
  const { sale, profit, udhaar } = useMemo(() => periodTotals(books, period), [books.bills, books.returns, period])
  const net = netProfit(profit, expenses)
  const collected = sumOf(datedIn(books.payments.where('kind', 'cust'), period), ({ amount }) => amount)
  const form = useIsPhone() ? 'compact' : 'badge'
  const shown = (amount: number) => (books.loaded ? <Money amount={amount} /> : '…')
  return (
    <Stack>
      <Card>
        <Stack>
          <Stack row justify="space-between" align="start" wrap>
            <div>
              <Text size="caption">{period.name.toUpperCase()} KI SALE</Text>
              <Text size="figure">{shown(sale)}</Text>
            </div>
            <Stack gap={0} align="end">
              <Text size="caption">PROFIT</Text>
              <Text size="kpi" tone={signTone(profit)}>
                {shown(profit)}
              </Text>
              {books.loaded && <Text size="label">{marginText(profit, sale, '0.0')}</Text>}
              {books.loaded && net && <Text size="label">Asal munafa {money(net.left)}</Text>}
            </Stack>
          </Stack>
          <SalesChart height={190} />
        </Stack>
      </Card>
      <Grid columns={[2, 2]}>
        <StatTile
          form={form}
          icon="money_in"
          tone="success"
          valueTone="success"
          label="Udhaar wasool hua"
          value={shown(collected)}
        />
        <StatTile
          form={form}
          icon="due_list"
          tone="danger"
          valueTone="danger"
          label="Naya udhaar"
          value={shown(udhaar)}
        />
        {amounts?.(period).map(({ amount, ...tile }) => (
          <StatTile key={tile.label} form={form} {...tile} value={shown(amount)} />
        ))}
      </Grid>
    </Stack>
  )
}

interface OneProps<Books extends BooksStore> {
  report: BooksReport<Books>
  /** which the report begins with */
  first: ReportPeriod
}

function OneReport<Books extends BooksStore>({ report, first }: OneProps<Books>) {
  const books = useBooks() as Books
  const period = usePeriod(first.preset ?? first, bookPeriods)
  const made = useMemo(() => (books.loaded ? report.make?.(books, period) : undefined), [books, report, period])
  const shown = useMemo(
    () => made && { ...made, summary: [...(report.figures?.(books, period) ?? []), ...(made.summary ?? [])] },
    [books, report, period, made],
  )
  if (books.hidesCost) return <LockedPage title={report.title} />
  const text = report.text?.(books)
  return (
    <ReportPage
      title={made?.title ?? report.title}
      subtitle={made?.subtitle}
      report={shown}
      empty="Koi record nahi"
      band={report.choosesPeriod && <PeriodBar period={period} />}
      actions={reportActions(
        books.shop,
        made,
        text || report.isSentAsTable ? ['pdf', 'excel', 'print', 'slip', 'wa'] : ['pdf', 'excel', 'print', 'slip'],
        {
          text,
          ...reportHead(books),
        },
      )}
    />
  )
}
