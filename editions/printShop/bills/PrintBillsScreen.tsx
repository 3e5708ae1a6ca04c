import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { type Report, tableOf } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { newOrderAction } from '../menu.ts'
import { OrderTile, orderTexts } from '../orders/OrderTile.tsx'
import { jobSummary, orders, orderTotal, type PrintOrder, stateText } from '../orders/order.ts'
import { statusStyles } from '../orders/status.ts'
import { openOrder } from '../pages.tsx'
import { listPeriod } from '../reports/periodFigures.ts'
import { billColumns } from '../reports/recordColumns.ts'

export function PrintBillsScreen({ sub }: EntryProps) {
  const khata = useKhata()
  const isPhone = useIsPhone()
  const owes = (order: PrintOrder) => isDue(khata.openAmount(order))
  return (
    <ListPage
      title="Bills"
      subtitle={(found, { period }) =>
        isPhone
          ? `${counted(found.length, 'bill')} • baqi ${money(billSums(khata, found).Baqi)}`
          : `Sab orders / invoices • ${period}`
      }
      rows={khata.loaded ? khata.all(orders) : undefined}
      version={khata}
      rowKey={({ uid }) => uid}
      onOpen={openOrder}
      search={{ hint: 'Bill #, customer ya kaam', texts: (order) => orderTexts(khata, order) }}
      period={listPeriod(sub)}
      filters={[
        {
          label: 'Payment',
          choices: [
            { value: 'all', label: 'Sab bills' },
            { value: 'due', label: 'Baqi', keeps: owes },
            { value: 'paid', label: 'Paid', keeps: (order) => !order.cancelled && !owes(order) },
            { value: 'cancel', label: 'Cancel', keeps: ({ cancelled }) => cancelled },
          ],
        },
      ]}
      figures={(found) => {
        const { Total, Wusool, Baqi } = billSums(khata, found)
        return (
          <Grid columns={[3, 4]} gap={10}>
            <StatTile label="Bills" value={found.length} />
            <StatTile label="Total" value={<Money amount={Total} />} />
            <StatTile label="Wusool" valueTone="success" value={<Money amount={Wusool} />} />
            {!isPhone && <StatTile label="Baqi" valueTone="danger" value={<Money amount={Baqi} />} />}
          </Grid>
        )
      }}
      columns={shownColumns(khata)}
      card={(order) => <OrderTile khata={khata} order={order} />}
      actions={(found, { period }) => [
        { label: 'Export', icon: 'share', run: () => exportReport(khata.shop, billsReport(khata, found, period)) },
      ]}
      add={newOrderAction}
      empty={{ icon: 'sales_list', title: 'Is muddat mein koi bill nahi' }}
    />
  )
}

const shownColumns = (khata: PrintKhata): Column<PrintOrder>[] => [
  { label: 'Bill', width: 104, cell: (order) => <b>{khata.label(order)}</b>, sortBy: ({ no }) => no },
  { label: 'Tareekh', width: 112, cell: ({ date }) => dateText(date), sortBy: ({ date }) => date },
  { label: 'Customer', flex: 2, cell: ({ cust }) => <TwoLineText title={khata.customerName(cust)} /> },
  { label: 'Kaam', flex: 3, cell: (order) => <Text oneLine>{jobSummary(order)}</Text> },
  { label: 'Total', align: 'right', cell: (order) => amountText(orderTotal(order)), sortBy: orderTotal },
  { label: 'Wusool', align: 'right', cell: (order) => amountText(khata.paidOn(order)) },
  {
    label: 'Baqi',
    align: 'right',
    cell: (order) => (
      <Text tone={isDue(khata.openAmount(order)) ? 'danger' : 'muted'}>{amountText(khata.openAmount(order))}</Text>
    ),
  },
  {
    label: 'Haal',
    width: 104,
    cell: (order) => (
      <Pill tone={order.cancelled ? 'danger' : statusStyles[order.status].tone}>{stateText(order)}</Pill>
    ),
  },
]

function billSums(khata: PrintKhata, bills: readonly PrintOrder[]) {
  const [total, paid] = [sumOf(bills, orderTotal), sumOf(bills, (order) => khata.paidOn(order))]
  return { Total: total, Wusool: paid, Baqi: total - paid }
}

function billsReport(khata: PrintKhata, bills: readonly PrintOrder[], period: string): Report {
  const sums = billSums(khata, bills)
  const total = ['', '', 'KUL', counted(bills.length, 'bill'), ...Object.values(sums), '']
  return {
    title: 'Bills',
    subtitle: period,
    summary: [
      ['Bills', String(bills.length)],
      ...Object.entries(sums).map(([label, sum]) => [label, money(sum)] as const),
    ],
    sections: [{ ...tableOf(bills, billColumns(khata)), total }],
  }
}
