import type { DocWrite } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { changeDoc } from '#core/database/documents/familyDocs.ts'
import type { DataMap } from '#core/database/field.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayKey } from '#core/formats/dates.ts'
import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
import { exceeds, fallsShort, isSameRate } from '#core/formats/tolerances.ts'
import { requireOwner } from '#editions/shared/staff/staff.ts'
import { storedOpenOrder, storedOpenOrders, storeNewOrder } from '../orders/operations.ts'
import {
  asClosed,
  lateLines,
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
import { changeTickets, serveReady, stopCooking } from './kitchenWrites.ts'

/** Some keys are written for the record only, and are no part of the order as it is read. */
const writeOrder = (tx: Tx, uid: string, data: Partial<RestaurantOrder> & DataMap, terms: Partial<DocWrite> = {}) =>
  upsertDoc(tx, { ...restaurantOrders.write(data, uid), ...terms })

/** Whoever took money for the bill meanwhile, on a device that has not been heard of yet, keeps it as he saw it. */
const onlyOpen = { status: ['open'] }

/**
 * A bill is paid, split or merged once: of two devices that have not heard of each other the first has done it, also where one of
 * them has sent a round or printed the bill before.
 */
const endOnce = (tx: Tx, { uid, stateAt }: RestaurantOrder, deed: string, sum: number, part = '') =>
  onlyOnce(tx, { uid, updatedAt: stateAt }, deed, sum, part)

const lineIds = (order: RestaurantOrder): string[] => order.lines.map(({ id }) => id)

function closeUnpaid(tx: Tx, order: RestaurantOrder, marks: Partial<RestaurantOrder> & DataMap): void {
  const closed = { status: 'cancelled', stateAt: tx.now, cancelledAt: tx.now, cancelledBy: staffAtCounter(tx).name }
  writeOrder(tx, order.uid, { ...closed, closedLines: lineIds(order), ...marks }, { onlyFrom: onlyOpen })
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

/** A discount takes off no more than there is: reports add them up, and so do bills that are merged. */
const takenOff = (order: RestaurantOrder): number => Math.min(order.discount, orderSubtotal(order))

function allowedTerms(tx: Tx, order: RestaurantOrder, terms: BillTerms, hasAdminPin: boolean): BillTerms {
  const { discount, delivery } = terms
  staffAtCounter(tx, takesMoreOff(terms, order) ? 'discount' : undefined, hasAdminPin)
  if (!(discount >= 0 && delivery >= 0)) refuse('Discount ya delivery charges sahi nahi')
  return { discount: takenOff({ ...order, discount }), delivery }
}

/** What stands on a paper that goes to the customer before he pays is what he is asked for, whoever takes the money. */
function keepBillTerms(tx: Tx, uid: string, terms: BillTerms, hasAdminPin = false): RestaurantOrder {
  const allowed = allowedTerms(tx, storedOpenOrder(tx, uid), terms, hasAdminPin)
  return changeDoc(tx, restaurantOrders, uid, allowed, onlyOpen)!
}

function payOrder(tx: Tx, uid: string, payment: BillPayment, hasAdminPin = false): RestaurantOrder {
  const { method } = payment
  const order = storedOpenOrder(tx, uid)
  endOnce(tx, order, `Bill #${order.no} ki payment`, payment.total)
  const terms = allowedTerms(tx, order, payment, hasAdminPin)
  const { name } = staffAtCounter(tx)
  const total = orderTotal({ ...order, ...terms })
  if (!isSameRate(total, payment.total)) refuse('Bill abhi badla hai. Naya total dekh kar dobara dabayein.')
  const received = (method === 'Cash' && payment.received) || total
  if (fallsShort(received, total)) refuse(cashTooLittle)
  const paid = { status: 'paid', payMethod: method, received, ...terms, total, paidAt: tx.now, paidBy: name }
  writeOrder(
    tx,
    uid,
    { ...paid, stateAt: tx.now, lines: order.lines, closedLines: lineIds(order) },
    { asSeen: 'lines', onlyFrom: { status: ['open', 'cancelled'] } },
  )
  serveReady(tx, uid)
  return liveDoc(tx, restaurantOrders, uid)!
}

function cancelOrder(tx: Tx, uid: string, cancelReason: string, hasAdminPin = false): void {
  staffAtCounter(tx, 'cancel_order', hasAdminPin)
  const order = storedOpenOrder(tx, uid)
  closeUnpaid(tx, order, { cancelReason })
  stopCooking(tx, uid, order.lines)
}

const undoPayment = (tx: Tx, order: RestaurantOrder, deed: string) =>
  endOnce(tx, order, deed, paidTotal(order), '/paid')

/** The money goes back the way it came. The day of the payment keeps its sale, and today has it with a minus. */
function payBackOrder(tx: Tx, uid: string, cancelReason: string, hasAdminPin = false): void {
  const order = storedPaidOrder(tx, uid, hasAdminPin)
  undoPayment(tx, order, `Bill #${order.no} ke paise wapas`)
  const marks = { cancelReason, cancelledAt: tx.now, cancelledBy: staffAtCounter(tx).name }
  writeOrder(tx, uid, { status: 'cancelled', ...marks }, { onlyFrom: { status: ['paid'] } })
  stopCooking(tx, uid, asClosed(order).lines)
}

/** The money was taken for the wrong bill: it waits for its own, and the kitchen goes on cooking. */
function reopenOrder(tx: Tx, uid: string, hasAdminPin = false): void {
  const order = paidToday(tx, uid, hasAdminPin)
  undoPayment(tx, order, `Bill #${order.no} dobara khula`)
  const late = lateLines(order)
  const lines = order.lines.map((line) =>
    late.includes(line) ? line : { ...line, usedAt: line.usedAt ?? order.paidAt },
  )
  const unpaid = { status: 'open', stateAt: tx.now, payMethod: '', received: 0, paidAt: 0, lines }
  writeOrder(tx, uid, unpaid, { onlyFrom: { status: ['paid'] } })
}

function changePayMethod(tx: Tx, uid: string, payMethod: string, hasAdminPin = false): void {
  const order = paidToday(tx, uid, hasAdminPin)
  changeDoc(tx, restaurantOrders, uid, { payMethod, received: paidTotal(order) })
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

function removeOrderLine(tx: Tx, uid: string, lineId: string, hasAdminPin = false): void {
  staffAtCounter(tx, 'delete_item', hasAdminPin)
  const order = storedOpenOrder(tx, uid)
  const removed = order.lines.find(({ id }) => id === lineId)
  if (!removed) return
  changeDoc(tx, restaurantOrders, uid, { lines: order.lines.filter((line) => line !== removed) }, onlyOpen)
  // A guest who had sent it for himself sees by the empty ticket that he does not get it.
  stopCooking(tx, uid, [removed], { lines: [] })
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
  endOnce(tx, source, `Bill #${source.no} doosre bill mein`, orderTotal(source))
  const lines = [...target.lines]
  for (const line of source.lines) {
    let { id } = line
    while (lines.some((other) => other.id === id)) id += 'm'
    lines.push({ ...line, id })
  }
  closeUnpaid(tx, source, { cancelReason: `Bill #${target.no} mein mila diya`, mergedInto: targetId })
  changeTickets(tx, sourceId, { order: targetId, ...(guestsMove && { place: placeLabel(target) }) })
  // Where the other bill has been closed meanwhile they are late there, and not lost.
  changeDoc(tx, restaurantOrders, targetId, { lines })
  const rounds = Math.max(target.rounds, source.rounds)
  // Together they come to what either may have been printed with already.
  const discount = roundMoney(takenOff(target) + takenOff(source))
  const delivery = roundMoney(target.delivery + source.delivery)
  changeDoc(tx, restaurantOrders, targetId, { rounds, discount, delivery }, onlyOpen)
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
  const withQuantities = (quantity: (line: OrderLine) => number) =>
    order.lines.map((line) => ({ ...line, q: quantity(line) })).filter(({ q }) => q > 0)
  const moved = withQuantities(asked)
  const staying = withQuantities((line) => line.q - asked(line))
  if (moved.length === 0 || staying.length === 0) return undefined
  // each guest has his part of a discount that was printed
  const discount = roundRupees((order.discount * orderSubtotal({ lines: moved })) / orderSubtotal(order))
  return moveLines(tx, order, staying, newId, { lines: moved, discount })
}

/** To a new bill for the same guests. */
function moveLines(
  tx: Tx,
  order: RestaurantOrder,
  staying: OrderLine[],
  newId: string,
  moved: Pick<RestaurantOrder, 'lines' | 'discount'>,
): RestaurantOrder {
  const note = `Bill #${order.no} se alag`
  endOnce(tx, order, note, orderSubtotal(moved))
  const discount = roundMoney(order.discount - moved.discount)
  changeDoc(tx, restaurantOrders, order.uid, { lines: staying, discount, stateAt: tx.now }, { status: [order.status] })
  const { type, table, tableName, customer, phone, address, src, taxPct, rounds } = order
  const shared = { type, table, tableName, customer, phone, address, src, taxPct, rounds }
  return storeNewOrder(tx, newId, { ...shared, ...moved, note })
}

/** What reached a closed bill late gets an open one, and the closed one is again what it was. */
function splitOffLate(tx: Tx, uid: string): RestaurantOrder {
  staffAtCounter(tx)
  const order = liveDoc(tx, restaurantOrders, uid)
  const lines = order ? lateLines(order) : []
  if (!order || lines.length === 0) refuse('Is bill par ab kuch baqi nahi')
  // Who does the same on another device, and takes the money there, takes it for the same bill.
  const newId = restaurantOrders.keyOf(`late_${lines[0].id}`)
  const staying = order.lines.filter((line) => !lines.includes(line))
  return moveLines(tx, order, staying, newId, { lines, discount: 0 })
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
    moveOrderToTable,
    mergeOrders,
    splitOrder,
    splitOffLate,
  },
}
