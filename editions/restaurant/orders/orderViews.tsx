import { useShop } from '#core/shop/useShop.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { LoadedScreen, preloadScreen } from '#shell/menu/LoadedScreen.tsx'
import { momentText } from '../times.ts'
import { orderTotal, orderTypes, placeLabel, type RestaurantOrder } from './order.ts'
import { orderDisplayStatus } from './orderLists.ts'

const statusLooks: Record<string, { label: string; tone: Tone }> = {
  new: { label: 'Naya', tone: 'info' },
  cooking: { label: 'Cooking', tone: 'warning' },
  ready: { label: 'Ready', tone: 'success' },
  served: { label: 'Served', tone: 'neutral' },
  open: { label: 'Open', tone: 'warning' },
  paid: { label: 'Paid', tone: 'success' },
  cancelled: { label: 'Cancelled', tone: 'danger' },
  assigned: { label: 'Assigned', tone: 'info' },
  picked: { label: 'Picked', tone: 'violet' },
  onway: { label: 'On the way', tone: 'warning' },
  delivered: { label: 'Delivered', tone: 'success' },
  pending: { label: 'Pending', tone: 'warning' },
  punched: { label: 'Punched', tone: 'success' },
  rejected: { label: 'Rejected', tone: 'danger' },
}

export const orderStatusLabel = (status: string): { label: string; tone: Tone } =>
  Object.hasOwn(statusLooks, status) ? statusLooks[status] : { label: status, tone: 'neutral' }

export function StatusPill({ status }: { status: string }) {
  const { label, tone } = orderStatusLabel(status)
  return <Pill tone={tone}>{label}</Pill>
}

export const OrderStatusPill = ({ order }: { order: RestaurantOrder }) => (
  <StatusPill status={useShop((shop) => orderDisplayStatus(shop, order))} />
)

/** An order in a short list. */
export const OrderRow = ({ order }: { order: RestaurantOrder }) => (
  <>
    <IconBadge icon={orderTypes[order.type].icon} tone="kind" size={36} />
    <TwoLineText
      title={`#${order.no}  ${placeLabel(order)}`}
      sub={`${orderTypes[order.type].label} • ${momentText(order.createdAt)}`}
    />
    <Amount value={orderTotal(order)} />
    <OrderStatusPill order={order} />
  </>
)

export const Amount = ({ value }: { value: number }) => (
  <Text size="name">
    <Money amount={value} />
  </Text>
)

const loadBillScreen = async () => (await import('../bills/BillScreen.tsx')).BillScreen

/** What is typed while the first bill opens would not reach it. */
export const preloadBill = () => void preloadScreen(loadBillScreen)

export const openBill = (orderId: string): Promise<unknown> =>
  openPage(<LoadedScreen load={loadBillScreen} props={{ orderId }} />)
