import type { DocWrite } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc, docsBetween } from '#core/database/documents/familyDocs.ts'
import { tellChange } from '#core/database/documents/toldChanges.ts'
import type { DataMap } from '#core/database/field.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayKey } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
import { exceeds, fallsShort, isSameRate } from '#core/formats/tolerances.ts'
import { requireOwner } from '#editions/shared/staff/staff.ts'
import { logChange } from '../changes/change.ts'
import { storedOpenOrder, storedOpenOrders, storeNewOrder } from '../orders/operations.ts'
import {
  lineText,
  type OrderLine,
  orderAtTable,
  orderSubtotal,
  orderTotal,
  paidTotal,
  placeLabel,
  type RestaurantOrder,
  restaurantOrders,
} from '../orders/order.ts'
import { restaurantStaff, staffAtCounter } from '../staff/staffUser.ts'
import { diningTables, tableGone } from '../tables/table.ts'
import {
  changeTickets,
  serveReady,
  stopCooking,
  strikeOffLine,
  ticketsOf,
  withLines,
  withQuantities,
} from './kitchenWrites.ts'
import { linesAfterPayment, splitNote, splitsSince, unbilledLines } from './unbilled.ts'

/** Some keys are written for the record only, and are no part of the order as it is read. */
const writeOrder = (tx: Tx, uid: string, data: Partial<RestaurantOrder> & DataMap, terms: Partial<DocWrite> = {}) =>
  upsertDoc(tx, { ...restaurantOrders.write(data, uid), ...terms })

/** Whoever took money for the bill meanwhile, on a device that has not been heard of yet, keeps it as he saw it. */
const onlyOpen = { status: ['open'] }

/** Who closed it, and why, stays with it also where it turns out to be paid. */
function closeUnpaid(tx: Tx, uid: string, marks: Partial<RestaurantOrder> & DataMap): void {
  writeOrder(tx, uid, { ...marks, cancelledAt: tx.now, cancelledBy: staffAtCounter(tx).name })
  const knownTickets = ticketsOf(tx, uid).map((ticket) => ticket.uid)
  writeOrder(tx, uid, { status: 'cancelled', knownTickets }, { onlyFrom: onlyOpen })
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

type BillTerms = Pick<BillPayment, 'discount' | 'delivery'>

/** Whether the customer would pay less by these terms. What a bill has already was allowed then. */
export const takesMoreOff = ({ discount, delivery }: BillTerms, stored: BillTerms): boolean =>
  exceeds(discount, stored.discount) || fallsShort(delivery, stored.delivery)

/** The open bill, which may have these terms. The owner finds who took something off, whether it is paid now or later. */
function orderForTerms(tx: Tx, uid: string, terms: BillTerms, hasAdminPin: boolean): RestaurantOrder {
  const { discount, delivery } = terms
  const order = storedOpenOrder(tx, uid)
  const takesOff = takesMoreOff(terms, order)
  staffAtCounter(tx, takesOff ? 'discount' : undefined, hasAdminPin)
  if (!(discount >= 0 && delivery >= 0)) refuse('Discount ya delivery charges sahi nahi')
  // Reports add up the discounts, and must not count more than was taken off.
  if (exceeds(discount, orderSubtotal(order))) refuse('Discount subtotal se zyada hai')
  if (takesOff) {
    const total = orderTotal({ ...order, discount, delivery })
    tellChange(tx, { Total: amountText(orderTotal(order)) }, { Total: amountText(total) })
    logChange(tx, `Bill #${order.no}`)
  }
  return order
}

/** What stands on a paper that goes to the customer before he pays is what he is asked for, whoever takes the money. */
function keepBillTerms(tx: Tx, uid: string, terms: BillTerms, hasAdminPin = false): RestaurantOrder {
  const { discount, delivery } = terms
  orderForTerms(tx, uid, terms, hasAdminPin)
  return changeDoc(tx, restaurantOrders, uid, { discount, delivery }, onlyOpen)!
}

function payOrder(tx: Tx, uid: string, payment: BillPayment, hasAdminPin = false): RestaurantOrder {
  const { discount, delivery, method } = payment
  const order = orderForTerms(tx, uid, payment, hasAdminPin)
  const { name } = staffAtCounter(tx)
  const total = orderTotal({ ...order, discount, delivery })
  if (!isSameRate(total, payment.total)) refuse('Bill abhi badla hai. Naya total dekh kar dobara dabayein.')
  const received = (method === 'Cash' && payment.received) || total
  if (fallsShort(received, total)) refuse(cashTooLittle)
  const paid = { status: 'paid', payMethod: method, received, discount, delivery, total, paidAt: tx.now, paidBy: name }
  // Who takes the money a second time, on a device that has not heard of the first, leaves this trace and no other.
  writeOrder(tx, uid, { lastPaidAt: tx.now })
  writeOrder(
    tx,
    uid,
    {
      ...paid,
      lines: order.lines,
      paidLines: order.lines.map(({ id }) => id),
      ...(order.hasOthers && { hasOthers: true }),
    },
    { asSeen: 'lines', onlyFrom: { status: ['open', 'cancelled'] } },
  )
  serveReady(tx, order)
  return liveDoc(tx, restaurantOrders, uid)!
}

/** The sum that the shop no longer has, or no longer waits for. */
function logLostSum(tx: Tx, { payMethod }: RestaurantOrder, deed: string, sum: number): void {
  tellChange(tx, { Total: amountText(sum), Payment: payMethod })
  logChange(tx, deed)
}

function cancelOrder(tx: Tx, uid: string, cancelReason: string, hasAdminPin = false): void {
  staffAtCounter(tx, 'cancel_order', hasAdminPin)
  const order = storedOpenOrder(tx, uid)
  closeUnpaid(tx, uid, { cancelReason })
  stopCooking(tx, order)
  logLostSum(tx, order, `Bill #${order.no} cancel`, orderTotal(order))
}

function undoPayment(tx: Tx, order: RestaurantOrder, deed: string): void {
  onlyOnce(tx, order, deed, paidTotal(order))
  logLostSum(tx, order, deed, paidTotal(order))
}

/** The money goes back the way it came. The day of the payment keeps its sale, and today has it with a minus. */
function payBackOrder(tx: Tx, uid: string, cancelReason: string, hasAdminPin = false): void {
  const order = storedPaidOrder(tx, uid, hasAdminPin)
  undoPayment(tx, order, `Bill #${order.no} ke paise wapas`)
  const marks = { cancelReason, cancelledAt: tx.now, cancelledBy: staffAtCounter(tx).name }
  writeOrder(tx, uid, { status: 'cancelled', ...marks }, { onlyFrom: { status: ['paid'] } })
  stopCooking(tx, order)
}

/** The money was taken for the wrong bill: it waits for its own, and the kitchen goes on cooking. */
function reopenOrder(tx: Tx, uid: string, hasAdminPin = false): void {
  const order = paidToday(tx, uid, hasAdminPin)
  undoPayment(tx, order, `Bill #${order.no} dobara khula`)
  const unpaid = { status: 'open', payMethod: '', received: 0, paidAt: 0, lastPaidAt: 0, cancelledAt: 0 }
  writeOrder(tx, uid, unpaid, { onlyFrom: { status: ['paid'] } })
}

function changePayMethod(tx: Tx, uid: string, payMethod: string, hasAdminPin = false): void {
  const order = paidToday(tx, uid, hasAdminPin)
  changeDoc(tx, restaurantOrders, uid, { payMethod, received: paidTotal(order) })
  logChange(tx, `Bill #${order.no}`)
}

/** A payment can be corrected on its own day: later its cash has been counted. */
function paidToday(tx: Tx, uid: string, hasAdminPin: boolean): RestaurantOrder {
  const order = storedPaidOrder(tx, uid, hasAdminPin)
  return dayKey(order.paidAt) === dayKey(tx.now) ? order : refuse('Sirf aaj ki payment badli ja sakti hai')
}

function storedPaidOrder(tx: Tx, uid: string, hasAdminPin: boolean): RestaurantOrder {
  if (hasAdminPin) staffAtCounter(tx)
  else requireOwner(tx, restaurantStaff)
  const order = liveDoc(tx, restaurantOrders, uid)
  return order?.status === 'paid' ? order : refuse('Yeh bill ab paid nahi')
}

/** It leaves the tickets too: the kitchen stops making it, and it is not missed on the bill. */
function removeOrderLine(tx: Tx, uid: string, lineId: string, hasAdminPin = false): void {
  staffAtCounter(tx, 'delete_item', hasAdminPin)
  const order = storedOpenOrder(tx, uid)
  const removed = order.lines.find(({ id }) => id === lineId)
  if (!removed) return
  changeDoc(tx, restaurantOrders, uid, { lines: order.lines.filter((line) => line !== removed) }, onlyOpen)
  strikeOffLine(tx, order, removed)
  logChange(tx, `Bill #${order.no}: ${lineText(removed)} delete`)
}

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
  staffAtCounter(tx)
  if (targetId === sourceId) refuse('Koi aur bill chunein')
  const target = storedOpenOrder(tx, targetId)
  const source = storedOpenOrder(tx, sourceId)
  onlyOnce(tx, source, `Bill #${source.no} doosre bill mein`, orderTotal(source))
  const lines = withLines(target.lines, source.lines)
  // Other devices may hear of one step before the next: so nothing ever seems to stand on both bills.
  closeUnpaid(tx, sourceId, { cancelReason: `Bill #${target.no} mein mila diya`, mergedInto: targetId })
  changeTickets(tx, sourceId, { order: targetId, ...(guestsMove && { place: placeLabel(target) }) })
  const rounds = Math.max(target.rounds, source.rounds)
  // Together they come to what either may have been printed with already.
  const discount = roundMoney(target.discount + source.discount)
  const delivery = roundMoney(target.delivery + source.delivery)
  changeDoc(tx, restaurantOrders, targetId, { lines, rounds, discount, delivery, hasOthers: true }, onlyOpen)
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
  // each guest has his part of a discount that was printed
  const discount = roundRupees((order.discount * orderSubtotal({ lines: moved })) / orderSubtotal(order))
  // Sent together: no device hears of only one of the two bills.
  onlyOnce(tx, order, splitNote(order.no), 0, newId)
  changeDoc(tx, restaurantOrders, uid, { lines: staying, discount: roundMoney(order.discount - discount) }, onlyOpen)
  return storeSplitOff(tx, newId, order, { lines: moved, discount })
}

function storeSplitOff(
  tx: Tx,
  newId: string,
  order: RestaurantOrder,
  { lines, discount }: Pick<RestaurantOrder, 'lines' | 'discount'>,
): RestaurantOrder {
  const { type, table, tableName, customer, phone, address, src, taxPct, rounds } = order
  const shared = { type, table, tableName, customer, phone, address, src, taxPct, rounds, splitFrom: order.uid }
  const of = (line: OrderLine) => line.of ?? order.lines.find(({ id }) => id === line.id)!.q
  const withOf = lines.map((line) => ({ ...line, of: of(line) }))
  return storeNewOrder(tx, newId, { ...shared, lines: withOf, discount, note: splitNote(order.no) })
}

/** What another device sent while the money was taken gets an open bill, and the paid one is again what was paid. */
function splitOffUnpaid(tx: Tx, uid: string): RestaurantOrder {
  staffAtCounter(tx)
  const order = liveDoc(tx, restaurantOrders, uid)
  const lines = order?.status === 'paid' ? linesAfterPayment(order) : []
  if (!order || lines.length === 0) refuse('Is bill par ab kuch baqi nahi')
  // Who does the same on another device, and takes the money there, takes it for the same bill.
  const newId = restaurantOrders.keyOf(`late_${lines[0].id}`)
  onlyOnce(tx, order, splitNote(order.no), 0, newId)
  const paid = order.lines.filter((line) => !lines.includes(line))
  changeDoc(tx, restaurantOrders, uid, { lines: paid }, { status: ['paid'] })
  return storeSplitOff(tx, newId, order, { lines, discount: 0 })
}

export const billOperations = {
  writes: {
    keepBillTerms,
    payOrder,
    payBackOrder,
    reopenOrder,
    changePayMethod,
    cancelOrder,
    removeOrderLine,
    billUnbilledLines,
    moveOrderToTable,
    mergeOrders,
    splitOrder,
    splitOffUnpaid,
  },
}
