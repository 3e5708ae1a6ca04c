import { useEffect } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { countedAlert, type KindAlerts } from '#editions/shared/shell/alerts.ts'
import { playAlert } from '#kit/feedback/playSound.ts'
import { money } from '#kit/formats/money.ts'
import { inform } from '#kit/overlays/notice.ts'
import { sharedValue } from '#kit/sharedValue.ts'
import { type KitchenTicket, kitchenTickets } from '../kitchen/ticket.ts'
import { sections } from '../menu.ts'
import { lateLines, lateTotal } from '../orders/order.ts'
import { activeTickets, lateTickets, ordersSince, pendingQrOrders } from '../orders/orderLists.ts'
import type { QrTableOrder } from '../qr/qrOrder.ts'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { currentStaffUser, hasStaffPermission, type StaffUser } from '../staff/staffUser.ts'
import { currentBalances, inventoryItems, isLowStock } from '../stock/stock.ts'

export function restaurantAlerts(shop: ShopController, now: number): ReturnType<KindAlerts> {
  const settings = restaurantSettingsOf(shop)
  const pending =
    settings.qrOrders && hasStaffPermission(currentStaffUser(shop), 'qr_orders') ? pendingQrOrders(shop) : []
  const balances = settings.inventory ? currentBalances(shop) : undefined
  const low = balances
    ? shop.docs.of(inventoryItems).rows.filter((item) => isLowStock(item, balances.get(item.uid)!))
    : []
  const late = ordersSince(shop, now - dayLength).filter((order) => lateLines(order).length > 0)
  return [
    pending.length > 0 && {
      icon: 'qr',
      tone: 'info',
      title: `${pending.length} naye QR table orders`,
      detail: [...new Set(pending.map(({ tableName }) => tableName))].join(', '),
      entry: sections.qr,
    },
    ...ticketAlerts(shop, now),
    countedAlert(late, {
      icon: 'sales_list',
      tone: 'danger',
      named: 12,
      entry: sections.billing,
      recordId: late[0]?.uid,
      title: 'bills mein band hone ke baad items aaye',
      name: (order) => `#${order.no} ${money(lateTotal(order))}`,
    }),
    countedAlert(low, {
      icon: 'stocks',
      tone: 'warning',
      title: 'cheezon ka stock kam',
      name: ({ name }) => name,
      named: 4,
      entry: sections.inventory,
    }),
  ]
}

/** What is ready is no news to the kitchen. */
export function ticketAlerts(shop: ShopController, now: number): ReturnType<KindAlerts> {
  const isCook = currentStaffUser(shop)?.role === 'kitchen'
  const tickets = activeTickets(shop)
  const ofTickets = { entry: sections.kds, name: ({ no, place }: KitchenTicket) => `#${no} ${place}`, named: 12 }
  return [
    countedAlert(
      tickets.filter(({ status }) => status === 'ready' && !isCook),
      { ...ofTickets, icon: 'bell', tone: 'success', title: 'orders Ready hain' },
    ),
    countedAlert(lateTickets(shop, now), { ...ofTickets, icon: 'clock', tone: 'danger', title: 'KOT late (overdue)' }),
  ]
}

/** The kitchen display's sound button. It holds for the page, until it is closed. */
export const kitchenSoundMuted = sharedValue(false)

interface Waiting {
  ready: readonly KitchenTicket[]
  fresh: readonly KitchenTicket[]
  guests: readonly QrTableOrder[]
}

/** The one thing to announce of all that has arrived since the last look. */
function announcement(
  before: Waiting,
  now: Waiting,
  user: StaffUser,
  readySound: boolean,
): { sound: string; text?: string } | undefined {
  const arrived = <Key extends keyof Waiting>(key: Key): Waiting[Key][number] | undefined =>
    now[key].find(({ uid }) => !before[key].some((known) => known.uid === uid))
  const ready = arrived('ready')
  if (ready && user.role !== 'kitchen' && readySound)
    return { sound: 'qd_ready', text: `🔔 Order #${ready.no} (${ready.place}) READY hai` }
  const hearsKitchen = (user.role === 'kitchen' || user.role === 'owner') && readySound && !kitchenSoundMuted.get()
  if (arrived('fresh') && hearsKitchen) return { sound: 'qd_new' }
  if (arrived('guests') && hasStaffPermission(user, 'qr_orders'))
    return { sound: 'qd_new', text: '📱 Naya QR table order aya hai' }
  return undefined
}

/** Sounds for new tickets, ready food and guests' orders. What was waiting when the shell opened is not announced. */
export function useRestaurantNotifier(): void {
  const shop = useShopController()
  useEffect(() => {
    let before: Waiting | undefined
    const look = () => {
      if (!shop.docs.loaded(kitchenTickets)) return
      const withStatus = (wanted: string) => activeTickets(shop).filter(({ status }) => status === wanted)
      const now = { ready: withStatus('ready'), fresh: withStatus('new'), guests: pendingQrOrders(shop) }
      const user = currentStaffUser(shop)
      const news = before && user && announcement(before, now, user, restaurantSettingsOf(shop).readySound)
      before = now
      if (news) playAlert(news.sound)
      if (news?.text) inform(news.text)
    }
    look()
    return shop.changes.listen(look)
  }, [shop])
}
