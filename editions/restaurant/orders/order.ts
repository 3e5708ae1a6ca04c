import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import {
  type Field,
  list,
  listOf,
  looseDecimal,
  looseInteger,
  looseText,
  oneOf,
  optional,
  paperNumber,
  type ValuesOf,
} from '#core/database/field.ts'
import { roundMoney, roundRupees } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted, joinInOrder } from '#core/formats/texts.ts'

/** The keys are short, since every order and every ticket holds a list of these. */
export const orderLineFields = {
  id: looseText(),
  /** the menu item; empty for a custom item */
  m: looseText(),
  /** name, size, price, cost and quantity */
  n: looseText(),
  s: looseText(),
  p: looseDecimal(),
  c: looseDecimal(),
  q: looseInteger(1),
  note: looseText(),
  /** the kitchen station */
  st: looseText('Kitchen'),
  /** the round in which it was sent */
  r: looseInteger(1),
}

export type OrderLine = ValuesOf<typeof orderLineFields>

/** `usedAt` tells of a line whose bill was opened again when it was paid for first, and left the stock. */
const billedLines = listOf({ ...orderLineFields, usedAt: optional(looseInteger()) }) as Field<
  (OrderLine & { usedAt?: number })[]
>

export const orderTypes = {
  dine: { label: 'Dine-in', icon: 'table' },
  take: { label: 'Takeaway', icon: 'takeaway' },
  delivery: { label: 'Delivery', icon: 'delivery' },
} as const

export type OrderType = keyof typeof orderTypes

export const orderTypeField = oneOf('dine', 'take', 'delivery')

/** Counts 1 under the id of each open order, so that operations find them without reading the history. */
export const openOrdersBook = 'qd.open'

export const restaurantOrders = docFamily(
  'qd_ord',
  'order_',
  {
    no: paperNumber(),
    type: orderTypeField,
    table: looseText(),
    tableName: looseText(),
    customer: looseText(),
    phone: looseText(),
    address: looseText(),
    lines: billedLines,
    rounds: looseInteger(1),
    discount: looseDecimal(),
    delivery: looseDecimal(),
    taxPct: looseDecimal(),
    /** "open", "paid" or "cancelled" */
    status: looseText('open'),
    payMethod: looseText(),
    received: looseDecimal(),
    /** as it was when the order was taken or paid; what screens and papers show is `orderTotal` */
    total: looseDecimal(),
    by: looseText(),
    rider: looseText(),
    riderName: looseText(),
    /** "pos" or "qr" */
    src: looseText('pos'),
    createdAt: looseInteger(),
    /** A cancelled bill that has one was paid back. */
    paidAt: looseInteger(),
    /** when it was last split, closed or opened again */
    stateAt: looseInteger(),
    cancelledAt: looseInteger(),
    cancelledBy: looseText(),
    cancelReason: looseText(),
    /** the ids of the lines that it had when it was paid, cancelled or merged */
    closedLines: optional(list(looseText())),
    note: looseText(),
  },
  {
    onRestore: 'revive',
    tag: 'order',
    order: newestFirst('createdAt'),
    load: 'history',
    post: (order, post) => {
      if (order.status === 'open') post(openOrdersBook, order.uid, 1)
    },
  },
)

export type RestaurantOrder = DocOf<typeof restaurantOrders>

type Priced = { lines: readonly Pick<OrderLine, 'p' | 'q'>[] }
type Billed = Priced & Pick<RestaurantOrder, 'discount' | 'taxPct' | 'delivery'>

export const itemQuantity = ({ lines }: Priced): number => sumOf(lines, ({ q }) => q)
export const orderSubtotal = ({ lines }: Priced): number => sumOf(lines, ({ p, q }) => p * q)
const taxable = (order: Billed) => Math.max(orderSubtotal(order) - order.discount, 0)
export const orderTax = (order: Billed): number =>
  order.taxPct === 0 ? 0 : roundRupees((taxable(order) * order.taxPct) / 100)
/** What reports count as the sale: the delivery charge is no part of it. */
export const orderSale = (order: Billed): number => taxable(order) + orderTax(order)
export const orderTotal = (order: Billed): number => roundMoney(orderSale(order) + order.delivery)
/** What another device had sent for a bill before it heard that this was paid, cancelled or merged. */
export const lateLines = ({ status, lines, closedLines }: RestaurantOrder): OrderLine[] =>
  status === 'open' || !closedLines ? [] : lines.filter(({ id }) => !closedLines.includes(id))
/** A bill without what came late. */
export function asClosed(order: RestaurantOrder): RestaurantOrder {
  const late = lateLines(order)
  return { ...order, lines: order.lines.filter((line) => !late.includes(line)) }
}
/** What was taken for a paid bill, and can go back. */
export const paidTotal = (order: RestaurantOrder): number => orderTotal(asClosed(order))
/** What nobody has paid yet. */
export const lateTotal = (order: RestaurantOrder): number => roundMoney(orderTotal(order) - paidTotal(order))
export const orderChange = (order: RestaurantOrder): number => Math.max(order.received - paidTotal(order), 0)

export function placeLabel(order: Pick<RestaurantOrder, 'type' | 'tableName' | 'customer'>): string {
  if (order.type === 'dine') return order.tableName || 'Counter'
  return order.customer || orderTypes[order.type].label
}

/** "Dine-in • T-05". A takeaway without a name has no other place than its type. */
export const typeAndPlace = (type: OrderType, place: string): string =>
  dotted(orderTypes[type].label, place !== orderTypes[type].label && place)

export const lineName = ({ n, s }: Pick<OrderLine, 'n' | 's'>): string => (s ? `${n} (${s})` : n)
export const lineText = (line: Pick<OrderLine, 'n' | 's' | 'q'>): string => `${line.q}× ${lineName(line)}`

export const linesText = (lines: readonly Pick<OrderLine, 'n' | 's' | 'q'>[]): string =>
  joinInOrder(lines.map(lineText), ', ')

/** A split bill leaves two open orders at a table; new rounds go to the older one. */
export const orderAtTable = (openOrders: readonly RestaurantOrder[], table: string): RestaurantOrder | undefined =>
  table ? openOrders.findLast((order) => order.table === table) : undefined

export const orderSearchTexts = ({ no, tableName, customer, phone }: RestaurantOrder) => [
  `#${no}`,
  tableName,
  customer,
  phone,
]

/** The money for it was taken, and given back later. */
export const isPaidBack = ({ status, paidAt }: RestaurantOrder): boolean => status === 'cancelled' && paidAt > 0

/** A rider collects the total unless it was paid in another way than cash. */
export const isCollectedInCash = ({ status, payMethod }: RestaurantOrder): boolean =>
  status !== 'paid' || payMethod.toLowerCase() === 'cash'
