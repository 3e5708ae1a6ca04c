import { type ReactNode, useMemo, useState } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import {
  DashboardPage,
  DashboardRow,
  FirstRun,
  type Hint,
  PhoneHome,
} from '#editions/shared/dashboard/DashboardPage.tsx'
import { SharesCard, TableCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { periodLabel } from '#editions/shared/dashboard/periods.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { type MenuEntry, openEntry } from '#shell/menu/MenuEntry.ts'
import type { MenuRow } from '#shell/menu/OwnShell.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { letterhead, type TradeStore } from '../BooksStore.ts'
import { categoryOf, displayName, type StockItem } from '../items/item.ts'
import { booksEntries } from '../menu.ts'
import { billPartyName, payableTotal, receivableTotal, supplierName } from '../parties/balances.ts'
import { openQuotations, quotationNumberText } from '../quotations/quotation.ts'
import { orderQtyText, sendOrder } from '../stock/reorder.ts'
import { shortStockItems, totalQty } from '../stock/stock.ts'
import { useScreens, useTrade } from '../useBooks.ts'
import { periodTotals } from './periodTotals.ts'
import { SalesChart } from './SalesChart.tsx'
import { fromBills, netProfit, profitFigure, saleFigure } from './saleFigures.tsx'
import { categorySale, itemSale } from './soldGoods.ts'
import { shortStockTitle } from './tradeAlerts.ts'

/** What a kind's home has of its own. */
interface Props {
  /** the figure of what is owed: its label on wide windows and on a phone, and what those who owe are called */
  receivable: { label: string; short: string; parties: string }
  /** the shop's expenses in a period, in a kind that keeps them */
  expenses?: (range: DateRange) => number
  /** the card beside the chart */
  list: ReactNode
  /** on a phone: the button beside "Nayi Sale", the strip about deliveries, and the tiles */
  action: PageAction
  deliveries: Hint | false
  /** the strip about short stock opens the order for WhatsApp, not its list */
  sendsOrder?: boolean
  tiles: readonly (MenuRow | false)[]
  /** offered to a new shop beside the settings */
  tool: MenuEntry
}

export function TradeDashboard(props: Props) {
  const books = useTrade()
  const isPhone = useIsPhone()
  if (isEmptyShop(books)) return <NewShop {...props} />
  return isPhone ? <OnPhone {...props} /> : <Wide {...props} />
}

export const isEmptyShop = ({ items, bills }: TradeStore): boolean =>
  items.rows.length === 0 && bills.loaded && bills.rows.length === 0

const openShortList = () => openEntry(booksEntries.items, { sub: 'short' })

function shortStockHint(
  books: TradeStore,
  short: readonly StockItem[],
  more?: string,
  onOpen = openShortList,
): Hint | false {
  const text = dotted(...short.slice(0, 3).map(displayName), more)
  const title = `${short.length} ${shortStockTitle(books)}`
  return short.length > 0 && { icon: 'stocks', tone: 'danger', title, text, button: 'Order list', onOpen }
}

function Wide({ receivable, expenses, list }: Props) {
  const books = useTrade()
  const { opener } = useMenu()
  const { entries } = useScreens()
  const today = useToday()
  const [period, setPeriod] = useState<Period>('today')
  const range = periodRange(period, today.start)
  // biome-ignore lint/correctness/useExhaustiveDependencies: five years of bills are added up only when they change
  const { totals, categories } = useMemo(
    () => ({ totals: periodTotals(books, range), categories: categorySale(books, itemSale(books, range)) }),
    [books.bills, books.returns, books.items, period, today],
  )
  const owed = receivableTotal(books)
  const regular = books.kind.partyKinds[1]
  const regulars = `${books.customers.where('kind', regular.key).length} ${regular.label.toLowerCase()}`
  const short = shortStockItems(books)
  const quotations = openQuotations(books)
  return (
    <DashboardPage
      period={period}
      onPeriod={setPeriod}
      figures={[
        { ...saleFigure(books, period, totals), onOpen: opener(entries.bills) },
        profitFigure(books, totals, expenses?.(range)),
        {
          icon: 'due_list',
          tone: 'danger',
          label: receivable.label,
          value: <Money amount={owed.total} />,
          sub: `${owed.count} ${receivable.parties} • ${regulars}`,
          onOpen: opener(entries.cust),
        },
        {
          icon: 'suppliers',
          tone: 'info',
          label: 'Suppliers (dena)',
          value: <Money amount={payableTotal(books)} />,
          sub: `${books.suppliers.rows.length} suppliers`,
          onOpen: opener(entries.sup),
        },
      ]}
      hints={[
        shortStockHint(books, short),
        quotations.length > 0 && {
          icon: 'quotation',
          tone: 'warning',
          title: `${quotations.length} quotation jawab ke intezar mein`,
          text: dotted(
            ...quotations.slice(0, 2).map((one) => `${quotationNumberText(one)} ${billPartyName(books, one)}`),
          ),
          button: 'Dekhein',
          onOpen: () => openEntry(entries.quo),
        },
      ]}
    >
      <DashboardRow>
        <SectionCard title={books.hidesCost ? 'Sale' : 'Sale aur Profit'} subtitle="pichle 7 din">
          <SalesChart />
        </SectionCard>
        {list}
      </DashboardRow>
      <DashboardRow shares={[6, 4]}>
        <ShortStockCard items={short.slice(0, 6)} />
        <SharesCard
          title={`${periodLabel(period)} category-wise sale`}
          empty={books.loaded ? 'Is muddat mein koi sale nahi' : '…'}
          shares={books.loaded ? categories.slice(0, 7).map(({ key, sale }) => ({ ...key, amount: sale })) : []}
        />
      </DashboardRow>
    </DashboardPage>
  )
}

function ShortStockCard({ items }: { items: readonly StockItem[] }) {
  const books = useTrade()
  const { kind } = books
  const detailOf = (item: StockItem) =>
    dotted(item.brand, kind.itemNumbers(item)[0]) || categoryOf(kind, item.cat).label
  const stockOf = (item: StockItem) => {
    const stock = totalQty(books, item.uid)
    return <Text tone={stock > 0 ? 'warning' : 'danger'}>{quantityText(stock, item.base)}</Text>
  }
  return (
    <TableCard
      title="Kam stock"
      subtitle="reorder list"
      all={{ label: 'Order list', open: openShortList }}
      empty="Sab maal poora hai"
      rows={items}
      onOpen={({ uid }) => openEntry(booksEntries.items, { recordId: uid })}
      columns={[
        {
          label: kind.words.item,
          flex: 2.4,
          cell: (item) => <TwoLineText title={kind.lineName(item)} sub={detailOf(item)} wrapsSub />,
        },
        { label: 'Stock', cell: stockOf },
        { label: 'Kam se kam', flex: 1.2, cell: ({ min, base }) => quantityText(min, base) },
        { label: 'Supplier', flex: 1.7, cell: ({ sup }) => <Text twoLines>{supplierName(books, sup)}</Text> },
        {
          label: 'Mangwana',
          flex: 1.2,
          align: 'right',
          cell: (item) => <Text size="name">{orderQtyText(books, item)}</Text>,
        },
      ]}
    />
  )
}

function OnPhone({ receivable, expenses, action, deliveries, sendsOrder, tiles }: Props) {
  const books = useTrade()
  const today = useToday()
  const totals = periodTotals(books, today)
  const { sale, profit, bills, udhaar } = totals
  const { shopName, address } = letterhead(books)
  const short = shortStockItems(books)
  const net = netProfit(profit, expenses?.(today) || undefined)
  const afterExpenses = net && books.loaded && !books.hidesCost && (
    <Text size="label" tone={net.left < 0 ? 'danger' : undefined}>
      Asal {amountText(net.left)}
    </Text>
  )
  return (
    <PhoneHome
      title={shopName}
      subtitle={address}
      main={{ label: `Aaj ki sale • ${dateText(today.start)}`, value: fromBills(books, sale) }}
      beside={{ label: 'Profit', value: fromBills(books, profit, books.hidesCost), sub: afterExpenses }}
      figures={[
        { label: 'Bills', value: books.loaded ? bills : '…' },
        { label: 'Udhaar aaj', value: fromBills(books, udhaar) },
        { label: receivable.short, value: <Money amount={receivableTotal(books).total} /> },
      ]}
      actions={[{ label: 'Nayi Sale', icon: 'add', kind: 'primary', run: () => openEntry(booksEntries.sale) }, action]}
      hints={[
        shortStockHint(books, short, 'WhatsApp order', sendsOrder ? () => sendOrder(books, short) : undefined),
        deliveries,
      ]}
      tiles={tiles}
    />
  )
}

function NewShop({ tool }: Props) {
  const books = useTrade()
  const { entries } = useScreens()
  const { has } = useMenu()
  const { item, items } = books.kind.words
  const button = (entry: MenuEntry, label = entry.label, sub?: string): PageAction[] =>
    has(entry) ? [{ label, icon: entry.icon, run: () => openEntry(entry, { sub }) }] : []
  const [first, ...others] = [
    ...button(entries.items, `Naya ${item.toLowerCase()}`, 'new'),
    ...button(entries.pur, 'Purchase bill', 'new'),
    ...button(entries.demo, 'Demo data dekhein'),
  ]
  return (
    <FirstRun
      shopName={letterhead(books).shopName}
      icon={themeFor(books.kind.id).icon}
      text={`Pehle apne ${items.toLowerCase()} darj karein ya purchase bill banayein. Phir sale, khata aur munafa yahin nazar aaye ga.`}
      actions={first ? [{ ...first, kind: 'primary' }, ...others] : []}
      more={[...button(tool), ...button(entries.set)]}
    />
  )
}
