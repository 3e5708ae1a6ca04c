/*
 * Finds the riders, their positions and the deliveries still out, and leads the user through
 * giving an order to a rider. The lists are read afresh from the shop's documents on each call,
 * and both delivery lists use isUnderway as their test. An assignment runs in a fixed order:
 * choose a rider, write it, announce it, then offer the bill for printing.
 */
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { openOutside } from '#kit/files/openOutside.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { restaurantCalls } from '../calls.ts'
import { type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { openOrders, ordersSince, riderStatusOf } from '../orders/orderLists.ts'
import { showBillPrintChooser } from '../papers/slipChoosers.tsx'
import { type StoredUser, staffUsers } from '../staff/staffUser.ts'
import { timeText } from '../times.ts'
import { type Coordinates, type RiderPosition, riderPositions, riderStatuses, riderSteps } from './rider.ts'

/**
 * In milliseconds: 12 * 60 * 60 * 1000.
 */
const halfDay = 43_200_000

/**
 * Shows the state at the time of the call. assignRider tests role and active again when it writes,
 * since a rider can be switched off while the chooser is open.
 */
export const activeRiders = (shop: ShopController): StoredUser[] =>
  shop.docs.of(staffUsers).rows.filter(({ role, active }) => role === 'rider' && active)

export const positionOf = (shop: ShopController, userId: string): RiderPosition | undefined =>
  shop.docs.get(riderPositions, riderPositions.keyOf(userId))

/**
 * An order without a rider status passes, as undefined is not 'delivered'. That keeps unassigned
 * deliveries on the board.
 */
const isUnderway = (shop: ShopController, order: RestaurantOrder) =>
  order.type === 'delivery' && order.status !== 'cancelled' && riderStatusOf(shop, order)?.status !== 'delivered'

/** Deliveries that have not arrived: open ones, and paid ones of the last twelve hours. */
export function boardDeliveries(shop: ShopController, now: number): RestaurantOrder[] {
  const recent = ordersSince(shop, now - halfDay)
  // An open order of the last twelve hours can be in both lists. The Set compares objects, so it
  // drops the second one as long as both lists hold the same object.
  return [...new Set([...recent, ...openOrders(shop)])].filter((order) => isUnderway(shop, order))
}

/** By the riders' own documents: an order whose status is still being read would look undelivered. */
export function runningDeliveries(shop: ShopController, rider: string): RestaurantOrder[] {
  const statuses = shop.docs.of(riderStatuses)
  // Leaves out the last step, delivered, and looks up the statuses of the other three. The rider
  // is then tested on the order itself, and the result runs from oldest to newest.
  return riderSteps
    .slice(0, -1)
    .flatMap((step) => statuses.where('status', step))
    .flatMap(({ order }) => shop.docs.get(restaurantOrders, order) ?? [])
    .filter((order) => order.rider === rider && isUnderway(shop, order))
    .sort((a, b) => a.createdAt - b.createdAt)
}

/**
 * Text is searched as an address, coordinates as "lat,lng". The encoding keeps a & or # in an
 * address from cutting the query short.
 */
export const openMap = (place: string | Coordinates): boolean =>
  openOutside(
    `https://www.google.com/maps/search/?api=1&query=${encodeURIComponent(typeof place === 'string' ? place : `${place.lat},${place.lng}`)}`,
  )

/** `none` is said when the restaurant has no rider. */
export async function assignRiderToOrder(shop: ShopController, order: RestaurantOrder, none: string): Promise<void> {
  if (activeRiders(shop).length === 0) return notice(none, true)
  const rider = await chooseRider(shop, order)
  if (!rider) return
  // The answer is the changed order. The notice and the bill need it, because the order passed in
  // still has the rider from before.
  const assigned = accepted(await restaurantCalls(shop).assignRider(order.uid, rider))
  notice(`${assigned.riderName} ko assign ho gaya`)
  // Not awaited: the assignment is already done, whatever happens in the print chooser.
  void showBillPrintChooser(shop, assigned, { forRider: true })
}

function chooseRider(shop: ShopController, order: RestaurantOrder): Promise<string | undefined> {
  const options = activeRiders(shop).map(({ uid, name }) => {
    const position = positionOf(shop, uid)
    // Off-duty riders stay in the list and can be chosen; the detail merely says so. The time
    // shown is that of the last position report.
    const duty = position?.duty ? `On duty • ${timeText(position.at)}` : 'Off duty'
    return {
      key: uid,
      label: name,
      icon: uid === order.rider ? 'check' : 'rider',
      detail: `${duty} • ${runningDeliveries(shop, uid).length} delivery chal rahi`,
    }
  })
  return chooseOption({ title: `Bill #${order.no} - Rider chunein`, options })
}
