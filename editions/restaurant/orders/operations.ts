import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, nextPaperNo } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import { readFields } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type KitchenTicket, kitchenTickets, usualPrepMinutes } from '../kitchen/ticket.ts'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { staffAtCounter } from '../staff/staffUser.ts'
import {
  type OrderLine,
  openOrdersBook,
  orderTotal,
  placeLabel,
  type RestaurantOrder,
  restaurantOrders,
} from './order.ts'

export const billClosed = 'Yeh bill band ho chuka hai'

/** The order as it is stored now. Another device may have paid, merged or cancelled it since the screen showed it. */
export function storedOpenOrder(tx: Tx, uid: string): RestaurantOrder {
  const order = liveDoc(tx, restaurantOrders, uid)
  return order?.status === 'open' ? order : refuse(billClosed)
}

export const storedOpenOrders = (tx: Tx): RestaurantOrder[] =>
  [...talliesOf(tx, openOrdersBook).keys()]
    .flatMap((uid) => liveDoc(tx, restaurantOrders, uid) ?? [])
    .sort(restaurantOrders.compare)

export type OrderDraft = Partial<
  Pick<RestaurantOrder, 'type' | 'table' | 'tableName' | 'customer' | 'phone' | 'address' | 'delivery' | 'src' | 'note'>
> & { lines: OrderLine[] }

/** Writes a whole new open order. */
export function storeNewOrder(tx: Tx, uid: string, values: Partial<RestaurantOrder>): RestaurantOrder {
  const given = { ...values, no: nextPaperNo(tx, restaurantOrders), by: staffAtCounter(tx).name, createdAt: tx.now }
  const order = readFields(restaurantOrders.fields, given) as RestaurantOrder
  const whole = { ...order, total: orderTotal(order) }
  return createDoc(tx, restaurantOrders, whole, uid)
}

export interface SentRound {
  order: RestaurantOrder
  /** none when it had been sent already */
  ticket?: KitchenTicket
}

function checkedLines(lines: readonly OrderLine[], round: number): OrderLine[] {
  if (lines.length === 0) refuse('Order mein koi item nahi')
  if (lines.some(({ p, q }) => !Number.isInteger(q) || q < 1 || !(p >= 0 && Number.isFinite(p))))
    refuse('Item ki qty ya price sahi nahi')
  return lines.map((line) => ({ ...line, r: round }))
}

/** `key` names what is sent, and becomes the id of the order and its ticket: sending it twice makes one of each. */
export function createOrder(tx: Tx, key: string, draft: OrderDraft): SentRound {
  staffAtCounter(tx)
  const stored = liveDoc(tx, restaurantOrders, restaurantOrders.keyOf(key))
  if (stored) return { order: stored }
  const { taxPct, deliveryCharge } = restaurantSettingsOf(tx)
  const lines = checkedLines(draft.lines, 1)
  const delivery = draft.type === 'delivery' ? Math.max(draft.delivery || deliveryCharge, 0) : 0
  const order = storeNewOrder(tx, restaurantOrders.keyOf(key), { ...draft, lines, delivery, taxPct })
  return { order, ticket: sendTicket(tx, key, order, lines, order.note) }
}

export function addOrderRound(tx: Tx, key: string, uid: string, added: OrderLine[], note = ''): SentRound {
  staffAtCounter(tx)
  const stored = storedOpenOrder(tx, uid)
  if (stored.lines.some(({ id }) => id === added[0]?.id)) return { order: stored }
  const rounds = stored.rounds + 1
  const lines = checkedLines(added, rounds)
  const order = changeDoc(tx, restaurantOrders, uid, { lines: [...stored.lines, ...lines], rounds })!
  return { order, ticket: sendTicket(tx, key, order, lines, note) }
}

function sendTicket(tx: Tx, key: string, order: RestaurantOrder, lines: OrderLine[], note: string) {
  // Without the kitchen display a ticket is only printed.
  const status = restaurantSettingsOf(tx).kitchen ? { status: 'new' } : { status: 'served', servedAt: tx.now }
  const { uid, no, rounds: round, type } = order
  const ticket = { order: uid, no, round, type, place: placeLabel(order), lines, note }
  const start = { ...status, prep: usualPrepMinutes, createdAt: tx.now }
  return createDoc(tx, kitchenTickets, { ...ticket, ...start }, kitchenTickets.keyOf(key))
}

export const orderOperations = { writes: { createOrder, addOrderRound } }
