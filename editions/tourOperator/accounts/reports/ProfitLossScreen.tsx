/*
 * Shows the profit and loss of a period with a ring chart, and beside it the lists of open
 * amounts, with a CSV export and a print. The screen keeps the dates being typed apart from the
 * dates being reported, and Generate copies the first to the second. Statement, CSV and paper all
 * start from profitAndLoss and take the net from statementNet, so they show the same result for
 * the same range. Profit figures appear only when costs are visible; the open lists do not depend
 * on that.
 */
import { Fragment, useState } from 'react'
import { dayKey } from '#core/formats/dates.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { RingChart } from '#kit/charts/RingChart.tsx'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { Waiting } from '#shell/start/Waiting.tsx'
import { useFromBooks } from '../../access/agency.ts'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { useCostVisible } from '../../access/Profit.tsx'
import { receivableFamilies } from '../../khata/receivable.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { PrintHeading, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { currencyDeals } from '../currency/currencyDeal.ts'
import { expenses } from '../expenses/expense.ts'
import { DayRangeFields } from './DayRangeFields.tsx'
import { type DayRange, periodText, thisMonth } from './dayRange.ts'
import {
  netLabel,
  openLists,
  type ProfitAndLoss,
  profitAndLoss,
  profitShares,
  statementNet,
  statementRows,
} from './profitAndLoss.ts'

/**
 * Names the CSV and the shared paper, as in PL_Report_2024-05-01_2024-05-20. The screen also
 * passes it to useFromBooks, where it changes whenever either end of the range does.
 */
const fileStem = ({ from, to }: DayRange) => `PL_Report_${from}_${to}`

/** Profit and loss of a period, and what is still to be received and paid. */
export function ProfitLossScreen() {
  const shop = useShopController()
  const isVisible = useCostVisible()
  const md = useMdPasswordAction()
  // until other days are picked, it is the month up to today
  const month = thisMonth(dayKey(useToday().start))
  // The dates in the fields. Typing changes only these, so the books are not read again for each
  // half-finished range.
  const [picked, setPicked] = useState<DayRange>()
  // The dates reported on, set by Generate. CSV and print use these too, so what goes out matches
  // the statement on the screen and not the fields.
  const [shown, setShown] = useState<DayRange>()
  // Undefined in either state means the running month. Pressing Generate before any date was
  // touched stores undefined, so the report goes on following the month instead of being pinned to
  // its dates.
  const [typed, range] = [picked ?? month, shown ?? month]
  // Gives a falsy value until every family named here has been read, and the screen shows the
  // waiting mark for it. The open lists take no range: they are the same whichever dates are
  // picked.
  const books = useFromBooks(
    (shop) =>
      shop.docs.loaded(currencyDeals, expenses, ...receivableFamilies) && {
        figures: profitAndLoss(shop, range),
        lists: openLists(shop),
      },
    fileStem(range),
  )
  // One value closes the statement, the CSV button and the print button alike, whether the books
  // are still being read or the profit is hidden. The open lists hang on books instead and stay on
  // view.
  const figures = isVisible && books ? books.figures : undefined
  // The lock card depends on visibility alone, so it can stand beside the waiting mark. Its button
  // is left out when useMdPasswordAction offers no action.
  return (
    <Page
      title="Profit & Loss"
      subtitle="Tickets, groups aur forex — invoices, vouchers aur POS ka profit Reports mein hai"
    >
      <Stack>
        <Card space="small">
          <Stack row wrap align="end" gap={8}>
            <DayRangeFields range={typed} onChange={setPicked} />
            <Button kind="primary" size="small" label="📊 Generate" onPress={() => setShown(picked)} />
            <Button
              size="small"
              label="⬇ P&L CSV"
              disabled={!figures}
              onPress={() => figures && exportFigures(figures, range)}
            />
            <Button size="small" label="🖨 Print" disabled={!figures} onPress={() => printProfitLoss(shop, range)} />
          </Stack>
        </Card>
        {!books && <Waiting />}
        {figures && <Statement figures={figures} range={range} />}
        {!isVisible && (
          <Card>
            <EmptyState
              icon="lock"
              title="Profit chhupa hua hai"
              text="Dekhne ke liye MD password likhein."
              action={md && <Button icon={md.icon} label={md.label} onPress={md.run} />}
            />
          </Card>
        )}
        {books && (
          <Panes stackBelow={980} gap={12}>
            {books.lists.map(({ emoji, title, rows }) => (
              <RowsCard
                key={title}
                title={`${emoji} ${title}`}
                empty="Sab clear ✓"
                rows={rows}
                row={({ name, detail, amount }) => (
                  <>
                    <TwoLineText wrapsSub title={name} sub={detail} />
                    <Text size="heading">
                      <Money amount={amount} />
                    </Text>
                  </>
                )}
              />
            ))}
          </Panes>
        )}
      </Stack>
    </Page>
  )
}

/**
 * Draws the rows of statementRows, with costs in the warning tone, and the net under them, which
 * takes that tone only below zero.
 */
function Statement({ figures, range }: { figures: ProfitAndLoss; range: DayRange }) {
  const shares = profitShares(figures)
  const net = statementNet(figures)
  // The ring is drawn only if at least one share is above zero, since shares that are all zero or
  // less would leave it nothing to divide; a line of text takes its place.
  return (
    <Panes shares={[3, 2]} stackBelow={980} gap={12}>
      <SectionCard title={`Profit & Loss (${periodText(range, '→')})`}>
        <Stack>
          {statementRows(figures).map(({ emoji, label, revenue, result, isCost }) => (
            <KeyValueRow
              key={label}
              label={
                <>
                  <Text size="name">
                    {emoji} {label}
                  </Text>
                  <Text size="label">{revenue}</Text>
                </>
              }
              value={result}
              tone={isCost ? 'warning' : undefined}
            />
          ))}
          <KeyValueRow total label={netLabel} value={money(net)} tone={net < 0 ? 'warning' : undefined} />
        </Stack>
      </SectionCard>
      <SectionCard title="P&L Chart">
        {shares.some(({ amount }) => amount > 0) ? (
          <RingChart shares={shares} />
        ) : (
          <Text tone="muted">Is period mein koi data nahi.</Text>
        )}
      </SectionCard>
    </Panes>
  )
}

function exportFigures(figures: ProfitAndLoss, range: DayRange): boolean {
  // Object.entries keeps the order in which these text keys are written, so this order is the
  // order of the rows in the CSV.
  const rows = Object.entries({
    'Ticket Revenue': figures.ticketRevenue,
    'Ticket Profit': figures.ticketProfit,
    'Group Cost': figures.groupCost,
    'Group Revenue': figures.groupRevenue,
    'Forex Profit': figures.forexProfit,
    'Office Overheads': figures.overheads,
    'Net Profit': statementNet(figures),
  })
  // Rounding comes last and row by row. The net is taken from the unrounded figures and then
  // rounded by itself, so rounded rows need not add up to it exactly.
  return exportTourCsv(
    fileStem(range),
    ['Item', 'Amount (Rs.)'],
    rows.map(([label, amount]) => [label, roundRupees(amount)]),
  )
}

/**
 * Does not check visibility or loading itself. The print button is disabled until there are
 * figures to show, and another caller has to make sure of the same.
 */
function printProfitLoss(shop: ShopController, range: DayRange): Promise<void> {
  // Computed afresh from the shop when the button is pressed, not handed over from the screen.
  const figures = profitAndLoss(shop, range)
  // The right lists are column positions counted from 0: 1 and 2 are Revenue and Profit, and 1 is
  // Amount in the open lists. The total row needs its blank middle cell to bring the net under
  // Profit. Paper uses the printed text of each open row, where the screen shows name and detail,
  // and leaves the emojis out.
  const page = (
    <PrintPage title="PROFIT & LOSS REPORT" subtitle={`(${periodText(range, '→')})`} logo={52}>
      <PrintTable
        headers={['Item', 'Revenue', 'Profit']}
        rows={statementRows(figures).map(({ label, revenue, result }) => [label, revenue, result])}
        total={[netLabel, '', money(statementNet(figures))]}
        flex={[2, 1, 1]}
        right={[1, 2]}
      />
      {openLists(shop).map(({ title, rows }) => (
        <Fragment key={title}>
          <PrintHeading>{title}</PrintHeading>
          <PrintTable
            headers={['Name', 'Amount']}
            rows={rows.map(({ printed, amount }) => [printed, <b key="amount">{money(amount)}</b>])}
            flex={[3, 1]}
            right={[1]}
            empty="—"
          />
        </Fragment>
      ))}
    </PrintPage>
  )
  return showTourShareSheet(shop, { title: 'P&L Report', stem: fileStem(range), page, minHeight: 1123 })
}
