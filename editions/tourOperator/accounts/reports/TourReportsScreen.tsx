/*
 * Offers the agency's reports as tiles and shows the chosen one with its limits, export and print.
 * TourReportsScreen settles which kinds may be seen and which is chosen; ReportCard gathers the
 * question, has the kind build its table from the books and hands that table to the view, the CSV
 * or the paper. The screen and the paper stop at a fixed number of rows, while the CSV takes them
 * all. The business summary opens on a page of its own through the same ReportCard.
 */
import { type Ref, useRef, useState } from 'react'
import { dayKey } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ReportView } from '#kit/data/ReportView.tsx'
import {
  cellText,
  cellValue,
  columnShares,
  isRightAligned,
  type ReportRow,
  type ReportSection,
} from '#kit/data/report.ts'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { LinkTile } from '#kit/menus/LinkTile.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { useFromBooks } from '../../access/agency.ts'
import { displayDate } from '../../access/dates.ts'
import { useCostVisible } from '../../access/Profit.tsx'
import type { Route } from '../../access/routes.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { PrintNote, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { tickets } from '../../travel/tickets/ticket.ts'
import { agencyReports, type ReportKind, summaryReport } from './agencyReports.ts'
import { DayRangeFields } from './DayRangeFields.tsx'
import { type DayRange, periodText, thisMonth } from './dayRange.ts'

/** A tile for each report, and under them the chosen one. The sub-route names the one to begin with. */
export function TourReportsScreen({ sub }: Route) {
  const showsProfit = useCostVisible()
  const [wanted, setWanted] = useState(sub)
  const card = useRef<HTMLDivElement>(null)
  // Profit reports drop out of the tiles and of the search below together, so a sub-route cannot
  // open one while profit is hidden.
  const offered = Object.entries(agencyReports).filter(([, { isProfit }]) => showsProfit || !isProfit)
  // An unknown, absent or hidden key falls back to the first tile. The list is not empty, because
  // the sale report is not marked as profit. The wanted key stays in state, so a profit report
  // asked for while hidden comes up once costs are shown.
  const [chosen, kind] = offered.find(([key]) => key === wanted) ?? offered[0]
  const choose = (key: string) => {
    setWanted(key)
    // the tiles fill a small window, and the report would change out of sight
    card.current?.scrollIntoView({ block: 'nearest' })
  }
  const summary = (
    <Page title="Reports">
      <ReportCard kind={summaryReport} />
    </Page>
  )
  // ReportCard carries no key, so React keeps its state from tile to tile: dates picked for Ticket
  // Sales still hold when Ticket Profit is chosen.
  return (
    <Page title="Reports">
      <Stack>
        <Grid gap={8}>
          {offered.map(([key, report]) => (
            <LinkTile key={key} {...report} selected={key === chosen} onOpen={() => choose(key)} />
          ))}
          <LinkTile {...summaryReport} onOpen={() => void openPage(summary)} />
        </Grid>
        <ReportCard kind={kind} head={card} />
      </Stack>
    </Page>
  )
}

/**
 * Limits the view and the paper. The total is built from all rows before the cut, which is why
 * cutNote says so.
 */
const mostRows = 500
/**
 * 0 stands for no limit and is the value ReportCard starts with.
 */
const monthChoices = [0, 3, 6, 12].map((value) => ({ value, label: value ? `${value} months` : 'All passports' }))

function ReportCard({ kind, head }: { kind: ReportKind; head?: Ref<HTMLDivElement> }) {
  const shop = useShopController()
  const showsProfit = useCostVisible()
  const today = dayKey(useToday().start)
  const [picked, setRange] = useState<DayRange>()
  // Until dates are picked, the range is worked out at each render from the present day.
  const range = picked ?? thisMonth(today)
  const [months, setMonths] = useState(0)
  // All that a report depends on besides the shop. It is turned into text below, so it has to stay
  // plain data.
  const asked = { range, months, today, showsProfit }
  // A kind without needs waits for the tickets; an empty list is kept as it is, since the default
  // replaces only undefined.
  const { title, icon, limit, needs = [tickets], build } = kind
  // Title and question together make the key, so another tile, date, month limit or visibility
  // gives another key. The shop is added only inside the callback, which keeps it out of that
  // text.
  const report = useFromBooks(
    (shop) => (shop.docs.loaded(...needs) ? build({ ...asked, shop }) : undefined),
    JSON.stringify([title, asked]),
  )
  // All three texts are made and the limit picks one: with the months limit, 3 reads as expiring
  // within 3 months. A kind without a limit states the day instead.
  const subtitle = {
    dates: periodText(range, '—'),
    months: months === 0 ? 'All passports' : `Expiring within ${months} months`,
    none: `As of ${displayDate(today)}`,
  }[limit ?? 'none']
  // Serves the PDF and the PNG button alike; both open the same share sheet.
  const print = () => report && printReport(shop, title, subtitle, report)
  // The bottom scroll margin works with scrollIntoView in the screen above: when the head comes up
  // from below, 240 pixels under it come into view too, so the first rows are seen.
  return (
    <Stack>
      <div ref={head} style={{ scrollMarginBottom: 240 }}>
        <Card space="small">
          <Stack row wrap gap={8} align="end" justify="space-between">
            <Stack row gap={8}>
              <FeatureIcon name={icon} size={30} />
              <div>
                <Text as="h2" size="bar">
                  {title}
                </Text>
                <Text size="label">{subtitle}</Text>
              </div>
            </Stack>
            {limit === 'dates' && <DayRangeFields range={range} onChange={setRange} />}
            {limit === 'months' && (
              <Dropdown label="Expiry" size="small" choices={monthChoices} value={months} onChange={setMonths} />
            )}
            <Stack row gap={8}>
              <Button size="small" icon="pdf" label="PDF" disabled={!report} onPress={print} />
              <Button size="small" icon="photo" label="PNG" disabled={!report} onPress={print} />
              <Button
                size="small"
                icon="excel"
                label="Excel"
                disabled={!report}
                onPress={() => report && exportReport(title, report)}
              />
            </Stack>
          </Stack>
        </Card>
      </div>
      {report && report.rows.length > mostRows && <InfoBox>{cutNote(report)}</InfoBox>}
      <ReportView
        report={report && { title, sections: [{ ...report, rows: report.rows.slice(0, mostRows) }] }}
        empty="Is range mein koi record nahi."
      />
    </Stack>
  )
}

/**
 * Meant for reports longer than mostRows; both callers test that first.
 */
const cutNote = ({ rows }: ReportSection) =>
  `${amountText(rows.length)} mein se pehli ${mostRows} rows. Total sab ka hai; poori list Excel mein milegi.`

/**
 * Each run of characters other than letters, digits and underscores becomes one underscore:
 * Refunds & Voids gives Refunds_Voids.
 */
const fileName = (title: string) => title.replace(/\W+/g, '_')

/**
 * Writes every row, also those the screen cuts off, and the total only when there are rows above
 * it. Cells are taken as values here, while the paper takes them as formatted text.
 */
function exportReport(title: string, report: ReportSection): boolean {
  const { headers, rows, total } = report
  const values = (row: ReportRow) => headers.map((_, column) => cellValue(report, row, column))
  return exportTourCsv(fileName(title), headers, [...rows, ...(rows.length > 0 && total ? [total] : [])].map(values))
}

function printReport(shop: ShopController, title: string, subtitle: string, report: ReportSection): Promise<void> {
  const { headers, rows, total } = report
  const texts = (row: ReportRow) => headers.map((_, column) => cellText(report, row, column))
  // The flatMap turns the right-aligned columns into their positions: an empty array drops a
  // column, and position 0 survives because nothing is tested for truth but the alignment.
  const page = (
    <PrintPage title={title.toUpperCase()} subtitle={subtitle}>
      <PrintTable
        headers={headers}
        rows={rows.slice(0, mostRows).map(texts)}
        total={rows.length > 0 && total ? texts(total) : undefined}
        flex={columnShares(report)}
        right={headers.flatMap((_, column) => (isRightAligned(report, column) ? column : []))}
        empty="Is range mein koi record nahi."
      />
      {rows.length > mostRows && <PrintNote>{cutNote(report)}</PrintNote>}
    </PrintPage>
  )
  return showTourShareSheet(shop, { title, stem: fileName(title), page, minHeight: 600 })
}
