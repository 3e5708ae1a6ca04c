import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, docsBetween, liveDocs } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import type { DataMap } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { exceeds, fallsShort, isSameRate } from '#core/formats/tolerances.ts'
import {
  activeTicketsBook,
  continuedTicketId,
  isActiveTicket,
  type KitchenTicket,
  kitchenTickets,
} from '../kitchen/ticket.ts'
import { storedOpenOrder, storedOpenOrders, storeNewOrder } from '../orders/operations.ts'
import {
  itemQuantity,
  type OrderLine,
  orderAtTable,
  orderSubtotal,
  orderTotal,
  placeLabel,
  type RestaurantOrder,
  restaurantOrders,
} from '../orders/order.ts'
import { staffAtCounter } from '../staff/staffUser.ts'
import { diningTables, tableGone } from '../tables/table.ts'
import { isSplitOff, splitNote, splitsSince, unbilledLines, unmerged } from './unbilled.ts'

/** Some keys are written for the record only, and are no part of the order as it is read. */
const writeOrder = (tx: Tx, uid: string, data: Partial<RestaurantOrder> & DataMap) =>
  upsertDoc(tx, restaurantOrders.write(data, uid))

const activeTicketsOf = (tx: Tx, order: string) =>
  [...talliesOf(tx, activeTicketsBook, `${order}/`).keys()].flatMap(
    (key) => liveDoc(tx, kitchenTickets, key.slice(order.length + 1)) ?? [],
  )

const ticketsOf = (tx: Tx, order: string) => liveDocs(tx, kitchenTickets).filter((ticket) => ticket.order === order)

function changeTickets(tx: Tx, order: string, changes: Partial<KitchenTicket>): void {
  for (const { uid } of activeTicketsOf(tx, order)) changeDoc(tx, kitchenTickets, uid, changes)
}

/**
 * Takes these tickets of a closed bill off the kitchen display. What another bill still waits for, because it was split off
 * this one, goes on as that bill's own ticket.
 */
function endTickets(tx: Tx, tickets: readonly KitchenTicket[], waiting: readonly RestaurantOrder[]): void {
  for (const { uid, updatedAt, ...ticket } of tickets) {
    changeDoc(tx, kitchenTickets, uid, { status: 'served', servedAt: tx.now })
    for (const other of waiting) {
      const lines = withQuantities(ticket.lines, (line) =>
        itemQuantity({ lines: other.lines.filter((billed) => isSameLine(billed, line)) }),
      )
      if (lines.length === 0) continue
      createDoc(
        tx,
        kitchenTickets,
        { ...ticket, order: other.uid, no: other.no, lines },
        continuedTicketId(uid, other.no),
      )
    }
  }
}

export interface BillPayment {
  discount: number
  delivery: number
  method: string
  /** cash handed over; 0 is the exact amount */
  received: number
  /** the total that the cashier saw */
  total: number
}

export const cashTooLittle = 'Customer ki raqam total se kam hai'

function payOrder(tx: Tx, uid: string, payment: BillPayment, hasAdminPin = false): RestaurantOrder {
  const { discount, delivery, method } = payment
  const { name } = staffAtCounter(tx, discount > 0 ? 'discount' : undefined, hasAdminPin)
  const order = storedOpenOrder(tx, uid)
  if (!(discount >= 0 && delivery >= 0)) refuse('Discount ya delivery charges sahi nahi')
  // Reports add up the discounts, and must not count more than was taken off.
  if (exceeds(discount, orderSubtotal(order))) refuse('Discount subtotal se zyada hai')
  const total = orderTotal({ ...order, discount, delivery })
  if (!isSameRate(total, payment.total)) refuse('Bill abhi badla hai. Naya total dekh kar dobara dabayein.')
  const received = (method === 'Cash' && payment.received) || total
  if (fallsShort(received, total)) refuse(cashTooLittle)
  writeOrder(tx, uid, {
    status: 'paid',
    payMethod: method,
    received,
    discount,
    delivery,
    total,
    paidAt: tx.now,
    paidBy: name,
  })
  // Many counters take the money first: what is not ready yet is still to be cooked.
  const ready = activeTicketsOf(tx, uid).filter(({ status }) => status === 'ready')
  endTickets(tx, ready, storedOpenOrders(tx))
  return liveDoc(tx, restaurantOrders, uid)!
}

function cancelOrder(tx: Tx, uid: string, cancelReason: string, hasAdminPin = false): void {
  const { name } = staffAtCounter(tx, 'cancel_order', hasAdminPin)
  const order = storedOpenOrder(tx, uid)
  writeOrder(tx, uid, { status: 'cancelled', cancelReason, cancelledAt: tx.now, cancelledBy: name })
  const tickets = activeTicketsOf(tx, uid)
  endTickets(tx, tickets, [...storedOpenOrders(tx), ...paidSplits(tx, tickets)])
  if (!isSplitOff(order)) return
  const others = liveDocs(tx, kitchenTickets).filter(isActiveTicket)
  for (const line of order.lines) strikeOffTickets(tx, line, others)
}

/** The paid bills that were split off others since these tickets were sent. Their food may still have to be cooked. */
const paidSplits = (tx: Tx, tickets: readonly KitchenTicket[]) =>
  tickets.length === 0
    ? []
    : docsBetween(tx, restaurantOrders, splitsSince(tickets), Number.MAX_SAFE_INTEGER).filter(
        (order) => order.status === 'paid' && isSplitOff(order),
      )

/** It leaves the tickets too: the kitchen stops making it, and it is not missed on the bill. */
function removeOrderLine(tx: Tx, uid: string, lineId: string, hasAdminPin = false): void {
  staffAtCounter(tx, 'delete_item', hasAdminPin)
  const order = storedOpenOrder(tx, uid)
  const removed = order.lines.find(({ id }) => id === lineId)
  if (!removed) return
  changeDoc(tx, restaurantOrders, uid, { lines: order.lines.filter((line) => line !== removed) })
  // The tickets of a split bill have stayed with the bill that it came from.
  strikeOffTickets(tx, removed, isSplitOff(order) ? liveDocs(tx, kitchenTickets) : ticketsOf(tx, uid))
}

/** The kitchen stops making what no bill has any more. */
function strikeOffTickets(tx: Tx, removed: OrderLine, tickets: readonly KitchenTicket[]): void {
  const isRemoved = (line: OrderLine) => isSameLine(line, removed)
  for (const ticket of tickets.filter(({ lines }) => lines.some(isRemoved))) {
    const lines = withQuantities(ticket.lines, (line) => (isRemoved(line) ? line.q - removed.q : line.q))
    const isOver = lines.length === 0 && isActiveTicket(ticket)
    changeDoc(tx, kitchenTickets, ticket.uid, { lines, ...(isOver && { status: 'served', servedAt: tx.now }) })
  }
}

/** Whether both were one line before bills were split and merged. */
const isSameLine = (a: OrderLine, b: OrderLine) => a.n === b.n && unmerged(a.id) === unmerged(b.id)

/** Puts on the bill what its tickets hold and it has lost. The kitchen gets nothing new. */
function billUnbilledLines(tx: Tx, uid: string): void {
  staffAtCounter(tx)
  const order = storedOpenOrder(tx, uid)
  const tickets = ticketsOf(tx, uid)
  if (tickets.length === 0) return
  const recent = docsBetween(tx, restaurantOrders, splitsSince(tickets), Number.MAX_SAFE_INTEGER)
  const lines = [...order.lines, ...unbilledLines(order, tickets, recent)]
  changeDoc(tx, restaurantOrders, uid, { lines, rounds: Math.max(order.rounds, ...lines.map(({ r }) => r)) })
}

const withQuantities = (lines: readonly OrderLine[], quantity: (line: OrderLine) => number) =>
  lines.map((line) => ({ ...line, q: quantity(line) })).filter(({ q }) => q > 0)

function moveOrderToTable(tx: Tx, uid: string, tableId: string): void {
  staffAtCounter(tx)
  const order = storedOpenOrder(tx, uid)
  const table = liveDoc(tx, diningTables, tableId) ?? refuse(tableGone)
  if (order.table !== tableId && orderAtTable(storedOpenOrders(tx), tableId)) refuse(`${table.name} par bill khula hai`)
  changeDoc(tx, restaurantOrders, uid, { type: 'dine', table: tableId, tableName: table.name })
  changeTickets(tx, uid, { place: table.name })
}

/** `guestsMove` to the other bill's table, where the kitchen then sends their food; else the two only pay together. */
function mergeOrders(tx: Tx, targetId: string, sourceId: string, guestsMove = false): void {
  const { name } = staffAtCounter(tx)
  if (targetId === sourceId) refuse('Koi aur bill chunein')
  const target = storedOpenOrder(tx, targetId)
  const source = storedOpenOrder(tx, sourceId)
  const lines = [...target.lines]
  for (const line of source.lines) {
    let { id } = line
    while (lines.some((other) => other.id === id)) id += 'm'
    lines.push({ ...line, id })
  }
  changeDoc(tx, restaurantOrders, targetId, { lines, rounds: Math.max(target.rounds, source.rounds) })
  writeOrder(tx, sourceId, {
    status: 'cancelled',
    cancelReason: `Bill #${target.no} mein mila diya`,
    mergedInto: targetId,
    cancelledAt: tx.now,
    cancelledBy: name,
  })
  changeTickets(tx, sourceId, { order: targetId, ...(guestsMove && { place: placeLabel(target) }) })
}

/** Moves these quantities, by line id, to a new order with the given id. None when nothing would move or nothing stay. */
function splitOrder(
  tx: Tx,
  uid: string,
  quantities: Record<string, number>,
  newId: string,
): RestaurantOrder | undefined {
  staffAtCounter(tx)
  const done = liveDoc(tx, restaurantOrders, newId)
  if (done) return done
  const order = storedOpenOrder(tx, uid)
  const asked = ({ id, q }: OrderLine) => Math.min(Math.max(Math.trunc(quantities[id] ?? 0), 0), q)
  const moved = withQuantities(order.lines, asked)
  const staying = withQuantities(order.lines, (line) => line.q - asked(line))
  if (moved.length === 0 || staying.length === 0) return undefined
  changeDoc(tx, restaurantOrders, uid, { lines: staying })
  const { type, table, tableName, customer, phone, address, src, taxPct, rounds } = order
  const shared = { type, table, tableName, customer, phone, address, src, taxPct, rounds }
  return storeNewOrder(tx, newId, { ...shared, lines: moved, note: splitNote(order.no) })
}

export const billOperations = {
  writes: { payOrder, cancelOrder, removeOrderLine, billUnbilledLines, moveOrderToTable, mergeOrders, splitOrder },
}
