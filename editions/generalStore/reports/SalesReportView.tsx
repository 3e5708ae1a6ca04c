import { useRef } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { buyerNow } from '#core/khata/customerNamed.ts'
import type { Sale } from '#core/sales/sale.ts'
import { salesBetween, salesOfPeriod } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { salesCsv } from '#documents/reports/salesCsv.ts'
import { salesReportPdf } from '#documents/reports/salesReportPdf.ts'
import { PeriodBar, type ReportPeriod, usePeriod } from '#editions/shared/reports/PeriodBar.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { type Bar, BarChart } from '#kit/charts/BarChart.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useNarrowerThan } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListToolbar } from '#kit/shapes/ListToolbar.tsx'
import { useFoundRows } from '#kit/shapes/useFoundRows.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { openBill } from '../bills/BillViewScreen.tsx'
import { SaleRow } from '../bills/SaleRow.tsx'
import { billFilter, billSearch } from '../bills/SalesListScreen.tsx'
import { useUiText } from '../useUiText.ts'
import { reportEntries } from './menu.ts'
import { type SalesTotals, salesBars, salesTotals } from './salesFigures.ts'
import { useFigures } from './useFigures.ts'

function* salesOf(shop: ShopController, period: ReportPeriod) {
  const counted = salesOfPeriod(shop, period)
  const totals = yield* salesTotals(shop, counted, period)
  return { sales: salesBetween(shop, period.start, period.end), counted, totals, bars: salesBars(counted, period) }
}

/** The Reports tab: a period's sums, its chart and its bills. */
export function SalesReportView() {
  const shop = useShopController()
  const text = useUiText()
  const period = usePeriod('today')
  const figures = useFigures((shop) => salesOf(shop, period), [period])
  const otherReports = useMenu().commands([
    { ...reportEntries.profitLoss, label: 'Profit & Loss' },
    reportEntries.topSelling,
  ])
  const sales = figures?.sales ?? noSales
  const counted = figures?.counted ?? noSales
  const disabled = counted.length === 0
  const listed = () => counted.map((sale) => ({ ...sale, ...buyerNow(shop, sale) }))
  return (
    <Page
      title={text('reports')}
      actions={[
        { label: 'PDF', icon: 'pdf', disabled, run: () => salesReportPdf(shop, period, listed()) },
        { label: 'Excel (CSV)', icon: 'excel', disabled, run: () => salesCsv(listed(), period) },
      ]}
      band={<PeriodBar period={period} />}
    >
      <Panes stackBelow={860} gap={14}>
        <Stack>
          <Totals totals={figures?.totals} />
          <SalesChart bars={figures?.bars} />
          <Grid columns={[2, 2]} gap={8}>
            {otherReports.map(({ id, icon, label, open }) => (
              <Button key={id} wide icon={icon} label={label} onPress={open} />
            ))}
          </Grid>
        </Stack>
        <Bills sales={sales} isReady={!!figures} />
      </Panes>
    </Page>
  )
}

const noSales: readonly Sale[] = []

function Totals({ totals }: { totals?: SalesTotals }) {
  const text = useUiText()
  const form = useNarrowerThan(500) ? 'compact' : 'kpi'
  const amount = (key: keyof SalesTotals) => (totals ? <Money amount={totals[key]} /> : '…')
  const bills = (key: keyof SalesTotals) => `${totals ? amountText(totals[key]) : '…'} bills`
  return (
    <Grid columns={[2, 2]} gap={8}>
      <StatTile form={form} icon="sale" label={text('total_sales')} value={amount('net')} sub={bills('bills')} />
      <StatTile
        form={form}
        icon="profit"
        label={text('total_profit')}
        value={amount('profit')}
        valueTone={signTone(totals?.profit)}
      />
      <StatTile form={form} icon="due_list" label="Udhaar (credit)" value={amount('udhaar')} valueTone="danger" />
      <StatTile form={form} icon="return" label="Returned" value={amount('returned')} sub={bills('returnedBills')} />
    </Grid>
  )
}

function SalesChart({ bars }: { bars?: readonly Bar[] }) {
  return (
    <SectionCard
      title={bars && bars.length > 30 ? 'Sale • aakhri 31 din' : 'Sale'}
      subtitle={bars?.length === 0 && 'Dikhane ko koi sale nahi'}
    >
      <BarChart bars={bars ?? []} names={['Sale']} valueText={money} height={190} axis />
    </SectionCard>
  )
}

function Bills({ sales, isReady }: { sales: readonly Sale[]; isReady: boolean }) {
  const shop = useShopController()
  // a payment changes what is open of the bills
  const customers = useShop((shop) => shop.customers)
  const search = billSearch(shop)
  const list = useFoundRows(sales, { search, filters: [billFilter(shop)], version: customers })
  const found = isReady && (list.found?.hadRows || sales.length === 0) ? list.found?.rows : undefined
  const rows = useRef<HTMLDivElement>(null)
  return (
    <Stack gap={8}>
      <SectionTitle>Bills ({found ? amountText(found.length) : '…'})</SectionTitle>
      <ListToolbar list={list} search={search} onOpen={openBill} rows={rows} />
      <div ref={rows}>
        {found?.length === 0 ? (
          <EmptyState
            icon="sales_list"
            title={sales.length > 0 ? 'Koi bill nahi mila' : 'Is period mein koi bill nahi'}
          />
        ) : (
          <Card space="none">
            <VirtualList
              rows={found ?? noSales}
              rowKey={(sale) => sale.id}
              rowHeight={62}
              onOpen={openBill}
              label="Bills"
            >
              {(sale) => (
                <ListRow height={62}>
                  <SaleRow sale={sale} />
                </ListRow>
              )}
            </VirtualList>
          </Card>
        )}
      </div>
    </Stack>
  )
}
