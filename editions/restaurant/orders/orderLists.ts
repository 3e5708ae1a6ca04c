import { shownAhead } from '#core/database/documents/numberMark.ts'
import { memoize } from '#core/database/memoize.ts'
import type { FamilyView } from '#core/shop/lists/FamilyList.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { isActiveTicket, isOverdue, type KitchenTicket, kitchenTickets, ticketSteps } from '../kitchen/ticket.ts'
import { type QrTableOrder, qrTableOrders } from '../qr/qrOrder.ts'
import { type RiderStatus, riderStatuses } from '../riders/rider.ts'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { type RestaurantOrder, restaurantOrders } from './order.ts'

// The lists that screens read. Each is the same array until one of its documents changes.

export const openOrders = (shop: ShopController): readonly RestaurantOrder[] =>
  shop.docs.of(restaurantOrders).where('status', 'open')

const activeOf = memoize((tickets: FamilyView<KitchenTicket>) => tickets.rows.filter(isActiveTicket))

export const activeTickets = (shop: ShopController): readonly KitchenTicket[] => activeOf(shop.docs.of(kitchenTickets))

/** Where nobody uses the kitchen display, a paid order keeps its new ticket, and that is not late. */
export function lateTickets(shop: ShopController, now: number): KitchenTicket[] {
  const { overdueMin } = restaurantSettingsOf(shop)
  const late = activeTickets(shop).filter((ticket) => isOverdue(ticket, now, overdueMin))
  const isDisplayUsed = shop.docs.of(kitchenTickets).rows.some(({ acceptedAt, readyAt }) => acceptedAt + readyAt > 0)
  return isDisplayUsed ? late : late.filter(({ order }) => shop.docs.get(restaurantOrders, order)?.status === 'open')
}

export const ticketsOfOrder = (shop: ShopController, order: RestaurantOrder): readonly KitchenTicket[] =>
  shop.docs.of(kitchenTickets).where('order', order.uid)

/** The orders taken since a time, newest first. */
export function ordersSince(shop: ShopController, time: number): readonly RestaurantOrder[] {
  const { rows } = shop.docs.of(restaurantOrders)
  const firstOld = rows.findIndex(({ createdAt }) => createdAt < time)
  return firstOld < 0 ? rows : rows.slice(0, firstOld)
}

const pendingOf = memoize((orders: FamilyView<QrTableOrder>) =>
  orders.rows.filter(({ status }) => status === 'pending'),
)

export const pendingQrOrders = (shop: ShopController): readonly QrTableOrder[] => pendingOf(shop.docs.of(qrTableOrders))

export const riderStatusOf = (shop: ShopController, order: RestaurantOrder): RiderStatus | undefined =>
  shop.docs.get(riderStatuses, riderStatuses.keyOf(order.uid))

/** Shown ahead on the order screen. It is not reserved: the order takes its number when it is stored. */
export function nextOrderNumber(shop: ShopController): number {
  const newest = shop.docs.of(restaurantOrders).rows.slice(0, 100)
  return shownAhead(shop, Math.max(0, ...newest.map(({ no }) => Math.trunc(no))) + 1)
}

/** Where an order stands: with its rider, else in the kitchen, else as it is stored. */
export function orderDisplayStatus(shop: ShopController, order: RestaurantOrder): string {
  const withRider = order.type === 'delivery' && order.status !== 'cancelled' && riderStatusOf(shop, order)
  if (withRider) return withRider.status
  if (order.status !== 'open') return order.status
  const tickets = ticketsOfOrder(shop, order)
  return ticketSteps.slice(0, -1).find((step) => tickets.some(({ status }) => status === step)) ?? 'open'
}
