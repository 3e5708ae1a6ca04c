/*
 * Turns the shop's orders and expenses into the figures of one day, month or year, shows them, and
 * hands the same figures out as a paper. The chosen kind and a moment inside the period go into
 * buildRestaurantReport, and the page body is drawn from the one object it returns. Changing the
 * kind or stepping the date makes a new report. Both PDF buttons pass the report on screen to
 * handOutReport, so page and paper can't disagree about the period. Nothing here writes to the
 * orders or the expenses.
 */
import { useMemo, useState } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { DashboardRow } from '#editions/shared/dashboard/DashboardPage.tsx'
import { SharesCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { BarChart } from '#kit/charts/BarChart.tsx'
import type { Report, ReportRow } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone, type Tone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { type OrderType, orderTotal, orderTypes, placeLabel, restaurantOrders } from '../orders/order.ts'
import { restaurantHead } from '../settings/settings.ts'
import { dayText, timeText } from '../times.ts'
import { buildRestaurantReport, periodStart, type ReportPeriod, type RestaurantReport } from './figures.ts'
import { TopItemsCard } from './TopItemsCard.tsx'

/**
 * The values are the kinds on which periodStart, the period names and the chart choose their
 * branch, so a further choice needs an entry in each of them and in chartTitles.
 */
const periods: Choice<ReportPeriod>[] = [
  { value: 'day', label: 'Din' },
  { value: 'month', label: 'Mahina' },
  { value: 'year', label: 'Saal' },
]

/**
 * Each title names the bars that the report makes for that kind: hours of a day, days of a month,
 * months of a year.
 */
const chartTitles = { day: 'Ghante ke hisaab se sale', month: 'Rozana sale', year: 'Mahana sale' }

/**
 * A Map keeps the order of insertion, so the known payment methods come first, even with 0, and
 * other methods follow in the order in which bills brought them up.
 */
const sharesOf = (amounts: ReadonlyMap<string, number>) => [...amounts].map(([label, amount]) => ({ label, amount }))

export function ReportsScreen() {
  const shop = useShopController()
  const orders = useDocs(restaurantOrders)
  const expenses = useShop((shop) => shop.expenses)
  const [kind, setKind] = useState<ReportPeriod>('day')
  const today = useToday()
  // Stays undefined until an arrow is pressed. Until then the date follows useToday, so a screen
  // left open can move on to a new day.
  const [chosen, setDate] = useState<number>()
  const date = chosen ?? today.start
  // Gives false, not an empty report, until both orders and expenses are loaded; a report from
  // only one of them would show a wrong profit.
  const report = useMemo(
    () => orders.loaded && expenses.loaded && buildRestaurantReport(orders.rows, expenses.rows, kind, date),
    [orders, expenses, kind, date],
  )
  // Has to stay below the hooks, which must run in the same order on each render. It also narrows
  // the type, so the code below can use report without checks.
  if (!report) return <LoadingPage title="Reports" />
  // periodStart goes to the first moment of the neighbouring period, so a step from 31 January
  // lands on 1 February and can't spill over into March. The date survives a change of kind: after
  // stepping to March by month, the day view shows 1 March.
  const step = (steps: number) => () => setDate(periodStart(kind, date, steps))
  const handOut = () => handOutReport(shop, report)
  const tile = (label: string, amount: number, tone?: Tone) => (
    <StatTile form="kpi" label={label} value={<Money amount={amount} />} valueTone={tone} />
  )
  // Cancelled is added to the type counts by hand, because a cancelled order is left out of
  // byType. Delivery has a row of its own since the sale excludes it, while the payments include
  // it.
  return (
    <Page
      title="Reports"
      subtitle={report.title}
      actions={[{ label: 'PDF report', icon: 'pdf', kind: 'primary', run: handOut }]}
      band={
        <Panes stackBelow={560}>
          <Segmented label="Muddat" wide choices={periods} value={kind} onChange={setKind} />
          <Stack row gap={8} align="center" justify="space-between">
            <Button label="Pichla" icon="back" iconOnly size="small" onPress={step(-1)} />
            <Text size="name">{report.periodText}</Text>
            <Button
              label="Agla"
              icon="forward"
              iconOnly
              size="small"
              disabled={kind === 'day' && date > today.end}
              onPress={step(1)}
            />
          </Stack>
        </Panes>
      }
    >
      <Stack gap={12}>
        <Grid columns={[2, 6]} gap={10}>
          {tile('Sale', report.sale)}
          <StatTile form="kpi" label="Orders" value={amountText(report.billCount)} />
          {tile('Kharcha', report.expensesTotal)}
          {tile('Net profit', report.netProfit, signTone(report.netProfit))}
          {tile('Avg bill', report.averageBill)}
          {tile('Discount', report.discount)}
        </Grid>
        <DashboardRow shares={[3, 2]}>
          <Stack gap={12}>
            <SectionCard title={chartTitles[kind]}>
              <BarChart
                names={['Sale']}
                height={180}
                valueText={money}
                bars={report.chart.map(({ label, amount }) => ({ label, values: [amount] }))}
              />
            </SectionCard>
            <TopItemsCard items={report.topItems.slice(0, 10)} />
          </Stack>
          <Stack gap={12}>
            <SharesCard title="Payment" empty="Abhi koi payment nahi" shares={sharesOf(report.payments)} />
            <SectionCard title="Orders">
              {[...typeCounts(report), ['Cancelled', report.cancelled] as const].map(([label, count]) => (
                <KeyValueRow key={label} label={label} value={amountText(count)} />
              ))}
              <KeyValueRow label="Delivery charges" value={<Money amount={report.delivery} />} />
              {report.tax !== 0 && <KeyValueRow label="Tax" value={<Money amount={report.tax} />} />}
              <KeyValueRow label="Item cost (lagat)" value={<Money amount={report.itemCost} />} />
            </SectionCard>
            <SharesCard
              title="Kharchay"
              empty="Is muddat mein koi kharcha nahi"
              shares={sharesOf(report.expensesByCategory)}
            />
          </Stack>
        </DashboardRow>
        <Button wide icon="pdf" label="PDF report download / print" onPress={handOut} />
      </Stack>
    </Page>
  )
}

/**
 * Counts orders by when they were taken, whereas billCount goes by payment, so the two may differ:
 * an order taken on the 9th and paid on the 10th is a type count of the 9th and a bill of the
 * 10th. The cast is needed because Object.entries widens the keys to string.
 */
const typeCounts = ({ byType }: RestaurantReport) =>
  Object.entries(byType).map(([type, count]) => [orderTypes[type as OrderType].label, count] as const)

/**
 * Builds the whole paper from the report it is given, without reading orders again, then waits for
 * the export.
 */
async function handOutReport(shop: ShopController, report: RestaurantReport): Promise<void> {
  const pairs = (title: string, unit: string, rows: readonly ReportRow[], total?: ReportRow) => ({
    headers: [title, unit],
    rows,
    right: [1],
    total,
  })
  // Takes any iterable of pairs, so the report's maps and plain arrays both fit. Counts must stay
  // outside it, or they would be printed as money.
  const amounts = (rows: Iterable<readonly [string, number]>) =>
    [...rows].map(([label, amount]) => [label, money(amount)])
  // An empty list adds no row when spread into the summary. The test is for zero and not for a
  // positive amount, since a period with only paid-back bills has a negative tax.
  const tax: [string, number][] = report.tax !== 0 ? [['Tax', report.tax]] : []
  // One row for each entry, not for each order: a bill of 1194 paid on the 10th and paid back on
  // the 11th gives 1194 and -1194 in the month's report, the second marked "wapas". The cut keeps
  // the first 400 entries, in the order in which the orders came.
  const bills = report.entries
    .slice(0, 400)
    .map(({ order, at, sign }) => [
      String(order.no),
      `${dayText(at)} ${timeText(at)}`,
      orderTypes[order.type].label,
      placeLabel(order),
      sign < 0 ? `${order.payMethod} wapas` : order.payMethod,
      sign * orderTotal(order),
    ])
  // The title of the bills tells their number only when the cut dropped some. Their totals stay
  // plain numbers, and the amounts list points at that column, index 5, whereas the sections made
  // by pairs get their money as finished text.
  const paper: Report = {
    title: 'Dinaro',
    subtitle: report.title,
    summary: [
      ['Sale', money(report.sale)],
      ['Orders', amountText(report.billCount)],
      ['Kharcha', money(report.expensesTotal)],
      ['Net profit', money(report.netProfit)],
    ],
    sections: [
      pairs('Summary', '', [
        ...amounts([
          ['Avg bill', report.averageBill],
          ['Discount', report.discount],
          ['Delivery charges', report.delivery],
          ...tax,
          ['Item cost', report.itemCost],
        ]),
        ['Cancelled orders', report.cancelled],
      ]),
      pairs('Payment', 'Raqam', amounts(report.payments)),
      pairs('Order types', 'Orders', typeCounts(report)),
      pairs(
        'Top items',
        'Munafa',
        amounts(report.topItems.slice(0, 12).map(({ name, quantity, margin }) => [`${name}  x${quantity}`, margin])),
      ),
      pairs('Kharchay', 'Raqam', amounts(report.expensesByCategory), ['Total', money(report.expensesTotal)]),
      {
        title: bills.length < report.entries.length ? `Bills (aakhri ${bills.length})` : 'Bills',
        headers: ['#', 'Time', 'Type', 'Place', 'Pay', 'Total'],
        rows: bills,
        amounts: [5],
      },
    ],
  }
  // The name is taken from the start of the period, so a monthly report for February 2028 is
  // report_2028_2_1 whichever day of the month was chosen.
  await exportReport(shop, paper, {
    fileName: `report_${formatDate(report.period.start, 'yyyy_M_d')}`,
    chart: report.chart,
    letterhead: { logo: restaurantHead(shop).logo },
    outputs: ['print', 'pdf'],
  })
}
