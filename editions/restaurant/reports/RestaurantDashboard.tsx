/*
 * Draws the restaurant's day at a glance: sale, orders, expenses and profit, shortcuts, recent
 * orders and top items. RestaurantDashboard summarizes today and yesterday from the loaded orders
 * and expenses and passes the result down to DayTiles and TopItemsCard. Open orders, kitchen
 * tickets and pending QR orders don't come from that summary; DayTiles and QuickActions read them
 * from the shop themselves. The page doesn't wait for the history: the tiles that depend on it
 * show "…" until the summary exists.
 */
import { useMemo } from 'react'
import type { DateRange } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { DashboardRow } from '#editions/shared/dashboard/DashboardPage.tsx'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { changeText } from '#editions/shared/dashboard/periods.ts'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { menuItems } from '../dishes/menuItem.ts'
import { sections } from '../menu.ts'
import { restaurantOrders } from '../orders/order.ts'
import { activeTickets, lateTickets, openOrders, pendingQrOrders } from '../orders/orderLists.ts'
import { OrderRow, openBill } from '../orders/orderViews.tsx'
import { useStaffUser } from '../staff/access.ts'
import { dayText, minute, useNow } from '../times.ts'
import { type RestaurantDaySummary, summarizeRestaurantPeriod } from './figures.ts'
import { TopItemsCard } from './TopItemsCard.tsx'

/**
 * Hours 0 to 11 get the first greeting, 12 to 16 the second and 17 to 23 the third.
 */
const greeting = (hour: number) => (hour < 12 ? 'Subah bakhair' : hour < 17 ? 'Assalam o Alaikum' : 'Shaam bakhair')

export function RestaurantDashboard() {
  const orders = useDocs(restaurantOrders)
  const expenses = useShop((shop) => shop.expenses)
  const today = useToday()
  const isPhone = useIsPhone()
  const user = useStaffUser()
  const hasMenu = useDocs(menuItems).rows.length > 0
  // Each summary goes through all orders and expenses, and two are made, so the result is kept
  // until the data or the day changes. Undefined means not loaded yet, which must stay distinct
  // from a day without sales.
  const figures = useMemo(() => {
    if (!orders.loaded || !expenses.loaded) return undefined
    const of = (period: DateRange) => summarizeRestaurantPeriod(orders.rows, expenses.rows, period)
    // Only the sale of yesterday is kept, as it serves just for the comparison in the sale tile.
    return { summary: of(today), yesterday: of(periodRange('yesterday', today.start)).sale }
  }, [orders, expenses, today])
  const { opener } = useMenu()
  // Spreading undefined figures passes no props at all, so DayTiles falls back to no summary and a
  // yesterday of 0, and the top items get an empty list.
  return (
    <Page
      title={isPhone ? greeting(new Date().getHours()) : 'Dashboard'}
      subtitle={`${user?.name} • ${dayText(today.start)}`}
    >
      <Stack gap={12}>
        {!hasMenu && (
          <HintTile
            framed
            icon="food"
            tone="kind"
            title="Pehle apna menu banayein"
            text="Items likhein ya demo menu load karein, phir pehla order lein."
            button="Menu kholein"
            onOpen={opener(sections.dishes)}
          />
        )}
        <DayTiles {...figures} isPhone={isPhone} />
        <QuickActions />
        <DashboardRow shares={[3, 2]}>
          <RowsCard
            title="Recent Orders"
            all={{ open: opener(sections.billing) }}
            empty="Abhi koi order nahi"
            rows={orders.rows.slice(0, 6)}
            row={(order) => <OrderRow order={order} />}
            onOpen={({ uid }) => openBill(uid)}
          />
          <TopItemsCard items={figures?.summary.topItems.slice(0, 5) ?? []} />
        </DashboardRow>
      </Stack>
    </Page>
  )
}

/** Without a summary the history is still being read, and the figures wait. */
function DayTiles({
  summary,
  yesterday = 0,
  isPhone,
}: {
  summary?: RestaurantDaySummary
  yesterday?: number
  isPhone: boolean
}) {
  const openCount = useShop(openOrders).length
  const tickets = useShop(activeTickets)
  // Lateness depends on the clock and not only on the orders, so a ticket can become overdue
  // without any change in the shop's data.
  const now = useNow(minute)
  const lateCount = useShop((shop) => lateTickets(shop, now).length)
  // Tests for undefined rather than for a falsy value, so that a real 0 is shown as money and only
  // a missing figure as "…".
  const amount = (value: number | undefined) => (value === undefined ? '…' : <Money amount={value} />)
  // A comparison needs a positive base. Yesterday's sale can be 0, or below it when more was paid
  // back than sold, and then the note is left out.
  const change = summary && yesterday > 0 && `${changeText(summary.sale, yesterday)} kal se`
  // These three add up to orderCount, the orders taken today and not cancelled. They need not
  // match the paid bills in the same tile, which may have been taken earlier.
  const types =
    summary && `Delivery ${summary.byType.delivery} • Dine-in ${summary.byType.dine} • TA ${summary.byType.take}`
  const sale = (
    <StatTile
      form="highlighted"
      icon="sale"
      label="Aaj ki Sale (sirf Paid bills)"
      value={amount(summary?.sale)}
      sub={dotted(change, types, summary && !isPhone && `${summary.billCount} paid bills`)}
    />
  )
  // Without icons, which would leave no room for these long labels and notes.
  const tiles = (
    <Grid columns={[2, 3]} gap={12}>
      <StatTile
        form="kpi"
        label="Aaj ke Orders"
        value={summary?.orderCount ?? '…'}
        sub={summary && `${summary.billCount} paid • ${openCount} open`}
      />
      <StatTile
        form="kpi"
        label="Aaj ka Kharcha"
        value={amount(summary?.expensesTotal)}
        sub={summary && `${summary.expenses.length} entries`}
      />
      <StatTile
        form="kpi"
        label="Net Munafa (Aaj)"
        value={amount(summary?.netProfit)}
        valueTone={summary && summary.netProfit < 0 ? 'danger' : 'success'}
        sub={summary && `Item profit ${money(summary.itemProfit)} - kharcha`}
      />
      {isPhone && (
        <StatTile form="kpi" label="Kitchen mein" value={`${tickets.length} KOT`} sub={`${lateCount} overdue`} />
      )}
    </Grid>
  )
  // The grid holds three tiles, and a fourth for the kitchen on a phone.
  return (
    <Panes shares={[2, 4]} stackBelow={960} gap={12}>
      {sale}
      {tiles}
    </Panes>
  )
}

/**
 * Offers shortcuts to the sections that the user's menu has.
 */
function QuickActions() {
  const { has } = useMenu()
  const isPhone = useIsPhone()
  // The list is in order of importance, because the cut comes after the filter: on a phone the
  // fifth entry shows only if the user lacks one of the first four. The two useShop calls sit in
  // the list itself, before the filter, so the same hooks run whatever the user may open; moving
  // them behind has() would break the rules of hooks.
  const actions = [
    { entry: sections.pos, title: 'New Order', text: 'Naya order lein' },
    { entry: sections.qr, title: 'QR Orders', text: `${useShop(pendingQrOrders).length} pending` },
    { entry: sections.kds, title: 'Kitchen Display', text: `${useShop(activeTickets).length} active KOT` },
    { entry: sections.expenses, title: 'Expenses', text: 'Kharcha likhein' },
    { entry: sections.reports, title: 'Reports', text: 'Din, mahina, saal' },
  ]
    .filter(({ entry }) => has(entry))
    .slice(0, isPhone ? 4 : 5)
  // The second column count follows the number of actions left after the filter, so missing
  // sections leave no empty columns.
  return (
    <Grid columns={[2, actions.length]} gap={12}>
      {actions.map(({ entry, title, text }) => (
        <Card key={entry.id} space="small" onOpen={() => openEntry(entry)}>
          <Stack row gap={8} align="center">
            <IconBadge icon={entry.icon} tone="kind" size={isPhone ? 26 : 36} />
            <TwoLineText title={title} sub={text} />
          </Stack>
        </Card>
      ))}
    </Grid>
  )
}
