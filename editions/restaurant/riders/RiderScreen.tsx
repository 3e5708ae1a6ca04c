/*
 * Shows a rider his duty switch, the day's figures and a card for each running delivery, and
 * reports his position while he is on duty. Duty, steps and lists are worked out from the shop's
 * documents on each render; none of them is held in component state. Changes are sent through
 * restaurantCalls, so the screen follows what was stored and not what was pressed. useDuty ties
 * the switch to a repeating position report, and RiderDeliveryCard moves one order a step at a
 * time.
 */
import { useEffect } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { callPhone } from '#kit/files/openOutside.ts'
import { money } from '#kit/formats/money.ts'
import { Page } from '#kit/frame/Page.tsx'
import { WorkScene } from '#kit/icons/scenes/WorkScene.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { restaurantCalls } from '../calls.ts'
import {
  isCollectedInCash,
  itemQuantity,
  linesText,
  orderTotal,
  type RestaurantOrder,
  restaurantOrders,
} from '../orders/order.ts'
import { riderStatusOf } from '../orders/orderLists.ts'
import { Amount, orderStatusLabel } from '../orders/orderViews.tsx'
import { restaurantHead } from '../settings/settings.ts'
import { SyncChips } from '../shell/SyncChips.tsx'
import { switchStaffUser, useStaffUser } from '../staff/access.ts'
import { minute } from '../times.ts'
import { openMap, positionOf, runningDeliveries } from './deliveries.tsx'
import { type Coordinates, riderStatuses, riderSteps } from './rider.ts'

/** All that a rider sees: his duty switch and his own deliveries. */
export function RiderScreen() {
  const shop = useShopController()
  const docs = useShop(({ docs }) => docs)
  const { id = '', name = '' } = useStaffUser() ?? {}
  const today = useToday()
  // Read from the stored position document, so a rider who has never shared one counts as off
  // duty.
  const isOnDuty = positionOf(shop, id)?.duty === true
  const switchDuty = useDuty(isOnDuty)
  const active = runningDeliveries(shop, id)
  // The time of a status is that of its last step, so an order assigned yesterday and delivered
  // today counts as today's. A status whose order is not found becomes an empty list, which
  // flatMap drops.
  const delivered = docs
    .of(riderStatuses)
    .where('rider', id)
    .filter(({ status, at }) => status === 'delivered' && at >= today.start)
    .flatMap(({ order }) => docs.get(restaurantOrders, order) ?? [])
  // Covers running deliveries only, so it is the cash still to be collected. Two cash orders of
  // 1200 and 800 beside a paid one of 500 show 2000, and the sum falls as each cash order is
  // delivered.
  const cash = active.filter(isCollectedInCash).reduce((sum, order) => sum + orderTotal(order), 0)
  // Used just for the picture of the empty list, which is drawn only on duty: one scene before the
  // first delivery of the day, another after it.
  const scene = delivered.length > 0 ? 'delivered' : 'rider'
  return (
    <Page
      title={`Rider • ${name}`}
      subtitle={restaurantHead(shop).shopName}
      trailing={
        <SyncChips
          alerts={[
            active.length > 0 && { icon: 'rider', tone: 'info', title: `${active.length} deliveries aap ke paas` },
          ]}
        />
      }
      actions={[{ label: 'Logout', icon: 'logout', run: () => switchStaffUser(shop) }]}
    >
      <Stack gap={12}>
        <Card tone={isOnDuty ? 'success' : undefined}>
          <Switch
            label={isOnDuty ? 'ON DUTY' : 'OFF DUTY'}
            detail={isOnDuty ? 'Location har minute share ho rahi hai' : 'Duty on karein taa ke orders milein'}
            on={isOnDuty}
            onChange={switchDuty}
          />
        </Card>
        <Grid columns={[3, 3]} gap={8}>
          <StatTile form="compact" icon="delivery" label="Active" value={active.length} />
          <StatTile form="compact" icon="done" label="Aaj delivered" value={delivered.length} />
          <StatTile form="compact" icon="cash_in" label="Cash collect" value={<Money amount={cash} />} />
        </Grid>
        <SectionTitle>Meri deliveries</SectionTitle>
        {active.length === 0 && (
          <EmptyState
            icon="rider"
            picture={isOnDuty ? <WorkScene name={scene} width={150} /> : undefined}
            title="Abhi koi delivery nahi"
          />
        )}
        {active.map((order) => (
          <RiderDeliveryCard key={order.uid} order={order} />
        ))}
        {delivered.length > 0 && <SectionTitle>Aaj pohanchayi</SectionTitle>}
        {delivered.map((order) => (
          <Card key={order.uid} space="small">
            <Stack row gap={8} align="center">
              <TwoLineText wrapsSub title={`#${order.no} • ${order.customer || 'Customer'}`} sub={order.address} />
              <Amount value={orderTotal(order)} />
            </Stack>
          </Card>
        ))}
      </Stack>
    </Page>
  )
}

/**
 * Keyed by the error code of the browser's geolocation: 1 is permission denied, 2 is position
 * unavailable. A timeout has code 3 and gets the general text in readPosition.
 */
const positionProblems: Record<number, string> = {
  1: 'Location ki ijazat dein (Settings > Apps > Tallivo)',
  2: 'Mobile ki Location (GPS) on karein',
}

/** The phone's place, or why there is none. */
const readPosition = () =>
  new Promise<Coordinates | string>((resolve) =>
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve({ lat: coords.latitude, lng: coords.longitude }),
      ({ code }) => resolve(positionProblems[code] ?? 'GPS nahi mila'),
      { enableHighAccuracy: true, timeout: 15_000 },
    ),
  )

/** Shares the position each minute while the rider is on duty. The switch acts at once and does not wait for the GPS. */
function useDuty(isOnDuty: boolean): (duty: boolean) => Promise<unknown> {
  // The returned function and the effect meet only in the stored document: the function writes the
  // duty flag, the flag comes back as isOnDuty, and that starts or ends the reports.
  const shop = useShopController()
  useEffect(() => {
    if (!isOnDuty) return
    // Belongs to this one run of the effect. The cleanup sets it to false, and a share still
    // waiting for the GPS sees that after its await; going on duty again makes a new flag, so the
    // old reading stays discarded.
    let isSharing = true
    const share = async (tellsProblem: boolean) => {
      const found = await readPosition()
      // A position that comes after the rider has gone off duty must not put him back on.
      if (!isSharing) return
      // The first reading after going on duty tells the rider what is wrong. The repeats stay
      // quiet, or a phone without GPS would raise the same notice on each round.
      if (typeof found === 'string' && tellsProblem) notice(found, true)
      // Sent even when no place was found. The write renews the time of the position, which
      // isRiderLive needs to be under thirty minutes old, and leaving out the coordinates keeps
      // the last known ones.
      accepted(await restaurantCalls(shop).shareRiderPosition(true, typeof found === 'string' ? undefined : found))
    }
    // setInterval makes its first call only after a full interval, so the first report is started
    // by hand.
    void share(true)
    const timer = setInterval(() => share(false), minute)
    return () => {
      isSharing = false
      clearInterval(timer)
    }
  }, [shop, isOnDuty])
  // Sends no coordinates, so it need not wait for a reading; the stored place stays until the
  // effect reports a new one.
  return async (duty) => accepted(await restaurantCalls(shop).shareRiderPosition(duty))
}

/**
 * Keyed by the step that comes next, not the present one. The first step, assigned, has no text
 * because no button leads to it.
 */
const stepButtons: Record<string, string> = {
  picked: 'Order utha liya (Picked)',
  onway: 'Raste mein (On the way)',
  delivered: 'Delivered',
}

/**
 * Looks up the order's step itself instead of taking it as a prop. The call and map buttons appear
 * only if the order has a phone or an address.
 */
function RiderDeliveryCard({ order }: { order: RestaurantOrder }) {
  const shop = useShopController()
  // indexOf gives -1 when there is no status or an unknown one, and the max turns that into 0, the
  // assigned step. With status picked, current is 1, the first two pills are checked and next is
  // onway.
  const current = Math.max(riderSteps.indexOf(riderStatusOf(shop, order)?.status ?? ''), 0)
  // Relies on the order not being delivered yet, which runningDeliveries sees to. After the last
  // step there would be no next one, and the button would have neither a text nor a step to send.
  const next = riderSteps[current + 1]
  const isCash = isCollectedInCash(order)
  // Sends the step the button was drawn with. Pressing twice before the screen has changed writes
  // that step once, since advanceRiderStatus returns early for a step already reached.
  async function advance(): Promise<void> {
    const text = isCash
      ? `Customer ko order de diya aur ${money(orderTotal(order))} le liye?`
      : 'Customer ko order de diya?'
    // Just the last step asks first: the rider cannot step back from it, and the card then leaves
    // his list. For a cash order the question names the amount, so he confirms the money along
    // with the handover.
    if (next === 'delivered' && !(await confirm({ title: 'Delivered?', text, no: 'Cancel', yes: 'Haan, delivered' })))
      return
    accepted(await restaurantCalls(shop).advanceRiderStatus(order.uid, next))
    notice(`#${order.no}: ${orderStatusLabel(next).label}`)
  }
  return (
    <Card>
      <Stack gap={8}>
        <Stack row gap={8} align="center">
          <Pill tone="kind" large>
            #{order.no}
          </Pill>
          <TwoLineText wrapsSub title={order.customer || 'Customer'} />
          <Stack gap={0} align="end">
            <Amount value={orderTotal(order)} />
            <Text size="label" tone={isCash ? 'danger' : 'success'}>
              {isCash ? 'Cash lena hai' : `Paid (${order.payMethod})`}
            </Text>
          </Stack>
        </Stack>
        <Text>{order.address}</Text>
        <Text size="label">
          {itemQuantity(order)} items • {linesText(order.lines.slice(0, 3))}
          {order.lines.length > 3 && '…'}
        </Text>
        <Stack row wrap gap={4}>
          {riderSteps.map((step, at) => (
            <Pill
              key={step}
              tone={at <= current ? orderStatusLabel(step).tone : 'neutral'}
              icon={at <= current ? 'check' : undefined}
            >
              {orderStatusLabel(step).label}
            </Pill>
          ))}
        </Stack>
        <Stack row gap={8} align="center">
          {order.phone && <Button label="Call" icon="call" iconOnly onPress={() => callPhone(order.phone)} />}
          {order.address && <Button label="Map" icon="map" iconOnly onPress={() => openMap(order.address)} />}
          <Stack grow>
            <Button key={next} label={stepButtons[next]} kind="primary" size="main" wide fits onPress={advance} />
          </Stack>
        </Stack>
      </Stack>
    </Card>
  )
}
