import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, docsBetween, liveDocs } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import {
  activeTicketsBook,
  continuedTicketId,
  isActiveTicket,
  isContinued,
  type KitchenTicket,
  kitchenTickets,
} from '../kitchen/ticket.ts'
import { storedOpenOrders } from '../orders/operations.ts'
import { itemQuantity, type OrderLine, type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { splitsSince, unmerged } from './unbilled.ts'

// What becomes of the food in the kitchen when something happens to its bill.

/** Equal for lines that were one before bills were split and merged. */
export const dishOf = ({ id, n }: OrderLine): string => `${unmerged(id)} ${n}`

export const withQuantities = (lines: readonly OrderLine[], quantity: (line: OrderLine) => number): OrderLine[] =>
  lines.map((line) => ({ ...line, q: quantity(line) })).filter(({ q }) => q > 0)

/** More lines on a bill, each with an id of its own there. */
export function withLines(lines: readonly OrderLine[], added: readonly OrderLine[]): OrderLine[] {
  const all = [...lines]
  for (const line of added) {
    let { id } = line
    while (all.some((other) => other.id === id)) id += 'm'
    all.push({ ...line, id })
  }
  return all
}

/** Takes the food off one list of lines after the other, until all of it is taken. Each answers what stays of it. */
export function takeOff(food: readonly OrderLine[]): (lines: readonly OrderLine[]) => OrderLine[] {
  const left = new Map<string, number>()
  for (const line of food) left.set(dishOf(line), (left.get(dishOf(line)) ?? 0) + line.q)
  return (lines) =>
    withQuantities(lines, (line) => {
      const there = left.get(dishOf(line)) ?? 0
      left.set(dishOf(line), Math.max(there - line.q, 0))
      return line.q - Math.min(line.q, there)
    })
}

const activeTicketsOf = (tx: Tx, order: string): KitchenTicket[] =>
  [...talliesOf(tx, activeTicketsBook, `${order}/`).keys()].flatMap(
    (key) => liveDoc(tx, kitchenTickets, key.slice(order.length + 1)) ?? [],
  )

export const ticketsOf = (tx: Tx, order: string): KitchenTicket[] => docsWhere(tx, kitchenTickets, 'order', order)

export function changeTickets(tx: Tx, order: string, changes: Partial<KitchenTicket>): void {
  for (const { uid } of ticketsOf(tx, order)) changeDoc(tx, kitchenTickets, uid, changes)
}

/**
 * Takes tickets of a closed bill off the kitchen display. What is left of them without the bill's own food was split off it,
 * and goes on as the ticket of the bill that waits for it.
 */
function endTickets(
  tx: Tx,
  tickets: readonly KitchenTicket[],
  withoutOwn: ReturnType<typeof takeOff>,
  waiting: readonly RestaurantOrder[],
): void {
  for (const { uid, updatedAt, ...ticket } of tickets) {
    changeDoc(tx, kitchenTickets, uid, { status: 'served', servedAt: tx.now })
    let rest = withoutOwn(ticket.lines)
    for (const { uid: order, no, lines: billed } of waiting) {
      const after = takeOff(billed)(rest)
      const lines = takeOff(after)(rest)
      rest = after
      if (lines.length > 0) createDoc(tx, kitchenTickets, { ...ticket, order, no, lines }, continuedTicketId(uid, no))
    }
  }
}

/** Many counters take the money first: what is not ready yet is still to be cooked. */
export function serveReady(tx: Tx, { uid, lines }: RestaurantOrder): void {
  const ready = activeTicketsOf(tx, uid).filter(({ status }) => status === 'ready')
  endTickets(tx, ready, takeOff(lines), storedOpenOrders(tx))
}

/** The kitchen stops making what a cancelled bill had. The food of a split bill may stand on the tickets of the others. */
export function stopCooking(tx: Tx, order: RestaurantOrder): void {
  const own = activeTicketsOf(tx, order.uid)
  const without = takeOff(order.lines)
  endTickets(tx, own, without, [...storedOpenOrders(tx), ...paidBills(tx, own)])
  if (hasFoodOfOthers(order)) strikeOffTickets(tx, without, liveDocs(tx, kitchenTickets).filter(isActiveTicket))
}

/** It may stand on the ticket of the bill that it was split off. */
const hasFoodOfOthers = ({ splitFrom, hasOthers }: RestaurantOrder) => splitFrom !== '' || hasOthers

/** The paid bills that may have food of these tickets, which may still have to be cooked. */
const paidBills = (tx: Tx, tickets: readonly KitchenTicket[]) =>
  tickets.length === 0
    ? []
    : docsBetween(tx, restaurantOrders, splitsSince(tickets), Number.MAX_SAFE_INTEGER).filter(
        (order) => order.status === 'paid' && hasFoodOfOthers(order),
      )

/** The kitchen stops making this line, and it is not missed on the bill. It may stand on the ticket of another bill. */
export function strikeOffLine(tx: Tx, { uid }: RestaurantOrder, line: OrderLine): void {
  const place = (ticket: KitchenTicket) => 2 * Number(!isActiveTicket(ticket)) + Number(ticket.order !== uid)
  const tickets = liveDocs(tx, kitchenTickets).sort((a, b) => place(a) - place(b))
  // What goes on as the ticket of another bill stands on the first one as well.
  for (const some of [tickets.filter(isContinued), tickets.filter((ticket) => !isContinued(ticket))])
    strikeOffTickets(tx, takeOff([line]), some)
}

function strikeOffTickets(tx: Tx, without: ReturnType<typeof takeOff>, tickets: readonly KitchenTicket[]): void {
  for (const ticket of tickets) {
    const lines = without(ticket.lines)
    if (itemQuantity({ lines }) === itemQuantity(ticket)) continue
    const isOver = lines.length === 0 && isActiveTicket(ticket)
    changeDoc(tx, kitchenTickets, ticket.uid, { lines, ...(isOver && { status: 'served', servedAt: tx.now }) })
  }
}
