import { useMemo, useRef, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListToolbar } from '#kit/shapes/ListToolbar.tsx'
import { useFoundRows } from '#kit/shapes/useFoundRows.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import type { EntryProps } from '#shell/menu/MenuEntry.ts'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import {
  linesText,
  orderSearchTexts,
  orderTotal,
  orderTypes,
  placeLabel,
  type RestaurantOrder,
  restaurantOrders,
} from '../orders/order.ts'
import { openOrders } from '../orders/orderLists.ts'
import { Amount, OrderStatusPill, openBill } from '../orders/orderViews.tsx'
import { momentText } from '../times.ts'

export function BillingListScreen({ recordId }: EntryProps) {
  useOpenedRecord(recordId, openBill)
  const shop = useShopController()
  const orders = useDocs(restaurantOrders)
  const open = useShop(openOrders)
  const today = useToday()
  const [tab, setTab] = useState('open')
  const rows = useRef<HTMLDivElement>(null)
  const listed = useMemo(() => {
    if (tab === 'open') return open
    if (tab === 'all') return orders.rows
    // After midnight the last guests of the evening pay.
    return orders.rows.filter(({ createdAt, paidAt }) => Math.max(createdAt, paidAt) >= today.start)
  }, [orders, open, tab, today])
  const search = {
    hint: 'Bill #, table, customer, phone…',
    texts: orderSearchTexts,
    all: orders.rows,
    autoFocus: hasKeyboard(),
  }
  const list = useFoundRows(listed, { search, version: listed })
  const found = list.found?.rows ?? []
  async function openFound({ uid, status }: RestaurantOrder): Promise<void> {
    await openBill(uid)
    // who has taken the money for one bill looks for the next
    if (status === 'open' && shop.docs.get(restaurantOrders, uid)?.status !== 'open') list.setText('')
  }
  const isNarrowed = tab !== 'all' && list.narrowed
  const tabs = [
    { value: 'open', label: `Open bills (${open.length})` },
    { value: 'today', label: 'Aaj' },
    { value: 'all', label: 'Sab' },
  ]
  return (
    <Page
      title="Billing / Orders"
      tab={tab}
      band={
        <Panes stackBelow={700}>
          <Tabs label="Bills" choices={tabs} value={tab} onChange={setTab} />
          <ListToolbar list={list} search={search} onOpen={openFound} rows={rows} />
        </Panes>
      }
    >
      {list.found && found.length === 0 && orders.loaded && (
        <EmptyState
          icon="sales_list"
          title={tab === 'open' ? 'Koi bill khula nahi' : 'Koi order nahi'}
          text={isNarrowed && 'Paid aur purane bills "Sab" mein hain.'}
          action={isNarrowed && <Button label="Sab mein dhoondein" icon="search" onPress={() => setTab('all')} />}
        />
      )}
      <div ref={rows}>
        <Card space="none">
          <VirtualList label="Orders" rows={found} rowKey={({ uid }) => uid} rowHeight={104} onOpen={openFound}>
            {(order) => <OrderCard order={order} />}
          </VirtualList>
        </Card>
      </div>
    </Page>
  )
}

function OrderCard({ order }: { order: RestaurantOrder }) {
  const { label, icon } = orderTypes[order.type]
  return (
    <ListRow height={92}>
      <IconBadge icon={icon} tone="kind" size={40} />
      <Stack gap={4} grow>
        <Stack row gap={8} align="center">
          <TwoLineText
            title={`#${order.no} • ${placeLabel(order)}`}
            sub={dotted(label, momentText(order.createdAt), order.src === 'qr' && 'QR')}
          />
          <Amount value={orderTotal(order)} />
        </Stack>
        <Text size="label" oneLine>
          {linesText(order.lines)}
        </Text>
        <Stack row gap={4}>
          <OrderStatusPill order={order} />
          {order.rounds > 1 && <Pill>{order.rounds} rounds</Pill>}
          {order.riderName && <Pill icon="rider">{order.riderName}</Pill>}
        </Stack>
      </Stack>
      {order.status === 'open' && <Glyph name="chevron" />}
    </ListRow>
  )
}
