import { useDeferredValue, useMemo, useRef, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Tabs } from '#kit/buttons/Tabs.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { findRecords, recordsNamed } from '#kit/formats/matchesSearch.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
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

const mostListed = 300

export function BillingListScreen({ recordId }: EntryProps) {
  useOpenedRecord(recordId, openBill)
  const orders = useDocs(restaurantOrders)
  const open = useShop(openOrders)
  const today = useToday()
  const [tab, setTab] = useState('open')
  const [text, setText] = useState('')
  const query = useDeferredValue(text)
  const listed = useMemo(() => {
    if (tab === 'open') return open
    return tab === 'all' ? orders.rows : orders.rows.filter(({ createdAt }) => createdAt >= today.start)
  }, [orders, open, tab, today])
  // The search goes through all years; only the list is cut.
  const find = (typed: string) => findRecords(listed, typed, orderSearchTexts, mostListed)
  // biome-ignore lint/correctness/useExhaustiveDependencies: `find` follows the list
  const found = useMemo(() => find(query), [listed, query])
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  /** Opens the bill that is meant. Among several the user chooses, or types another number over this one. */
  function submit(typed: string): void {
    if (!typed.trim()) return
    // the list on the screen may lag behind the keys
    const now = find(typed)
    const named = recordsNamed(now, typed, orderSearchTexts)
    const [only, ...others] = named.length > 0 ? named : now
    if (only && others.length === 0) openBill(only.uid)
    else field.current?.select()
  }
  const isNarrowed = tab !== 'all' && query.trim() !== ''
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
          <SearchField
            ref={field}
            label="Bill dhoondein"
            hint="Bill #, table, customer, phone…"
            autoFocus={hasKeyboard()}
            value={text}
            onChange={setText}
            onSubmit={submit}
          />
        </Panes>
      }
    >
      {found.length === 0 && orders.loaded && (
        <EmptyState
          icon="sales_list"
          title={tab === 'open' ? 'Koi bill khula nahi' : 'Koi order nahi'}
          text={isNarrowed && 'Paid aur purane bills "Sab" mein hain.'}
          action={isNarrowed && <Button label="Sab mein dhoondein" icon="search" onPress={() => setTab('all')} />}
        />
      )}
      <Card space="none">
        <VirtualList
          label="Orders"
          rows={found}
          rowKey={({ uid }) => uid}
          rowHeight={104}
          onOpen={({ uid }) => openBill(uid)}
        >
          {(order) => <OrderCard order={order} />}
        </VirtualList>
      </Card>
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
