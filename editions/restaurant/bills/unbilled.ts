import { exceeds } from '#core/formats/tolerances.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { KitchenTicket } from '../kitchen/ticket.ts'
import { type OrderLine, orderTotal, paidTotal, type RestaurantOrder } from '../orders/order.ts'

// A server or device of an older version takes an order's lines as one list: of two devices that change it between two
// syncs, the later one wins there. These rules find the food that was cooked and would not be paid for because of it.

export const splitNote = (no: number | '*'): string => `Bill #${no} se alag`

/** From when on a bill may have been split off these tickets, with a day's room for devices whose clocks differ. */
export const splitsSince = (tickets: readonly KitchenTicket[]): number =>
  Math.min(...tickets.map(({ createdAt }) => createdAt)) - dayLength

/** A merge makes equal line ids different by adding "m". */
export const unmerged = (lineId: string): string => lineId.replace(/m+$/, '')

/** The lines of the order's tickets that stand neither on it nor on a split bill among the recent orders. */
export function unbilledLines(
  order: RestaurantOrder,
  tickets: readonly KitchenTicket[],
  recent: readonly RestaurantOrder[],
): OrderLine[] {
  const bills = [order, ...recent.filter(({ splitFrom }) => splitFrom)]
  const billed = new Set(bills.flatMap(({ lines }) => lines.map(({ id }) => unmerged(id))))
  return tickets.flatMap(({ lines }) => lines).filter(({ id }) => !billed.has(unmerged(id)))
}

/** What another device added to a bill while it was being paid. */
export const addedAfterPayment = (order: RestaurantOrder): number =>
  order.status === 'paid' && exceeds(orderTotal(order), paidTotal(order)) ? orderTotal(order) - paidTotal(order) : 0

/** The lines for which nobody has paid on a paid bill. An earlier version does not note which were paid for. */
export const linesAfterPayment = (order: RestaurantOrder): OrderLine[] =>
  addedAfterPayment(order) > 0 ? order.lines.filter(({ id }) => order.paidLines?.includes(id) === false) : []

/** Whether it was sent by somebody who did not know that its bill had been closed. An earlier version does not tell. */
export const isLateRound = ({ uid }: KitchenTicket, { status, knownTickets }: RestaurantOrder): boolean =>
  status === 'cancelled' && knownTickets?.includes(uid) === false

/** Whether a paid bill was also closed, or its food paid for once more, on a device that had not heard of the payment. */
export const isDisputed = ({ status, paidAt, lastPaidAt, cancelledAt }: RestaurantOrder): boolean =>
  status === 'paid' && ((lastPaidAt > 0 && lastPaidAt !== paidAt) || cancelledAt > 0)
