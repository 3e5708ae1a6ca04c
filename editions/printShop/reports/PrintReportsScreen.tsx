/*
 * Shows the figures of a chosen period beside a list of the printable reports, and opens a picked
 * report as a page of its own. The screen holds the period and hands it to `Summary`, to the
 * export and, as a starting point, to `PrintReportView`. There a second `usePeriod` takes over,
 * and the report is rebuilt from the khata whenever that period changes. Both pages export through
 * `exportReport`: the screen sends the summary report, the view sends the report it displays.
 */
import { useMemo } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { PeriodBar, type ReportPeriod, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { BarChart } from '#kit/charts/BarChart.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ReportPage } from '#kit/shapes/ReportPage.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { datedPeriods, newCredit, periodFigures, reportPeriodLabel, workBars } from './periodFigures.ts'
import { buildPrintReport, printReports, type ReportKey, summaryReport } from './printReports.ts'

/**
 * The list follows the order of the entries in `printReports`, so moving an entry there moves its
 * row here. The cast is needed because `Object.keys` is typed as plain strings.
 */
const reportKeys = Object.keys(printReports) as ReportKey[]

export function PrintReportsScreen() {
  const khata = useKhata()
  // Both hooks run before the early return below, since React needs the same hooks in the same
  // order on each render.
  const period = usePeriod('month', datedPeriods)
  if (!khata.loaded) return <LoadingPage title="Reports" />
  return (
    <Page
      title="Reports"
      subtitle="PDF • Excel • WhatsApp"
      actions={[
        {
          label: 'Export',
          icon: 'share',
          kind: 'primary',
          // The summary is built when the button is pressed, with the khata and period of the
          // latest render, so rendering doesn't pay for it.
          run: () => exportReport(khata.shop, summaryReport(khata, period)),
        },
      ]}
      band={<PeriodBar period={period} />}
    >
      <Panes shares={[3, 2]} stackBelow={700} gap={14}>
        <Summary khata={khata} period={period} />
        <Card space="none">
          <VirtualList
            label="Reports"
            rows={reportKeys}
            rowKey={(key) => key}
            rowHeight={58}
            onOpen={(key) => openPage(<PrintReportView report={key} start={period} />)}
          >
            {(key) => (
              <ListRow height={58}>
                <IconBadge icon={printReports[key].icon} size={36} />
                <TwoLineText title={printReports[key].title} sub={printReports[key].detail} />
                <Glyph name="chevron" />
              </ListRow>
            )}
          </VirtualList>
        </Card>
      </Panes>
    </Page>
  )
}

/**
 * Takes its totals from `periodFigures`, while the bars and the new credit each read the records
 * again for the same period. For today the bars cover seven days, so they can add up to more than
 * the work shown above them.
 */
function Summary({ khata, period }: { khata: PrintKhata; period: ReportPeriod }) {
  const { work, received, sqFt, spent, profit } = periodFigures(khata, period)
  return (
    <Card>
      <Stack gap={16}>
        <Grid columns={[1, 2]}>
          <StatTile
            form="highlighted"
            icon="printer"
            label={`${reportPeriodLabel(period)} ka kaam`}
            value={<Money amount={work} />}
          />
          <StatTile
            form="badge"
            icon="payments"
            tone="success"
            valueTone="success"
            label="Wusool"
            value={<Money amount={received} />}
          />
        </Grid>
        <BarChart bars={workBars(khata, period)} names={['Kaam']} valueText={(amount) => money(amount)} />
        <Grid gap={8}>
          <StatTile label="Print hua" value={`${amountText(sqFt)} sq ft`} />
          <StatTile label="Naya udhaar" valueTone="danger" value={<Money amount={newCredit(khata, period)} />} />
          <StatTile label="Kharcha" value={<Money amount={spent} />} />
          <StatTile label="Munafa (andaza)" valueTone={signTone(profit)} value={<Money amount={profit} />} />
        </Grid>
      </Stack>
    </Card>
  )
}

function PrintReportView({ report: key, start }: { report: ReportKey; start: ReportPeriod }) {
  const khata = useKhata()
  // A period picked as a chip is passed on by its preset; the user's own dates have none, so the
  // whole range is passed instead.
  const period = usePeriod(start.preset ?? start, datedPeriods)
  // The page and its export share this one object, so the exported rows are those on screen. It is
  // rebuilt when the khata, the key or the period is a different value from the last render.
  const report = useMemo(() => buildPrintReport(khata, key, period), [khata, key, period])
  // The period bar is left out for a report marked `hasNoPeriod`. The test uses `in` because the
  // entries without that mark lack the property altogether in their type.
  return (
    <ReportPage
      title={report.title}
      subtitle={report.subtitle}
      report={report}
      band={!('hasNoPeriod' in printReports[key]) && <PeriodBar period={period} />}
      actions={[{ label: 'Export', icon: 'share', kind: 'primary', run: () => exportReport(khata.shop, report) }]}
    />
  )
}
