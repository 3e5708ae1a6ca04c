/*
 * Shows the deliveries at hand beside the riders who carry them, with a map of the live ones.
 * DeliveriesBoard collects riders, deliveries and positions from the shop and judges them by one
 * shared time. It passes that time and a count to each RiderCard, and an order to each
 * DeliveryCard. Riders are assigned or changed from the delivery cards, through
 * assignRiderToOrder.
 */
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { callPhone } from '#kit/files/openOutside.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { WorkScene } from '#kit/icons/scenes/WorkScene.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { orderTotal, type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { riderStatusOf } from '../orders/orderLists.ts'
import { Amount, openBill, StatusPill } from '../orders/orderViews.tsx'
import type { StoredUser } from '../staff/staffUser.ts'
import { minute, timeSince, useNow } from '../times.ts'
import { activeRiders, assignRiderToOrder, boardDeliveries, openMap, positionOf } from './deliveries.tsx'
import { LiveRidersMap } from './LiveRidersMap.tsx'
import { hasFix, isRiderLive, riderStatuses } from './rider.ts'

export function DeliveriesBoard() {
  const shop = useShopController()
  const docs = useShop(({ docs }) => docs)
  const now = useNow(minute)
  const isPhone = useIsPhone()
  // Waits for the orders and the rider statuses together, since the lists below are built from
  // both. It must stay after the hooks above.
  if (!docs.loaded(restaurantOrders, riderStatuses)) return <LoadingPage title="Riders" />
  const riders = activeRiders(shop)
  const deliveries = boardDeliveries(shop, now)
  const unassigned = deliveries.filter(({ rider }) => !rider).length
  // A rider without a known position becomes an empty list and drops out of flatMap. What remains
  // is filtered by age, so "on duty" in the subtitle counts live riders only, not those on duty
  // with an old position.
  const live = riders.flatMap(({ uid }) => positionOf(shop, uid) ?? []).filter((position) => isRiderLive(position, now))
  // Built once and placed by screen: under the map on wide screens, below the deliveries on a
  // phone, where the orders come first.
  const riderList = (
    <Stack gap={8}>
      <SectionTitle>Riders ({riders.length})</SectionTitle>
      {riders.length === 0 && <InfoBox>Users & Roles mein Rider banayein.</InfoBox>}
      {riders.map((rider) => (
        <RiderCard
          key={rider.uid}
          rider={rider}
          now={now}
          count={deliveries.filter((order) => order.rider === rider.uid).length}
        />
      ))}
    </Stack>
  )
  // The count of unassigned orders is compared with 0 before the &&, because a bare 0 would be
  // drawn as text. Opening a card leads to the bill of its order.
  return (
    <Page title="Riders" subtitle={`${live.length} on duty • ${deliveries.length} deliveries`}>
      <Panes shares={[3, 2]} stackBelow={640}>
        <Stack gap={12}>
          <LiveRidersMap live={live} />
          {!isPhone && riderList}
        </Stack>
        <Stack gap={8}>
          <SectionTitle trailing={unassigned > 0 && <Pill tone="danger">{unassigned} unassigned</Pill>}>
            Deliveries ({deliveries.length})
          </SectionTitle>
          {deliveries.length === 0 && (
            <EmptyState
              icon="delivery"
              picture={<WorkScene name="courier" width={180} />}
              title="Abhi koi delivery nahi"
            />
          )}
          <VirtualList
            form="cards"
            label="Deliveries"
            rows={deliveries}
            rowKey={({ uid }) => uid}
            rowHeight={110}
            onOpen={({ uid }) => void openBill(uid)}
          >
            {(order) => <DeliveryCard order={order} />}
          </VirtualList>
          {isPhone && riderList}
        </Stack>
      </Panes>
    </Page>
  )
}

/**
 * Takes the time from the board instead of its own clock, so the card and the subtitle agree on
 * who is live.
 */
function RiderCard({ rider, count, now }: { rider: StoredUser; count: number; now: number }) {
  const position = positionOf(useShopController(), rider.uid)
  const isLive = isRiderLive(position, now)
  // The order of the checks matters. Without a position, or with duty off, the rider is off duty;
  // on duty but no longer live means the GPS data is old; only a live rider gets the time since
  // the last position.
  const duty = !position?.duty ? 'Off duty' : isLive ? `On duty • ${timeSince(position.at, now)}` : 'GPS purana'
  // The map button asks just for a fix, not for a live rider, so the last known place can still be
  // opened after duty. The call button needs a phone number.
  return (
    <Card space="small">
      <Stack row gap={8} align="center">
        <Avatar name={rider.name} tone={isLive ? 'success' : 'neutral'} marked={isLive} />
        <TwoLineText title={rider.name} sub={`${duty} • ${count} delivery`} />
        {position && hasFix(position) && (
          <Button label="Map" icon="map" size="small" onPress={() => openMap(position)} />
        )}
        {rider.phone && <Button label="Call" icon="call" size="small" onPress={() => callPhone(rider.phone)} />}
      </Stack>
    </Card>
  )
}

/**
 * One button serves both cases: it assigns a rider where none is set and changes the one who is.
 */
function DeliveryCard({ order }: { order: RestaurantOrder }) {
  const shop = useShopController()
  // An order can have a rider before any status is found for it; it then counts as "assigned".
  // Without a rider the red pill takes the place of the status.
  return (
    <Card space="small">
      <Stack gap={8}>
        <Stack row gap={8} align="center">
          <TwoLineText wrapsSub title={`#${order.no} ${order.customer || 'Customer'}`} sub={order.address} />
          <Amount value={orderTotal(order)} />
        </Stack>
        <Stack row gap={8} align="center">
          {order.rider ? (
            <StatusPill status={riderStatusOf(shop, order)?.status ?? 'assigned'} />
          ) : (
            <Pill tone="danger">Rider nahi</Pill>
          )}
          <TwoLineText title={order.riderName} />
          <Button
            label={order.rider ? 'Badlein' : 'Assign'}
            kind={order.rider ? 'plain' : 'primary'}
            size="small"
            onPress={() => assignRiderToOrder(shop, order, 'Pehle Users mein Rider banayein')}
          />
        </Stack>
      </Stack>
    </Card>
  )
}
